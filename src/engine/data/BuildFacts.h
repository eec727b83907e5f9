// What there is to know about this build of the game and the device it runs on.
#pragma once
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct BuildFacts {
    static std::string_view GetVersion();    // "major.minor.patch"
    static std::string_view GetIdentifier(); // the game's name in the stores
    static bool IsForDevelopers();           // not what players get
    static void LetDevelopersIn();           // for programs that measure what players get, and want the developers' menu for it
    static std::string_view GetPlatform();   // "Android", "Linux"
    static std::string GetDeviceLanguage();  // "en"
    static std::string GetDeviceModel();     // as its maker calls it; "Unknown" where nobody tells
};

// Named values that go with the report of a crash: who played, against which server. An empty one is left out.
struct CrashFacts {
    static void Set(std::string_view name, std::string_view value);
    static std::string Get(std::string_view name);
    // From now on a program that dies by a fault prints them first.
    static void PrintOnCrash();
    // It leaves them in the player's folder as well, in a file of its own. The oldest make room.
    static void KeepReports();
    // The latest first.
    static std::vector<std::filesystem::path> FindReports();
};

} // namespace engine
