/*
 * Turns a profile into packed bytes and back, in jobs on one thread. A save serialises, compresses
 * and encrypts; a load undoes these steps in reverse. Each job keeps its outcome for the caller,
 * who reads it once the job is done.
 */
#include "player/DataSaver.h"

#include "engine/core/Log.h"
#include "player/PlayerProfile.h"
#include "player/ProfileFiles.h"
#include "saves/Base64.h"
#include "saves/DataCompressor.h"
#include "saves/DataEncrypter.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

namespace {

// The profile is copied in the constructor, on the caller's thread, so the game may go on changing
// its own while the job works.
class SaveProfile final : public SaveJob {
public:
    // Without files the bytes are kept for the caller.
    SaveProfile(const PlayerProfile& profile, std::shared_ptr<const ProfileFiles> files) :
        m_profile(std::make_unique<PlayerProfile>(profile)), m_files(std::move(files)) {}

private:
    void DoJob() override {
        // Having no files is what marks a save for the server, here and in the lines below.
        std::string bytes = DataSaver::Pack(DataSaver::Serialise(*m_profile, !m_files));
        // The copy has served its purpose, so its memory is given back before the file is written.
        m_profile.reset();
        m_succeeded = !m_files || m_files->Save(bytes);
        if (!m_files)
            m_bytes = std::move(bytes);
    }
    // An exception leaves m_succeeded false, so the caller sees a failed save.
    void JobException(const std::exception& exception) override { engine::LogException("saving the profile", exception); }

    std::unique_ptr<PlayerProfile> m_profile;
    std::shared_ptr<const ProfileFiles> m_files;
};

class LoadProfileData final : public LoadJob {
public:
    explicit LoadProfileData(std::optional<std::string> bytes) : m_data(std::move(bytes)) {}

private:
    void DoJob() override {
        // The text could not be decoded, and the profile stays null.
        if (!m_data)
            return;
        DataSaver::ReadResult result = DataSaver::Read(std::move(*m_data), true);
        // The problem decides, not the pointer: Read gives a new, empty profile along with some
        // problems, and that one must not reach the caller.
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
    explicit LoadProfileFile(std::shared_ptr<ProfileFiles> files) : m_files(std::move(files)) {}

private:
    void DoJob() override {
        ProfileFiles::Found found = m_files->Load();
        m_profile = std::move(found.profile);
        m_hasLostProgress = found.hasLostProgress;
    }
    void JobException(const std::exception& exception) override { engine::LogException("reading the profile", exception); }

    std::shared_ptr<ProfileFiles> m_files;
};

// The caller names Result, and NewJob is deduced. The job is shared with the thread, while the
// caller gets a const view of it, enough to read the outcome.
template <class Result, class NewJob>
std::shared_ptr<const Result> Queue(JobThread& thread, std::shared_ptr<NewJob> job) {
    thread.AddJob(job);
    return job;
}

} // namespace

DataSaver::DataSaver() : m_files(std::make_shared<ProfileFiles>()) {}

std::shared_ptr<const SaveJob> DataSaver::SavePlayerProfile(const PlayerProfile& profile, bool isForServer) {
    return Queue<SaveJob>(m_jobThread, std::make_shared<SaveProfile>(profile, isForServer ? nullptr : m_files));
}

std::shared_ptr<const LoadJob> DataSaver::LoadPlayerProfile() {
    return Queue<LoadJob>(m_jobThread, std::make_shared<LoadProfileFile>(m_files));
}

std::shared_ptr<const LoadJob> DataSaver::LoadPlayerProfileFromBase64Data(std::string_view text) {
    // Decoding happens at once on the caller's thread, so the text needn't outlive this call. Only
    // unpacking and reading wait for the job.
    return Queue<LoadJob>(m_jobThread, std::make_shared<LoadProfileData>(DecodeBase64(text)));
}

void DataSaver::SetFileAside(std::string_view problem) const {
    m_files->SetAside(problem);
}

std::string DataSaver::Serialise(const PlayerProfile& profile, bool isForServer) {
    XmlDocWriter document("PlayerProfile", isForServer);
    document.GetRoot().AddSaveDataFromObjectMembers(profile);
    return document.Save();
}

DataSaver::ReadResult DataSaver::Deserialise(std::string xml) {
    const XmlDocReader document(std::move(xml), kLongestText);
    auto profile = std::make_shared<PlayerProfile>();
    if (document.IsValid()) {
        document.GetRoot().SetObjectMembersFromSaveData(*profile);
        // Checked again because setting the members can also turn up a problem; a half-filled
        // profile is dropped. Text that is bad from the start gives a new profile with the problem
        // instead.
        if (!document.IsValid())
            profile = nullptr;
    }
    return {std::move(profile), document.GetProblem()};
}

std::string DataSaver::Pack(std::string_view xml) {
    // Compression has to come first, since encrypted bytes hardly shrink.
    std::string bytes = Compress(xml);
    DataEncrypter().Encrypt(bytes);
    return bytes;
}

std::optional<std::string> DataSaver::Unpack(std::string bytes, size_t longestText) {
    DataEncrypter().Decrypt(bytes);
    return Decompress(bytes, longestText);
}

DataSaver::ReadResult DataSaver::Read(std::string bytes, bool isFromServer) {
    const size_t longestText = isFromServer ? XmlDocReader::kLongestText : kLongestText;
    // Two limits apply: packed bytes above 67,108,864 are refused before any unpacking, and the
    // text may not outgrow longestText. The stricter limit for the server takes effect only here,
    // as Deserialise uses the same one for both sources.
    std::optional<std::string> xml = bytes.size() <= kLargestFile ? Unpack(std::move(bytes), longestText) : std::nullopt;
    if (!xml)
        return {std::make_shared<PlayerProfile>(), "it is damaged, too large or of another game"};
    return Deserialise(std::move(*xml));
}

} // namespace game
