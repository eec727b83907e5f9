// A table that scrolls, with the player's own row in sight. After a level that row climbs past everyone it beats, one by one.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/canvas/ScrollView.h"
#include "engine/data/Template.h"
#include "match3/play/LevelTable.h"
#include "tournaments/friends/FacebookLeaderboardEntry.h"
#include "tournaments/leaderboards/LeaderboardPlayer.h"

#include <memory>

namespace game {

class StickyScrollbarEntries;

class LeaderboardBase : public LevelTable {
public:
    static void Describe(engine::Describer<LeaderboardBase>& type);
    void EachFrame() override;
    // The row at that place is touched. False when it was chosen already.
    virtual bool SelectPlayer(int position);

    // Fills the list; the player's own row can be kept in sight, and rows can be touched.
    using Entries = std::vector<std::shared_ptr<FacebookLeaderboardEntry>>;
    void GenerateLeaderboard(const Entries& entries, std::string levelID, bool sticksOwnRow, bool isClickable);
    // The last row is the player's: the list comes in, then the row climbs to where that score belongs.
    void SetupToAnimateWholeSequence(int64_t score);
    // The list comes in.
    void SetupToAppear();
    bool IsAnimating() const override { return m_animate || m_appearing; }
    void SkipAnimation() override;

    void EnableContent(bool enable);
    void ResetCostumeOverride(bool curtain) override;
    const std::vector<engine::Ref<LeaderboardPlayer>>& GetRows() const { return m_rows; }

protected:
    // Or none, when the player isn't in the list.
    void SelectOwnRow();

    int m_fakeEntriesCount = 20;
    std::string m_levelID;
    bool m_viewingOtherPlayer = false; // the heroine wears another player's clothes

private:
    enum class ViewportContentStage { Initial, Scroll, End };
    enum class SpeedStage { Start, Slow, Hop };

    void BeginGeneration(std::string levelID, bool sticksOwnRow, int count);
    void SetupPlayerEntry(const FacebookLeaderboardEntry& entry, bool isClickable);
    void ArrangeRows(bool on) const;
    void RowPressed(int position) { SelectPlayer(position); }
    void SetupAsSelected(LeaderboardPlayer* row);
    void SetupRows();
    void StickOwnRow();

    LeaderboardPlayer& Climbing() const { return *m_rows[size_t(m_climber)]; }
    LeaderboardPlayer& Passed() const { return *m_rows[size_t(m_passed)]; }
    void SetupNewSwapEntries();
    void Climb(float seconds);
    void AdjustScrollingSpeed(float seconds);
    void SwapEntries(float seconds);
    void ViewportContentMovement(float rise);
    void UpdateSwapOnMovementDone();
    void TakePlace();
    void FinishClimb();
    void AnimationCompleteAudio() const;

    engine::Ref<engine::SceneObject> m_contentParent;
    engine::Asset<engine::Template> m_playerTemplate;
    engine::Ref<StickyScrollbarEntries> m_stickyEntries;
    engine::Ref<engine::ScrollView> m_scrollBar;
    engine::Ref<engine::Animator> m_animator;
    // Speeds are in units a second.
    float m_descelerationSpeed = 6000;
    int m_decelerationStartPeople = 2; // so many places below the goal the row slows down
    float m_accelerationSpeed = 3000;
    float m_startSpeed = 500;
    float m_fastSpeed = 1500; // the most that is added to it
    float m_endSpeed = 420;
    float m_hopSpeed = 620;
    engine::AnimationCurve m_speedCurve; // by the part of the way

    std::vector<engine::Ref<LeaderboardPlayer>> m_rows; // used again for the next list
    int m_playersCount = 0;
    int m_currentlyEquippedPosition = -1; // the row that is chosen
    int m_ownPosition = -1;
    engine::Ref<LeaderboardPlayer> m_selectedPlayer;
    bool m_addStickyEntries = false;
    bool m_settup = false; // the rows have not had their first frame
    bool m_appearing = false;

    bool m_animate = false; // a climb is prepared or running
    ViewportContentStage m_viewportContentStage = ViewportContentStage::Initial;
    SpeedStage m_speedStage = SpeedStage::Start;
    int m_climber = 0;
    int m_passed = 0;
    int m_expectedPosition = 0;
    int64_t m_currentPlayerScore = 0;
    int64_t m_lowerScore = 0; // that the climber shows at both ends of a swap
    int64_t m_upperScore = 0;
    engine::Vector3 m_moveUpLocalPosition{0, 0, 0};
    engine::Vector3 m_moveDownLocalPosition{0, 0, 0};
    float m_yDistanceAtSwapStart = 0;
    float m_yPositionBeforeFinal = 0;
    float m_distanceToExpectedYPosition = 1;
    float m_currentSpeed = 0;
    float m_accelleratedSpeed = 0;
    float m_previousSpeed = 0;
};

} // namespace game
