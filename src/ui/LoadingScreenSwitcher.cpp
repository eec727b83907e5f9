/*
 * Draws a random background, couple and logo and puts them into their images. Each draw is
 * independent of the one before, so the same picture may come twice in a row.
 */
#include "ui/LoadingScreenSwitcher.h"

#include "engine/core/Random.h"

namespace game {

namespace {

// None of an empty list.
template <class T>
const T* Draw(const std::vector<T>& list) {
    // Points into the list, so it holds only while the list is unchanged.
    return list.empty() ? nullptr : &list[size_t(engine::RandomRange(0, int(list.size())))];
}

// With no image or nothing drawn, what is on the screen stays.
void Show(engine::Image* image, const engine::Asset<engine::Sprite>* picture) {
    if (image && picture)
        image->SetSprite(*picture);
}

} // namespace

void LoadingScreenSwitcher::ImageAndColours::Describe(engine::Describer<ImageAndColours>& type) {
    type.Field<&ImageAndColours::Image>("Image").Field<&ImageAndColours::Colors>("Colors");
}

void LoadingScreenSwitcher::Describe(engine::Describer<LoadingScreenSwitcher>& type) {
    type.Base<Component>()
        .Field<&LoadingScreenSwitcher::m_background>("m_background")
        .Field<&LoadingScreenSwitcher::m_couple>("m_couple")
        .Field<&LoadingScreenSwitcher::m_logo>("m_logo")
        .Field<&LoadingScreenSwitcher::m_backgrounds>("m_backgrounds")
        .Field<&LoadingScreenSwitcher::m_couples>("m_couples")
        .Field<&LoadingScreenSwitcher::m_logos>("m_logos");
}

void LoadingScreenSwitcher::SwitchSplashScreen() {
    // Nothing is drawn without an image, so a drawn background also proves that m_background is
    // there.
    if (const ImageAndColours* const background = m_background ? Draw(m_backgrounds) : nullptr) {
        m_background->SetSprite(background->Image);
        // The colour comes from the drawn entry's own list, so that it belongs to that picture.
        if (const engine::Colour* const colour = Draw(background->Colors))
            m_background->SetColour(*colour);
    }
    Show(m_couple.Get(), Draw(m_couples));
    Show(m_logo.Get(), Draw(m_logos));
}

} // namespace game
