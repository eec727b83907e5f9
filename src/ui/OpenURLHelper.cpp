/*
 * Opens links in two ways: a fixed one from the component's data, through an action, or the one
 * that lies under a click on a text.
 */
#include "ui/OpenURLHelper.h"

#include "engine/canvas/RayCaster.h"
#include "engine/display/Link.h"
#include "engine/text/Text.h"

namespace game {

void OpenURLHelper::Describe(engine::Describer<OpenURLHelper>& type) {
    type.Base<Component>().Field<&OpenURLHelper::m_url>("m_url").Action("OpenURL", &OpenURLHelper::OpenURL);
}

void OpenURLHelper::OpenURL() {
    engine::OpenLink(m_url);
}

void OpenHyperlinks::WhenClicked(engine::PointerEvent& event) {
    auto* const text = GetComponent<engine::Text>();
    // Without a text, or a place on it, there is no link to look for and the click does nothing.
    const auto place = text ? engine::GetPlaceOn(text->GetRect(), event) : std::nullopt;
    if (const std::string* const link = place ? text->FindLink(*place) : nullptr)
        engine::OpenLink(*link);
}

} // namespace game
