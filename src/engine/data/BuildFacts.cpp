#include "engine/data/BuildFacts.h"

#include <csignal>
#include <cstdlib>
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

bool BuildFacts::IsForDevelopers() {
#ifdef NDEBUG
    return false;
#else
    return true;
#endif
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
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

void PrintAndDie(int signal) {
    const std::string& report = TheState().report;
    [[maybe_unused]] const ssize_t written = ::write(STDERR_FILENO, report.data(), report.size());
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
    state.report.swap(report);
}

std::string CrashFacts::Get(std::string_view name) {
    const auto found = TheState().values.find(name);
    return found == TheState().values.end() ? std::string() : found->second;
}

void CrashFacts::PrintOnCrash() {
    TheState();
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        std::signal(signal, &PrintAndDie);
}

} // namespace engine
