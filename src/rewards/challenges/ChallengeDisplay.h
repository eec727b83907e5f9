// A challenge in a list: what it asks for, how far it is, and the button that gives the reward once it is done.
#pragma once
#include "engine/display/Sprite.h"
#include "match3/rules/ReferenceTiles.h"
#include "match3/rules/TileColour.h"
#include "rewards/challenges/ChallengesManager.h"

#include <map>

namespace engine {
class Image;
class Slider;
class Text;
} // namespace engine

namespace game {

// What the objectives look like.
struct ChallengeIcons {
    static void Describe(engine::Describer<ChallengeIcons>& type);

    std::map<EDiaryTaskType, engine::Asset<engine::Sprite>> m_objectiveIcons;
    std::map<TileColour, engine::Asset<engine::Sprite>> m_bucketIcons;
    engine::Asset<ReferenceTiles> m_referenceTiles;
};

// Of what a challenge of the day asks for; none when it has no picture.
engine::Asset<engine::Sprite> GetPicture(const Challenge& challenge, const ChallengeIcons& icons);

class ChallengeDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<ChallengeDisplay>& type);

    void SetupChallenge(const ChallengeState& state, const ChallengeIcons& icons);

private:
    void Claim();
    void SetupProgress(const ChallengeState& state);
    void SetupReward(const ChallengeState& state);
    void SetupMedals(const ChallengeState& state, bool show);

    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::Text> m_progressText;
    engine::Colour m_titleIncompleteColor{0, 0, 0, 1};
    engine::Colour m_titleCompleteColor{0, 0, 0, 1};
    engine::Ref<engine::SceneObject> m_completeBackground;
    engine::Ref<engine::SceneObject> m_claimedBackground;
    engine::Ref<engine::SceneObject> m_exclaim;
    engine::Ref<engine::Image> m_objectiveImage;
    engine::Ref<engine::Image> m_rewardImage;
    engine::Ref<engine::Slider> m_progressSlider;
    engine::Ref<engine::SceneObject> m_claimButton;
    std::vector<engine::Ref<engine::Image>> m_medals;
    engine::Asset<engine::Sprite> m_medalEmptySprite;
    engine::Asset<engine::Sprite> m_medalFilledSprite;

    std::string m_uid;
    bool m_isAchievement = false;
};

} // namespace game
