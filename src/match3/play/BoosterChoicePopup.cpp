/*
 * Runs the choice of boosters before a level, from the offer to the last landing on the board.
 * ShowPopup is the frame of it: it sets up the entries, then waits for ContinueButtonPressed,
 * which spends the ticked boosters and starts their flights. Entries only note the player's
 * choice; stock is taken when the popup is confirmed. Flights and umbrella animations share the
 * count m_pendingBoosters, raised before each flight and lowered at its end, and ShowPopup doesn't
 * finish until it is back at zero.
 */
#include "match3/play/BoosterChoicePopup.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Random.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardSetup.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/rules/BoardProperties.h"
#include "services/AudioHandler.h"
#include "ui/Dimmer.h"
#include "ui/I2Tags.h"

namespace game {

using engine::Bind;

// DoubleUmbrella falls to the default: its list is empty because it changes a rule of the level
// and places no piece. CornerStripe is the one booster that needs two pieces.
std::vector<TileType> BoosterChoicePopup::GetTileTypes(OffBoardBoosterType booster) {
    switch (booster) {
    case OffBoardBoosterType::Row:
        return {TileType::HorizontalLineBomb};
    case OffBoardBoosterType::Column:
        return {TileType::VerticalLineBomb};
    case OffBoardBoosterType::PartyPopper:
        return {TileType::Big2x2Bomb};
    case OffBoardBoosterType::SquareBomb:
        return {TileType::SquareBomb};
    case OffBoardBoosterType::ColourBomb:
        return {TileType::ColourBomb};
    case OffBoardBoosterType::CornerStripe:
        return {TileType::SquareBomb,
                engine::RandomRange(0.f, 1.f) >= 0.5f ? TileType::HorizontalLineBomb : TileType::VerticalLineBomb};
    default:
        return {};
    }
}

void BoosterChoicePopup::Describe(engine::Describer<BoosterChoicePopup>& type) {
    type.Base<Component>()
        .Field<&BoosterChoicePopup::m_boosterManager>("m_boosterManager")
        .Field<&BoosterChoicePopup::m_boardManager>("m_boardManager")
        .Field<&BoosterChoicePopup::m_flyer>("m_flyer")
        .Field<&BoosterChoicePopup::m_referenceBooster>("m_referenceBooster")
        .Field<&BoosterChoicePopup::m_boosterHolder>("m_boosterHolder")
        .Field<&BoosterChoicePopup::m_dimmer>("m_dimmer")
        .Field<&BoosterChoicePopup::m_doubleUmbrellaIntro>("m_doubleUmbrellaIntro")
        .Field<&BoosterChoicePopup::m_doubleUmbrella1>("m_doubleUmbrella1")
        .Field<&BoosterChoicePopup::m_doubleUmbrella2>("m_doubleUmbrella2")
        .Field<&BoosterChoicePopup::m_lockedMessage>("m_lockedMessage")
        .Field<&BoosterChoicePopup::m_lockedMessageText>("m_lockedMessageText")
        .Field<&BoosterChoicePopup::m_continueButton>("m_continueButton")
        .Field<&BoosterChoicePopup::m_animator>("m_animator")
        .Field<&BoosterChoicePopup::m_canvasGroup>("m_canvasGroup")
        .Action("ContinueButtonPressed", &BoosterChoicePopup::ContinueButtonPressed);
}

void BoosterChoicePopup::Hide() {
    GetObject().SetActive(false);
    if (m_dimmer)
        m_dimmer->Fade({}, false);
}

engine::Routine BoosterChoicePopup::ShowPopup() {
    // Lives in the routine's frame, so its destructor runs both at the normal end and when the
    // routine is destroyed halfway. The Ref is tested because the popup itself may be gone by
    // then.
    struct Shown {
        engine::Ref<BoosterChoicePopup> popup;
        ~Shown() {
            if (popup)
                popup->Hide();
        }
    } const untilItEnds{this}; // also when the level begins anew meanwhile
    Setup();
    GetObject().SetActive(true);
    AudioHandler::Play("ui_BRX_popup_open");
    if (m_dimmer)
        m_dimmer->Fade({.blockerActive = true}, false);
    while (!m_closing)
        co_yield engine::NextFrame();
    if (m_dimmer)
        m_dimmer->Fade({}, false);
    // Both must be over: the closing animation, and every landing, since a landing still changes
    // the board. The flights were counted before m_closing was set, so the count can't be read too
    // early.
    while ((m_animator && !m_animator->HasEnded("Popup_Close")) || m_pendingBoosters > 0)
        co_yield engine::NextFrame();
}

void BoosterChoicePopup::Setup() {
    m_closing = false;
    m_pendingBoosters = 0;
    if (m_canvasGroup)
        m_canvasGroup->SetInteractable(true);
    for (const auto& object : {m_doubleUmbrellaIntro, m_doubleUmbrella1, m_doubleUmbrella2, m_lockedMessage})
        GeneralHelpers::Enable(object.Get(), false);
    // They lie there from the start or never come.
    const bool hasBrooches =
        std::ranges::any_of(m_boardManager->GetBoard().Tiles(), [](const Tile* tile) { return tile->Type() == TileType::Fish; });
    // Counts the entries in use, which may be fewer than m_choices holds. Entries are made once
    // and set up again at the next showing. A booster that is passed over leaves no gap: without
    // fish on the board, CornerStripe and ColourBomb take entries 0 and 1 and no third is set up.
    size_t count = 0;
    for (const OffBoardBoosterType type : kOffered) {
        const OffBoardBoosterInfo::BoosterInfo* const booster = m_boosterManager->GetOffBoardBoosterInfo().GetInfo(type);
        if (!booster || (type == OffBoardBoosterType::DoubleUmbrella && !hasBrooches))
            continue;
        if (count == m_choices.size())
            m_choices.push_back(&m_referenceBooster->InstantiateAs<BoosterChoicePopupEntry>(m_boosterHolder.Get()));
        m_choices[count++]->Setup(*this, *booster);
    }
}

void BoosterChoicePopup::ShowLockedMessage(const OffBoardBoosterInfo::BoosterInfo& booster) {
    if (!m_lockedMessage || !m_lockedMessageText)
        return;
    // The variables are set before the text that uses them. The title gets the same angle brackets
    // as the message, so it is passed on as a tag too.
    I2Tags& tags = I2Tags::Of(*m_lockedMessageText);
    tags.SetVariable("LEVEL", std::to_string(booster.m_unlockLevel));
    tags.SetVariable("BOOSTER_NAME", "<" + booster.m_title + ">");
    m_lockedMessageText->SetText("<BOOSTERS_LOCKED>");
    m_lockedMessage->SetActive(true);
}

void BoosterChoicePopup::ContinueButtonPressed() {
    // A second press during the closing animation would spend the boosters again. Setup clears the
    // flag for the next showing.
    if (m_closing)
        return;
    AudioHandler::Play("ui_BRX_button_forward");
    SpawnBoosters();
    if (m_canvasGroup)
        m_canvasGroup->SetInteractable(false);
    if (m_animator)
        m_animator->SetTrigger("close");
    m_closing = true;
}

void BoosterChoicePopup::SpawnBoosters() {
    // One list serves all the boosters, and each piece drawn leaves it, so no two boosters land on
    // the same tile.
    std::vector<Tile*> candidates = BoardSetup::SelectRandomTilesToReceiveBoosters(m_boardManager->GetBoard());
    InstantMessageParameters activated;
    for (const auto& entry : m_choices) {
        if (!entry->IsSelected())
            continue;
        const std::vector<TileType> types = GetTileTypes(entry->BoosterType());
        // Room is checked before Consume, so a booster that doesn't fit costs nothing. With one
        // candidate left, CornerStripe needs two and is skipped, while a ColourBomb after it still
        // fits. DoubleUmbrella needs none and gets through even with an empty list.
        if (candidates.size() < types.size() || !m_boosterManager->Consume(entry->GetInfo().m_inventoryID))
            continue;
        activated.m_boosterTypes.push_back(entry->BoosterType());
        for (const TileType type : types) {
            const size_t drawn = size_t(engine::RandomRange(0, int(candidates.size())));
            // Takes the drawn tile and puts the last one in its place, so that pop_back removes a
            // duplicate. From A, B, C with 0 drawn, A flies and C, B remain.
            FlyBoosterToTile(*entry, *std::exchange(candidates[drawn], candidates.back()), type);
            candidates.pop_back();
        }
        if (entry->BoosterType() == OffBoardBoosterType::DoubleUmbrella) {
            PlayDoubleUmbrellaIntro(*entry);
            m_boardManager->DoubleUmbrella();
        }
    }
    if (!activated.m_boosterTypes.empty())
        InstantMessageSystem::SendMessage(BOOSTERCHOICE_ACTIVATION_MESSAGE, &activated);
}

void BoosterChoicePopup::FlyBoosterToTile(const BoosterChoicePopupEntry& entry, Tile& tile, TileType type) {
    // Must come before Fly, which may call BoosterLanded at once, for example when there is no
    // view to give a target.
    ++m_pendingBoosters;
    const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(type);
    // Sprites count from 0 and coloured tiles from 1, so colour 1 shows sprite 0. The source gets
    // its picture before the flight begins; the two flights of a CornerStripe share one source and
    // set it in turn.
    entry.FlyerSource().SetSprite(properties ? properties->GetSprite(int(tile.Colour()) - 1) : nullptr);
    const auto view = m_boardManager->GetBoardView();
    ObjectFlyer::Fly(
        m_flyer.Get(), &entry.FlyerSource().GetRect(), view ? view->GetRectOf(tile) : nullptr,
        Bind<&BoosterChoicePopup::BoosterLanded>(this, Landing{int16_t(tile.X()), int16_t(tile.Y()), type, tile.Colour()}));
}

void BoosterChoicePopup::BoosterLanded(Landing landing) {
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_tileGet");
    // The tile is converted before the count goes down, so the board is complete when ShowPopup
    // ends.
    m_boardManager->ConvertTileType(landing.x, landing.y, landing.type, landing.colour);
    --m_pendingBoosters;
}

void BoosterChoicePopup::PlayDoubleUmbrellaIntro(const BoosterChoicePopupEntry& entry) {
    if (!m_doubleUmbrellaIntro)
        return;
    m_doubleUmbrellaIntro->SetActive(true);
    const TileProperties* const fish = BoardProperties::ReferenceTiles->GetProperties(TileType::Fish);
    entry.FlyerSource().SetSprite(fish ? fish->GetSprite(0) : nullptr);
    for (const auto& umbrella : {m_doubleUmbrella1, m_doubleUmbrella2}) {
        if (!umbrella)
            continue;
        // One count covers both the flight and the animation after it. UmbrellaLanded therefore
        // leaves it alone, and DoubleUmbrellaIntroDone lowers it.
        ++m_pendingBoosters;
        ObjectFlyer::Fly(m_flyer.Get(), &entry.FlyerSource().GetRect(), umbrella->FindRect(),
                         Bind<&BoosterChoicePopup::UmbrellaLanded>(this, umbrella));
    }
}

// Showing the umbrella lets its animation play, whose last step comes back through
// DoubleUmbrellaAnimCallback.
void BoosterChoicePopup::UmbrellaLanded(engine::Ref<engine::SceneObject> umbrella) {
    umbrella->SetActive(true);
}

// Must be called exactly once for each umbrella that was sent off, or the count that ShowPopup
// waits on goes wrong.
void BoosterChoicePopup::DoubleUmbrellaIntroDone(engine::SceneObject& umbrella) {
    umbrella.SetActive(false);
    --m_pendingBoosters;
}

void BoosterChoicePopupEntry::Describe(engine::Describer<BoosterChoicePopupEntry>& type) {
    type.Base<Component>()
        .Field<&BoosterChoicePopupEntry::m_boosterImage>("m_boosterImage")
        .Field<&BoosterChoicePopupEntry::m_flyerSource>("m_flyerSource")
        .Field<&BoosterChoicePopupEntry::m_highlight>("m_highlight")
        .Field<&BoosterChoicePopupEntry::m_plus>("m_plus")
        .Field<&BoosterChoicePopupEntry::m_tick>("m_tick")
        .Field<&BoosterChoicePopupEntry::m_counter>("m_counter")
        .Field<&BoosterChoicePopupEntry::m_counterNumber>("m_counterNumber")
        .Field<&BoosterChoicePopupEntry::m_lockedMaterial>("m_lockedMaterial")
        .Action("Selected", &BoosterChoicePopupEntry::Selected);
}

void BoosterChoicePopupEntry::Setup(BoosterChoicePopup& popup, const OffBoardBoosterInfo::BoosterInfo& booster) {
    m_popup = &popup;
    // Only the address is kept, so the booster's info must outlive the entry.
    m_booster = &booster;
    m_isSelected = false;
    m_locked = !OffBoardBoosterManager::IsUnlocked(booster);
    if (m_boosterImage) {
        m_boosterImage->SetSprite(booster.m_sprite);
        // The null also removes a locked material left by an earlier set-up of the same entry.
        m_boosterImage->SetMaterial(m_locked ? m_lockedMaterial : nullptr);
    }
    ShowSelection();
}

void BoosterChoicePopupEntry::Selected() {
    AudioHandler::Play("ui_BRX_button_generic");
    if (m_locked)
        return m_popup->ShowLockedMessage(*m_booster);
    // Stock matters only for setting the tick. One that is already set can be taken back even at a
    // count of zero, and doing so costs nothing, as nothing has been consumed yet.
    if (!m_isSelected && OffBoardBoosterManager::GetCount(*m_booster) <= 0) {
        OffBoardBoosterManager::Purchase(*m_booster, Bind<&BoosterChoicePopupEntry::Bought>(this));
        return;
    }
    m_isSelected = !m_isSelected;
    ShowSelection();
}

// A purchase that fails or is called off leaves the entry as it was. A successful one ticks it
// straight away, without a second press.
void BoosterChoicePopupEntry::Bought(PurchaseResult result) {
    if (result != PurchaseResult::Success)
        return;
    m_isSelected = true;
    ShowSelection();
}

// Passes over both the lock and the stock, but SpawnBoosters still has to get the booster from
// Consume.
void BoosterChoicePopupEntry::MarkSelected() {
    m_isSelected = true;
    ShowSelection();
}

void BoosterChoicePopupEntry::ShowSelection() {
    const int64_t count = OffBoardBoosterManager::GetCount(*m_booster);
    // Exactly one of tick, plus and counter is on. Unticked with a count of 3 shows the counter,
    // with 0 the plus; a locked booster with 0 shows the counter, since it can't be bought.
    const bool canBuy = count <= 0 && !m_locked;
    GeneralHelpers::Enable(m_highlight.Get(), m_isSelected);
    GeneralHelpers::Enable(m_tick.Get(), m_isSelected);
    GeneralHelpers::Enable(m_plus.Get(), !m_isSelected && canBuy);
    GeneralHelpers::Enable(m_counter.Get(), !m_isSelected && !canBuy);
    if (m_counterNumber)
        m_counterNumber->SetText(std::to_string(count));
}

void DoubleUmbrellaAnimCallback::Describe(engine::Describer<DoubleUmbrellaAnimCallback>& type) {
    type.Base<Component>().Field<&DoubleUmbrellaAnimCallback::m_popup>("m_popup").Action(
        "AnimCallback", &DoubleUmbrellaAnimCallback::AnimCallback);
}
// Hands over the object it sits on, which is how the popup knows which umbrella to hide.
void DoubleUmbrellaAnimCallback::AnimCallback() {
    if (m_popup)
        m_popup->DoubleUmbrellaIntroDone(GetObject());
}

} // namespace game
