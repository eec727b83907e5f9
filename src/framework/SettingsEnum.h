// An enumeration member of settings that servers may send: its name counts in any letter case. No name stands for the first
// member, an unknown one too, which is logged.
#pragma once
#include "engine/data/JsonFields.h"
#include "framework/ParseEnum.h"

namespace game {

template <class E>
struct SettingsEnum {
    E value{};

    static void Describe(engine::Describer<SettingsEnum>& type) { type.template Field<&SettingsEnum::value>("value"); }
    operator E() const { return value; }
};

} // namespace game

template <class E>
struct engine::JsonForm<game::SettingsEnum<E>> {
    static bool Read(JsonReader&, const Json& json, game::SettingsEnum<E>& setting) {
        setting.value = json.GetText().empty() ? E() : game::ParseEnum<E>(json.GetText());
        return true;
    }
    static Json Write(const game::SettingsEnum<E>& setting) { return Json(game::GetEnumName(setting.value)); }
};
