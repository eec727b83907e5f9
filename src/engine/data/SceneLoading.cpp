/*
 * Loads and unloads scenes in steps that StepScenes takes once a frame. A load parses its text on
 * another thread, then makes the objects, then activates the scene, with at most one of the last
 * two in a frame. Callers and the shared state both hold the load, so it goes on when a caller
 * drops its handle. Forbidding activation early also lets the load wait for its text and models
 * without holding up the frame.
 */
#include "engine/data/SceneLoading.h"

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Content.h"
#include "engine/data/SceneNeeds.h"
#include "engine/data/SceneReader.h"

#include <algorithm>
#include <future>

namespace engine {

namespace {

class Load final : public SceneLoad {
public:
    // The text is parsed beside the running frame; the next one waits for it, so that a load takes the same frames every time.
    Load(std::string_view name, LoadMode mode) :
        m_reading(std::async(std::launch::async, &Read, std::string(name))), m_scene(&Scene::Create(std::string(name))),
        m_mode(mode) {}

    bool IsDone() const override { return m_stage == Stage::Done; }
    float GetProgress() const override {
        // Indexed by Stage, so the order has to match that enumeration.
        static constexpr float kProgress[] = {0, 0.9f, 1};
        return kProgress[int(m_stage)];
    }
    void AllowActivation(bool allowed) override { m_mayActivate = allowed; }
    Scene* GetScene() const override { return m_scene.Get(); }
    std::vector<Asset<Template>> TakeTemplates() override { return std::move(m_templates); }

    // Nobody waits for its objects yet.
    bool HasTime() const { return m_stage == Stage::Parsing && !m_mayActivate; }
    // Has its models read. True when nothing is left to do for other threads.
    bool Prepare() {
        using namespace std::chrono_literals;
        // The future is valid until get, so the models are requested just once. A load that has
        // time only polls; for another, get blocks the frame until the text is parsed.
        if (m_reading.valid()) {
            if (HasTime() && m_reading.wait_for(0s) != std::future_status::ready)
                return false;
            m_text = m_reading.get();
            for (const std::string& model : m_text.needs.models)
                if (auto reading = BeginToReadModel(model))
                    m_models.push_back(std::move(reading));
        }
        return std::ranges::all_of(m_models, [](const auto& model) { return model->IsDone(); });
    }
    void Step() {
        if (!m_scene)
            m_stage = Stage::Done; // unloaded meanwhile
        else if (m_stage == Stage::Parsing)
            MakeObjects();
        else if (m_stage == Stage::Waiting && m_mayActivate)
            Activate();
    }

private:
    struct Text {
        std::optional<ContentFile> file;
        SceneNeeds needs;
    };
    static Text Read(const std::string& name) {
        Text text{ReadContent("scenes", name), {}};
        if (text.file)
            text.needs = SceneNeeds(text.file->json);
        return text;
    }

    void MakeObjects() {
        // Taken out of the member, so that the parsed text is freed when this method ends.
        Text text = std::exchange(m_text, {});
        if (!text.file) {
            LogError("The scene \"" + m_scene->GetName() + "\" can't be read");
            m_scene->Unload();
            m_stage = Stage::Done;
            return;
        }
        const OfferedTemplates templates(text.needs.templates);
        SceneReader reader(text.file->reader.GetFile(), *m_scene);
        reader.ReadObjects(text.file->json);
        m_templates = reader.TakeTemplates();
        // The readings are held until the objects have been made, and no longer.
        m_models.clear();
        FillSceneLinks(*m_scene);
        m_stage = Stage::Waiting;
    }

    void Activate() {
        // Set first, so that code run by the unloading or the activation already sees the load as
        // done.
        m_stage = Stage::Done;
        if (m_mode == LoadMode::Single) {
            // A copy, because unloading may change the list that is being walked. Scenes that are
            // not live are spared.
            const std::vector<Scene*> all(Scene::GetAll().begin(), Scene::GetAll().end());
            for (Scene* scene : all)
                if (scene->IsLive())
                    scene->Unload();
            // Made the active scene before its objects come to life. Other modes leave the active
            // scene as it is.
            Scene::SetActive(*m_scene);
        }
        m_scene->Activate();
    }

    enum class Stage { Parsing, Waiting, Done };

    std::future<Text> m_reading;
    Text m_text;
    std::vector<std::shared_ptr<const AsyncOperation>> m_models;
    std::vector<Asset<Template>> m_templates;
    Ref<Scene> m_scene;
    LoadMode m_mode;
    Stage m_stage = Stage::Parsing;
    bool m_mayActivate = true;
};

class Unload final : public AsyncOperation {
public:
    explicit Unload(Scene& scene) : m_scene(&scene) {}
    // The reference turns null when the scene is gone, so nobody has to report the end.
    bool IsDone() const override { return !m_scene; }

private:
    Ref<Scene> m_scene;
};

struct State {
    std::vector<std::shared_ptr<Load>> loads;
    std::vector<Ref<Scene>> unloads;
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

void StepScenes() {
    // The list is taken out first, so requests made during the unloading wait for the next frame.
    // A scene requested twice may be gone by its second turn.
    for (const Ref<Scene>& scene : std::exchange(TheState().unloads, {}))
        if (scene)
            scene->Unload();
    const std::vector<std::shared_ptr<Load>> loads = TheState().loads; // objects that come to life may start more
    bool isBusy = false; // scenes that have time wait for each other: something else is seen meanwhile
    for (const std::shared_ptr<Load>& load : loads) {
        const bool isPrepared = load->Prepare();
        // Loads without time always step. Of those with time only the first may, and only when
        // prepared: if A is still reading and B is ready, B waits, though its own reading has
        // begun in Prepare.
        if (!load->HasTime() || (!std::exchange(isBusy, true) && isPrepared))
            load->Step();
    }
    // Works on the shared list and not on the copy, so loads started during the steps are kept.
    std::erase_if(TheState().loads, [](const auto& load) { return load->IsDone(); });
}

} // namespace

std::shared_ptr<SceneLoad> LoadScene(std::string_view name, LoadMode mode) {
    AddFrameStep(FrameStep::Input, &StepScenes);
    return TheState().loads.emplace_back(std::make_shared<Load>(name, mode));
}

std::shared_ptr<const AsyncOperation> UnloadScene(Scene& scene) {
    AddFrameStep(FrameStep::Input, &StepScenes);
    // The scene stays until StepScenes runs, so the caller may still use it for now.
    TheState().unloads.push_back(&scene);
    return std::make_shared<Unload>(scene);
}

} // namespace engine
