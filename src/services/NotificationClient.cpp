#include "services/NotificationClient.h"

#include "engine/data/Files.h"
#include "framework/TimeUtil.h"
#include "services/AndroidNotificationManager.h"

#include <fmt/chrono.h>

namespace game {

namespace {

class ListOfNotifications final : public NotificationClient {
public:
    // What an earlier run left is out of date.
    ListOfNotifications() {
        std::error_code ignored;
        std::filesystem::remove(GetFile(), ignored);
    }
    void Add(int64_t secondsFromNow, const std::string& id, int /*groupID*/, const std::string& title, const std::string& message,
             const std::string& /*buttonText*/) override {
        const auto time = std::chrono::floor<std::chrono::seconds>(TimeUtil::UTCTime() + std::chrono::seconds(secondsFromNow));
        m_lines[id] = fmt::format("{:%F %T} {}: {} | {}\n", time, id, title, message);
        Write();
    }
    void Cancel(const std::string& id) override {
        if (m_lines.erase(id))
            Write();
    }
    void CancelAll() override {
        if (!std::exchange(m_lines, {}).empty())
            Write();
    }

private:
    static std::filesystem::path GetFile() { return engine::Folders::GetPersistent() / "notifications.txt"; }
    void Write() const {
        std::string text;
        for (const auto& [id, line] : m_lines)
            text += line;
        engine::WriteFileLater(GetFile(), std::move(text));
    }
    std::map<std::string, std::string> m_lines;
};

} // namespace

NotificationClient& NotificationClient::Get() {
    static NotificationClient* const client = AndroidPlatform::Get().IsPresent()
                                                  ? static_cast<NotificationClient*>(new AndroidNotificationManager)
                                                  : new ListOfNotifications;
    return *client;
}

} // namespace game
