/*
 * Plays the opening of a prize box as a chain of routines. SetupGacha clears the last opening,
 * turns the items into an ordered list of reveals and starts RevealItems, which waits for a tap,
 * opens the box and then shows the reveals one by one. TapToSkip steers that running routine from
 * outside through shared members: m_boxOpen ends the wait for the box, while m_isHurried and
 * m_waitTime shorten what follows. At the end the buttons appear, and either DoubleRewards raises
 * the amounts or Close hides the last reveal and tells GachaController that the player leaves. The
 * two small components after it drive a box's animator and switch the surroundings off and on by
 * message.
 */
#include "rewards/gacha/GachaFlow.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaCoinSwarm.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaReveals.h"
#include "services/AdvertManager.h"
#include "services/AudioHandler.h"
#include "ui/PopupManager.h"
#include "ui/TutorialServices.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace game {

using engine::Bind;
using engine::Clock;
using engine::Ref;
using engine::Vector2;

namespace {

constexpr const char* kLoopSound = "ui_BRX_giftBox_loop";
constexpr float kLoopFade = 0.5f;
// A player who taps within half a second never hears the loop.
constexpr double kLoopDelay = 0.5;
constexpr double kDoublingStep = 0.2;

void StopLoopSound() {
    if (AudioHandler* const audio = AudioHandler::Instance())
        audio->StopAudio(kLoopSound, kLoopFade);
}

} // namespace

void GachaFlow::CardFlight::Describe(engine::Describer<CardFlight>& type) {
    type.Field<&CardFlight::m_duration>("m_duration")
        .Field<&CardFlight::m_slamAudioTime>("m_slamAudioTime")
        .Field<&CardFlight::m_completionCurve>("m_completionCurve")
        .Field<&CardFlight::m_scaleCurve>("m_scaleCurve");
}

// Registers by name what can be set from outside and the two methods that can be called by name.
// The state of a running opening, such as m_boxOpen or m_gachaCards, is left out.
void GachaFlow::Describe(engine::Describer<GachaFlow>& type) {
    type.Base<Component>()
        .Field<&GachaFlow::m_openTimeDelay>("m_openTimeDelay")
        .Field<&GachaFlow::m_cardInitialDelay>("m_cardInitialDelay")
        .Field<&GachaFlow::m_cardIntervalDelay>("m_cardIntervalDelay")
        .Field<&GachaFlow::m_duplicateExplodeDelay>("m_duplicateExplodeDelay")
        .Field<&GachaFlow::m_animationSpeedUpScale>("m_animationSpeedUpScale")
        .Field<&GachaFlow::m_fingerPointerDelay>("m_fingerPointerDelay")
        .Field<&GachaFlow::m_leaveTime>("m_leaveTime")
        .Field<&GachaFlow::m_leaveAnimator>("m_leaveAnimator")
        .Field<&GachaFlow::m_gachaBox>("m_gachaBox")
        .Field<&GachaFlow::m_gachaChests>("m_gachaChests")
        .Field<&GachaFlow::m_gachaDressVfx>("m_gachaDressVfx")
        .Field<&GachaFlow::m_gachaChestVfx>("m_gachaChestVfx")
        .Field<&GachaFlow::m_cardTemplate>("m_cardTemplate")
        .Field<&GachaFlow::m_gachaItemOutfit>("m_gachaItemOutfit")
        .Field<&GachaFlow::m_cardFlight>("m_cardFlight")
        .Field<&GachaFlow::m_doneButton>("m_doneButton")
        .Field<&GachaFlow::m_watchAdButton>("m_watchAdButton")
        .Field<&GachaFlow::m_continueButton>("m_continueButton")
        .Field<&GachaFlow::m_coinsRoot>("m_coinsRoot")
        .Field<&GachaFlow::m_coinsItem>("m_coinsItem")
        .Field<&GachaFlow::m_dupeBanner>("m_dupeBanner")
        .Field<&GachaFlow::m_dupeCoinsAppearObject>("m_dupeCoinsAppearObject")
        .Field<&GachaFlow::m_dressRoot>("m_dressRoot")
        .Field<&GachaFlow::m_dressCustomiser>("m_dressCustomiser")
        .Field<&GachaFlow::m_fingerPointerTarget>("m_fingerPointerTarget")
        .Field<&GachaFlow::m_gachaPopup>("m_gachaPopup")
        .Field<&GachaFlow::m_rewardSprites>("m_rewardSprites")
        .Action("TapToSkip", &GachaFlow::TapToSkip)
        .Action("CloseButtonPressed", &GachaFlow::CloseButtonPressed)
        .NeedsRect();
}

void GachaFlow::WhenCreated() {
    // TapToSkip sets m_cardIntervalDelay to 0, so the configured value is kept here for
    // ResetTimers to bring back.
    m_initialCardIntervalDelay = m_cardIntervalDelay;
    if (m_continueButton)
        m_continueButton->OnClick().Add(Bind<&GachaFlow::CloseButtonPressed>(this));
}

// Goes through the whole map even after a match, because the other objects must be switched off.
// With no entry for the type everything ends up off and the result is null.
engine::SceneObject* GachaFlow::ShowOnly(const BoxObjects& objects, BoxType type) {
    engine::SceneObject* shown = nullptr;
    for (const auto& [key, object] : objects) {
        GeneralHelpers::Enable(object.Get(), key == type);
        if (key == type)
            shown = object.Get();
    }
    return shown;
}

// A mystery box opens like one of the best thing inside.
GachaFlow::BoxType GachaFlow::GetEffectType(const std::vector<GachaCard::Item>& items, BoxType boxType) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // Only a mystery box takes its effect from its contents; the other types keep their own.
    if (boxType != BoxType::Mystery || !catalogue)
        return boxType;
    std::optional<CatalogueItem::Tier> best;
    // A duplicate has already become coins, so m_itemID no longer tells its tier; m_convertedFrom
    // does. Items that the catalogue does not know are passed over.
    for (const GachaCard::Item& item : items)
        if (const CatalogueItem* const found = catalogue->GetCatalogueManager().m_catalogueData.Find(
                item.m_convertedFrom.empty() ? item.m_itemID : item.m_convertedFrom))
            best = std::max(best.value_or(found->m_tier), found->m_tier);
    // The tier's number is used directly as a box type, so the two enums must stay in step: a best
    // tier of value 2 gives the box type of value 2. With nothing found the box stays a mystery.
    return best ? BoxType(int(*best)) : boxType;
}

// The order matters. The box is chosen first, because ResetGacha sets the speed of m_boxAnimation.
// The old routines stop before ClearCards destroys the objects they work on, and the new reveals
// are added only once the lists are empty.
void GachaFlow::SetupGacha(const std::vector<GachaCard::Item>& items, bool canWatchAd, BoxType boxType) {
    if (const engine::SceneObject* const box = ShowOnly(m_gachaChests, boxType))
        m_boxAnimation = box->GetComponentInChildren<GachaAnimEvents>(true);
    ShowOnly(m_gachaDressVfx, boxType);
    if (const engine::SceneObject* const effect = ShowOnly(m_gachaChestVfx, GetEffectType(items, boxType)))
        m_effectAnimator = effect->GetComponent<engine::Animator>();
    StopAllRoutines();
    ClearCards();
    ResetGacha();
    AddReveals(items);
    StartRoutine(RevealItems(canWatchAd));
}

// Destroys what was instantiated for the last opening. m_coinsItem is not in m_tempObjects, so it
// outlives this and is used again. The lists and m_itemToHide must be emptied too, or they would
// still refer to destroyed objects.
void GachaFlow::ClearCards() {
    for (const Ref<engine::SceneObject>& object : m_tempObjects)
        if (object)
            engine::Destroy(object.Get());
    m_tempObjects.clear();
    m_gachaCards.clear();
    m_gachaItems.clear();
    m_itemToHide = nullptr;
}

// Brings buttons, coins, dancer and flags back to the state before the first tap. It is also what
// clears m_isClosing, without which the next opening could not be closed.
void GachaFlow::ResetGacha() {
    GeneralHelpers::Enable(m_doneButton.Get(), false);
    GeneralHelpers::Enable(m_watchAdButton.Get(), false);
    GeneralHelpers::EnableObject(m_coinsRoot.Get(), false);
    GeneralHelpers::EnableObject(m_coinsItem.Get(), false);
    GeneralHelpers::Enable(m_dupeCoinsAppearObject.Get(), false);
    Hide3DOutfit();
    m_boxOpen = m_isClosing = m_isHurried = false;
    m_skippable = true;
    ResetTimers();
}
// Undoes what a hurrying tap changed: the pause between reveals and the speed of the box. Runs
// both before an opening and after its last reveal.
void GachaFlow::ResetTimers() {
    m_cardIntervalDelay = m_initialCardIntervalDelay;
    if (m_boxAnimation)
        m_boxAnimation->ResetAnimationSpeed();
}

// The dancer shows what fits her.
bool GachaFlow::CanShowOutfit(const std::string& itemID) const {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // AddReveals relies on this test when it instantiates m_gachaItemOutfit. An outfit that fails
    // here is not lost: it comes as an ordinary card.
    if (!m_dressRoot || !m_dressCustomiser || !m_gachaItemOutfit || !catalogue)
        return false;
    const CatalogueItem* const item = catalogue->GetCatalogueManager().m_catalogueData.Find(itemID);
    return item && item->m_femaleItem == m_dressCustomiser->IsFemale();
}

// First the coins, then outfits and duplicates, then the other cards.
void GachaFlow::AddReveals(const std::vector<GachaCard::Item>& items) {
    int coins = 0;
    // Inserting at the front turns the order of outfits and duplicates around. For outfit A, shoes
    // B, outfit C and 50 coins the list becomes coins, C, A, B, if the dancer can show both
    // outfits.
    const auto addFirst = [&](Ref<GachaItem> reveal) { m_gachaItems.insert(m_gachaItems.begin(), reveal); };
    for (const GachaCard::Item& item : items) {
        // Without m_coinsItem, coins are treated like other items and get a card.
        const bool areCoins = m_coinsItem && item.m_itemID == PlayerProfile::ms_SoftCurrencyID;
        if (areCoins && item.m_convertedFrom.empty()) {
            // Plain coins are added up into one reveal: lines of 50 and 30 show as 80.
            coins += item.m_amount;
        } else if (areCoins) {
            // A duplicate's card is left out of m_gachaCards, so it takes no place in the grid and
            // is not doubled later. Laid out alone, it gets the middle of the area.
            GachaCard& card = AddCard(item);
            SetCardPositions({&card});
            addFirst(Ref(&card));
        } else if (item.m_type == GachaCard::Type::Outfit && CanShowOutfit(item.m_itemID)) {
            engine::SceneObject& object = m_gachaItemOutfit->Instantiate(&GetObject());
            m_tempObjects.emplace_back(&object);
            auto& outfit = *object.GetComponent<GachaItemOutfit>();
            outfit.Setup(*this, item.m_itemID);
            addFirst(Ref(&outfit));
        } else {
            GachaCard& card = AddCard(item);
            m_gachaCards.emplace_back(&card);
            m_gachaItems.emplace_back(Ref(&card));
        }
    }
    if (coins > 0) {
        // The coins start 0.4 of the height below this object's origin. The point is turned into
        // world space, as ExplodeIntoCurrency passes a world position to the same method.
        m_coinsItem->Setup(*this, coins, false, GetTransform().TransformPoint({0, -0.4f * GetRect().GetHeight(), 0}),
                           m_coinsRoot.Get());
        // Added after the loop, so the coins land in front of everything else.
        addFirst(m_coinsItem);
    }
    // Waits until all grid cards are known, since their number decides rows and scale.
    SetCardPositions(m_gachaCards);
}

// Makes a card and files it for ClearCards, but leaves its place and its turn to the caller. The
// template must carry a GachaCard, as the component is used without a test.
GachaCard& GachaFlow::AddCard(const GachaCard::Item& item) {
    engine::SceneObject& object = m_cardTemplate->Instantiate(&GetObject());
    m_tempObjects.emplace_back(&object);
    auto& card = *object.GetComponent<GachaCard>();
    // Both anchors in the lower left corner, because SetCardPositions counts its positions from
    // there.
    card.GetRect().SetAnchorMin({0, 0});
    card.GetRect().SetAnchorMax({0, 0});
    card.Setup(*this, item);
    object.SetActive(false);
    return card;
}

// In rows over the whole rectangle. A few are larger, many smaller.
void GachaFlow::SetCardPositions(const std::vector<Ref<GachaCard>>& cards) {
    if (cards.empty())
        return;
    constexpr float kRoom = 1.08f; // around a card
    constexpr float kLargest = 1.45f;
    constexpr float kFan = 14; // degrees from one end of a row to the other
    const Vector2 area = GetRect().GetSize();
    const Vector2 card = cards.front()->GetRect().GetSize() * kRoom;
    // kRoom is in both parts of the division and cancels out, so this counts bare card widths:
    // 1000 across with cards of 180 gives 5. The room is won back by the scale below. At least 1,
    // so that a very narrow area does not lead to a division by zero.
    const size_t perRow = std::max<size_t>(1, size_t(area.x * kRoom / card.x));
    // Rounded up: 7 cards at 5 in a row need 2 rows.
    const size_t rows = (cards.size() + perRow - 1) / perRow;
    const float margin = rows == 1 ? 0 : 0.25f; // of a row, at the top
    // The margin counts as part of a row. With a height of 900 and 2 rows this is 900 / 2.25 =
    // 400, which puts the centres at 600 and 200.
    const float height = area.y / (float(rows) + margin);
    for (size_t i = 0; i < cards.size(); ++i) {
        const size_t row = i / perRow;
        // The last row may be shorter, and its cards then spread over the full width.
        const size_t inThisRow = std::min(perRow, cards.size() - row * perRow);
        // The middle of the card's own slot: two cards in a row sit at 0.25 and 0.75.
        const float part = (float(i % perRow) + 0.5f) / float(inThisRow); // of the way along the row
        const Vector2 end(area.x * part, area.y - height * (float(row) + margin + 0.5f));
        // The largest scale that fits the slot in both directions, up to kLargest. A short last
        // row has wider slots, so its cards may come out larger than those above.
        const float scale = std::min({kLargest, area.x / float(inThisRow) / card.x, height / card.y});
        // Every card starts from the middle of the bottom edge. The tilt is 0 in the middle of a
        // row; two cards get 3.5 and -3.5 degrees.
        cards[i]->SetTarget({area.x * 0.5f, 0}, end, scale, kFan * (0.5f - part));
    }
}

engine::Routine GachaFlow::RevealItems(bool canWatchAd) {
    AudioHandler::Play("ui_BRX_giftBox_fly");
    for (const Ref<GachaItem>& item : std::views::reverse(m_gachaItems))
        item->Box_PreShow(); // there is one dancer: she is to wear what comes first
    co_yield WaitForOpening();
    co_yield WaitForSecondsOrTap(m_cardInitialDelay);
    // The grid cards are the tail of m_gachaItems, in the same order as in m_gachaCards. With 4
    // reveals and 1 grid card this is 3. AddReveals must keep it so, or ThrowCards would start at
    // the wrong card.
    const size_t firstCard = m_gachaItems.size() - m_gachaCards.size();
    for (size_t i = 0; i < m_gachaItems.size(); ++i) {
        // Coins, outfits and duplicates still come one at a time for a player in a hurry; only the
        // grid cards are thrown together.
        if (m_isHurried && i >= firstCard) {
            co_yield ThrowCards(i - firstCard);
            break;
        }
        AudioHandler::Play("ui_BRX_gacha_prize_fly");
        m_itemToHide = m_gachaItems[i];
        co_yield m_itemToHide->Box_Show();
        // The last reveal is not hidden here. It stays in m_itemToHide until Close takes it away.
        if (i + 1 < m_gachaItems.size()) {
            co_yield m_itemToHide->Box_Hide();
            m_itemToHide = nullptr;
        }
        co_yield WaitForSecondsOrTap(m_cardIntervalDelay);
    }
    // From here on a tap no longer hurries anything but goes on to the continue button.
    m_skippable = m_isHurried = false;
    ResetTimers();
    GeneralHelpers::Enable(m_doneButton.Get(), true);
    // Whether an advert is ready is asked only now, after the reveals, and not again during this
    // opening.
    GeneralHelpers::Enable(m_watchAdButton.Get(), canWatchAd && Match3Settings::Instance().AllowAdForDoubleGacha &&
                                                      AdvertManager::IsAdvertReady(AdPlacementType::DoubleGachaRewards));
}

// All that are left, one right after the other.
engine::Routine GachaFlow::ThrowCards(size_t first) {
    constexpr float kBetween = 0.05f;
    for (; first < m_gachaCards.size(); ++first) {
        AudioHandler::Play("ui_BRX_gacha_prize_fly");
        // Started without waiting for its end, so the flights overlap.
        StartRoutine(m_gachaCards[first]->Box_Show());
        co_yield engine::Seconds(kBetween);
    }
    // Lets the last card land before RevealItems shows the buttons. Four cards with a flight of
    // 0.45 take about 0.2 + 0.45 = 0.65 seconds.
    co_yield engine::Seconds(m_cardFlight.m_duration);
}

// False while something lies in front of the box.
bool GachaFlow::PointAtBox() const {
    return m_fingerPointerTarget && !PopupManager::IsAnyOpen() && TutorialServices::Get().PointAt(*m_fingerPointerTarget);
}

// Looks at m_boxOpen once a frame until TapToSkip sets it, then plays the opening of the box and
// its effect in the order that m_openTimeDelay asks for.
engine::Routine GachaFlow::WaitForOpening() {
    const double start = Clock::GetRealTime();
    bool isPointing = false;
    bool isHeard = false;
    while (!m_boxOpen) {
        const double waited = Clock::GetRealTime() - start;
        // PointAtBox may refuse, for instance under a popup, and is then asked again in the next
        // frame until it succeeds.
        if (!isPointing && m_fingerPointerDelay > 0 && waited > m_fingerPointerDelay)
            isPointing = PointAtBox();
        if (!isHeard && waited > kLoopDelay) {
            AudioHandler::Play(kLoopSound);
            isHeard = true;
        }
        co_yield engine::NextFrame();
    }
    // Takes the finger down only if this wait has put it up.
    if (isPointing)
        TutorialServices::Get().StopPointing();
    StopLoopSound();
    AudioHandler::Play("ui_BRX_giftBox_open");
    const auto playEffect = [this] {
        if (m_effectAnimator)
            m_effectAnimator->Play("Open");
    };
    // The sign chooses what goes first: 0.3 plays the effect and the box 0.3 seconds later, -0.3
    // the box and then the effect. Zero takes this first branch.
    if (m_openTimeDelay >= 0) {
        playEffect();
        co_yield engine::Seconds(m_openTimeDelay);
    }
    if (engine::Animator* const box = m_boxAnimation ? m_boxAnimation->GetAnimator() : nullptr)
        box->Play("open_continue");
    if (m_openTimeDelay < 0) {
        co_yield engine::Seconds(-m_openTimeDelay);
        playEffect();
    }
}

engine::Routine GachaFlow::WaitForSecondsOrTap(float seconds) {
    constexpr float kGlance = 0.25f;
    // The time left is a member so that TapToSkip can end a running wait by setting it to 0. For a
    // hurried player 0.5 becomes 0.25, while a wait of 0.1 stays as it is. Zero does not wait even
    // one frame.
    for (m_waitTime = m_isHurried ? std::min(seconds, kGlance) : seconds; m_waitTime > 0; m_waitTime -= Clock::GetDeltaTime())
        co_yield engine::NextFrame();
}

// One tap does one thing, chosen by how far the opening has come. A further tap while the rest is
// still coming finds m_skippable false and does nothing unless the continue button is active.
void GachaFlow::TapToSkip() {
    if (!m_boxOpen) {
        m_boxOpen = true;
    } else if (m_skippable) {
        m_skippable = false;
        m_isHurried = true;
        // Ends the present wait and removes the pauses between the reveals that follow.
        // RevealItems reads m_isHurried itself when it reaches the next one.
        m_waitTime = m_cardIntervalDelay = 0;
        if (m_boxAnimation)
            m_boxAnimation->SetAnimationSpeed(m_animationSpeedUpScale);
    } else if (m_continueButton && m_continueButton->GetObject().IsActiveInHierarchy()) {
        CloseButtonPressed();
    }
}

void GachaFlow::CloseButtonPressed() {
    // The button and a tap on the screen can both arrive here, so only the first call starts
    // Close. The flag holds until the next SetupGacha.
    if (!std::exchange(m_isClosing, true))
        StartRoutine(Close());
}

engine::Routine GachaFlow::Close() {
    StopLoopSound();
    // Empty if the cards were thrown together, since the reveal before them was already hidden.
    if (m_itemToHide)
        co_yield m_itemToHide->Box_Hide();
    m_itemToHide = nullptr;
    if (m_leaveAnimator) {
        m_leaveAnimator->SetTrigger("leave");
        co_yield engine::Seconds(m_leaveTime);
    }
    if (GachaController* const controller = GachaController::Instance())
        controller->FinishGacha();
    for (const Ref<GachaCard>& card : m_gachaCards)
        card->FlyHome();
    GeneralHelpers::Enable(m_gachaPopup.Get(), false);
}

// Both buttons go away first, so that the player can neither leave nor ask for another advert
// meanwhile. Only the done button returns, which leaves one doubling for an opening.
void GachaFlow::DoubleRewards() {
    GeneralHelpers::Enable(m_watchAdButton.Get(), false);
    GeneralHelpers::Enable(m_doneButton.Get(), false);
    StartRoutine(ShowDoubledCards());
}

engine::Routine GachaFlow::ShowDoubledCards() {
    co_yield engine::Seconds(kDoublingStep);
    // Only the cards of the grid; those of duplicates are not in this list.
    for (const Ref<GachaCard>& card : m_gachaCards)
        card->AnimateDoubleReward();
    co_yield engine::Seconds(kDoublingStep);
    for (const Ref<GachaCard>& card : m_gachaCards)
        card->ShowDoubleAmount();
    if (m_coinsItem)
        m_coinsItem->DoubleReward();
    co_yield engine::Seconds(kDoublingStep);
    GeneralHelpers::Enable(m_doneButton.Get(), true);
}

void GachaFlow::DuplicateBanner() {
    GeneralHelpers::EnableObject(m_dupeBanner.Get(), true);
}

// Both arguments are taken by value, because a routine goes on after the call that began it and
// must hold its own copies.
engine::Routine GachaFlow::ExplodeIntoCurrency(Ref<engine::SceneObject> card, GachaCard::Item item) {
    // A card for anything but coins has nothing to burst into and ends at once.
    if (!m_coinsItem || item.m_itemID != PlayerProfile::ms_SoftCurrencyID)
        co_return;
    co_yield WaitForSecondsOrTap(m_duplicateExplodeDelay);
    const engine::Vector3 place = card->GetTransform().GetPosition();
    // The one m_coinsItem serves the plain coins and every duplicate, so amount and place are set
    // anew each time, from where the card is after the wait.
    m_coinsItem->Setup(*this, item.m_amount, true, place, m_coinsRoot.Get());
    card->SetActive(false);
    if (m_dupeCoinsAppearObject) {
        m_dupeCoinsAppearObject->SetActive(false); // it begins anew for the next one
        m_dupeCoinsAppearObject->GetTransform().SetPosition(place);
        m_dupeCoinsAppearObject->SetActive(true);
    }
    AudioHandler::Play("ui_BRX_gacha_prize_fly");
    co_yield m_coinsItem->Box_Show();
}

// Keeps the dancer hidden while her clothes change, so that she is not seen in the old ones. If
// Configure3DOutfit was called earlier with the same id, the change may be over already and she
// appears without delay.
engine::Routine GachaFlow::Enable3DOutfit(std::string itemID) {
    Hide3DOutfit();
    Configure3DOutfit(itemID);
    const Ref<CharacterCostumeSwapper> swapper = m_dressCustomiser ? m_dressCustomiser->GetCostumeSwapper() : nullptr;
    while (swapper && swapper->IsSwapping())
        co_yield engine::NextFrame();
    GeneralHelpers::Enable(m_dressRoot.Get(), true);
}

void GachaFlow::Configure3DOutfit(const std::string& itemID) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // An id that is already set is not put on again, so calling this twice costs nothing.
    if (!m_dressCustomiser || !catalogue || itemID == m_current3DOutfit)
        return;
    m_current3DOutfit = itemID;
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    const auto own = heroine ? heroine->GetPlayerCostume() : nullptr;
    // Works on a copy of what the heroine wears, so that trying on the prize does not alter the
    // player's own costume. Without a heroine it begins with an empty one.
    const auto costume = own ? std::make_shared<CharacterCustomisation::CharacterCostume>(*own)
                             : std::make_shared<CharacterCustomisation::CharacterCostume>();
    costume->Equip(catalogue->GetCatalogueManager().m_catalogueData.Find(itemID));
    m_dressCustomiser->SetRendererCostume(costume, false);
}

void GachaFlow::Hide3DOutfit() {
    GeneralHelpers::Enable(m_dressRoot.Get(), false);
}

void GachaAnimEvents::Describe(engine::Describer<GachaAnimEvents>& type) {
    type.Base<Component>()
        .Field<&GachaAnimEvents::m_vfx>("m_vfx")
        .Action("EnableVFX", &GachaAnimEvents::EnableVFX)
        .Action("SetAnimationSpeed", &GachaAnimEvents::SetAnimationSpeed)
        .Action("ResetAnimationSpeed", &GachaAnimEvents::ResetAnimationSpeed);
}

// The animator is looked for upwards from this component and may be missing, so callers test for
// null.
engine::Animator* GachaAnimEvents::GetAnimator() const {
    return GetComponentInParent<engine::Animator>();
}
void GachaAnimEvents::EnableVFX(int index) {
    // The index comes from outside by way of the EnableVFX action; one out of range is ignored.
    // Nothing in this class switches the effect off again.
    if (index >= 0 && size_t(index) < m_vfx.size())
        GeneralHelpers::Enable(m_vfx[size_t(index)].Get(), true);
}
void GachaAnimEvents::SetAnimationSpeed(float speed) {
    if (engine::Animator* const animator = GetAnimator())
        animator->SetSpeed(speed);
}

void GachaDisableFrontEnd::Describe(engine::Describer<GachaDisableFrontEnd>& type) {
    type.Base<Component>().Field<&GachaDisableFrontEnd::m_disableObjects>("m_disableObjects");
}
void GachaDisableFrontEnd::WhenStarted() {
    InstantMessageSystem::AddListener(START_KEY, Bind<&GachaDisableFrontEnd::Hide>(this));
    InstantMessageSystem::AddListener(END_KEY, Bind<&GachaDisableFrontEnd::ShowAgain>(this));
}
// Takes away the same two pairs of key and method that WhenStarted added. Left in place, they
// would let a message call a destroyed component.
void GachaDisableFrontEnd::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(START_KEY, Bind<&GachaDisableFrontEnd::Hide>(this));
    InstantMessageSystem::RemoveListener(END_KEY, Bind<&GachaDisableFrontEnd::ShowAgain>(this));
}
bool GachaDisableFrontEnd::Show(bool show) {
    GeneralHelpers::Enable(m_disableObjects, show);
    // Hide and ShowAgain hand this on as their result, which is true whatever was switched.
    return true;
}

} // namespace game
