#include "services/StandInEngagement.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <fmt/chrono.h>
#include <fstream>

namespace game {

namespace {

class AppendLine final : public Job {
public:
    AppendLine(std::filesystem::path file, std::string line) : m_file(std::move(file)), m_line(std::move(line)) {}

private:
    // What is older than the last runs is of no use.
    void DoJob() override {
        constexpr uintmax_t kLargest = 4 << 20;
        std::error_code error;
        const uintmax_t size = std::filesystem::file_size(m_file, error);
        const bool isFull = !error && size > kLargest;
        std::ofstream(m_file, isFull ? std::ios::trunc : std::ios::app) << m_line;
    }
    void JobException(const std::exception& exception) override { engine::LogException("analytics", exception); }

    std::filesystem::path m_file;
    std::string m_line;
};

} // namespace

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
    Write("start", facts);
}

void StandInEngagement::Stop() {
    if (HasStarted())
        Write("stop", {});
    m_userID.clear();
}

void StandInEngagement::Write(const std::string& name, const engine::Json& parameters) {
    const auto now = std::chrono::floor<std::chrono::seconds>(engine::GetUtcNow());
    m_jobThread.AddJob(std::make_shared<AppendLine>(engine::Folders::GetPersistent() / "analytics.txt",
                                                    fmt::format("{:%F %T} {} {}\n", now, name, parameters.Write())));
}

void StandInEngagement::RequestEngagement(const std::string& name, const engine::Json& parameters, const Answer& whenAnswered) {
    Write("question " + name, parameters);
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
