// What analytics is told: a name and named values.
//
//     AnalyticsManager::SendEvent(AnalyticEvent("starLevelUp").Add("level", 3));
//
#pragma once
#include "engine/data/Json.h"

namespace game {

struct AnalyticEvent {
    explicit AnalyticEvent(std::string name_) : name(std::move(name_)) {}
    AnalyticEvent& Add(std::string_view key, engine::Json value) {
        parameters.Set(key, std::move(value));
        return *this;
    }

    std::string name;
    engine::Json parameters = engine::Json::Object();
};

} // namespace game
