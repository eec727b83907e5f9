// Calls to the backend run one after another on a thread of their own.
#pragma once
#include "backend/OstrelRequestOutcome.h"
#include "backend/rest/DefaultApi.h"
#include "framework/JobThread.h"

#include <functional>

namespace game {

// What the manager and its calls share. Calls may outlive the manager.
class BackendConnection {
public:
    explicit BackendConnection(const std::string& url) : Client(url) {}

    rest::ApiClient Client;
    rest::DefaultApi Api{Client};
    std::atomic<bool> HasNetwork = true;

    // The running call ends soon, and later ones at once.
    void Close();
    // Waits on the calling thread. False when the connection was closed.
    bool Pause(std::chrono::milliseconds time);

private:
    std::mutex m_mutex;
    std::condition_variable m_closing;
    bool m_isClosed = false;
};

// The lengths of the pauses between attempts, until the time for them is over.
class RetryPauses {
public:
    explicit RetryPauses(std::chrono::milliseconds budget) : m_budget(budget) {}
    // None when the next attempt would come too late, or the last one took more than half of the time: a server that hangs does
    // so again.
    std::optional<std::chrono::milliseconds> Next(std::chrono::milliseconds elapsed);

private:
    std::chrono::milliseconds m_budget;
    std::chrono::milliseconds m_pause{30};
    std::chrono::milliseconds m_attemptStart{0};
};

class ServerCallJob final : public Job {
public:
    // Runs on the worker and says how it went: OK, or ResponseParseFailure for an answer that it can't use. ApiException sets the
    // outcome too. It is repeated while that may help.
    using Call = std::function<RequestErrorCode(rest::DefaultApi&)>;

    ServerCallJob(std::shared_ptr<BackendConnection> connection, std::shared_ptr<OstrelRequestOutcome> outcome, Call call) :
        m_connection(std::move(connection)), m_outcome(std::move(outcome)), m_call(std::move(call)) {}

private:
    void DoJob() override;
    void JobException(const std::exception& exception) override;
    void Attempt();

    std::shared_ptr<BackendConnection> m_connection;
    std::shared_ptr<OstrelRequestOutcome> m_outcome;
    Call m_call;
};

} // namespace game
