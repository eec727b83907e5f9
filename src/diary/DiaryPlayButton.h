// Starts levels: the next one of the story, or one that is played again.
#pragma once
#include "engine/core/Component.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "ui/UIButtonNoInternet.h"

#include <memory>
#include <string_view>

namespace game {

class DiaryPlayButton final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryPlayButton>& type);

    // Whether the diary can say which level is next.
    static EButtonNoInternet CanShowDiary();
    // The menu's play button was pressed.
    void OnButtonPressed();
    // The next level without one. An outfit is recommended first.
    static void TriggerMatch3(std::shared_ptr<const DiaryLevelInfo> level = nullptr);

    void WhenCreated() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    bool PearlClicked(const InstantMessageSystem::Parameters* parameters);

    engine::Ref<UIButtonNoInternet> m_uiButtonNoInternet;
};

} // namespace game
