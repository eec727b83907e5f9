// The menu's page for cups: what is on, the table, the way in, and the ceremony of a cup that is over. It shows what
// TournamentUIManager knows, and exists while nobody looks at it.
#pragma once
#include "backend/Leaderboard.h"
#include "backend/Patience.h"
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <string>
#include <vector>

namespace engine {
class Button;
class Text;
} // namespace engine

namespace game {

struct DanceDefinition;
class TournamentDanceDisplay;
class TournamentLeaderboard;
class TournamentObjectiveSetRenderer;
class TournamentPlayer;
class TournamentUIManager;

class TournamentScreen final : public engine::Component {
public:
    enum class TournamentFinishedState { NotFinished, Curtain, Winner, Leaderboard };

    static void Describe(engine::Describer<TournamentScreen>& type);
    // Wires its buttons. From the manager, which is there first.
    void Prepare(TournamentUIManager& manager);

    // ---- What a record says
    // Unless the backend has said so, the player may try again.
    void ShowUnavailable(const Leaderboard& cup, bool isKnown);
    void ShowAvailable(const std::shared_ptr<const Leaderboard>& cup);
    void ShowTable(const Leaderboard& cup);
    void UpdateObjectives(const Leaderboard& cup);
    void SetCountdownTimerText(const Leaderboard& cup, float delay);
    void SetUnavailableTimerText(const Leaderboard& cup, bool withTitle);
    void SetEnterButtonText(const Leaderboard& cup, int64_t cooldown);
    static std::string TournamentName(const Leaderboard& cup);

    // ---- Loading
    // Only over the table, where there is one to see. Who has waited long enough may do something else, or try again.
    void ShowLoading(bool fullPanel, bool hasTable);
    void UpdateLoading();
    void HideLoading();
    // Not while another one is in front of it.
    void ShowLoadingClock(bool show);
    bool IsLoading() const { return m_isLoading; }
    // The backend could not be asked.
    bool IsOffline() const;

    // ---- The choice of a dance
    void ShowDances(const std::vector<DanceDefinition>& dances, const engine::Delegate<DanceType>& chosen);
    void HideDances();
    const std::vector<engine::Ref<TournamentDanceDisplay>>& GetDanceDisplays() const { return m_danceTypeDisplays; }
    engine::Ref<engine::Button> GetEnterButton() const { return m_enterButton; }

    // ---- The ceremony: the curtain closes, the winner dances, then there is the table
    TournamentFinishedState GetFinishedState() const { return m_finishedState; }
    void BeginCeremony();
    void SetupFinishedUI(bool isVisible);
    void UpdateCeremony(float seconds); // while it is looked at
    void ResetCeremonyUI();
    void EndCeremony() { m_finishedState = TournamentFinishedState::NotFinished; }
    void EnableTournamentCurtain(bool close);
    static engine::Routine OpenCurtain();
    // The heroine strikes a pose behind the curtain.
    engine::Routine GoToTournamentPose();

    engine::Ref<TournamentLeaderboard> GetTable() const { return m_table; }
    engine::Ref<TournamentPlayer> GetWinnerRow() const { return m_winnerPlayerInfo; }

private:
    void SetTitle(std::string_view title) const;
    void ShowPanels(engine::SceneObject* shown) const;
    void ShowDancePanel(bool show) const;
    void CompleteWinnerNextButtonPressed();
    engine::Routine EnableWinnerUIWhenCurtainOpens();

    engine::Ref<engine::Text> m_tournamentName;
    engine::Ref<engine::Text> m_tournamentTimer;
    engine::Ref<engine::SceneObject> m_timerPanel;
    engine::Ref<engine::Text> m_tournamentUnavailableText;
    engine::Ref<engine::Text> m_tournamentUnavailableTimer;
    engine::Ref<engine::SceneObject> m_tournamentAvailable;
    engine::Ref<engine::SceneObject> m_tournamentUnavailable;
    engine::Ref<engine::SceneObject> m_tournamentOffline;
    engine::Ref<engine::Button> m_retryButton;
    engine::Ref<engine::Button> m_infoButton;
    engine::Ref<engine::SceneObject> m_objectivesPanel;
    engine::Ref<TournamentObjectiveSetRenderer> m_objectiveRenderer;
    engine::Ref<engine::SceneObject> m_entry; // the way in, with the tickets
    engine::Ref<engine::Button> m_enterButton;
    engine::Ref<engine::Text> m_enterButtonText;
    engine::Ref<engine::Button> m_collectButton;   // in its place once the cup is over
    engine::Ref<engine::SceneObject> m_enterPrice; // the ticket on the button
    engine::Ref<engine::SceneObject> m_enterClock; // in its place while the couple rests
    engine::Ref<engine::SceneObject> m_enterTournamentText;
    engine::Ref<engine::SceneObject> m_leaderboardInfoContainer;
    engine::Ref<engine::SceneObject> m_leaderboardPanel;
    engine::Ref<engine::SceneObject> m_playerContainer;
    engine::Ref<engine::SceneObject> m_leaderboardBottom; // the tickets
    engine::Ref<engine::SceneObject> m_danceTypePanel;
    engine::Ref<engine::Button> m_dancesBackButton;
    engine::Asset<engine::Template> m_templateDanceDisplay;
    engine::Ref<engine::SceneObject> m_tournamentLoadingContainer;
    engine::Ref<engine::SceneObject> m_loadingClock; // in there
    engine::Ref<engine::SceneObject> m_leaderboardLoadingContainer;
    engine::Ref<engine::SceneObject> m_completeCurtainContainer;
    engine::Ref<engine::SceneObject> m_completeWinnerContainer;
    engine::Ref<TournamentPlayer> m_winnerPlayerInfo;
    engine::Ref<engine::Text> m_winnerTitle;
    engine::Ref<engine::Button> m_completeWinnerNextButton;
    engine::Ref<TournamentLeaderboard> m_table;

    std::vector<engine::Ref<TournamentDanceDisplay>> m_danceTypeDisplays;
    bool m_isLoading = false;
    Patience m_patience; // with what is loading
    std::string m_currentObjectiveTournamentID;
    TournamentFinishedState m_finishedState = TournamentFinishedState::NotFinished;
    float m_curtainTime = 0; // seconds that the curtain is closed
    bool m_curtainEnabled = false;
};

} // namespace game
