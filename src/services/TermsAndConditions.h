// Whether the player has agreed to the terms of service, once for each installation.
#pragma once
#include "engine/data/Preferences.h"

namespace game {

struct TermsAndConditions {
    static constexpr int TERMS_AND_CONDITIONS_VERSION = 1;
    static constexpr std::string_view TERMS_AND_CONDITIONS_KEY = "TermsAndConditions";

    static bool HasAgreedToTermsAndConditions() { return engine::Preferences::GetInt(TERMS_AND_CONDITIONS_KEY) > 0; }
    static void OnAgreedToTermsAndConditions() {
        engine::Preferences::SetInt(TERMS_AND_CONDITIONS_KEY, TERMS_AND_CONDITIONS_VERSION);
        engine::Preferences::Save();
    }
};

} // namespace game
