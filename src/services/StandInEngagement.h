// An engagement service on this device only: what is recorded lies as text in the player's folder, where its makers can read it.
#pragma once
#include "services/DeskLog.h"
#include "services/EngagementSdk.h"

namespace game {

class StandInEngagement final : public EngagementSdk {
public:
    static void Describe(engine::Describer<StandInEngagement>& type);

    void Start(const EngagementConfiguration& configuration, const std::string& userID) override;
    void Stop() override;
    void NewSession() override { m_log.Write("session", {}); }
    void Record(const AnalyticEvent& event) override { m_log.Write(event.name, event.parameters); }
    void RequestEngagement(const std::string& name, const engine::Json& parameters, const Answer& whenAnswered) override;

private:
    engine::Routine AnswerLater(std::string name, Answer whenAnswered);

    float m_answerTime = 0.2f;                    // seconds
    std::map<std::string, std::string> m_answers; // JSON by the engagement's name
    DeskLog m_log{"analytics.txt"};
};

} // namespace game
