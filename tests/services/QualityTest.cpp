#include "engine/EngineTypes.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Preferences.h"
#include "engine/display/InputQueue.h"
#include "services/AdjustQualitySettings.h"
#include "services/AndroidFunctionCaller.h"
#include "services/LoadingProgress.h"
#include "services/ServiceTypes.h"
#include "support/PlayerFolder.h"

using engine::Preferences;
using game::AdjustQualitySettings;
using game::ELoadingBarPhase;

namespace {

class Quality : public test::PlayerFolder {
protected:
    Quality() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
    }
    AdjustQualitySettings& Begin() {
        AdjustQualitySettings& quality = engine::SceneObject::Create("Quality").AddComponent<AdjustQualitySettings>();
        RunFrames();
        return quality;
    }
};

TEST_F(Quality, HalvesItsWindowWithEachLook) {
    AdjustQualitySettings& quality = Begin();
    EXPECT_FLOAT_EQ(quality.GetScreenScale(), 0.75f);
    struct Step {
        double frame;
        int frames;
        float scale, low, high;
    };
    const Step steps[] = {{0.03, 20, 0.75f, 0.45f, 1.05f}, // says nothing: too few frames, and nobody watched before
                          {0.03, 40, 0.6f, 0.45f, 0.75f},  // slow
                          {0.02, 40, 0.6f, 0.45f, 0.75f},  // neither
                          {0.016, 40, 0.675f, 0.6f, 0.75f}};
    for (const Step& step : steps) {
        RunFrames(step.frames, step.frame);
        quality.AutoAdjustQuality();
        EXPECT_FLOAT_EQ(quality.GetScreenScale(), step.scale);
        EXPECT_FLOAT_EQ(quality.GetLowerBound(), step.low);
        EXPECT_FLOAT_EQ(quality.GetUpperBound(), step.high);
    }
    EXPECT_FLOAT_EQ(Preferences::GetFloat("NewRenderQuality"), 0.675f) << "the next start begins there";
}

TEST(FrameTimings, TheCardIsSlowOrFastOnAverage) {
    struct Case {
        float milliseconds;
        int frames;
        bool slow, fast;
    };
    for (const Case& expected :
         {Case{30, 61, true, false}, Case{20, 61, false, false}, Case{10, 61, false, true}, Case{10, 60, false, false}}) {
        game::AdvancedFrameTimings timings;
        for (int i = 0; i < expected.frames; ++i)
            timings.Add(expected.milliseconds);
        EXPECT_EQ(timings.Analyse().slow, expected.slow) << expected.milliseconds;
        EXPECT_EQ(timings.Analyse().fast, expected.fast) << expected.milliseconds;
    }
}

TEST_F(Quality, SavesEnergyUnlessThePlayerTouchesTheScreen) {
    AdjustQualitySettings& quality = Begin();
    EXPECT_FALSE(quality.IsEnergySaverEnabledNow());
    quality.UserToggleEnergySaver();
    EXPECT_TRUE(quality.IsEnergySaverEnabledNow());
    EXPECT_EQ(Preferences::GetInt("EnergySaver"), 1);
    engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Pressed});
    RunFrames();
    EXPECT_FALSE(quality.IsEnergySaverEnabledNow());
    engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Released});
    RunFrames();
    EXPECT_TRUE(quality.IsEnergySaverEnabledNow());
    quality.OverrideEnergySaver();
    EXPECT_FALSE(quality.IsEnergySaverEnabledNow());
}

TEST_F(Quality, SavesEnergyWhileThePhoneDoes) {
    struct Phone final : game::AndroidPlatform {
        bool IsPresent() override { return true; }
        engine::Json Call(const std::string&, int, const std::string& method, const std::vector<engine::Json>&) override {
            return method == "IsPowerSaveMode" && isSaving;
        }
        bool isSaving = true;
    } phone;
    game::AndroidPlatform::Set(&phone);
    Preferences::SetInt("EnergySaver", 0);
    AdjustQualitySettings& quality = Begin();
    constexpr int kFramesBetweenLooks = 120;
    RunFrames(kFramesBetweenLooks);
    EXPECT_TRUE(quality.IsEnergySaverEnabledNow());
    phone.isSaving = false;
    RunFrames(kFramesBetweenLooks);
    EXPECT_FALSE(quality.IsEnergySaverEnabledNow());
    game::AndroidPlatform::Set(nullptr);
}

TEST(LoadingBar, NeverGoesBackToAnEarlierPhase) {
    game::LoadingBarProgress bar;
    struct Step {
        ELoadingBarPhase phase;
        float progress, overall;
    };
    const Step steps[] = {{ELoadingBarPhase::CloudSync, -0.2f, 0},
                          {ELoadingBarPhase::GameUpdate, 0.5f, 0.5f},
                          {ELoadingBarPhase::SceneLoading, 0.25f, 0.75f},
                          {ELoadingBarPhase::GameUpdate, 0.9f, 0.75f},
                          {ELoadingBarPhase::SceneLoading, 1.7f, 1}};
    for (const Step& step : steps) {
        bar.SetProgress(step.phase, step.progress);
        EXPECT_FLOAT_EQ(bar.GetOverallProgress(), step.overall);
    }
}

} // namespace
