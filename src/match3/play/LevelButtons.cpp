/*
 * Lets the player begin a level again or leave it, and closes the question about a restart if the
 * level ends first. A restart goes from the popup to Confirmed, which has the price of a play
 * taken. At once, or after lives were bought and their coins have landed, Restart sends
 * RESTART_KEY, to which BoardManager listens. Leaving goes straight to the BoardManager that is
 * found.
 */
#include "match3/play/LevelButtons.h"

#include "framework/InstantMessageSystem.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LifeManager.h"
#include "match3/play/ObjectiveScoringInterface.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "ui/SimplePopupCreator.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;

void RestartMatch3::Describe(engine::Describer<RestartMatch3>& type) {
    type.Base<Component>()
        .Field<&RestartMatch3::m_button>("m_button")
        .Action("TryToRestartMatch3", &RestartMatch3::TryToRestartMatch3);
}

void RestartMatch3::WhenEnabled() {
    if (m_button)
        m_button->SetActive(BoardProperties::Match3Mode != TransactionEnvironment::Tournament);
}

void RestartMatch3::TryToRestartMatch3() {
    SimplePopupCreator question;
    question.SetupPopupForType("<MATCH3_RESTART_TITLE>",
                               LifeManager::USE_LIFE_SYSTEM ? "<MATCH3_RESTART_BODY>" : "<MATCH3_RESTART_BODY_ENERGY>", {},
                               SimplePopupCreator::PopupType::Cutdown);
    question.AddButtons({{.ButtonName = "<OK_BUTTON>", .ButtonClicked = Bind<&RestartMatch3::Confirmed>(this)}});
    // The popup may fail to open, so it is tested before it gets the component that closes it with
    // the level.
    if (const SimplePopup* const popup = question.CreatePopup())
        popup->GetObject().AddComponent<ClosesWithLevel>();
}

void RestartMatch3::Confirmed(Popup& question) {
    question.Close();
    if (auto* const play = engine::FindComponentOfType<ObjectiveScoringInterface>())
        play->GiveBackUnplayed();
    // Without a LifeManager the restart is free. A false result starts nothing here:
    // LivesPurchased carries on later, once lives are bought.
    LifeManager* const lives = LifeManager::Instance();
    // With too few lives it offers some, and calls once they are bought and the cost is taken.
    if (!lives || lives->ConsumeForMatch3(Bind<&RestartMatch3::LivesPurchased>(this), {}, BoardProperties::Match3Mode))
        Restart();
}

void RestartMatch3::LivesPurchased() {
    LifeManager::Instance()->CallWhenCoinsHaveLanded(Bind<&RestartMatch3::Restart>(this));
}

void RestartMatch3::Restart() {
    InstantMessageSystem::SendMessage(BoardManager::RESTART_KEY);
}

void QuitMatch3::Describe(engine::Describer<QuitMatch3>& type) {
    type.Base<Component>().Field<&QuitMatch3::m_label>("m_label").Action("Quit", &QuitMatch3::Quit);
}

void QuitMatch3::WhenEnabled() {
    const auto* const play = engine::FindComponentOfType<ObjectiveScoringInterface>();
    const int cost = play && play->CostsLife() ? Match3Settings::Instance().EnergyRequiredToPlay : 0;
    const bool isCup = BoardProperties::Match3Mode == TransactionEnvironment::Tournament;
    // A cost goes before the cup's text: with a cost of 5 the label ends in "-5", with 0 the mode
    // alone decides.
    if (m_label)
        m_label->SetText(cost > 0 ? fmt::format("<PAUSE_LEAVE> <HEART_IMAGE>-{}", cost)
                         : isCup  ? "<PAUSE_LEAVE_CUP>"
                                  : "<PAUSE_LEAVE>");
}

void QuitMatch3::Quit() {
    if (BoardManager* const level = engine::FindComponentOfType<BoardManager>())
        level->FailReturnToMenu();
}

void ClosesWithLevel::Describe(engine::Describer<ClosesWithLevel>& type) {
    type.Base<Component>();
}
void ClosesWithLevel::WhenCreated() {
    // Bound on creation and not on enabling, so that a hidden popup hears the end of the level
    // too. WhenDestroyed takes the same binding off again.
    BoardManager::OnLevelEnd.Add(Bind<&ClosesWithLevel::Close>(this));
}
void ClosesWithLevel::WhenDestroyed() {
    BoardManager::OnLevelEnd.Remove(Bind<&ClosesWithLevel::Close>(this));
}
void ClosesWithLevel::Close() {
    GetComponent<Popup>()->Close();
}

} // namespace game
