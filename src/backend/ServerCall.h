// Calls to the backend run one after another on a thread of their own.
#pragma once
#include "backend/OstrelRequestOutcome.h"
#include "backend/rest/DefaultApi.h"
#include "framework/JobThread.h"

#include <deque>
#include <functional>

namespace game {

// What the manager and its calls share. Calls may outlive the manager.
class BackendConnection {
public:
    explicit BackendConnection(const std::string& url) : Client(url) {}

    rest::ApiClient Client;
    rest::DefaultApi Api{Client};
    std::atomic<bool> IsAtStart = true; // of the game: the player waits for what is asked

    // The running call ends soon, and later ones at once.
    void Close();
    // Waits on the calling thread. False when the connection was closed.
    bool Pause(std::chrono::milliseconds time);

    // For the worker: waits until the main thread has run it. False when the connection was closed before.
    bool RunOnMainThread(std::function<void()> action);
    // For the main thread, once a frame: what the worker has handed over.
    void RunActions();

private:
    std::mutex m_mutex; // guards what follows
    std::deque<std::function<void()>> m_toRunOnMainThread;
    uint64_t m_handedOver = 0;
    uint64_t m_done = 0;
    std::condition_variable m_closing;
    bool m_isClosed = false;
};

// The lengths of the pauses between attempts, until the time for them is over.
class RetryPauses {
public:
    // No attempt follows one that took longer than the last argument.
    explicit RetryPauses(std::chrono::milliseconds budget,
                         std::chrono::milliseconds longestAttempt = std::chrono::milliseconds::max()) :
        m_budget(budget),
        m_longestAttempt(longestAttempt) {}
    // None when the next attempt would come too late.
    std::optional<std::chrono::milliseconds> Next(std::chrono::milliseconds elapsed);

private:
    std::chrono::milliseconds m_budget, m_longestAttempt;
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

    // For the main thread: nobody waits for the answer any longer, as if the line had broken. True when the call was still
    // waiting for its turn, and is over now. One under way ends in a moment, if this is called until then.
    bool GiveUp();

private:
    enum class State { Waiting, Running, Over };
    // From the first attempt to the last.
    struct Turn;
    void MakeAttempts();
    void DoJob() override;
    void JobException(const std::exception& exception) override;
    void Attempt();
    bool MayHelpToRepeat() const;

    std::shared_ptr<BackendConnection> m_connection;
    std::shared_ptr<OstrelRequestOutcome> m_outcome;
    Call m_call;
    std::mutex m_mutex; // guards the state: no other call takes the place of a running one meanwhile
    State m_state = State::Waiting;
    std::atomic<bool> m_isGivenUp = false;
};

} // namespace game
