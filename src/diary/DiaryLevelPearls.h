// The string of pearls on the play screen: the levels of a day. It scrolls to the one that matters.
#pragma once
#include "diary/DiaryLevelPearl.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/data/Template.h"
#include "player/FriendCache.h"

#include <span>

namespace game {

class DiaryLevelPearls final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryLevelPearls>& type);

    // Set while the player may act.
    static inline bool ms_allowScroll = false;
    // The level that comes to the middle.
    static inline int ms_focusedLevelNumber = 0;

    void Setup(std::span<const std::shared_ptr<const DiaryLevelInfo>> levels, const DiaryDayID& day, bool highlight);
    // Not shown yet, or scrolling.
    bool Busy() const { return !m_setup || m_scroll; }
    // Shows the next level as won, and calls back.
    void MarkCurrentLevelAsCompleted(const engine::Delegate<>& callback);

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    bool OnPearlClicked(const InstantMessageSystem::Parameters* parameters);
    bool OnScoresUpdated();
    void SetupPortals();
    bool SetupFacebookFriends();
    void ShowFriend(const FriendCache::CachedFriend& state, const engine::Asset<engine::Sprite>& picture);
    DiaryLevelPearl* FindPearl(int displayedLevelNumber) const;
    void KeepEndsInReach();
    void Scroll(float step);

    engine::Ref<engine::HorizontalGroup> m_pearlHolder;
    engine::Asset<engine::Template> m_referencePearl;
    engine::Ref<DiaryPortalPearl> m_leftPortal;
    engine::Ref<DiaryPortalPearl> m_rightPortal;
    float m_scrollSpeed = 1200; // units a second

    std::vector<engine::Ref<DiaryLevelPearl>> m_pearls;
    int m_nextLevelNumber = 0;
    DiaryDayID m_displayedDay;
    bool m_snap = false; // at once
    bool m_scroll = false;
    bool m_setup = false;
};

} // namespace game
