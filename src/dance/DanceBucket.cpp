/*
 * Counts the pieces of a bucket twice, as they leave the board and as they are seen leaving it,
 * with both counts capped at the current size. A full bucket stays full until Used empties it,
 * moves on to the next size and fires the booster. With a renderer, a press or Use goes to it and
 * Used follows from its OnUse event; without one, Used runs at once.
 */
#include "dance/DanceBucket.h"

#include "dance/DanceBucketRenderer.h"
#include "framework/ParseEnum.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/view/TileRenderer.h"

#include <algorithm>

namespace game {

DanceBucket::DanceBucket(int index, const StepSettings& settings, BoardManager* level, const DressBoosterData* booster,
                         DanceBucketRenderer* renderer) :
    m_bucketIndex(index), m_stepSettings(settings),
    m_tileColour(ParseEnumWithDefault(settings.m_tileColour, TileColour::TileColour1)), m_boardManager(level), m_data(booster),
    m_renderer(renderer) {
    if (renderer)
        renderer->OnUse.Add(engine::Bind<&DanceBucket::Used>(this));
    Reset();
}

int DanceBucket::GetSize(const StepSettings& settings, int filledIndex) {
    const std::vector<int>& sizes = settings.m_bucketSize;
    // Sizes of 5 and 8 give 5 for index 0 and 8 for 1 and above. An empty list or a size below 1
    // gives 1, so an empty bucket never counts as full.
    return sizes.empty() ? 1 : std::max(sizes[std::min(size_t(filledIndex), sizes.size() - 1)], 1);
}

void DanceBucket::Reset() {
    m_boardValue = m_renderValue = m_filledIndex = m_orderedIndex = m_filledOnMove = 0;
    m_bucketIsFilled = false;
    m_fullValue = GetSize(m_stepSettings, 0);
    if (m_renderer)
        m_renderer->Reset();
}

void DanceBucket::TileEvent(int value) {
    m_boardValue += value;
    if (m_boardValue >= m_fullValue) {
        // What goes over the size is lost: 8 of 10 plus a piece of 3 stays at 10.
        m_boardValue = m_fullValue;
        Filled();
    }
    if (IsLeftUnused())
        OnLeftUnused.Raise();
}

bool DanceBucket::IsLeftUnused() const {
    const auto moves = m_boardManager ? m_boardManager->GetMovesCounter() : nullptr;
    // A bucket filled on move 5 isn't left unused on move 6, but is from move 7 on.
    return m_bucketIsFilled && moves && moves->GetMovesTaken() - m_filledOnMove > 1 && !moves->IsOutOfMoves();
}

void DanceBucket::Filled() {
    const auto moves = m_boardManager ? m_boardManager->GetMovesCounter() : nullptr;
    // Filled runs again for late pieces, so the move is noted the first time only; otherwise each
    // of them would restart the wait in IsLeftUnused.
    if (!m_bucketIsFilled && moves)
        m_filledOnMove = moves->GetMovesTaken();
    m_bucketIsFilled = true;
    const InstantMessageParameters parameters(m_tileColour, m_bucketIndex);
    InstantMessageSystem::SendMessage(BUCKET_FILLED_MESSAGE, &parameters);
}

void DanceBucket::TileRendererEvent(const TileRenderer& renderer) {
    if (RenderedFull())
        return;
    m_renderValue = std::min(m_fullValue, m_renderValue + renderer.GetValue());
    if (m_renderer)
        m_renderer->BeginTileFlight(renderer, renderer.GetValue());
}

void DanceBucket::Fill() {
    if (Locked)
        return;
    // Adding the whole size fills the bucket whatever it held, and sends the filled message as
    // pieces would.
    TileEvent(m_fullValue);
    m_renderValue = m_fullValue;
    if (m_renderer)
        m_renderer->Fill();
}

void DanceBucket::PlaybackButtonPressed() {
    if (m_renderer)
        m_renderer->ButtonPressed();
    else
        Used();
}

void DanceBucket::Use() {
    if (m_renderer)
        m_renderer->Use();
    else
        Used();
}

void DanceBucket::Used() {
    // The bucket is emptied and resized before the message and the booster go out, so whatever
    // reacts to them finds it ready for its next filling.
    m_bucketIsFilled = false;
    m_filledOnMove = m_boardValue = m_renderValue = 0;
    // Three sizes give the indices 0, 1, 2, 2 and so on. With no sizes the index stays 0.
    m_filledIndex = std::min(m_filledIndex + 1, std::max(int(m_stepSettings.m_bucketSize.size()) - 1, 0));
    m_fullValue = GetSize(m_stepSettings, m_filledIndex);
    if (!SuperQuibTime::HasBegun()) {
        const InstantMessageParameters parameters(m_tileColour, m_bucketIndex);
        InstantMessageSystem::SendMessage(BUCKET_ACTIVATION_MESSAGE, &parameters);
    }
    if (m_data && m_boardManager)
        m_boardManager->TriggerDressBooster(*m_data, m_bucketIndex, m_orderedIndex,
                                            m_renderer ? m_renderer->GetFlyerOrigin() : nullptr);
}

} // namespace game
