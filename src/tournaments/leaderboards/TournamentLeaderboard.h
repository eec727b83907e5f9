// The table of a cup: names, places and prizes of everybody in the player's group, and what changed since the last look.
#pragma once
#include "backend/Leaderboard.h"
#include "engine/core/RectTransform.h"
#include "engine/data/Template.h"
#include "tournaments/leaderboards/TournamentPlayer.h"

#include <map>
#include <string>

namespace game {

class UIVisibilityEvent;

class TournamentLeaderboard final : public engine::Component {
public:
    static void Describe(engine::Describer<TournamentLeaderboard>& type);
    void EachLateFrame() override;

    void Clear();
    // Before the player is in: what the first places bring.
    void ShowPrizes(const std::shared_ptr<const Leaderboard>& cup);
    // Finds names for all, then fills the rows. It may end long after another record has come, and then fills nothing.
    engine::Routine GetPlayers(std::shared_ptr<const Leaderboard> cup, TournamentPlayer* winnerRow);
    // The heroine wears that player's clothes and dances his dance. An unknown id is the player's own. False when it was
    // selected already.
    bool SelectLeaderboardEntry(std::string id, bool force, bool audio);
    // Calls back when a touch has selected somebody else.
    void SetSelectionChanged(const engine::Delegate<>& call) { m_selectionChanged = call; }

    // The player's own, where it can be seen. None without a table.
    TournamentPlayer* FindOwnRow() const;

    // The player has looked at it: from now on arrows tell of changes since then.
    void RememberPositions();
    // He shall look at it anew.
    void ExpectLook(bool expect);

    // Names the backend's own dancers, for the profile.
    static void PickBotNames(const Leaderboard& cup, std::vector<std::string> botIds);

private:
    struct Names; // whose are still missing
    static Names FindMissingNames(const Leaderboard& cup);
    void Fill(const std::shared_ptr<const Leaderboard>& cup, TournamentPlayer* winnerRow);
    void SetupPlayer(const std::shared_ptr<const Leaderboard>& cup, int index, TournamentPlayer* winnerRow);
    TournamentPlayer::Prize FindPrize(const std::shared_ptr<const Leaderboard>& cup, int index, int count) const;
    void RowPressed(std::string id);
    TournamentPlayer* FindRow(std::string_view id) const;
    void Dress(const LeaderboardEntry* other);

    engine::Ref<engine::SceneObject> m_playerContainer;
    engine::Asset<engine::Template> m_tournamentPlayer;
    engine::Ref<TournamentPlayer> m_stickyTop; // the player's own row, while it is scrolled away
    engine::Ref<TournamentPlayer> m_stickyBottom;
    engine::Ref<engine::RectTransform> m_leaderboardRect;
    engine::Ref<UIVisibilityEvent> m_leaderboardVisiblityEvent;
    std::vector<engine::Ref<TournamentPlayer>> m_prizes; // of the first places
    engine::Asset<engine::Sprite> m_upArrow;
    engine::Asset<engine::Sprite> m_downArrow;
    std::map<std::string, engine::Asset<engine::Sprite>, std::less<>> m_rewardIcons; // by currency

    std::shared_ptr<const Leaderboard> m_cup;          // whose rows are shown
    std::vector<engine::Ref<TournamentPlayer>> m_rows; // in the order of the record; used again
    std::string m_selectedKey;
    bool m_hasChangedOutfit = false; // the heroine wears somebody else's clothes
    std::shared_ptr<const Leaderboard> m_lastPositionsRemembered;
    engine::Delegate<> m_selectionChanged;
};

} // namespace game
