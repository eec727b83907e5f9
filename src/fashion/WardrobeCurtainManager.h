// Hides the dancers while they change. Without a curtain in the loaded scenes every routine ends at once.
#pragma once
#include "engine/core/Component.h"

namespace game {

class WardrobeCurtain;

class WardrobeCurtainManager final : public engine::Component {
public:
    static void Describe(engine::Describer<WardrobeCurtainManager>& type);
    void WhenCreated() override;

    // Closes it. The spotlight on it is only ever switched on here.
    static engine::Routine EnableCurtain(bool enableSpotlights);
    // Opens it, unless somebody else still wants it closed. With waiting it ends when the dancers can be seen.
    static engine::Routine DisableCurtain(bool waitForDisable);
    static engine::Routine RunBehindCurtain(engine::Routine routine, bool waitForDisable);

    static bool IsVisible();
    static bool IsOpeningOrDisabled();

private:
    static inline engine::Ref<WardrobeCurtainManager> ms_instance; // the latest
    static WardrobeCurtain* FindCurtain();

    engine::Ref<WardrobeCurtain> m_curtain;
    engine::Ref<engine::SceneObject> m_spotlight;
};

} // namespace game
