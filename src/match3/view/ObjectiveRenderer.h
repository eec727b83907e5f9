// One goal of a level on the screen: its picture and how many are still to do.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/DesignerEvent.h"

namespace engine {
class Image;
class Sprite;
class Text;
} // namespace engine

namespace game {

class ObjectFlyer;
class TileRenderer;
struct ObjectiveType;

class ObjectiveRenderer final : public engine::Component {
public:
    static void Describe(engine::Describer<ObjectiveRenderer>& type);
    void EachFrame() override;

    // The shown count has reached zero.
    static inline engine::Event<ObjectiveRenderer&> CompleteTickAppears;
    // Brings what counts from the board; none: it counts at once.
    static inline engine::Ref<ObjectFlyer> FlyerManager;

    void Setup(const ObjectiveType& type, int count);
    // At once. With trigger it is an event: the picture jumps, and zero completes the goal.
    void SetCounter(int counter, bool trigger);
    // A piece that counts goes: its picture flies here. Below zero there is more to do than before.
    void BeginTileFlight(const TileRenderer& renderer, int count);
    void BeginBoosterFlight(engine::RectTransform* button, int count);
    void OnDanceAnimationComplete() { m_danceAnimationCompleteEvent.Raise(); }

    // With all that belongs to the picture.
    void EnableImage(bool on);
    void SetTextColour(const engine::Colour& colour);
    engine::Asset<engine::Sprite> GetObjectiveSprite() const;
    int GetTargetCount() const { return m_targetCount; }
    int GetRenderedCount() const { return m_renderedCount; }
    // Each step of the shown count.
    engine::DesignerEvent<>& OnTileArrives() { return m_tileArrivesEvent; }
    // At once, whatever is still on its way.
    void ShowCount(int count);
    // Where pieces fly to and from.
    engine::RectTransform& GetPictureRect() const;

private:
    struct Arrival {
        int count;
        uint32_t sound;
    };
    void Fly(engine::RectTransform* source, Arrival arrival);
    void FlightComplete(Arrival arrival);

    engine::Ref<engine::Image> m_objectiveImage;
    std::vector<engine::Ref<engine::SceneObject>> m_withImage; // come and go with it
    engine::Ref<engine::Text> m_counterText;
    engine::Ref<engine::SceneObject> m_counterContainer;
    engine::Ref<engine::SceneObject> m_tick;
    float m_counterInterval = 0.1f; // between two steps of the count
    engine::DesignerEvent<> m_tileArrivesEvent;
    engine::DesignerEvent<> m_completeEvent;
    engine::DesignerEvent<> m_danceAnimationCompleteEvent;

    int m_renderedCount = 0;
    int m_targetCount = 0;
    float m_timeSinceCountChange = 0;
    const ObjectiveType* m_objectiveType = nullptr;
};

} // namespace game
