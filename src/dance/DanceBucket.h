// A step of the dance in a level: pieces of its colour fill it, and when it is full it fires its booster onto the board.
#pragma once
#include "engine/core/Component.h"
#include "framework/InstantMessageSystem.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/TileColour.h"

namespace game {

class BoardManager;
class DanceBucketRenderer;
class Tile;
struct DressBoosterData;

class DanceBucket final : public engine::Object {
public:
    static constexpr std::string_view BUCKET_ACTIVATION_MESSAGE = "BUCKET_ACTIVATION";
    static constexpr std::string_view BUCKET_FILLED_MESSAGE = "BUCKET_FILLED";
    // Of both messages.
    struct InstantMessageParameters final : InstantMessageSystem::Parameters {
        InstantMessageParameters(TileColour colour, int index) : m_tileColour(colour), m_bucketIndex(index) {}
        TileColour m_tileColour;
        int m_bucketIndex;
    };

    bool Locked = false; // the step isn't learnt yet: nothing fills it

    game::TileColour TileColour() const { return m_tileColour; }
    engine::Ref<DanceBucketRenderer> Renderer() const { return m_renderer; } // none without a display
    bool Full() const { return m_boardValue >= m_fullValue; }

private:
    game::TileColour m_tileColour = TileColourNone;
    engine::Ref<DanceBucketRenderer> m_renderer;
    int m_boardValue = 0;
    int m_fullValue = 1;
};

} // namespace game
