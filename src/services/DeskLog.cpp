/*
 * Turns each event into a line of text at the end of a file in the persistent folder. The caller's
 * thread takes the time and formats the line, and a job on the log's own thread does the slow
 * part, the writing.
 */
#include "services/DeskLog.h"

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
        // A size that can't be read, as before the first line, counts as not full. Above 4 << 20 =
        // 4194304 bytes the file is emptied and starts again with this line.
        const bool isFull = !error && size > kLargest;
        std::ofstream(m_file, isFull ? std::ios::trunc : std::ios::app) << m_line;
    }
    void JobException(const std::exception& exception) override { engine::LogException(m_file.string(), exception); }

    std::filesystem::path m_file;
    std::string m_line;
};

} // namespace

void DeskLog::Write(const std::string& name, const engine::Json& parameters) {
    const auto now = std::chrono::floor<std::chrono::seconds>(engine::GetUtcNow());
    m_jobThread.AddJob(std::make_shared<AppendLine>(engine::Folders::GetPersistent() / m_file,
                                                    fmt::format("{:%F %T} {} {}\n", now, name, parameters.Write())));
}

} // namespace game
