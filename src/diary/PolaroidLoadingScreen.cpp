/*
 * Deals random photos and tints to a set of cards, lets an animation bring them in and holds the
 * loading screen until that is over. Show fills the cards, switches the object on and waits; Hide
 * triggers the way out and waits again. Both loops watch m_visible, which the animation's events
 * set and clear, and also stop when the animator reports the end of its state. EachFrame keeps
 * cards without a picture switched off in the meantime.
 */
#include "diary/PolaroidLoadingScreen.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/core/Random.h"
#include "engine/display/AtlasPage.h"
#include "engine/display/Window.h"
#include "fashion/CatalogueHandler.h"
#include "framework/GeneralHelpers.h"
#include "framework/MiscUtil.h"
#include "services/AudioHandler.h"

#include <algorithm>

namespace game {

void Polaroid::Describe(engine::Describer<Polaroid>& type) {
    type.Base<Component>().Field<&Polaroid::m_image>("m_image").Field<&Polaroid::m_text>("m_text");
}

void Polaroid::Setup(const DiaryPolaroid& photo, const engine::Colour& colour) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (m_image && catalogue) {
        m_image->SetSprite(catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(photo.Image));
        m_image->SetColour(colour);
    }
    // Only a text without an opening bracket is wrapped, so one that is stored with brackets does
    // not get them twice. An empty one stays empty instead of becoming a bare pair of brackets.
    if (m_text)
        m_text->SetText(photo.Text.empty() || photo.Text.starts_with('<') ? photo.Text : "<" + photo.Text + ">");
}

bool Polaroid::HasPicture() const {
    const engine::Sprite* const picture = m_image ? m_image->GetSprite().Get() : nullptr;
    // With no window open, or a hidden one, the sprite alone is enough and its atlas page is not
    // asked for.
    return picture &&
           (!engine::Window::IsOpen() || engine::Window::IsHidden() || engine::AtlasPage::Expect(picture->texture.Get()));
}

void PolaroidLoadingScreen::Describe(engine::Describer<PolaroidLoadingScreen>& type) {
    type.Base<LoadingScreenController>()
        .Field<&PolaroidLoadingScreen::m_loadingInfo>("m_loadingInfo")
        .Field<&PolaroidLoadingScreen::m_polaroids>("m_polaroids")
        .Field<&PolaroidLoadingScreen::m_colours>("m_colours")
        .Field<&PolaroidLoadingScreen::m_appearAudio>("m_appearAudio")
        .Field<&PolaroidLoadingScreen::m_animator>("m_animator")
        .Action("ShowAnimFinished", &PolaroidLoadingScreen::ShowAnimFinished)
        .Action("HideAnimFinished", &PolaroidLoadingScreen::HideAnimFinished);
}

// Lists the set bits and draws one of them with equal chance: mask 10 with count 4 gives the list
// 1, 3. A count of 0 gives 0.
int PolaroidLoadingScreen::RandomBit(uint32_t mask, int count) {
    std::vector<int> bits;
    for (int bit = 0; bit < count; ++bit)
        if (mask >> bit & 1)
            bits.push_back(bit);
    if (bits.empty())
        return count > 0 ? engine::RandomRange(0, count) : 0;
    return bits[size_t(engine::RandomRange(0, int(bits.size())))];
}

std::vector<PolaroidLoadingScreen::Card> PolaroidLoadingScreen::ChooseCards(size_t photos, size_t places, int colours) {
    // The masks below have 32 bits, and shifting 1u by 32 would be undefined; 31 is the most that
    // still leaves room.
    constexpr size_t kMostBits = 31;
    std::vector<Card> cards;
    for (size_t i = 0; i < photos; ++i)
        cards.push_back({i, 0});
    MiscUtil::Shuffle(cards);
    // This can only shorten the list, as the number of photos is one of the three limits. What is
    // left are different photos in random order.
    cards.resize(std::min({photos, places, kMostBits}));
    const size_t count = cards.size();
    colours = std::min(colours, int(kMostBits));
    std::vector<uint32_t> freeColours; // of each photo, for when it comes again
    for (Card& card : cards) {
        card.colour = colours > 0 ? engine::RandomRange(0, colours) : 0;
        freeColours.push_back((1u << colours) - (1u << card.colour));
    }
    uint32_t freePhotos = 0;
    // Without photos there is nothing to repeat, so the list stays empty even when there are
    // places.
    while (count > 0 && cards.size() < places) {
        // A new round starts when each photo has been used. With 3 photos and 8 places the mask
        // starts again at 7: two rounds of three come first, then two different photos fill the
        // rest.
        if (freePhotos == 0)
            freePhotos = (1u << count) - 1;
        // This is an index into the first cards dealt, not into the caller's photos; the card
        // found there gives the real photo number.
        const int photo = RandomBit(freePhotos, int(count));
        const int colour = RandomBit(freeColours[size_t(photo)], colours);
        freePhotos &= ~(1u << photo);
        freeColours[size_t(photo)] &= ~(1u << colour);
        cards.push_back({cards[size_t(photo)].photo, colour});
    }
    return cards;
}

void PolaroidLoadingScreen::SetupPolaroids() {
    if (!DiaryManager::ProgressTracker())
        return;
    const std::span<const DiaryPolaroid> photos = DiaryManager::ProgressTracker()->GetPolaroids();
    // There are either as many cards as places or none at all, so the index below fits
    // m_polaroids. Without photos the cards keep what they had.
    const std::vector<Card> cards = ChooseCards(photos.size(), m_polaroids.size(), int(m_colours.size()));
    for (size_t i = 0; i < cards.size(); ++i)
        if (m_polaroids[i])
            m_polaroids[i]->Setup(photos[cards[i].photo],
                                  m_colours.empty() ? engine::Colour(1, 1, 1, 1) : m_colours[size_t(cards[i].colour)]);
}

// No card falls white.
void PolaroidLoadingScreen::EachFrame() {
    for (const engine::Ref<Polaroid>& card : m_polaroids)
        if (card)
            card->GetObject().SetActive(card->HasPicture());
}

engine::Routine PolaroidLoadingScreen::Show() {
    SetupPolaroids();
    // Checked once before the object is switched on, so that no card without a picture is there at
    // the start.
    EachFrame();
    GeneralHelpers::Enable(m_loadingInfo.Get(), false);
    GetObject().SetActive(true);
    AudioHandler::Play(m_appearAudio);
    // Show does not reset m_visible; it counts on the last hiding to have cleared it, else this
    // wait is skipped.
    while (!m_visible && !m_animator->HasEnded("Show")) // also true when there is no such animation
        co_yield engine::NextFrame();
    m_visible = true;
    GeneralHelpers::Enable(m_loadingInfo.Get(), true);
}

engine::Routine PolaroidLoadingScreen::Hide() {
    if (!IsVisible())
        co_return;
    GeneralHelpers::Enable(m_loadingInfo.Get(), false);
    m_animator->SetTrigger("end");
    while (m_visible && !m_animator->HasEnded("Hide"))
        co_yield engine::NextFrame();
    // Still set when the animator ended the wait and not the event. After the event the object is
    // already off and nothing is left to do.
    if (m_visible)
        HideAnimFinished();
}

void PolaroidLoadingScreen::HideAnimFinished() {
    m_visible = false;
    GetObject().SetActive(false);
}

} // namespace game
