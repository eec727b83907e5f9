#include "services/StandInEngagement.h"

#include "engine/core/Log.h"

namespace game {

void StandInEngagement::Describe(engine::Describer<StandInEngagement>& type) {
    type.Base<EngagementSdk>()
        .Field<&StandInEngagement::m_answerTime>("m_answerTime")
        .Field<&StandInEngagement::m_answers>("m_answers");
}

void StandInEngagement::Start(const EngagementConfiguration& configuration, const std::string& userID) {
    m_userID = userID;
    engine::Json facts = engine::Json::Object();
    facts.Set("user", userID);
    facts.Set("live", configuration.isLive);
    m_log.Write("start", facts);
}

void StandInEngagement::Stop() {
    if (HasStarted())
        m_log.Write("stop", {});
    m_userID.clear();
}

void StandInEngagement::RequestEngagement(const std::string& name, const engine::Json& parameters, const Answer& whenAnswered) {
    m_log.Write("question " + name, parameters);
    StartRoutine(AnswerLater(name, whenAnswered));
}

engine::Routine StandInEngagement::AnswerLater(std::string name, Answer whenAnswered) {
    co_yield engine::RealSeconds(m_answerTime);
    engine::Json answer;
    std::string error;
    if (const auto found = m_answers.find(name); found != m_answers.end() && !engine::Json::Parse(found->second, answer, error))
        engine::LogError("The answer to " + name + " is no JSON: " + error);
    whenAnswered(answer);
}

} // namespace game
