// A step of the dance in a level: pieces of its colour fill it, and when it is full it fires its booster onto the board.
#pragma once
#include "engine/core/Event.h"
#include "framework/InstantMessageSystem.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/TileColour.h"

namespace game {

class BoardManager;
class DanceBucketRenderer;
class TileRenderer;
struct DressBoosterData;

class DanceBucket final : public engine::Object {
public:
    using StepSettings = DanceBucketDanceSettings::Step;

    static constexpr std::string_view BUCKET_ACTIVATION_MESSAGE = "BUCKET_ACTIVATION"; // not in the bonus phase
    static constexpr std::string_view BUCKET_FILLED_MESSAGE = "BUCKET_FILLED";         // again for each piece that comes too late
    // Of both messages.
    struct InstantMessageParameters final : InstantMessageSystem::Parameters {
        InstantMessageParameters(game::TileColour colour, int index) : m_tileColour(colour), m_bucketIndex(index) {}
        game::TileColour m_tileColour;
        int m_bucketIndex;
    };

    // Some bucket has been full for more than a move, and there are moves left to use it.
    static inline engine::Event<> OnLeftUnused;

    // The size of a bucket that was used that often: the last one holds for all later fillings.
    static int GetSize(const StepSettings& settings, int filledIndex);

    // The renderer and the booster may be missing. The settings must outlive the bucket.
    DanceBucket(int index, const StepSettings& settings, BoardManager* level, const DressBoosterData* booster,
                DanceBucketRenderer* renderer);

    bool Locked = false; // the step isn't learnt yet: nothing fills it

    int Index() const { return m_bucketIndex; }
    game::TileColour TileColour() const { return m_tileColour; }
    engine::Ref<DanceBucketRenderer> Renderer() const { return m_renderer; }
    // By what has left the board; the display follows with the flights.
    bool Full() const { return m_boardValue >= m_fullValue; }
    bool RenderedFull() const { return m_renderValue >= m_fullValue; }

    // A piece of its colour left the board, or is seen leaving it.
    void TileEvent(int value);
    void TileRendererEvent(const TileRenderer& renderer);
    // As if the player had pressed it: the display may refuse.
    void PlaybackButtonPressed();
    // As if all its pieces had just come.
    void Fill();
    // Fires it whatever the display shows.
    void Use();
    // Another attempt: the first filling again.
    void Reset();

private:
    void Filled();
    void Used();
    bool IsLeftUnused() const;

    int m_bucketIndex;
    const StepSettings& m_stepSettings;
    game::TileColour m_tileColour;
    engine::Ref<BoardManager> m_boardManager;
    const DressBoosterData* m_data;
    engine::Ref<DanceBucketRenderer> m_renderer;
    int m_boardValue = 0;
    int m_renderValue = 0;
    int m_fullValue = 1;
    int m_filledIndex = 0;  // how often it was used, at most up to the last size
    int m_orderedIndex = 0; // the place in the abilities of an ordered booster
    int m_filledOnMove = 0;
    bool m_bucketIsFilled = false;
};

} // namespace game
