// One player's row of a table.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/display/Sprite.h"

#include <vector>

namespace engine {
class Image;
class Text;
} // namespace engine

namespace game {

class LeaderboardPlayer : public engine::Component {
public:
    static void Describe(engine::Describer<LeaderboardPlayer>& type);
    void WhenEnabled() override { SetDefaultState(); }

    // Places count from 0. The name is shown as it is, whatever another player has put into it.
    void SetupPlayer(int position, const std::string& name, int64_t points, bool selected, bool isCurrentPlayer);

    // In place of the first letter of the name.
    void SetPicture(const engine::Asset<engine::Sprite>& picture);

    int GetCurrentPosition() const { return m_currentPosition; }
    void SetCurrentPosition(int position);
    int64_t GetCurrentPoints() const { return m_pointsValue; }
    void SetCurrentPoints(int64_t points);
    // Also on the copy that sticks to the edge of the list, as below.
    void SetPositionColour(engine::Colour colour);
    void SetNameColour(engine::Colour colour);
    // Also on the copy that sticks to the edge of the list, if there is one.
    void SetSelected(bool selected);
    bool GetIfSelected() const { return m_selected; }
    void SetStickyEntry(LeaderboardPlayer* copy) { m_stickyEntry = copy; }

    // In place of what a touch did before.
    void SetOnClick(const engine::Delegate<>& click);
    void DisableButton();

    // How the row lies there; the first three have their own.
    void SetDefaultState();
    // It climbs past another one, or makes room.
    void TriggerPlayerUp();
    void TriggerPlayerDown();
    // The state that is playing shall last that many seconds.
    void SetAnimationSpeedDependingOnLength(float seconds);

    static std::string FormatPosition(int position) { return std::to_string(position); }

private:
    void ShowLetter(const std::string& name);

    engine::Ref<engine::Text> m_position;
    engine::Ref<engine::Text> m_name;
    engine::Ref<engine::Text> m_points;
    engine::Ref<engine::Image> m_barColour;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::SceneObject> m_currentPlayerMark;
    engine::Ref<engine::Image> m_medalImage; // in place of the number for the first ones
    std::vector<engine::Asset<engine::Sprite>> m_medals;
    engine::Colour m_defaultPositionColor = engine::Colour::FromRgb(0x7A5468);
    engine::Colour m_topPositionColor = engine::Colour::FromRgb(0x43213C); // of those with a medal
    engine::Colour m_defaultNameColour = engine::Colour::FromRgb(0x43213C);
    engine::Colour m_ownNameColour = engine::Colour::FromRgb(0xA6480A);
    engine::Ref<engine::Image> m_face; // a disc with a letter, or with a picture in front of it
    engine::Ref<engine::Text> m_letter;
    engine::Ref<engine::SceneObject> m_pictureFrame;
    engine::Ref<engine::Image> m_picture;
    std::vector<engine::Colour> m_faceColours; // a name has always the same
    engine::Asset<engine::Sprite> m_defaultPanelSprite;
    engine::Asset<engine::Sprite> m_selectedPanelSprite;

    bool m_selected = false;
    engine::Ref<LeaderboardPlayer> m_stickyEntry;
    int m_currentPosition = 0;
    int64_t m_pointsValue = 0;
};

} // namespace game
