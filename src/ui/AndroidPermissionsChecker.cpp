/*
 * Finds out which of the listed permissions matter on this device and are still missing, explains
 * them, asks for them and keeps the result. Check starts a routine that sorts the permissions with
 * UpdatePermissions, before and after asking, and ends in Done. A static count, raised in Check
 * and lowered in Done or WhenDisabled, tells whether any checker is at work.
 */
#include "ui/AndroidPermissionsChecker.h"

#include "engine/core/Log.h"
#include "services/AndroidFunctionCaller.h"
#include "ui/SimplePopupCreator.h"

namespace game {

namespace {

// Those that the app declares; empty when unknown.
const std::string& GetDeclared() {
    // Asked once and kept. The commas at both ends let every name be found as a whole: "A,B"
    // becomes ",A,B,".
    static const std::string declared =
        "," + AndroidFunctionCaller(kCustomClass).Call("GetUserPermissions", {kCurrentActivity}, "").GetText() + ",";
    return declared;
}

bool IsDeclared(const std::string& permission) {
    // An empty answer leaves just ",,": the list is unknown then, and every permission passes as
    // declared.
    return GetDeclared() == ",," || GetDeclared().find("," + permission + ",") != std::string::npos;
}

bool Applies(const AndroidPermissionsChecker::AndroidPermission& each) {
    static const auto version = int(AndroidFunctionCaller(kCustomClass).Call("GetAndroidVersion", {}, 0).GetInteger());
    // Version 0 means that the device gave none, and the limits are ignored. Otherwise both ends
    // count: with 23 and 32, versions 23 and 32 apply but 33 does not. A maximum of 0 sets no
    // upper limit.
    return !each.m_permission.empty() &&
           (!version || (version >= each.m_minSdkVersion && (!each.m_maxSdkVersion || version <= each.m_maxSdkVersion)));
}

// A device that fails to answer has not granted anything.
bool IsGranted(const std::string& permission) {
    try {
        return AndroidPlatform::Get().HasPermission(permission);
    } catch (const std::exception& exception) {
        engine::LogException(permission, exception);
        return false;
    }
}

std::shared_ptr<engine::AsyncOperation> Request(const std::vector<std::string>& permissions) {
    try {
        return AndroidPlatform::Get().RequestPermissions(permissions);
    } catch (const std::exception& exception) {
        engine::LogException("asking for permissions", exception);
        return nullptr;
    }
}

engine::Routine WaitForPopup(engine::Ref<SimplePopup> popup) {
    // Looks once a frame, until the reference no longer holds a popup.
    while (popup)
        co_yield engine::NextFrame();
}

} // namespace

void AndroidPermissionsChecker::AndroidPermission::Describe(engine::Describer<AndroidPermission>& type) {
    type.Field<&AndroidPermission::m_permission>("m_permission")
        .Field<&AndroidPermission::m_reason>("m_reason")
        .Field<&AndroidPermission::m_minSdkVersion>("m_minSdkVersion")
        .Field<&AndroidPermission::m_maxSdkVersion>("m_maxSdkVersion");
}

void AndroidPermissionsChecker::Describe(engine::Describer<AndroidPermissionsChecker>& type) {
    type.Base<PermissionsChecker>()
        .Field<&AndroidPermissionsChecker::m_permissions>("m_permissions")
        .Field<&AndroidPermissionsChecker::m_explanation>("m_explanation")
        .Field<&AndroidPermissionsChecker::m_required>("m_required")
        .Field<&AndroidPermissionsChecker::m_automaticCheck>("m_automaticCheck");
}

void AndroidPermissionsChecker::WhenCreated() {
    if (!AndroidPlatform::Get().IsPresent() || m_permissions.empty())
        m_hasChecked = m_hasPermissions = true;
    else if (m_automaticCheck)
        Check();
}

// Its check has ended with it; another one may begin later.
void AndroidPermissionsChecker::WhenDisabled() {
    // The exchange lowers the count only if a check was still open, since Done has already lowered
    // it for a finished one.
    if (std::exchange(m_isChecking, false))
        --ms_activeChecksCount;
}

void AndroidPermissionsChecker::Check() {
    // A second call during or after a check does nothing, so each checker adds at most one to the
    // count.
    if (m_isChecking || m_hasChecked)
        return;
    m_isChecking = true;
    ++ms_activeChecksCount;
    StartRoutine(DoCheck());
}

void AndroidPermissionsChecker::UpdatePermissions() {
    m_deniedPermissions.clear();
    m_invalidPermissions.clear();
    m_deniedReasons.clear();
    for (const AndroidPermission& each : m_permissions) {
        if (!Applies(each))
            continue;
        if (!IsDeclared(each.m_permission)) {
            // An undeclared permission is never asked for, and doesn't keep the check from ending
            // well, as only denied ones are tested for that.
            m_invalidPermissions.push_back(each.m_permission);
        } else if (!IsGranted(each.m_permission)) {
            m_deniedPermissions.push_back(each.m_permission);
            // Each reason begins on a new line, the first one too, so they can follow the words of
            // the explanation directly.
            m_deniedReasons += "\r\n" + (each.m_reason.empty() ? each.m_permission : each.m_reason);
        }
    }
}

engine::Routine AndroidPermissionsChecker::DoCheck() {
    co_yield engine::NextFrame();
    do {
        UpdatePermissions();
        if (!HasDeniedPermissions())
            co_return Done(true);
        if (!m_explanation.empty()) {
            SimplePopupCreator popup;
            popup.SetupPopupForType("<ANDROID_PERMISSION_DENIED_TITLE>", m_explanation, {},
                                    SimplePopupCreator::PopupType::JustText);
            popup.SetVariables({{"REASONS", VariableContext(m_deniedReasons)}});
            popup.AddOKButton();
            co_yield WaitForPopup(popup.CreatePopup());
        }
        // The outcome isn't read from the request: the permissions are looked up afresh
        // afterwards, whatever the player answered.
        co_yield engine::Wait(Request(m_deniedPermissions));
        UpdatePermissions();
        if (!HasDeniedPermissions())
            co_return Done(true);
    } while (m_required);

    // Reached only when the permissions aren't required: the player is told once that they are
    // missing, and the check ends without them.
    SimplePopupCreator popup;
    popup.SetupPopupForType("<ANDROID_PERMISSION_DENIED_TITLE>", "<ANDROID_PERMISSION_DENIED_MESSAGE>", {},
                            SimplePopupCreator::PopupType::JustText);
    popup.AddOKButton();
    co_yield WaitForPopup(popup.CreatePopup());
    Done(false);
}

void AndroidPermissionsChecker::Done(bool hasPermissions) {
    m_hasChecked = true;
    m_hasPermissions = hasPermissions;
    // With the lists emptied, HasDeniedPermissions and HasInvalidPermissions turn false even after
    // a refusal; HasPermissions holds the result.
    m_deniedPermissions.clear();
    m_invalidPermissions.clear();
    m_isChecking = false;
    --ms_activeChecksCount;
}

} // namespace game
