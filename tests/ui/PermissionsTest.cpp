/*
 * Runs an AndroidPermissionsChecker from scene text against a pretended phone, once for each row
 * of a table. The checker begins by itself when its scene is loaded, asks the phone for its
 * version, the declared permissions and the granted ones, and then requests what is still denied.
 * Phone counts the requests and grants at the one that the row names, and ten frames later the
 * test compares the outcome.
 */
#include "services/AndroidFunctionCaller.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/AndroidPermissionsChecker.h"
#include "ui/UiTypes.h"

#include <set>

namespace {

// Grants what it is asked for, if at all, when the player has seen the question.
class Phone final : public game::AndroidPlatform {
public:
    bool IsPresent() override { return true; }
    engine::Json Call(const std::string&, int, const std::string& method, const std::vector<engine::Json>&) override {
        // The version is 22, and whatever else is called gets the list of declared permissions.
        return method == "GetAndroidVersion" ? engine::Json(22) : engine::Json("read,write,call");
    }
    bool HasPermission(const std::string& permission) override {
        return fails ? throw std::runtime_error("no answer") : granted.contains(permission);
    }
    std::shared_ptr<engine::AsyncOperation> RequestPermissions(const std::vector<std::string>& permissions) override {
        if (fails)
            throw std::runtime_error("no answer");
        // While the player is being asked, the checker must already know what is denied. Whether
        // something is invalid is noted here too, for the test to compare later.
        const auto* const checker = engine::FindComponentOfType<game::AndroidPermissionsChecker>();
        EXPECT_TRUE(checker->HasDeniedPermissions());
        hasInvalid = checker->HasInvalidPermissions();
        // Requests count from 1, so a grantsAt of 0 means that the player refuses.
        if (++requests == grantsAt)
            granted.insert(permissions.begin(), permissions.end());
        return nullptr;
    }

    std::set<std::string> granted{"read"};
    bool fails = false;
    int grantsAt = 0;
    int requests = 0;
    bool hasInvalid = false;
};

using Permissions = test::Game;

TEST_F(Permissions, AreAskedForUntilTheyAreThereOrRefused) {
    // A phone that throws may lead to logged errors, which must not fail the test.
    failOnErrors = false;
    game::RegisterUiTypes();
    // "call" is not asked for where version 22 lies outside its limits, and an undeclared
    // permission is left out of the verdict. A refusal ends the matter after one request, unless
    // the permissions are required: then the question returns until the third is granted. When the
    // phone fails there is no request and no permission.
    const struct {
        const char* permissions;
        const char* more;
        int grantsAt;
        bool fails;
        int requests;
        bool has;
        bool hasInvalid = false;
    } cases[] = {
        {R"({"m_permission": "read"})", "", 0, false, 0, true},
        {R"({"m_permission": "undeclared"})", "", 0, false, 0, true},
        {R"({"m_permission": "call", "m_minSdkVersion": 23})", "", 0, false, 0, true},
        {R"({"m_permission": "call", "m_maxSdkVersion": 21})", "", 0, false, 0, true},
        {R"({"m_permission": "write"})", "", 1, false, 1, true},
        {R"({"m_permission": "write"})", "", 0, false, 1, false},
        {R"({"m_permission": "write"}, {"m_permission": "undeclared"})", "", 1, false, 1, true, true},
        {R"({"m_permission": "write"})", R"("m_required": true, )", 3, false, 3, true},
        {R"({"m_permission": "read"})", "", 0, true, 0, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(each.permissions) + each.more);
        Phone phone;
        phone.grantsAt = each.grantsAt;
        phone.fails = each.fails;
        game::AndroidPlatform::Set(&phone);
        engine::Scene& scene = test::LoadSceneText(std::string(R"({"name": "Asks", "AndroidPermissionsChecker": {)") + each.more +
                                                   R"("m_automaticCheck": true, "m_permissions": [)" + each.permissions + "]}}");
        const auto& checker = *engine::FindComponentOfType<game::AndroidPermissionsChecker>();
        // Counts as checking from loading on, before the first frame.
        EXPECT_TRUE(game::AndroidPermissionsChecker::AreAnyChecking());
        RunFrames(10);
        EXPECT_TRUE(checker.HasChecked());
        EXPECT_EQ(checker.HasPermissions(), each.has);
        EXPECT_EQ(phone.requests, each.requests);
        EXPECT_EQ(phone.hasInvalid, each.hasInvalid);
        // Holds after a refusal as well: the denied ones are known only while the check goes on.
        EXPECT_FALSE(checker.HasDeniedPermissions());
        EXPECT_FALSE(game::AndroidPermissionsChecker::AreAnyChecking());
        // The scene goes before the phone, as the checker asks the phone, and the phone lives only
        // for this round of the loop.
        scene.Unload();
        game::AndroidPlatform::Set(nullptr);
    }
}

} // namespace
