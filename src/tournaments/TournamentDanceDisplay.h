// A dance that the player may enter a cup with.
#pragma once
#include "engine/canvas/Button.h"
#include "player/DanceType.h"

namespace engine {
class Image;
class Text;
} // namespace engine

namespace game {

struct DanceDefinition;

class TournamentDanceDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<TournamentDanceDisplay>& type);

    void Setup(const DanceDefinition& dance, const engine::Delegate<DanceType>& chosen);
    bool Unlocked() const { return m_unlocked; }
    // A locked one tells when it opens.
    void Pressed();

private:
    void ShowLockedPopup() const;

    engine::Ref<engine::Image> m_danceImage;
    engine::Ref<engine::SceneObject> m_danceLocked;
    engine::Ref<engine::Text> m_danceName;

    DanceType m_danceType = DanceType::Any;
    engine::Delegate<DanceType> m_callback;
    int m_firstLevel = -1; // with that dance; -1: none
    bool m_unlocked = false;
};

} // namespace game
