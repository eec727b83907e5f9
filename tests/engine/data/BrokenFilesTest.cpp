/*
 * Takes the game's own scenes, templates, animations and effects, spoils one spot in each and
 * plays the result. There is hardly an expectation in here: a test passes if reading, running and
 * destroying the broken data does not crash or throw. SpoilAll goes through a folder and hands
 * each spoilt copy to the test's function, which builds objects from it and passes one to Play.
 * The changes depend only on a seed, which is part of the failure message, so a failure can be
 * repeated.
 */
#include "engine/EngineTypes.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/data/Files.h"
#include "engine/data/SceneReader.h"
#include "engine/display/InputQueue.h"
#include "support/TestGame.h"

#include <random>

using engine::Asset;
using engine::Json;
using engine::SceneObject;

namespace {

// Makes one change somewhere in a file: a wrong value, a value from elsewhere, a member less or under another's name.
class Spoiler {
public:
    // Keeps pointers into the original, which must outlive the spoiler and stay unchanged.
    Spoiler(const Json& original, unsigned seed) : m_chance(seed) {
        Collect(original);
        m_target = m_nodes[Choose(m_nodes.size())];
    }
    Json Copy(const Json& json) {
        // The target is known by its address, so Copy has to be given the original itself, not a
        // copy of it. ~size_t(0) is an index no member has, so such an object keeps all its
        // members.
        Json copy = &json == m_target ? Spoil(json) : CopyParts(json, ~size_t(0));
        // The line goes along even with a replaced value, so that problems can still be traced to
        // a place in the file.
        copy.SetLine(json.GetLine());
        return copy;
    }

private:
    void Collect(const Json& json) {
        // The node goes in before its parts, so the list holds at least the root and choosing from
        // it cannot divide by zero.
        m_nodes.push_back(&json);
        for (const Json& item : json.GetItems())
            Collect(item);
        for (const auto& [name, member] : json.GetMembers())
            Collect(member);
    }
    // The count must not be 0.
    size_t Choose(size_t count) { return m_chance() % count; }

    // For an object with members, the three kinds of change are equally likely: one in three
    // spoils a member, and the remaining two thirds are halved between a value from elsewhere in
    // the file and one of the constants. Other values get one of the last two.
    Json Spoil(const Json& json) {
        static const Json kValues[] = {{}, true, 0,    -1,  7,     1e30,       -1e30,        1e-30,          int64_t(INT64_MIN),
                                       "", ".",  "..", "/", "a/b", "Other:/x", Json::List(), Json::Object(), "Image"};
        // The test for members comes first, because Choose cannot take a count of 0.
        if (!json.GetMembers().empty() && Choose(3) == 0)
            return CopyParts(json, Choose(json.GetMembers().size()));
        if (Choose(2) == 0)
            return *m_nodes[Choose(m_nodes.size())];
        return kValues[Choose(std::size(kValues))];
    }
    // Goes back through Copy for each part, so the target is found at any depth.
    Json CopyParts(const Json& json, size_t spoiltMember) {
        if (json.IsList()) {
            Json list = Json::List();
            for (const Json& item : json.GetItems())
                list.Add(Copy(item));
            return list;
        }
        if (!json.IsObject())
            return json;
        Json object = Json::Object();
        for (size_t i = 0; i < json.GetMembers().size(); ++i) {
            const auto& [name, member] = json.GetMembers()[i];
            // The spoilt member is left out half the time. Otherwise it goes under a name drawn
            // from the same object, which may belong to another member or be its own.
            if (i != spoiltMember)
                object.Set(name, Copy(member));
            else if (Choose(2))
                object.Set(json.GetMembers()[Choose(json.GetMembers().size())].first, Copy(member));
        }
        return object;
    }

    std::mt19937 m_chance;
    std::vector<const Json*> m_nodes;
    const Json* m_target;
};

// The same changes in each run; --gtest_random_seed=N makes others.
class BrokenFiles : public test::Game {
protected:
    BrokenFiles() {
        // Broken data is expected to be reported as errors, and these must not fail the test.
        failOnErrors = false;
        engine::RegisterEngineTypes();
    }
    template <class Use>
    void SpoilAll(std::string_view folder, Use&& use) {
        constexpr unsigned kChanges = 2;
        // Each random_seed has its own range: 0 gives seeds 0 and 1, 3 gives 6 and 7, so no two
        // runs with different values overlap.
        const auto first = unsigned(GTEST_FLAG_GET(random_seed)) * kChanges;
        for (const auto& entry : std::filesystem::directory_iterator(engine::Folders::GetContent() / folder)) {
            Json json;
            std::string error;
            // Files that are not valid JSON to begin with are passed over, since there is nothing
            // to spoil.
            if (entry.path().extension() != ".json" || !Json::Parse(*engine::ReadFile(entry.path()), json, error))
                continue;
            for (unsigned seed = first; seed < first + kChanges; ++seed) {
                SCOPED_TRACE(entry.path().string() + ", seed " + std::to_string(seed));
                use(Spoiler(json, seed).Copy(json));
            }
        }
    }
    // Long enough for all calls to come; every picture is made.
    void Play(SceneObject& object) {
        // Press, move by 140 and release, with frames in between, so that handlers for both
        // presses and drags get their turn.
        engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Pressed, 0, {540, 960}});
        RunFrames(3, 0.1);
        engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Moved, 0, {540, 1100}});
        engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Released, 0, {540, 1100}});
        RunFrames(3, 0.1);
        // The meshes are asked for only to have them built from the spoilt values; the results are
        // not used.
        for (engine::Canvas* canvas : engine::Canvas::GetVisible())
            for (const engine::DrawnGraphic& drawn : canvas->GetGraphics())
                drawn.graphic->GetMesh();
        engine::DestroyNow(&object);
        // One more frame lets whatever was put off by the destruction take place.
        RunFrames(1);
    }
};

TEST_F(BrokenFiles, ScenesAndTemplates) {
    const auto use = [&](const Json& json) {
        engine::Scene& scene = engine::Scene::Create("Broken");
        engine::SceneReader("Broken", scene).ReadObjects(json);
        // Links are filled only after all objects have been read, as they may point to ones
        // further down, and before the scene is activated.
        engine::FillSceneLinks(scene);
        scene.Activate();
        // Play destroys the object it is given, so it gets a spare one here; the spoilt objects go
        // with Unload.
        Play(SceneObject::Create("Other"));
        scene.Unload();
    };
    SpoilAll("scenes", use);
    SpoilAll("templates", use);
}

TEST_F(BrokenFiles, Animations) {
    // Only the animation is spoilt; the object it moves is a fresh, intact instance each time.
    const auto puppet = engine::Asset<engine::Template>("GoldButton");
    SpoilAll("animations", [&](const Json& json) {
        auto controller = std::make_shared<engine::AnimatorController>();
        engine::JsonReader reader("Broken", engine::JsonReader::Unknown::Reported);
        controller->Read(reader, json);
        SceneObject& object = puppet->Instantiate();
        auto& animator = object.AddComponent<engine::Animator>();
        animator.SetController(Asset<engine::AnimatorController>(controller));
        // Sets them all, whatever their type, so that transitions waiting for one get a chance to
        // run.
        for (const engine::AnimatorParameter& parameter : controller->GetParameters())
            animator.SetTrigger(parameter.hash);
        Play(object);
    });
}

TEST_F(BrokenFiles, Effects) {
    SpoilAll("effects", [&](const Json& json) {
        auto effect = std::make_shared<engine::ParticleSettings>();
        engine::JsonReader("Broken").Read(json, *effect);
        SceneObject& object = SceneObject::Create("Effect");
        auto& particles = object.AddComponent<engine::ParticleSystem>();
        particles.SetEffect(Asset<engine::ParticleSettings>(effect));
        // Started by hand, so that it does not depend on what the spoilt settings say about
        // starting.
        particles.Play();
        Play(object);
    });
}

} // namespace
