#include "backend/ServerCall.h"

#include "backend/OstrelSettings.h"

#include <algorithm>

namespace game {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

void BackendConnection::Close() {
    {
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

std::optional<milliseconds> RetryPauses::Next(milliseconds elapsed) {
    constexpr milliseconds kLongest{5000};
    const milliseconds attempt = elapsed - std::exchange(m_attemptStart, elapsed + m_pause);
    if (elapsed + m_pause > m_budget || attempt > m_budget / 2)
        return std::nullopt;
    return std::exchange(m_pause, std::min(m_pause + m_pause / 2, kLongest));
}

void ServerCallJob::DoJob() {
    const auto start = steady_clock::now();
    RetryPauses pauses(milliseconds(int64_t(OstrelSettings::Get().RetryTime * 1000)));
    Attempt();
    while (m_outcome->IsRetryError(m_connection->HasNetwork)) {
        const auto pause = pauses.Next(std::chrono::duration_cast<milliseconds>(steady_clock::now() - start));
        if (!pause || !m_connection->Pause(*pause))
            return;
        Attempt();
    }
}

void ServerCallJob::Attempt() {
    m_outcome->Set(RequestErrorCode::UnspecifiedError);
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
