/*
 * Measures the two dancers frame by frame while an input script runs. The step works as a switch:
 * Watch creates an object with a StageWatch that outlives scene changes, and the next call finds
 * it, lets it Tell its results and destroys it. In between, Measure calls Look once a frame, which
 * stores a Frame and has CountBeats compare the female dancer's move with the music. The frames
 * and the three counters are all that Tell works from, so nothing is reported until the second
 * call.
 */
#include "boot/StageWatch.h"

#include "dance/AnimControlMain.h"
#include "engine/animation/Animator.h"
#include "engine/audio/MusicPlayer.h"
#include "engine/canvas/InputScript.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/display/Camera.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <array>
#include <fmt/format.h>
#include <glm/geometric.hpp>

namespace game {

namespace {

using engine::SceneObject;
using engine::Vector3;

constexpr std::array kJoints = {"hips",   "chest",   "head",    "upperarm.L", "upperarm.R", "forearm.L", "forearm.R", "hand.L",
                                "hand.R", "thigh.L", "thigh.R", "shin.L",     "shin.R",     "toe.L",     "toe.R"};

// A joint that isn't found counts as being where the dancer's own object is, so a misspelt name
// shifts the measurements without an error.
Vector3 GetPlace(const SceneObject& dancer, std::string_view joint) {
    const SceneObject* const object = dancer.FindBelow(joint);
    return (object ? object->GetTransform() : dancer.GetTransform()).GetPosition();
}

class StageWatch final : public engine::Component {
public:
    static void Describe(engine::Describer<StageWatch>& type) { type.Base<Component>(); }

    void WhenStarted() override { StartRoutine(Measure()); }
    // Once all have taken their places.
    engine::Routine Measure() {
        for (;; co_yield engine::EndOfFrame())
            Look();
    }
    void Look() {
        AnimControlMain* const dancers = AnimControlMain::Instance();
        // Moments without both dancers and the camera are left out, so the seconds in the table
        // can have gaps.
        if (!dancers || !dancers->AnimFemale() || !dancers->AnimMale() || !dancers->CharacterCamera())
            return;
        const SceneObject& she = dancers->AnimFemale()->GetObject();
        const SceneObject& he = dancers->AnimMale()->GetObject();
        const engine::Camera& camera = *dancers->CharacterCamera();
        const Frame now{.seconds = engine::Clock::GetGameTime(),
                        .camera = std::min(GetDistance(camera, she), GetDistance(camera, he)),
                        .shoesAreHidden = HidesShoes(camera, she) || HidesShoes(camera, he),
                        .turn = GetTurn(she),
                        .hem = GetHem(she),
                        .hands = GetGap(she, he)};
        // Stored only after GetTurn has run, because GetTurn knows the first look by m_frames
        // being empty.
        m_frames.push_back(now);
        CountBeats(*dancers->AnimFemale());
    }

    // How long her feet land with the tune's beats, and her "one" with its own.
    void CountBeats(engine::Animator& dancer) {
        // In beats, to either side: at two beats a second, 0.06 s early or late still counts.
        constexpr double kNear = 0.12;
        const auto pulse = engine::MusicPlayer::GetPulse();
        // During a transition, the move that is coming in is the one to judge.
        const engine::AnimatorStateInfo move = dancer.IsInTransition() ? dancer.GetNextState() : dancer.GetCurrentState();
        const double beats = pulse ? double(move.length) * pulse->perSecond : 0;
        // Only moves that last a whole number of beats can be compared. At 2 beats a second, 4 s
        // make 8 beats, while 4.1 s make 8.2 and are left out. Without a pulse, beats is 0 and
        // ends here as well, which is why pulse can be dereferenced below.
        if (beats < 1 || std::abs(std::remainder(beats, 1)) > 0.02)
            return;
        // The tune's beat less the beat that the move has reached, shifted by half a beat. A move
        // of 8 beats at a normalised time of 0.25 has reached beat 2; with the tune at 5.55 this
        // gives 4.05, which is 0.05 from a whole beat. In a bar of 4 it is also 0.05 from a whole
        // bar, so both counters go up.
        const double behind = pulse->beat - double(move.normalisedTime) * beats + 0.5;
        ++m_counted;
        m_onBeat += std::abs(std::remainder(behind, 1)) < kNear;
        m_onBar += std::abs(std::remainder(behind, pulse->bar)) < kNear;
    }

    void Tell() const {
        // One frame spans no time, so there is nothing to sum up, and no table is written either.
        if (m_frames.size() < 2)
            return;
        float camera = 1000, fastest = 0, jerk = 0, last = 0, narrow = 1000, wide = 0, hands = 0, farthest = 0;
        int hidden = 0;
        std::string table = "seconds,camera,shoes hidden,degrees a second,hem,hands\n";
        for (const Frame& each : m_frames) {
            camera = std::min(camera, each.camera);
            hidden += each.shoesAreHidden;
            fastest = std::max(fastest, std::abs(each.turn));
            // The first frame's turn is 0, as last is here, so the first comparison adds nothing.
            jerk = std::max(jerk, std::abs(each.turn - last));
            last = each.turn;
            narrow = std::min(narrow, each.hem);
            wide = std::max(wide, each.hem);
            // Adds up to the mean, since each frame brings its share.
            hands += each.hands / float(m_frames.size());
            farthest = std::max(farthest, each.hands);
            table += fmt::format("{:.3f},{:.3f},{},{:.0f},{:.3f},{:.3f}\n", each.seconds, each.camera, int(each.shoesAreHidden),
                                 each.turn, each.hem, each.hands);
        }
        engine::Log(fmt::format(
            "{:.1f} s: camera {:.0f} cm from a dancer; shoes hidden {:.0f} %; she turns at up to {:.0f} degrees a "
            "second, {:.0f} more or less from one frame to the next; hem {:.0f} to {:.0f} cm; hands {:.0f} cm "
            "apart, at most {:.0f}",
            m_frames.back().seconds - m_frames.front().seconds, camera * 100, 100 * double(hidden) / double(m_frames.size()),
            fastest, jerk, narrow * 100, wide * 100, hands * 100, farthest * 100));
        // Whole-number division drops the fraction: 2 of 3 counted frames give 66 %. Frames that
        // CountBeats left out are not in m_counted and don't lower the result.
        if (m_counted > 0)
            engine::Log(fmt::format("{} % of the dance on the beat, {} % on the bar", 100 * m_onBeat / m_counted,
                                    100 * m_onBar / m_counted));
        engine::WriteFile("build/watch.csv", table);
    }

private:
    struct Frame {
        double seconds = 0;
        float camera = 0; // from the next joint, in metres
        bool shoesAreHidden = false;
        float turn = 0;  // in degrees a second
        float hem = 0;   // from her middle
        float hands = 0; // from one of hers to one of his
    };

    static float GetDistance(const engine::Camera& camera, const SceneObject& dancer) {
        float nearest = 1000;
        for (const char* const joint : kJoints)
            nearest = std::min(nearest, glm::distance(camera.GetTransform().GetPosition(), GetPlace(dancer, joint)));
        // A dancer who isn't active counts as 1000 m away, so the smaller of the two distances in
        // Look comes from the other one.
        return dancer.IsActiveInHierarchy() ? nearest : 1000;
    }

    // Half a shoe or more is behind the lip of the stage, or below the screen.
    static bool HidesShoes(const engine::Camera& camera, const SceneObject& dancer) {
        const SceneObject* const lip = engine::FindObjectByName("Lip");
        const engine::RectTransform* const rect = lip ? lip->FindRect() : nullptr;
        // Without a lip the edge is 0, the bottom of the screen.
        const float edge = rect ? rect->TransformPoint({0, rect->GetRect().Top(), 0}).y : 0;
        const auto isHidden = [&](std::string_view foot, std::string_view toe) {
            // The point halfway between foot and toe stands for the shoe; it is hidden once that
            // point is below the edge.
            return camera.WorldToScreen((GetPlace(dancer, foot) + GetPlace(dancer, toe)) / 2.f).y < edge;
        };
        return isHidden("foot.L", "toe.L") || isHidden("foot.R", "toe.R");
    }

    float GetTurn(const SceneObject& dancer) {
        const float yaw = dancer.GetTransform().GetLocalAngles().y;
        // DeltaAngle takes the short way round: from 350 to 10 degrees is a turn of 20, which in a
        // frame of 0.02 s makes 1000 degrees a second.
        const float turn =
            m_frames.empty() ? 0 : engine::DeltaAngle(std::exchange(m_yaw, yaw), yaw) / engine::Clock::GetDeltaTime();
        // Needed for the first look, when the exchange above doesn't run and m_yaw would stay 0.
        m_yaw = yaw;
        return turn;
    }

    // As wide as the tenth part of its points that is farthest out.
    static float GetHem(const SceneObject& dancer) {
        const SceneObject* const clothes = dancer.FindChild("Outfit");
        const auto* const outfit = clothes ? clothes->GetComponent<engine::SkinnedMeshRenderer>() : nullptr;
        if (!outfit || !outfit->GetMesh())
            return 0;
        // The hips are brought into the outfit's own space to be compared with the points of its
        // mesh. Only points below the hips count, and only their distance sideways, not their
        // height.
        const Vector3 hips = clothes->GetTransform().InverseTransformPoint(GetPlace(dancer, "hips"));
        std::vector<float> widths;
        for (const Vector3& point : outfit->BakeMesh().positions)
            if (point.y < hips.y)
                widths.push_back(glm::length(engine::Vector2(point.x - hips.x, point.z - hips.z)));
        if (widths.empty())
            return 0;
        // Puts just the wanted width into its sorted place, without sorting the rest. Of 200
        // widths it is index 200 - 20 - 1 = 179, so 20 points lie at least as far out; with fewer
        // than ten widths it is the widest.
        std::ranges::nth_element(widths, widths.end() - ptrdiff_t(widths.size() / 10) - 1);
        return widths[widths.size() - widths.size() / 10 - 1];
    }

    // The nearest of the four pairs of hands counts, so one joined pair is enough for a small gap.
    static float GetGap(const SceneObject& she, const SceneObject& he) {
        float gap = 1000;
        for (const char* const hers : {"fingers.L", "fingers.R"})
            for (const char* const his : {"fingers.L", "fingers.R"})
                gap = std::min(gap, glm::distance(GetPlace(she, hers), GetPlace(he, his)));
        return gap;
    }

    std::vector<Frame> m_frames;
    int m_counted = 0;
    int m_onBeat = 0;
    int m_onBar = 0;
    float m_yaw = 0;
};

engine::Routine Watch() {
    // An existing watch means that this is the second call, which ends the measurement instead of
    // starting one.
    if (StageWatch* const watch = engine::FindComponentOfType<StageWatch>()) {
        watch->Tell();
        engine::Destroy(&watch->GetObject());
        co_return;
    }
    SceneObject& watch = SceneObject::Create("StageWatch");
    engine::KeepAcrossScenes(watch);
    watch.AddComponent<StageWatch>();
}

} // namespace

void RegisterStageWatch() {
    engine::InputScript::AddStep("watch", &Watch);
}

} // namespace game
