/*
 * Reads cup definitions from JSON and checks two things that follow from them: which prize a place
 * gets, and what extra moves cost. The second goes through the component that a level asks for its
 * terms, with the general settings as the fallback.
 */
#include "engine/data/JsonFields.h"
#include "support/TestGame.h"
#include "tournaments/level/TournamentScoringInterface.h"

namespace {

class CupDefinition : public test::Game {
protected:
    // Each text fills a fresh definition, so what it leaves out keeps its default. Text that
    // doesn't parse is not read any further and fails the test.
    static std::shared_ptr<game::DownloadedTournamentDefinition> Read(const std::string& text) {
        engine::Json json;
        std::string error;
        auto definition = std::make_shared<game::DownloadedTournamentDefinition>();
        EXPECT_TRUE(engine::Json::Parse(text, json, error) && engine::JsonReader("cup").Read(json, *definition)) << error;
        return definition;
    }
};

TEST_F(CupDefinition, TheFirstPrizeThatFitsAPlaceIsIts) {
    const auto cup = Read(R"({"TournamentRewards": [
        {"Position": 1, "Amount": 1}, {"Position": 2, "Amount": 2}, {"Position": 3, "Amount": 3},
        {"Position": 10, "IsPercentage": true, "Amount": 10}, {"Position": 50, "IsPercentage": true, "Amount": 50}]})");
    struct Case {
        int rank, players, amount; // 0: no prize
    };
    // Prizes are tried in their order. Of 40 players 10 percent are 4 places, so rank 4 gets 10
    // and rank 5 falls to the 50 percent, which end at rank 20. With no players known, rank 4
    // still gets the first prize given in percent.
    for (const Case& each : {Case{2, 40, 2}, {4, 40, 10}, {5, 40, 50}, {20, 40, 50}, {21, 40, 0}, {30, 40, 0}, {4, 0, 10}}) {
        const auto* const prize = cup->GetReward(each.rank, each.players);
        EXPECT_EQ(prize ? prize->Amount : 0, each.amount) << each.rank << " of " << each.players;
    }
}

TEST_F(CupDefinition, SaysWhatMoreMovesCost) {
    const game::Match3Settings& others = game::Match3Settings::Instance();
    struct Case {
        std::string terms;
        int moves, price, advertsADay, advertsALevel;
    };
    const int always = std::numeric_limits<int>::max();
    // Taken from the settings instead of written out, so the test holds when they change.
    const int moves = others.PaidMovesAmount, price = others.PaidMovesPricing.front();
    // Without ExtraMoves, or with null, everything comes from the settings. Once the object is
    // there, a missing advert limit means no limit a day and one a level, while -1 asks for the
    // settings again and 0 stays 0.
    for (const Case& each : {Case{"{}", moves, price, others.AdMovesMaxPerDay, others.AdMovesMaxPerLevel},
                             {R"({"ExtraMoves": null})", moves, price, others.AdMovesMaxPerDay, others.AdMovesMaxPerLevel},
                             {R"({"ExtraMoves": {"PaidMovesPricing": [7, 8]}})", moves, 7, always, 1},
                             {R"({"ExtraMoves": {"PaidMovesAmount": 2, "AdMovesMaxPerDay": -1, "AdMovesMaxPerLevel": 0}})", 2,
                              price, others.AdMovesMaxPerDay, 0}}) {
        const auto cup = std::make_shared<game::Leaderboard>();
        cup->Definition = Read(each.terms);
        // The cup is handed over statically, before the component that is to use it is made.
        game::TournamentScoringInterface::SetTournamentInfo(cup, game::DanceType::Any);
        const auto& rules = engine::SceneObject::Create("rules").AddComponent<game::TournamentScoringInterface>();
        const game::IExtraMovesInfo& terms = *rules.GetExtraMovesInfo();
        EXPECT_EQ(terms.GetPaidMovesAmount(), each.moves) << each.terms;
        EXPECT_EQ(terms.GetPaidMovesPricing().front(), each.price) << each.terms;
        EXPECT_EQ(terms.GetAdMovesMaxPerDay(), each.advertsADay) << each.terms;
        EXPECT_EQ(terms.GetAdMovesMaxPerLevel(), each.advertsALevel) << each.terms;
    }
}

} // namespace
