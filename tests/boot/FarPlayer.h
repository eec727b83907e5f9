// The save of a player who has come to a later chapter, and has things to use and to spend.
#pragma once
#include "backend/OstrelID.h"
#include "backend/OstrelSettings.h"
#include "engine/data/BuildFacts.h"
#include "player/DataSaver.h"
#include "player/PlayerProfile.h"

namespace test {

inline void SaveFarPlayer(int chapter) {
    game::PlayerProfile profile;
    profile.AppVersion = engine::BuildFacts::GetVersion();
    profile.Name = "Ada";
    profile.OstrelEnvironment = game::OstrelSettings::Get().Environment;
    profile.OstrelID = game::OstrelID{.Client = true}.Encode(); // cups go by it, the same each time
    profile.DiarySettings.ChapterID = profile.DiarySettings.TransitionShownChapter = std::to_string(chapter);
    profile.DiarySettings.DayNumber = profile.DiarySettings.TransitionShownDay = 1;
    game::Transaction start(game::TransactionType::InitialInventory, game::TransactionEnvironment::InitialInventory);
    start.items = {{"coins", 5000}, {"diamonds", 100}, {"lives", 5}, {"Outfit_F_N010", 1}, {"Shoes_F_N002", 1}};
    profile.Inventory.ApplyTransaction(start);
    game::DataSaver files;
    files.SavePlayerProfile(profile, false);
    files.FinishSaves();
}

} // namespace test
