/*
 * Answers what build and device the game runs on, and keeps named facts to print when the program
 * dies by a signal. The facts are joined into finished text whenever one is set, since the signal
 * handler only writes what is ready. PrintOnCrash installs that handler; KeepReports names a file
 * for it, which is created only when a crash is written.
 */
#include "engine/data/BuildFacts.h"

#include "engine/core/Clock.h"
#include "engine/data/Files.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <map>
#include <unistd.h>

namespace engine {

std::string_view BuildFacts::GetVersion() {
    return GAME_VERSION;
}
std::string_view BuildFacts::GetIdentifier() {
    return GAME_IDENTIFIER;
}

namespace {

#ifdef NDEBUG
bool g_isForDevelopers = false;
#else
bool g_isForDevelopers = true;
#endif

} // namespace

bool BuildFacts::IsForDevelopers() {
    return g_isForDevelopers;
}
void BuildFacts::LetDevelopersIn() {
    g_isForDevelopers = true;
}

std::string_view BuildFacts::GetPlatform() {
#ifdef __ANDROID__
    return "Android";
#else
    return "Linux";
#endif
}

std::string BuildFacts::GetDeviceLanguage() {
    const char* locale = std::getenv("LANG"); // "el_GR.UTF-8"
    // Keeps the first two letters: "el_GR.UTF-8" gives "el". An unset LANG, "C" and "C.UTF-8" all
    // end up as "en".
    const std::string_view language = std::string_view(locale ? locale : "").substr(0, 2);
    return language.size() == 2 && language != "C." ? std::string(language) : "en";
}

std::string BuildFacts::GetDeviceModel() {
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::string name;
    std::getline(file, name);
    return name.empty() ? "Unknown" : name;
}

namespace {

struct State {
    std::map<std::string, std::string, std::less<>> values;
    std::string report; // ready to be printed: a crashing program can't put it together any more
    std::string file;   // where it stays; empty for nowhere
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

void PrintAndDie(int signal) {
    char reason[] = "crash: signal 00\n";
    // Positions 14 and 15 are the two zeros in the text: signal 11 puts '1' and '1' there, signal
    // 6 puts '0' and '6'.
    reason[14] = char('0' + signal / 10 % 10);
    reason[15] = char('0' + signal % 10);
    const State& state = TheState();
    const int file = state.file.empty() ? -1 : ::open(state.file.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    for (const int target : {STDERR_FILENO, file})
        for (const std::string_view part : {std::string_view(reason), std::string_view(state.report)})
            [[maybe_unused]] const ssize_t written = ::write(target, part.data(), part.size());
    // Back to the default action, so that the raised signal ends the program instead of coming
    // here again.
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

} // namespace

void CrashFacts::Set(std::string_view name, std::string_view value) {
    State& state = TheState();
    state.values.insert_or_assign(std::string(name), std::string(value));
    std::string report;
    for (const auto& [key, text] : state.values)
        if (!text.empty())
            report += "crash: " + key + " = " + text + "\n";
    // Built aside and swapped in, so a crash during the loop still prints the earlier report.
    state.report.swap(report);
}

std::string CrashFacts::Get(std::string_view name) {
    const auto found = TheState().values.find(name);
    return found == TheState().values.end() ? std::string() : found->second;
}

void CrashFacts::PrintOnCrash() {
    // Creates the state now, so that the handler doesn't have to allocate it.
    TheState();
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        std::signal(signal, &PrintAndDie);
}

static std::filesystem::path GetReportFolder() {
    return Folders::GetPersistent() / "crashes";
}

void CrashFacts::KeepReports() {
    constexpr size_t kMost = 10;
    std::error_code ignored;
    std::filesystem::create_directories(GetReportFolder(), ignored);
    const std::vector<std::filesystem::path> reports = FindReports();
    // Leaves nine, as this run may add the tenth: of 12 reports, those at 9, 10 and 11 go.
    for (size_t i = kMost - 1; i < reports.size(); ++i)
        std::filesystem::remove(reports[i], ignored);
    const auto now = std::chrono::floor<std::chrono::seconds>(GetUtcNow()).time_since_epoch().count();
    TheState().file = GetReportFolder() / (std::to_string(now) + ".txt");
}

std::vector<std::filesystem::path> CrashFacts::FindReports() {
    std::error_code error;
    std::vector<std::filesystem::path> reports;
    for (const auto& entry : std::filesystem::directory_iterator(GetReportFolder(), error))
        reports.push_back(entry.path());
    // The names are seconds since the epoch with equally many digits, so descending order by name
    // puts the latest first.
    std::ranges::sort(reports, std::greater());
    return reports;
}

} // namespace engine
