/*
 * Sets up the ground for tests about rewards: a temporary folder plays the bundle that the game
 * reads its files from, and a test writes just the JSON it needs. The base fixture registers the
 * types and installs itself as the file source; the derived one then loads a player profile. Files
 * have to be written before the game first asks for them.
 */
#include "RewardsTest.h"

#include "diary/DiaryTypes.h"
#include "engine/EngineTypes.h"
#include "fashion/FashionTypes.h"
#include "match3/play/PlayTypes.h"
#include "menu/MenuTypes.h"
#include "player/PlayerTypes.h"
#include "rewards/RewardsTypes.h"
#include "services/ServiceTypes.h"
#include "shop/ShopTypes.h"
#include "ui/UiTypes.h"

#include <fstream>

namespace test {

Rewards::Rewards() {
    engine::RegisterEngineTypes();
    game::RegisterPlayerTypes();
    game::RegisterDiaryTypes();
    game::RegisterFashionTypes();
    game::RegisterMatch3PlayTypes();
    game::RegisterMenuTypes();
    game::RegisterRewardsTypes();
    game::RegisterServiceTypes();
    game::RegisterShopTypes();
    game::RegisterUiTypes();
    game::SetBundleFileSource(this);
}
Rewards::~Rewards() {
    // The source is a plain pointer to this fixture, so it has to be cleared before the fixture
    // goes.
    game::SetBundleFileSource(nullptr);
}

void Rewards::WriteFile(const std::string& path, std::string_view text) {
    const std::filesystem::path file = m_folder / "Economy" / path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

void Rewards::WriteStory() {
    WriteFile(
        "diary/chapters.json",
        R"({"Chapters": [{"ChapterID": "A", "ChapterType": "Waltz", "Days": [{"Day": 1, "Levels": 9, "DanceType": "Waltz"}]}]})");
    WriteFile(
        "diary/A/day_1.json",
        R"({"ChapterID": "A", "DayNumber": 1, "DiaryEntry": "E", "Tasks": [{"UID": "T", "Currency": "Stars", "Cost": 9}]})");
}
std::optional<std::filesystem::path> Rewards::GetFilePath(std::string_view bundle, std::string_view path) {
    const std::filesystem::path file = m_folder / bundle / path;
    // A file that no test wrote counts as missing, not as empty.
    return std::filesystem::exists(file) ? std::optional(file) : std::nullopt;
}

void Rewards::ReadInto(void* value, const engine::ValueType& type, std::string_view text) {
    engine::Json json;
    std::string error;
    EXPECT_TRUE(engine::Json::Parse(text, json, error)) << error;
    engine::JsonReader reader("test", engine::JsonReader::Unknown::Reported);
    reader.ReadValue(json, value, type);
    // Fields that the type doesn't know are reported too, so a misspelt name in a test's text
    // fails here.
    EXPECT_THAT(reader.GetProblems(), testing::ElementsAre());
}

RewardsWithProfile::RewardsWithProfile() {
    // Set before the manager exists, so that loading already finds it.
    game::UnlockServices::Set(this);
    game::PlayerManager& manager = *game::PlayerManager::Instance();
    RunFrames();
    manager.GetDataSaver().FinishSaves();
    RunFrames(2);
    EXPECT_TRUE(manager.GetPlayerProfile());
}

void RewardsWithProfile::Give(std::vector<game::InventoryItem> items) {
    game::Transaction transaction(game::TransactionType::Gacha, game::TransactionEnvironment::Unknown);
    transaction.items = std::move(items);
    // Goes through a transaction, as the inventory's own rules then apply to the items.
    EXPECT_TRUE(GetProfile().Inventory.ApplyTransaction(transaction));
}

} // namespace test
