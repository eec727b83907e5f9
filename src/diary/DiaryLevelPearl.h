// A level on the string of the play screen, or the way to another day at its ends.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/DiaryLevelInfo.h"

#include <map>
#include <memory>

namespace engine {
class Text;
} // namespace engine

namespace game {

class DiaryPearlBase : public engine::Component {
public:
    // Room for a friend who is here.
    struct FacebookProfilePicture {
        static void Describe(engine::Describer<FacebookProfilePicture>& type);

        engine::Ref<engine::SceneObject> Frame;
        engine::Ref<engine::Image> ProfilePicture;
    };
    static void Describe(engine::Describer<DiaryPearlBase>& type);

    // In the first place that is free. Nothing happens when there is none.
    void ShowFacebookFriends(const engine::Asset<engine::Sprite>& picture);
    void HideFacebookFriends();

private:
    std::vector<FacebookProfilePicture> m_friendsProfilePictures;
};

class DiaryLevelPearl final : public DiaryPearlBase {
public:
    enum class State { Incomplete, Complete, Highlighted };
    // Sent with the level when a done one is tapped: it can be played again.
    static constexpr std::string_view DIARY_PEARL_CLICKED = "DiaryPearlClicked";
    struct ClickParameter final : InstantMessageSystem::Parameters {
        explicit ClickParameter(std::shared_ptr<const DiaryLevelInfo> level) : Level(std::move(level)) {}
        std::shared_ptr<const DiaryLevelInfo> Level;
    };

    struct LevelLook {
        static void Describe(engine::Describer<LevelLook>& type);

        engine::Asset<engine::Sprite> m_defaultSprite;
        engine::Asset<engine::Sprite> m_hardSprite;
        engine::Colour m_textColour;
    };
    struct CompleteSettings {
        static void Describe(engine::Describer<CompleteSettings>& type);

        std::vector<engine::Asset<engine::Sprite>> m_normalLevelPearls; // by stars, from one on
        std::vector<engine::Asset<engine::Sprite>> m_hardLevelPearls;
        engine::Colour m_textColour;
    };
    static void Describe(engine::Describer<DiaryLevelPearl>& type);

    // A difficulty above 0 is a hard level.
    void Setup(std::shared_ptr<const DiaryLevelInfo> level, State state, int difficulty, bool startOfDay, bool endOfDay);
    // The stars may have changed.
    void RefreshStars();
    // Calls back once the next thing may begin.
    void TriggerCompletionAnim(engine::Delegate<> callback);
    void ButtonPressed();
    State GetState() const { return m_state; }
    const DiaryLevelInfo* GetLevel() const { return m_level.get(); }

    // Told by the animation.
    void OnTriggerAnimationCallback();
    void OnAnimationFinished();

    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    bool IsHard() const { return m_difficulty > 0; }
    int GetStars() const;
    void SetupLook();
    void SetupStars();
    void SetupReward();
    void Animate();
    const engine::Asset<engine::Sprite>* FindRewardIcon(std::string_view type);

    LevelLook m_incompleteLevelSettings;
    LevelLook m_currentLevelSettings;
    CompleteSettings m_completedLevelSettings;
    std::map<std::string, engine::Asset<engine::Sprite>, std::less<>> m_rewardIcons;
    std::vector<engine::Asset<engine::Sprite>> m_stringSprites; // done, before the highlighted level, after it, ahead
    engine::Asset<engine::Sprite> m_noStarImage;
    engine::Asset<engine::Sprite> m_starImage;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::Image> m_rewardIcon;
    engine::Ref<engine::Image> m_stringLeft;
    engine::Ref<engine::Image> m_stringRight;
    engine::Ref<engine::SceneObject> m_lockedLevelIcon;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::SceneObject> m_glowParticles;
    engine::Ref<engine::SceneObject> m_newLevelParticles;
    engine::Ref<engine::Button> m_button;
    std::vector<engine::Ref<engine::Image>> m_stars;

    std::shared_ptr<const DiaryLevelInfo> m_level;
    State m_state = State::Incomplete;
    int m_difficulty = 0;
    bool m_startOfDay = false;
    bool m_endOfDay = false;
    engine::Delegate<> m_animCallback;
    std::string m_completeAnimationName = "complete";
    bool m_givesReward = false;
};

class DiaryPortalPearl final : public DiaryPearlBase {
public:
    static void Describe(engine::Describer<DiaryPortalPearl>& type);

    void Setup(const DiaryDayID& target, std::string_view chapterType, bool unlocked);
    void ButtonPressed();

private:
    std::string m_sfxClicked = "ui_BRX_diary_portal";
    engine::Ref<engine::Image> m_danceImage;
    engine::Ref<engine::Image> m_pointerImage;
    engine::Colour m_lockedColour{0.5f, 0.5f, 0.5f, 1};
    DiaryDayID m_target;
};

} // namespace game
