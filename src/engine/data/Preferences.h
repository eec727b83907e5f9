// Small settings that outlive the program: is the sound on, which language. They lie in the player's folder.
#pragma once
#include <string>
#include <string_view>

namespace engine {

// A value of another kind, or none, reads as the default.
struct Preferences {
    static int GetInt(std::string_view name, int otherwise = 0);
    static float GetFloat(std::string_view name, float otherwise = 0);
    static std::string GetText(std::string_view name, std::string_view otherwise = {});
    static bool Has(std::string_view name);

    static void SetInt(std::string_view name, int value);
    static void SetFloat(std::string_view name, float value);
    static void SetText(std::string_view name, std::string_view value);

    // Has what changed written by another thread. It also happens when the game goes to the background and when it ends.
    static void Save();
};

} // namespace engine
