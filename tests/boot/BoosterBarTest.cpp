// The bar of boosters in a level, used with the finger.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/InputScript.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/levels/RecipePool.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"
#include "ui/PopupManager.h"

using game::BoardInput;
using game::OffBoardBoosterManager;
using game::PopupManager;

namespace {

// Starts a real level with known possessions and drives it through the booster's button and the
// board's input events. Begin must come first in each test, as it fills bar and button.
class BoosterBar : public test::PlayerFolder {
protected:
    BoosterBar() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
    }

    void Begin(const std::vector<game::InventoryItem>& possessions) {
        game::BoardGeneratorData::Load();
        game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
        // The generator has to be in place before the game scene starts, because the level is
        // built from it.
        game::BoardManager::Generator->SetRecipeGenerator(
            std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 15));
        game::StartAt("Game");
        game::Transaction gift(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
        gift.items = possessions;
        const int64_t had = Count();
        // Takes away the scissors held before, so the count ends at exactly what the test asked
        // for: with 2 held and 3 given, 3 remain. Other items get no such correction and come on
        // top of what is there.
        gift.items.emplace_back(kScissors, 0, had);
        game::PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(gift);
        RunSeconds(6);
        // The level opens with the choice of helpers, and play begins only when that is dismissed.
        // The waits before and after leave time for the opening to run.
        engine::FindComponentOfType<game::BoosterChoicePopup>()->ContinueButtonPressed();
        RunSeconds(4);
        bar = engine::FindComponentOfType<OffBoardBoosterManager>();
        button = bar->GetBoosterButton(game::OffBoardBoosterType::Single);
    }
    static int64_t Count() { return game::PlayerManager::CurrentProfile()->Inventory.Get(kScissors).Count(); }
    // Judged by whether anything listens for the end of a drag: while a booster waits for its
    // piece, or a move is played, swaps are not taken.
    static bool CanMove() { return BoardInput::OnScaledEndDrag.HasListeners(); }
    static size_t GetPopups() { return PopupManager::Instance()->GetPopupsCount(); }
    // The second afterwards lets a popup finish opening or closing before the tests count popups.
    void Press() {
        button->GetButton()->Click();
        RunSeconds(1);
    }

    static constexpr const char* kScissors = "booster_single";
    engine::Ref<OffBoardBoosterManager> bar;
    engine::Ref<game::OffBoardBoosterButton> button;
};

TEST_F(BoosterBar, WaitsForAPieceAndTakesOneBooster) {
    Begin({{"stars", 15}, {kScissors, 3}});
    ASSERT_TRUE(button->GetObject().IsActiveInHierarchy());
    const auto level = engine::FindComponentOfType<game::BoardManager>();
    Press();
    EXPECT_EQ(GetPopups(), 1u);
    EXPECT_FALSE(CanMove());
    // Column -1 lies off the board, so the booster must stay both unspent and waiting. The next
    // click, on a real piece, still uses it without another press.
    BoardInput::OnScaledClick.Raise(-1, 3);
    EXPECT_EQ(Count(), 3) << "no such piece";
    BoardInput::OnScaledClick.Raise(3, 3);
    // Checked before another frame runs: the booster is paid for at the click, not when the board
    // has settled.
    EXPECT_EQ(Count(), 2);
    EXPECT_NE(level->GetBoardState(), game::BoardManager::BoardStateType::Idle);
    Press();
    EXPECT_EQ(GetPopups(), 0u) << "the move is still being played";
    RunSeconds(10);
    EXPECT_TRUE(CanMove());
    for (const bool byButton : {true, false}) { // the player thinks better of it
        Press();
        EXPECT_EQ(GetPopups(), 1u);
        // Both ways of backing out must close the popup and give the moves back: the same button
        // again, or a tap beside the popup.
        byButton ? button->GetButton()->Click() : PopupManager::Instance()->RemovePopupByTappingOnDimmer();
        RunSeconds(1);
        EXPECT_EQ(GetPopups(), 0u);
        EXPECT_TRUE(CanMove());
    }
}

TEST_F(BoosterBar, SellsMoreWhenTheLastOneIsUsed) {
    Begin({{"stars", 15}, {kScissors, 1}, {"coins", 1000}});
    Press();
    // Spends the only one, so the next press finds a count of 0 and opens the shop instead of
    // waiting for a piece.
    BoardInput::OnScaledClick.Raise(3, 3);
    RunSeconds(10);
    Press();
    ASSERT_TRUE(engine::InputScript::Play("tap Interface/Popups/AmountPopup/Panel/Buttons/Price\nwait 3", "purchase"));
    // The script advances only with the frames, so they must run until its last wait is over.
    while (engine::InputScript::IsPlaying())
        RunFrames();
    // The purchase brings 3 on top of 0. The click on a piece below then leaves 2.
    EXPECT_EQ(Count(), 3);
    EXPECT_EQ(GetPopups(), 1u) << "the new one waits for its piece";
    EXPECT_FALSE(CanMove());
    BoardInput::OnScaledClick.Raise(4, 4);
    EXPECT_EQ(Count(), 2);
}

TEST_F(BoosterBar, AnotherAttemptTakesNoHelperThatWasChosenForTheLastOne) {
    Begin({{"stars", 15}, {"booster_colourbomb", 2}});
    auto* const popup = engine::FindComponentOfType<game::BoosterChoicePopup>(true);
    const auto tryAgain = [&](bool choosesOne) {
        engine::FindComponentOfType<game::BoardManager>()->RestartLevel();
        RunSeconds(6);
        for (const auto& choice : popup->GetBoosterChoices())
            if (choosesOne && choice->BoosterType() == game::OffBoardBoosterType::ColourBomb)
                choice->Selected();
        popup->ContinueButtonPressed();
        RunSeconds(4);
        return game::PlayerManager::CurrentProfile()->Inventory.Get("booster_colourbomb").Count();
    };
    // Read after the attempt has begun, so the chosen helper is already paid for. An equal count
    // after the second attempt shows that the choice was not carried over.
    const int64_t left = tryAgain(true);
    // With none left, the second attempt could take nothing and the comparison below would prove
    // nothing.
    EXPECT_GT(left, 0);
    EXPECT_EQ(tryAgain(false), left);
}

TEST_F(BoosterBar, AHelperForBroochesIsOfferedWhereSomeLie) {
    Begin({});
    auto& level = *engine::FindComponentOfType<game::BoardManager>();
    auto* const popup = engine::FindComponentOfType<game::BoosterChoicePopup>(true);
    for (const size_t offered : {2, 3}) {
        level.StartRoutine(popup->ShowPopup());
        // No frame runs in between, so the list must be complete as soon as the routine has
        // started.
        EXPECT_EQ(popup->GetBoosterChoices().size(), offered);
        // Puts a brooch on the board for the second round, which then offers 3 helpers instead of
        // 2.
        level.ConvertTileType(3, 3, game::TileType::Fish, game::TileColourNone);
    }
}

TEST_F(BoosterBar, TheChoiceOfHelpersGoesWithItsAttempt) {
    Begin({{"stars", 15}});
    const auto level = engine::FindComponentOfType<game::BoardManager>();
    auto* const popup = engine::FindComponentOfType<game::BoosterChoicePopup>(true);
    // The restart comes once while the popup is still open and once after it was dismissed. In
    // neither case may it show in the next attempt's opening.
    for (const bool wasChosen : {false, true}) {
        level->RestartLevel();
        RunSeconds(6);
        ASSERT_TRUE(popup->GetObject().IsActiveInHierarchy());
        if (wasChosen)
            popup->ContinueButtonPressed();
        level->RestartLevel();
        // Short enough that the new attempt has not yet brought up its own choice.
        RunSeconds(0.5);
        EXPECT_FALSE(popup->GetObject().IsActiveInHierarchy()) << "it would lie over the new opening";
    }
    // Together with the half second above this makes 6, the time the other attempts also wait for
    // the choice to appear.
    RunSeconds(5.5);
    popup->ContinueButtonPressed();
    RunSeconds(4);
    EXPECT_TRUE(CanMove());
}

TEST_F(BoosterBar, EachAttemptOpensWithItsCardInFrontOfTheGoals) {
    Begin({{"stars", 15}});
    const auto level = engine::FindComponentOfType<game::BoardManager>();
    for (const double breaksOffAfter : {1.0, 6.0}) { // while the card is read, and while helpers are chosen
        level->RestartLevel();
        RunSeconds(breaksOffAfter);
        level->RestartLevel();
        RunSeconds(1);
        const engine::SceneObject& card = *engine::FindObjectByName("Intro");
        // A card broken off halfway through fading must be fully visible again in the next
        // attempt.
        EXPECT_EQ(card.FindChild("Paper")->GetComponent<engine::CanvasGroup>()->GetAlpha(), 1);
        // Siblings with a higher index are drawn later, so the card covers the panel with the
        // goals.
        EXPECT_GT(card.GetSiblingIndex(), card.GetParent()->FindChild("TopPanel")->GetSiblingIndex());
    }
}

TEST_F(BoosterBar, ShowsOnlyWhatThePlayerHasFromItsLevelOn) {
    Begin({{"stars", 15}});
    // Begin was given no scissors and removed those held before, so the count is 0 and the button
    // itself is switched off, not merely a parent.
    EXPECT_FALSE(button->GetObject().IsActiveSelf());
}

} // namespace
