// Keeps taps away while the diary acts by itself.
#pragma once
#include "engine/canvas/Graphic.h"

#include <string_view>

namespace game {

// The shield of a scene. It is there while anybody wants it.
class DiaryInputBlocker final : public engine::Component {
public:
    enum Flag { DiaryManagerStates = 1, AdvanceMetagame = 2 };
    static constexpr std::string_view INPUT_BLOCKER_UPDATE = "DiaryInputBlockerUpdate";
    static void Describe(engine::Describer<DiaryInputBlocker>& type);

    static void Enable(Flag flag) { SetState(ms_state | flag); }
    static void Disable(Flag flag) { SetState(ms_state & ~flag); }
    static bool IsBlocking() { return ms_state != 0; }

    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    static void SetState(int state);
    bool Apply();

    static inline int ms_state = DiaryManagerStates; // until the diary first waits for the player

    engine::Ref<engine::Graphic> m_inputBlocker;
};

} // namespace game
