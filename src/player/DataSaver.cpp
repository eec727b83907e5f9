#include "player/DataSaver.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "player/PlayerProfile.h"
#include "saves/Base64.h"
#include "saves/DataCompressor.h"
#include "saves/DataEncrypter.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <fmt/format.h>

namespace game {

namespace {

class SaveProfile final : public SaveJob {
public:
    // Without a file the bytes are kept for the caller.
    SaveProfile(const PlayerProfile& profile, std::filesystem::path file) :
        m_profile(std::make_unique<PlayerProfile>(profile)), m_file(std::move(file)) {}

private:
    void DoJob() override {
        std::string bytes = DataSaver::Pack(DataSaver::Serialise(*m_profile, m_file.empty()));
        m_profile.reset();
        if (m_file.empty())
            m_bytes = std::move(bytes);
        m_succeeded = m_file.empty() || engine::WriteFileKeepingPrevious(m_file, bytes);
    }
    void JobException(const std::exception& exception) override { engine::LogException("saving the profile", exception); }

    std::unique_ptr<PlayerProfile> m_profile;
    std::filesystem::path m_file;
};

DataSaver::ReadResult ReadProfile(std::optional<std::string> xml) {
    if (!xml)
        return {std::make_shared<PlayerProfile>(), "it is damaged, too large or of another game"};
    return DataSaver::Deserialise(std::move(*xml));
}

void SetAside(const std::filesystem::path& file, std::string_view problem) {
    const std::filesystem::path aside = engine::SetFileAside(file);
    engine::LogError(fmt::format("Can't use {}: {}. {}", file.string(), problem,
                                 aside.empty() ? "Nor can it be renamed" : "It is kept as " + aside.filename().string()));
}

class LoadProfileData final : public LoadJob {
public:
    explicit LoadProfileData(std::optional<std::string> bytes) : m_data(std::move(bytes)) {}

private:
    void DoJob() override {
        if (!m_data)
            return;
        DataSaver::ReadResult result = ReadProfile(DataSaver::Unpack(std::move(*m_data)));
        if (result.problem.empty())
            m_profile = std::move(result.profile);
        else
            engine::LogError("Can't use the profile of the server: " + result.problem);
    }
    void JobException(const std::exception& exception) override { engine::LogException("reading a profile", exception); }

    std::optional<std::string> m_data;
};

class LoadProfileFile final : public LoadJob {
public:
    explicit LoadProfileFile(std::filesystem::path file) : m_file(std::move(file)) {}

private:
    void DoJob() override {
        if (!Read(m_file))
            Read(engine::GetPreviousFile(m_file));
    }
    // True when the file held a good profile. What an unreadable one gives counts only until there is a better one.
    bool Read(const std::filesystem::path& file) {
        std::error_code error;
        if (!std::filesystem::exists(file, error))
            return false;
        DataSaver::ReadResult result = ReadProfile(DataSaver::UnpackFile(file));
        const bool isGood = result.problem.empty();
        if (isGood || !std::exchange(m_hasSeenFile, true))
            m_profile = std::move(result.profile);
        if (!isGood)
            SetAside(file, result.problem);
        return isGood;
    }
    void JobException(const std::exception& exception) override { engine::LogException("reading the profile", exception); }

    std::filesystem::path m_file;
    bool m_hasSeenFile = false;
};

template <class Result, class NewJob>
std::shared_ptr<const Result> Queue(JobThread& thread, std::shared_ptr<NewJob> job) {
    thread.AddJob(job);
    return job;
}

} // namespace

DataSaver::DataSaver() : m_filePath(engine::Folders::GetPersistent() / "PlayerProfile.dat") {}

std::shared_ptr<const SaveJob> DataSaver::SavePlayerProfile(const PlayerProfile& profile, bool isForServer) {
    return Queue<SaveJob>(m_jobThread,
                          std::make_shared<SaveProfile>(profile, isForServer ? std::filesystem::path() : m_filePath));
}

std::shared_ptr<const LoadJob> DataSaver::LoadPlayerProfile() {
    return Queue<LoadJob>(m_jobThread, std::make_shared<LoadProfileFile>(m_filePath));
}

std::shared_ptr<const LoadJob> DataSaver::LoadPlayerProfileFromBase64Data(std::string_view text) {
    return Queue<LoadJob>(m_jobThread, std::make_shared<LoadProfileData>(DecodeBase64(text)));
}

void DataSaver::SetFileAside(std::string_view problem) const {
    std::error_code error;
    SetAside(std::filesystem::exists(m_filePath, error) ? m_filePath : engine::GetPreviousFile(m_filePath), problem);
}

std::string DataSaver::Serialise(const PlayerProfile& profile, bool isForServer) {
    XmlDocWriter document("PlayerProfile", isForServer);
    document.GetRoot().AddSaveDataFromObjectMembers(profile);
    return document.Save();
}

DataSaver::ReadResult DataSaver::Deserialise(std::string xml) {
    const XmlDocReader document(std::move(xml));
    auto profile = std::make_shared<PlayerProfile>();
    if (document.IsValid()) {
        document.GetRoot().SetObjectMembersFromSaveData(*profile);
        if (!document.IsValid())
            profile = nullptr;
    }
    return {std::move(profile), document.GetProblem()};
}

std::string DataSaver::Pack(std::string_view xml) {
    std::string bytes = Compress(xml);
    DataEncrypter().Encrypt(bytes);
    return bytes;
}

std::optional<std::string> DataSaver::Unpack(std::string bytes) {
    DataEncrypter().Decrypt(bytes);
    return Decompress(bytes, XmlDocReader::kLongestText);
}

std::optional<std::string> DataSaver::UnpackFile(const std::filesystem::path& file) {
    std::error_code error;
    if (std::filesystem::file_size(file, error) > XmlDocReader::kLongestText)
        return std::nullopt;
    std::optional<std::string> bytes = engine::ReadFile(file);
    return bytes ? Unpack(std::move(*bytes)) : std::nullopt;
}

} // namespace game
