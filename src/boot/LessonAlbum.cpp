/*
 * Takes one picture for each tutorial step that shows a message, as part of input scripts. The
 * script step creates an object that outlives scene changes, and its component watches the
 * tutorial once a frame until the message has stood long enough to be legible.
 */
#include "boot/LessonAlbum.h"

#include "engine/canvas/InputScript.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"

#include <set>

namespace game {

namespace {

constexpr float kArrival = 0.8f; // of the words

class LessonAlbum final : public engine::Component {
public:
    static void Describe(engine::Describer<LessonAlbum>& type) { type.Base<Component>(); }

    void EachFrame() override {
        const FtueManager* const tutorials = FtueManager::Instance();
        const FtueHelper* const helper = tutorials ? tutorials->GetHelper() : nullptr;
        const std::string step = helper && helper->IsShowingMessage() ? tutorials->GetCurrentTutorialBinding() : std::string();
        // Time counts only while the same step keeps its message up. A new step, or a hidden
        // message, which reads as an empty step, starts again from 0.
        m_shown = step == m_step ? m_shown + engine::Clock::GetDeltaTime() : 0;
        m_step = step;
        // The insert stands last so that a step is marked as taken only once its time has come; a
        // second showing then asks for nothing.
        if (!step.empty() && m_shown >= kArrival && m_taken.insert(step).second)
            engine::InputScript::AskForPicture("lessons/" + step + ".png");
    }

private:
    std::string m_step;
    float m_shown = 0;
    std::set<std::string> m_taken;
};

engine::Routine Open() {
    engine::SceneObject& album = engine::SceneObject::Create("LessonAlbum");
    engine::KeepAcrossScenes(album);
    album.AddComponent<LessonAlbum>();
    co_return;
}

} // namespace

void RegisterLessonAlbum() {
    engine::InputScript::AddStep("album", &Open);
}

} // namespace game
