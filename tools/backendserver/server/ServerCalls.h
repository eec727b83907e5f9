// What the operations of the server share.
#pragma once
#include "Server.h"
#include "backend/rest/DiaryModels.h"
#include "backend/rest/FriendModels.h"
#include "backend/rest/ModelText.h"
#include "engine/core/Log.h"
#include "framework/TimeUtil.h"

#include <algorithm>

namespace server {

std::string HashAsHex(std::string_view text);
// The same number from 0 up to, not including, 1 for the same text.
double GetShare(const std::string& text);
// A file of the game's settings. Refuses the request when it can't be read.
engine::Json ReadSettings(const std::filesystem::path& file);

template <class Model>
Model Call::Read() const {
    const Model model = rest::ReadModel<Model>(body);
    if (isTold)
        engine::Log(rest::ToString(model));
    return model;
}

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

// Replies that the game reads member by member must leave out what they don't have.
template <class Model>
engine::Json WithoutNulls(const Model& model) {
    const engine::Json all = engine::WriteJson(model);
    engine::Json some = engine::Json::Object();
    for (const auto& [name, value] : all.GetMembers())
        if (!value.IsNull())
            some.Append(name, value);
    return some;
}

} // namespace server
