/*
 * Keeps one record in memory and in a JSON file. GetInfo loads it at the first use, and the
 * setters change it and write the whole record back. The version stored with it shows when the
 * segment belongs to another version of the app.
 */
#include "services/AppVersionInfo.h"

#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "framework/FileUtil.h"
#include "framework/TimeUtil.h"

namespace game {

namespace {

std::filesystem::path GetFile() {
    return engine::Folders::GetPersistent() / "appversioninfo.json";
}

std::string GetRunningVersion() {
    return std::string(engine::BuildFacts::GetVersion());
}

} // namespace

AppVersionInfo::Info::Info() : AppVersion(GetRunningVersion()) {}

void AppVersionInfo::Info::Describe(engine::Describer<Info>& type) {
    type.Field<&Info::VersionTag>("VersionTag")
        .Field<&Info::SegmentCheckTime>("SegmentCheckTime")
        .Field<&Info::Segment>("Segment")
        .Field<&Info::AppVersion>("AppVersion")
        .Field<&Info::AdProvider>("AdProvider");
}

AppVersionInfo& AppVersionInfo::Get() {
    // Never deleted, so it can still be used while other statics are destroyed at exit.
    static auto* info = new AppVersionInfo;
    return *info;
}

AppVersionInfo::Info& AppVersionInfo::GetInfo() {
    if (m_info)
        return *m_info;
    m_info = Info();
    std::error_code error;
    // A failed read may have filled some fields already, so the record starts afresh.
    if (std::filesystem::exists(GetFile(), error) && !FileUtil::ReadJSONFile(GetFile(), *m_info))
        m_info = Info();
    return *m_info;
}

void AppVersionInfo::Save() {
    // Needs a loaded record: callers go through GetInfo first.
    FileUtil::WriteJSONFile(GetFile(), *m_info);
}

std::string AppVersionInfo::GetAppVersionTag() {
    return GetInfo().Segment.value_or("");
}

std::string AppVersionInfo::GetAdvertProvider() {
    return GetInfo().AdProvider.value_or("");
}

void AppVersionInfo::CheckIfAppVersionHasChanged() {
    Info& info = GetInfo();
    if (info.AppVersion == GetRunningVersion())
        return;
    info.AppVersion = GetRunningVersion();
    info.Segment.reset();
    // The stored version matches again from here on, so it is the cleared time that makes the next
    // segment check due. The advert provider is kept.
    info.SegmentCheckTime = 0;
    Save();
}

bool AppVersionInfo::IsTimeForAnalyticsSegmentCheck() {
    const Info& info = GetInfo();
    const auto lastCheck = TimeUtil::FromFileTime(info.SegmentCheckTime);
    // After a check at 12:00 the next is due from 12:30, or at once under another version.
    return !lastCheck || info.AppVersion != GetRunningVersion() || TimeUtil::UTCTime() - *lastCheck >= std::chrono::minutes(30);
}

void AppVersionInfo::SetAppVersionTagTime() {
    Info& info = GetInfo();
    info.SegmentCheckTime = TimeUtil::ToFileTime(TimeUtil::UTCTime());
    info.AppVersion = GetRunningVersion();
    Save();
}

void AppVersionInfo::SetAppVersionTagTimeAndSegment(std::optional<std::string> segment) {
    GetInfo().Segment = std::move(segment);
    // Comes last because it also saves, which writes the new segment in the same go.
    SetAppVersionTagTime();
}

void AppVersionInfo::SetAdProvider(std::optional<std::string> provider) {
    GetInfo().AdProvider = std::move(provider);
    Save();
}

} // namespace game
