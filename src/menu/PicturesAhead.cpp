/*
 * Goes through the pages in order each frame and stops at the first for which Expect returns
 * false, so later pages wait for earlier ones. It pauses while the window is closed or hidden.
 */
#include "menu/PicturesAhead.h"

#include "engine/display/AtlasPage.h"
#include "engine/display/Window.h"
#include "services/SceneController.h"

namespace game {

void PicturesAhead::Describe(engine::Describer<PicturesAhead>& type) {
    type.Base<Component>().Field<&PicturesAhead::m_pages>("m_pages").Field<&PicturesAhead::m_whileLoading>("m_whileLoading");
}

void PicturesAhead::EachFrame() {
    if (!engine::Window::IsOpen() || engine::Window::IsHidden() || (!m_whileLoading && SceneController::IsLoading()))
        return;
    for (const engine::Asset<engine::Texture>& page : m_pages)
        if (!engine::AtlasPage::Expect(page.Get()))
            return; // one after the other
}

} // namespace game
