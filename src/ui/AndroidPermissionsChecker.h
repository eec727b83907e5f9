// Asks the player for the permissions that Android wants to be asked for, and says why.
#pragma once
#include "services/PermissionsChecker.h"
#include "ui/Popup.h"

#include <string>
#include <vector>

namespace game {

class AndroidPermissionsChecker final : public PermissionsChecker {
public:
    struct AndroidPermission {
        std::string m_permission; // "android.permission.READ_EXTERNAL_STORAGE"
        std::string m_reason;     // shown when it is missing; its name when empty
        int m_minSdkVersion = 0;  // 0 for any
        int m_maxSdkVersion = 0;
        static void Describe(engine::Describer<AndroidPermission>& type);
    };
    static void Describe(engine::Describer<AndroidPermissionsChecker>& type);
    void WhenCreated() override;
    void WhenDisabled() override;

    void Check() override;
    bool HasPermissions() const override { return m_hasPermissions; }
    bool IsChecking() const { return m_isChecking; }
    bool HasChecked() const { return m_hasChecked; }
    // While it checks: those that the player can still grant, and those that the app forgot to declare.
    bool HasDeniedPermissions() const { return !m_deniedPermissions.empty(); }
    bool HasInvalidPermissions() const { return !m_invalidPermissions.empty(); }
    static bool AreAnyChecking() { return ms_activeChecksCount > 0; }

private:
    engine::Routine DoCheck();
    void UpdatePermissions();
    void Done(bool hasPermissions);

    static inline int ms_activeChecksCount = 0;

    std::vector<AndroidPermission> m_permissions;
    std::string m_explanation; // a text with <REASONS>; empty: nothing is explained
    bool m_required = false;   // asks until they are granted
    bool m_automaticCheck = false;
    std::vector<std::string> m_deniedPermissions;
    std::vector<std::string> m_invalidPermissions;
    std::string m_deniedReasons;
    bool m_isChecking = false;
    bool m_hasChecked = false;
    bool m_hasPermissions = false;
};

} // namespace game
