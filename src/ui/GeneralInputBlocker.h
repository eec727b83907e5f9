// Covers the screen while the player shall only watch. A tap is told to whoever shows something: it may then go faster.
#pragma once
#include "framework/Singleton.h"

namespace game {

class GeneralInputBlocker final : public engine::Component {
public:
    static constexpr std::string_view TAPPED = "GeneralInputBlockerTapped"; // the message

    static void Describe(engine::Describer<GeneralInputBlocker>& type);
    void WhenCreated() override;

    static void Enable(bool enable);
    void Tapped();

private:
    static inline engine::Ref<GeneralInputBlocker> ms_instance;
};

} // namespace game
