// What a small file beside the profile remembers for this version of the app: the player's segment and whose adverts are shown.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace engine {
template <class T>
class Describer;
}

namespace game {

class AppVersionInfo {
public:
    // The one of the running game.
    static AppVersionInfo& Get();

    // Empty for none. The segment tells the backend which version of its answers this player gets.
    std::string GetAppVersionTag();
    std::string GetAdvertProvider();

    // A new version of the app forgets the segment.
    void CheckIfAppVersionHasChanged();
    // The segment is asked for again after half an hour.
    bool IsTimeForAnalyticsSegmentCheck();
    void SetAppVersionTagTime(); // it was asked for now
    void SetAppVersionTagTimeAndSegment(std::optional<std::string> segment);
    void SetAdProvider(std::optional<std::string> provider);

    // For tests: the next call reads the file again.
    void Forget() { m_info.reset(); }

    struct Info {
        Info(); // of the running version
        std::string VersionTag;
        int64_t SegmentCheckTime = 0; // a file time; 0 for never
        std::optional<std::string> Segment;
        std::string AppVersion;
        std::optional<std::string> AdProvider;
        static void Describe(engine::Describer<Info>& type);
    };

private:
    Info& GetInfo();
    void Save();

    std::optional<Info> m_info;
};

} // namespace game
