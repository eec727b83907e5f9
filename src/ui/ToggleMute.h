// The switches for music and sounds in the settings.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Component.h"

namespace engine {
class Image;
class Sprite;
} // namespace engine

namespace game {

class ToggleMute final : public engine::Component {
public:
    static void Describe(engine::Describer<ToggleMute>& type);
    // The handler may have been changed while this was disabled, so the images are set anew each
    // time.
    void WhenEnabled() override { Refresh(); }

    void ToggleMasterMute();
    void ToggleMusicMute();
    void ToggleSFXMute();

    // One switch. m_on is for sound that is heard and m_off for sound that is muted, the reverse
    // of the isMuted flag.
    struct AudioButton {
        engine::Ref<engine::Image> m_image;
        engine::Asset<engine::Sprite> m_on;
        engine::Asset<engine::Sprite> m_off;

        static void Describe(engine::Describer<AudioButton>& type);
        void Show(bool isMuted) const;
    };

private:
    void Refresh();

    AudioButton m_music;
    AudioButton m_sfx;
};

} // namespace game
