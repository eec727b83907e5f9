// How cups work, page by page.
#pragma once
#include "engine/canvas/Button.h"
#include "ui/Popup.h"

#include <vector>

namespace game {

class TournamentInfoPopup final : public Popup {
public:
    static void Describe(engine::Describer<TournamentInfoPopup>& type);
    void WhenCreated() override;
    // After the last page it closes.
    void ShowNextContainer();

private:
    std::vector<engine::Ref<engine::SceneObject>> m_containers;
    engine::Ref<engine::Button> m_continueButton;
    size_t m_currentContainer = 0;
};

} // namespace game
