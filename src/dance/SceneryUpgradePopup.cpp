/*
 * Lets the player try pieces of scenery in the place itself before choosing one.
 * SceneryUpgradeManager creates the popup, whose buttons report to OnItemSelected, which switches
 * the scenery for a preview. Confirming brings the old piece back, plays the upgrade and saves the
 * choice; other endings restore the old piece. The switches take time and go on through callbacks,
 * so m_isBusy locks the popup once it is confirmed or closed, and WhenDestroyed settles what is
 * still open. Messages at both ends hide and show the front end.
 */
#include "dance/SceneryUpgradePopup.h"

#include "dance/AnimControlMain.h"
#include "dance/UpgradableScenerySet.h"
#include "engine/canvas/Button.h"
#include "fashion/CharacterCameraController.h"
#include "framework/GeneralHelpers.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/PopupManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

void MoveCameraBack() {
    // The cast says which kind of pointer is meant, as a bare nullptr has no type to choose an
    // overload by.
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->MoveCamera(static_cast<const engine::Transform*>(nullptr));
}

// What the player has chosen before, else what everybody has. The call comes in any case.
void RestoreChoice(const std::string& taskID, const engine::Delegate<>& then) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    std::string choice(profile ? profile->PlayerSavedChoices.GetChoice(taskID) : std::string_view());
    // A missing profile and a task never chosen both give an empty choice here, and so the
    // default.
    if (const UpgradableScenerySet* const set = UpgradableScenerySet::GetSet(taskID); set && choice.empty())
        choice = set->Default();
    UpgradableScenerySet::SwitchToItem(taskID, choice, true, then, then);
}

bool MovesCharacters(const PlayerScenery& choice) {
    const UpgradableScenerySet* const set = UpgradableScenerySet::GetSet(choice.id);
    // An id without a set moves nobody.
    return set && set->MovesCharactersOut();
}

} // namespace

void SceneryUpgradeManager::Describe(engine::Describer<SceneryUpgradeManager>& type) {
    type.Base<Component>().Field<&SceneryUpgradeManager::m_popup>("m_popup");
}

void SceneryUpgradeManager::ShowUpgradePopup(const std::vector<PlayerScenery>& choices,
                                             engine::Delegate<const PlayerScenery&> onSuccess, engine::Delegate<> onFailure) {
    const auto* const manager = engine::FindComponentOfType<SceneryUpgradeManager>();
    PopupManager* const popups = PopupManager::Instance();
    if (!manager || !manager->m_popup || !popups)
        return onFailure();
    auto& popup = manager->m_popup->InstantiateAs<SceneryUpgradePopup>(popups->GetPopupsContainer());
    popup.SetPriority(popups->GetHighestPriority() + 10);
    popup.Setup(choices, std::move(onSuccess), std::move(onFailure));
    // Activated last, when choices, callbacks and priority are in place.
    popup.GetObject().SetActive(true);
}

void SceneryUpgradeChoiceButton::Describe(engine::Describer<SceneryUpgradeChoiceButton>& type) {
    type.Base<Component>()
        .Field<&SceneryUpgradeChoiceButton::m_image>("m_image")
        .Field<&SceneryUpgradeChoiceButton::m_highlight>("m_highlight")
        .Action("OnSelected", &SceneryUpgradeChoiceButton::OnSelected);
}
void SceneryUpgradeChoiceButton::Setup(SceneryUpgradePopup& popup, const PlayerScenery& choice) {
    // A plain pointer: the button must not be used after the popup is gone. It is created in the
    // popup's own choice area.
    m_popup = &popup;
    m_choice = choice;
    ShowSelected(false);
    const UpgradableScenerySet* const set = UpgradableScenerySet::GetSet(choice.id);
    const UpgradableSceneryItem* const item = set ? set->GetItem(choice.val) : nullptr;
    // The button of an unknown item has no picture, but can still be selected.
    if (!item)
        return;
    // Asked for while the popup is being set up, before the player can pick the item.
    item->ReadAhead();
    if (m_image)
        m_image->SetSprite(item->m_thumbnail);
}
void SceneryUpgradeChoiceButton::OnSelected() {
    m_popup->OnItemSelected(m_choice);
}
void SceneryUpgradeChoiceButton::ShowSelected(bool selected) {
    GeneralHelpers::Enable(m_highlight.Get(), selected);
}

void SceneryUpgradePopup::Describe(engine::Describer<SceneryUpgradePopup>& type) {
    type.Base<Popup>()
        .Field<&SceneryUpgradePopup::m_confirmButton>("m_confirmButton")
        .Field<&SceneryUpgradePopup::m_choiceArea>("m_choiceArea")
        .Field<&SceneryUpgradePopup::m_choiceTemplate>("m_choiceTemplate")
        .Field<&SceneryUpgradePopup::m_narrowPadding>("m_narrowPadding")
        .Field<&SceneryUpgradePopup::m_widePadding>("m_widePadding")
        .Action("OnConfirmButton", &SceneryUpgradePopup::OnConfirmButton)
        .Action("OnCloseButton", &SceneryUpgradePopup::OnCloseButton);
}

void SceneryUpgradePopup::Setup(const std::vector<PlayerScenery>& choices, engine::Delegate<const PlayerScenery&> onSuccess,
                                engine::Delegate<> onFailure) {
    m_onSuccess = std::move(onSuccess);
    m_onFailure = std::move(onFailure);
    const auto addSpace = [this](const engine::Asset<engine::Template>& space) {
        if (space)
            space->Instantiate(m_choiceArea.Get());
    };
    for (const PlayerScenery& choice : choices) {
        // Narrow spaces go between the buttons and the wide one after the last: three choices give
        // two narrow and one wide.
        if (!m_choices.empty())
            addSpace(m_narrowPadding);
        m_choices.push_back(&m_choiceTemplate->InstantiateAs<SceneryUpgradeChoiceButton>(m_choiceArea.Get()));
        m_choices.back()->Setup(*this, choice);
    }
    addSpace(m_widePadding);
    // Stays hidden until a preview has been switched in; ShowConfirmButton brings it.
    GeneralHelpers::EnableObject(m_confirmButton.Get(), false);
    if (UpgradableScenerySet* const first = choices.empty() ? nullptr : UpgradableScenerySet::GetSet(choices.front().id))
        first->LookAt(); // at what is to be changed
    // One such choice is enough. The value is kept in m_params because WhenDestroyed sends the
    // same parameters again, so that characters moved out are brought back.
    m_params.MoveCharactersOffscreen = std::ranges::any_of(choices, MovesCharacters);
    InstantMessageSystem::SendMessage(SceneryDisableFrontEnd::START_KEY, &m_params);
}

void SceneryUpgradePopup::OnItemSelected(const PlayerScenery& choice) {
    // A second tap on the previewed choice would switch to what is there already.
    if (m_isBusy || (m_previewed && m_previewed->id == choice.id && m_previewed->val == choice.val))
        return;
    // The choices may belong to different tasks. Leaving one task puts its own piece back; within
    // the same task the new preview simply replaces the old.
    if (m_previewed && m_previewed->id != choice.id)
        RestoreChoice(m_previewed->id, {});
    m_previewed = choice;
    for (const auto& each : m_choices)
        each->ShowSelected(each->GetChoice().id == choice.id && each->GetChoice().val == choice.val);
    // The button to confirm comes with success; a preview that fails has no callback to show it.
    UpgradableScenerySet::SwitchToItem(choice.id, choice.val, true, Bind<&SceneryUpgradePopup::ShowConfirmButton>(this), {});
}
void SceneryUpgradePopup::ShowConfirmButton() {
    // The preview may arrive after the popup has been closed or confirmed, and then the button
    // must not come back.
    GeneralHelpers::EnableObject(m_confirmButton.Get(), !m_isBusy);
}

// The old piece comes back for a moment, so that the new one arrives with all its glory.
void SceneryUpgradePopup::OnConfirmButton() {
    // The exchange locks the popup and tells whether it was locked before, so a second press does
    // nothing. Without a preview it isn't reached, and the popup stays open to a choice.
    if (!m_previewed || std::exchange(m_isBusy, true))
        return;
    EnableButtons(false);
    RestoreChoice(m_previewed->id, Bind<&SceneryUpgradePopup::PlayUpgrade>(this));
}
void SceneryUpgradePopup::PlayUpgrade() {
    // Given for success and failure alike, or a failed switch would leave the popup locked for
    // good.
    const auto ended = Bind<&SceneryUpgradePopup::UpgradeEnded>(this);
    UpgradableScenerySet::SwitchToItem(m_previewed->id, m_previewed->val, false, ended, ended);
}
void SceneryUpgradePopup::UpgradeEnded() {
    // Set before Close, so that WhenDestroyed neither restores the old piece nor reports a
    // failure. The choice is saved before m_onSuccess, whose receiver can then read it.
    m_succeeded = true;
    UpgradableScenerySet::SaveChoice(m_previewed->id, m_previewed->val);
    m_onSuccess(*m_previewed);
    Close();
}

void SceneryUpgradePopup::OnCloseButton() {
    if (m_isBusy)
        return;
    m_isBusy = true;
    if (!m_previewed)
        return Close();
    // Emptied here, so that WhenDestroyed doesn't restore the piece a second time. The id is kept
    // in a copy, as RestoreChoice still needs it.
    const std::string taskID = std::exchange(m_previewed, std::nullopt)->id;
    MoveCameraBack();
    // The popup closes when the old piece is back.
    RestoreChoice(taskID, Bind<&SceneryUpgradePopup::Close>(this));
}

void SceneryUpgradePopup::WhenDestroyed() {
    InstantMessageSystem::SendMessage(SceneryDisableFrontEnd::END_KEY, &m_params);
    // Whatever ends the popup without an upgrade comes here, be it the close button or its removal
    // from elsewhere. A preview still showing is taken back, and the caller hears of the failure.
    if (!m_succeeded) {
        if (m_previewed)
            RestoreChoice(m_previewed->id, {});
        m_onFailure();
    }
    MoveCameraBack();
    Popup::WhenDestroyed();
}

void SceneryDisableFrontEnd::Describe(engine::Describer<SceneryDisableFrontEnd>& type) {
    type.Base<Component>()
        .Field<&SceneryDisableFrontEnd::m_disableObjects>("m_disableObjects")
        .Field<&SceneryDisableFrontEnd::m_animControl>("m_animControl");
}
void SceneryDisableFrontEnd::WhenStarted() {
    // Heard from the start until destruction, since Show has to follow a Hide.
    InstantMessageSystem::AddListener(START_KEY, Bind<&SceneryDisableFrontEnd::Hide>(this));
    InstantMessageSystem::AddListener(END_KEY, Bind<&SceneryDisableFrontEnd::Show>(this));
}
void SceneryDisableFrontEnd::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(START_KEY, Bind<&SceneryDisableFrontEnd::Hide>(this));
    InstantMessageSystem::RemoveListener(END_KEY, Bind<&SceneryDisableFrontEnd::Show>(this));
}
bool SceneryDisableFrontEnd::Hide(const InstantMessageSystem::Parameters* parameters) {
    // Null or parameters of another type give null: the characters stay, but the objects are
    // hidden all the same.
    const auto* const given = dynamic_cast<const Params*>(parameters);
    if (given && given->MoveCharactersOffscreen && m_animControl)
        m_animControl->SceneryUpgradeMoveOffscreen();
    GeneralHelpers::Enable(m_disableObjects, false);
    return true;
}
bool SceneryDisableFrontEnd::Show(const InstantMessageSystem::Parameters* parameters) {
    const auto* const given = dynamic_cast<const Params*>(parameters);
    // Tests the same flag as Hide, so characters who were never sent away aren't called back.
    if (given && given->MoveCharactersOffscreen && m_animControl)
        m_animControl->SceneryUpgradeMoveOnscreen();
    GeneralHelpers::Enable(m_disableObjects, true);
    return true;
}

} // namespace game
