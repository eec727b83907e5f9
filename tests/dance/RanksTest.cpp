/*
 * Checks that a dancer's rank follows the stars held and that a rise is announced once. The
 * fixture puts a profile and a small rank table in place, and the loaded scene names that table as
 * "Ranks". Each case then changes the stars by a transaction, sends StarsUpdated and compares the
 * ranks and the number of RANK_UP messages heard so far.
 */
#include "dance/DanceProgressManager.h"
#include "dance/DanceTypes.h"
#include "engine/EngineTypes.h"
#include "engine/data/BuildFacts.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

using game::DanceProgressManager;
using game::InstantMessageSystem;
using Type = game::RankSettings::RankType;

namespace {

class Ranks : public test::PlayerFolder {
protected:
    Ranks() {
        engine::RegisterEngineTypes();
        game::RegisterDanceTypes();
        profile->AppVersion = engine::BuildFacts::GetVersion();
        game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, profile);
        table->m_ranks = {{Type::Beginner, "", 0, ""}, {Type::Apprentice, "", 10, ""}, {Type::Rookie, "", 30, ""}};
        InstantMessageSystem::AddListener(DanceProgressManager::RANK_UP, engine::Bind<&Listener::Hear>(&listener));
    }
    ~Ranks() override {
        // The listener is a member of this fixture, so its binding has to leave the message system
        // before the member is destroyed.
        InstantMessageSystem::RemoveListener(DanceProgressManager::RANK_UP, engine::Bind<&Listener::Hear>(&listener));
    }
    void Earn(int stars) {
        game::Transaction transaction(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
        transaction.items.emplace_back(game::PlayerProfile::ms_DanceProgressStars, stars);
        profile->Inventory.ApplyTransaction(transaction);
    }

    struct Listener final : engine::Object {
        bool Hear() { return ++times; }
        int times = 0;
    } listener;
    // Declared before the asset, which is built from it.
    const std::shared_ptr<game::RankSettings> table = std::make_shared<game::RankSettings>();
    const engine::Asset<game::RankSettings> asset{table, "Ranks"};
    const std::shared_ptr<game::PlayerProfile> profile = std::make_shared<game::PlayerProfile>();
};

TEST_F(Ranks, RiseWithTheStarsAndAreAnnouncedOnce) {
    test::LoadSceneText(R"([{"DanceProgressManager": {"m_ranks": "Ranks"}}])");
    const DanceProgressManager& ranks = *DanceProgressManager::Instance();
    // The stars run 9, 10, 29, 30 and 5 against thresholds of 0, 10 and 30. At 30 there is no
    // higher rank, so the next one is Rookie itself. At 5 the previous and next ranks are again
    // those of 9 stars.
    const struct {
        int earned;
        Type previous, current, next;
        int announced;
    } cases[] = {{9, Type::Beginner, Type::Beginner, Type::Apprentice, 0},
                 {1, Type::Beginner, Type::Apprentice, Type::Rookie, 1},
                 {19, Type::Beginner, Type::Apprentice, Type::Rookie, 1},
                 {1, Type::Apprentice, Type::Rookie, Type::Rookie, 2},
                 {-25, Type::Beginner, Type::Rookie, Type::Apprentice, 2}}; // what was reached is kept
    for (const auto& each : cases) {
        Earn(each.earned);
        SCOPED_TRACE(profile->GetDanceStars());
        InstantMessageSystem::SendMessage("StarsUpdated");
        EXPECT_EQ(ranks.GetPreviousRank()->RankType, each.previous);
        EXPECT_EQ(ranks.GetCurrentRank()->RankType, each.current);
        EXPECT_EQ(ranks.GetNextRank()->RankType, each.next);
        // This follows the stars held now: in the last case it is false although the current rank
        // is still Rookie.
        EXPECT_EQ(ranks.IsProperRank(Type::Rookie), profile->GetDanceStars() >= 30);
        EXPECT_EQ(listener.times, each.announced);
    }
}

} // namespace
