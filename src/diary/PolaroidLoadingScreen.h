// Photos of the chapter fall onto the table while the scenes behind them change.
#pragma once
#include "diary/DiaryChapterManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "services/LoadingScreenController.h"

#include <span>

namespace game {

class Polaroid final : public engine::Component {
public:
    static void Describe(engine::Describer<Polaroid>& type);
    void Setup(const DiaryPolaroid& photo, const engine::Colour& colour);
    // Else it comes, a part each time that anybody asks.
    bool HasPicture() const;

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_text;
};

class PolaroidLoadingScreen final : public LoadingScreenController {
public:
    static void Describe(engine::Describer<PolaroidLoadingScreen>& type);
    void EachFrame() override;

    engine::Routine Show() override;
    engine::Routine Hide() override;
    bool IsVisible() const override { return GetObject().IsActiveInHierarchy(); }

    struct Card {
        size_t photo;
        int colour;
    };
    // For each place one of the photos and of the colours. No photo comes once more before all have been there.
    static std::vector<Card> ChooseCards(size_t photos, size_t places, int colours);
    // One of the bits that are set, by chance; any of them when none is.
    static int RandomBit(uint32_t mask, int count);

    // Told by the animation.
    void ShowAnimFinished() { m_visible = true; }
    void HideAnimFinished();

private:
    void SetupPolaroids();

    engine::Ref<engine::SceneObject> m_loadingInfo;
    std::vector<engine::Ref<Polaroid>> m_polaroids;
    std::vector<engine::Colour> m_colours;
    std::string m_appearAudio = "ui_BRX_diary_photos";
    engine::Ref<engine::Animator> m_animator;
    bool m_visible = false;
};

} // namespace game
