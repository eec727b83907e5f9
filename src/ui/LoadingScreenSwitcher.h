// Gives a loading screen another look each time it is shown.
#pragma once
#include "engine/canvas/Image.h"

#include <vector>

namespace game {

class LoadingScreenSwitcher final : public engine::Component {
public:
    using Pictures = std::vector<engine::Asset<engine::Sprite>>;
    struct ImageAndColours {
        engine::Asset<engine::Sprite> Image;
        std::vector<engine::Colour> Colors; // one of them; none: as it is
        static void Describe(engine::Describer<ImageAndColours>& type);
    };
    static void Describe(engine::Describer<LoadingScreenSwitcher>& type);
    void WhenEnabled() override { SwitchSplashScreen(); }
    void SwitchSplashScreen();

private:
    engine::Ref<engine::Image> m_background;
    engine::Ref<engine::Image> m_couple;
    engine::Ref<engine::Image> m_logo;
    std::vector<ImageAndColours> m_backgrounds;
    Pictures m_couples;
    Pictures m_logos;
};

} // namespace game
