/*
 * Runs a call on the worker, repeats it while that may help, and lets the main thread end it
 * early. DoJob holds a Turn while MakeAttempts alternates Attempt with the pauses of RetryPauses.
 * Whether there is a network is asked on the main thread, so RunActions has to keep being called
 * there, or the worker stays blocked until Close. One mutex and one condition variable serve
 * pauses and hand-overs alike.
 */
#include "backend/ServerCall.h"

#include "backend/NetUtil.h"
#include "backend/OstrelSettings.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace game {

using std::chrono::milliseconds;

void BackendConnection::Close() {
    {
        // Set under the mutex, or a thread between its check and its sleep would miss the wake-up.
        const std::lock_guard lock(m_mutex);
        m_isClosed = true;
    }
    m_closing.notify_all();
    Client.Close();
}

bool BackendConnection::Pause(milliseconds time) {
    std::unique_lock lock(m_mutex);
    return !m_closing.wait_for(lock, time, [&] { return m_isClosed; });
}

bool BackendConnection::RunOnMainThread(std::function<void()> action) {
    std::unique_lock lock(m_mutex);
    if (m_isClosed)
        return false;
    m_toRunOnMainThread.push_back(std::move(action));
    const uint64_t number = ++m_handedOver;
    m_closing.wait(lock, [&] { return m_isClosed || m_done >= number; });
    return m_done >= number;
}

void BackendConnection::RunActions() {
    std::unique_lock lock(m_mutex);
    while (!m_toRunOnMainThread.empty() && !m_isClosed) {
        const std::function<void()> action = std::move(m_toRunOnMainThread.front());
        m_toRunOnMainThread.pop_front();
        // A std::mutex can't be locked twice by one thread, so the action has to run without it to
        // be able to call Close.
        lock.unlock();
        try {
            action();
        } catch (const std::exception& exception) {
            engine::LogException("An action of the backend's worker", exception);
        }
        lock.lock();
        // Counted also after an exception, or the worker would go on waiting for this action.
        ++m_done;
        m_closing.notify_all();
    }
}

std::optional<milliseconds> RetryPauses::Next(milliseconds elapsed) {
    constexpr milliseconds kLongest{5000};
    // What is stored is when the next attempt begins. Called at 200 ms, this finds an attempt of
    // 200, stores 230 and returns a pause of 30; called again at 500, it finds an attempt of 270
    // and returns 45.
    const milliseconds attempt = elapsed - std::exchange(m_attemptStart, elapsed + m_pause);
    if (elapsed + m_pause > m_budget || attempt > m_longestAttempt)
        return std::nullopt;
    return std::exchange(m_pause, std::min(m_pause + m_pause / 2, kLongest));
}

bool ServerCallJob::GiveUp() {
    const std::lock_guard lock(m_mutex);
    m_isGivenUp = true;
    if (m_state == State::Running)
        m_connection->Client.Cancel();
    if (m_state != State::Waiting)
        return false;
    m_state = State::Over;
    // The worker hasn't touched the outcome yet, and its Turn will find the state Over and leave
    // it alone.
    m_outcome->Set(RequestErrorCode::NetworkError, "the player has waited long enough");
    return true;
}

struct ServerCallJob::Turn {
    explicit Turn(ServerCallJob& job) : m_job(job) {
        const std::lock_guard lock(m_job.m_mutex);
        m_isWanted = m_job.m_state == State::Waiting;
        m_job.m_state = State::Running;
    }
    ~Turn() {
        const std::lock_guard lock(m_job.m_mutex);
        m_job.m_state = State::Over;
    }
    ServerCallJob& m_job;
    bool m_isWanted; // else the outcome is the caller's alone
};

void ServerCallJob::DoJob() {
    const Turn turn(*this);
    if (turn.m_isWanted)
        MakeAttempts();
}

void ServerCallJob::MakeAttempts() {
    const milliseconds start = *Stopwatch();
    const milliseconds budget(int64_t(OstrelSettings::Get().RetryTime * 1000));
    // A server that hangs does so again: a start doesn't wait for that.
    RetryPauses pauses = m_connection->IsAtStart ? RetryPauses(budget, budget / 2) : RetryPauses(budget);
    Attempt();
    while (const auto pause = pauses.Next(*Stopwatch() - start)) {
        // The flag is looked at again after the pause, since the player may have given up during
        // it.
        if (!MayHelpToRepeat() || !m_connection->Pause(*pause) || m_isGivenUp)
            return;
        Attempt();
    }
}

// Without a network it doesn't. A start on a plane waits for nobody; later, a network that was just there may come back.
bool ServerCallJob::MayHelpToRepeat() const {
    if (m_isGivenUp)
        return false;
    bool isConnected = true;
    // RunOnMainThread returns true after the action has run, so isConnected is set before it is
    // read below. Other codes spare the worker this wait.
    if (m_outcome->IsOutcome(RequestErrorCode::NetworkError) && !m_connection->RunOnMainThread([&] {
            isConnected = m_connection->IsAtStart ? NetUtil::HasNetwork() : NetUtil::IsConnectedToNetwork();
        }))
        return false;
    return m_outcome->IsRetryError(isConnected);
}

void ServerCallJob::Attempt() {
    m_outcome->Set(RequestErrorCode::UnspecifiedError);
    // An ApiException becomes an outcome that the loop may repeat. Another exception leaves
    // MakeAttempts and so ends the repeating, and the destructor of Turn still marks the call
    // Over.
    try {
        m_outcome->Set(m_call(m_connection->Api));
    } catch (const rest::ApiException& exception) {
        m_outcome->Set(exception.ErrorCode, exception.what());
    }
}

void ServerCallJob::JobException(const std::exception& exception) {
    m_outcome->Set(RequestErrorCode::UnspecifiedError, exception.what());
}

} // namespace game
