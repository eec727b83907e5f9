/*
 * Plays a level from code, without anyone at the controls. Begin fixes the seed and handicap and
 * starts the level, Play carries out one recorded action at a time, and PlayBonus runs frames
 * until the level is over. Seed, handicap and generator are handed to the level through statics,
 * so one HeadlessLevel should be in use at a time; the destructor clears them. HashBoard and
 * WriteBoard reduce a board to a number or a text that can be compared.
 */
#include "match3/play/HeadlessLevel.h"

#include "engine/core/Frame.h"
#include "engine/core/Random.h"
#include "engine/data/Template.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardView.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/play/SuperQuibTime.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

constexpr double kFrameSeconds = 0.1; // the longest that a frame counts

} // namespace

void ResignedPlayer::Describe(engine::Describer<ResignedPlayer>& type) {
    type.Base<LevelOffers>();
}

HeadlessLevel::HeadlessLevel(std::shared_ptr<const RecipePool> pool, int recipe) :
    m_generator(std::make_shared<BoardGenerator>()) {
    m_generator->SetRecipeGenerator(std::make_shared<PoolLevel>(std::move(pool), recipe));
}
HeadlessLevel::~HeadlessLevel() {
    // The level goes first, while the statics it was started with are still set. Clearing them
    // afterwards keeps the next level from being taken for a replay.
    if (m_driver)
        engine::DestroyNow(&m_driver->GetObject());
    BoardManager::ReplaySeed.reset();
    DynamicDifficulty::ReplayHandicap.reset();
    LevelBuckets::NextSteps.reset();
    BoardManager::Generator.reset();
}

bool HeadlessLevel::Prepare(const Match3Bonus& bonus) {
    BoardGeneratorData::Load();
    return m_generator->CompleteSetup(bonus);
}

bool HeadlessLevel::Begin(int boardSeed, float handicap) {
    // These have to be set before the level is created or restarted: DynamicDifficulty, for one,
    // looks at ReplayHandicap as soon as it is created.
    BoardManager::ReplaySeed = boardSeed;
    DynamicDifficulty::ReplayHandicap = handicap;
    engine::SeedRandom(uint64_t(boardSeed)); // shuffles and gifts draw from the game's general source
    // A further call keeps the scene and the generated level and restarts it with the new seed and
    // handicap.
    if (m_driver) {
        m_driver->RestartLevel();
        m_driver->EachFrame();
        return !IsOver();
    }
    if (!Prepare(m_generator->Bonus))
        return false;
    BoardManager::Generator = m_generator;
    engine::SceneObject& root = engine::Asset<engine::Template>("HeadlessLevel")->Instantiate();
    m_driver = root.GetComponent<BoardManager>();
    m_objectives = root.GetComponent<Match3ObjectiveSet>();
    // The first frame lets the new level start up. The result is false if it is over already.
    engine::RunFrame(kFrameSeconds);
    return !IsOver();
}

bool HeadlessLevel::Play(const LevelRecord::Action& action) {
    using enum LevelRecord::ActionKind;
    // An action counts as accepted if the record has grown by the end, so a move that the board
    // refuses gives false.
    const size_t recorded = BoardGenerator::RecordCode.size();
    switch (action.kind) {
    case Move:
        if (action.move == InputMoveType::Tap) {
            m_driver->HandleBoardClick(action.x, action.y);
        } else {
            const TileCoord to = MatchRules::GetX2Y2(action.x, action.y, action.move);
            m_driver->HandleBoardDrag(action.x, action.y, to.X, to.Y);
        }
        break;
    case Convert:
        m_driver->ConvertTileType(action.x, action.y, action.type, action.colour);
        break;
    case DoubleUmbrella:
        m_driver->DoubleUmbrella();
        break;
    case MoreMoves:
        // After a win the purchase buys a go at the stars, before that it renews the moves. The
        // recorded number is the PurchaseResult.
        IsWon() ? m_driver->PlayForStars(PurchaseResult(action.number)) : m_driver->RenewPaidMoves(PurchaseResult(action.number));
        break;
    case DressBooster:
        if (!m_driver->GetBuckets() || !m_driver->GetBuckets()->UseBucket(action.number))
            return false;
        break;
    case OffBoardBooster:
        if (!m_driver->TriggerOffBoardBooster(action.x, action.y, ComboOutcome(action.number)))
            return false;
        // Raised by hand, and only after the booster has been triggered, so listeners don't hear
        // of a refused one.
        if (const auto* const booster = OffBoardBoosterInfo::Instance().GetInfo(ComboOutcome(action.number)))
            OffBoardBoosterManager::OnBoosterTriggered.Raise(booster->m_boosterType);
        break;
    }
    m_driver->EachFrame();
    return BoardGenerator::RecordCode.size() > recorded;
}

bool HeadlessLevel::IsWon() const {
    // A level without star objectives counts as won once it is over, since all_of holds for an
    // empty list.
    return IsOver() && std::ranges::all_of(m_objectives->GetStarObjectives(), &Match3StarObjective::Completed);
}

void HeadlessLevel::PlayBonus() {
    InstantMessageSystem::SendMessage(SuperQuibTime::SUPERQUIBTIME_START_MESSAGE);
    while (!IsOver())
        engine::RunFrame(kFrameSeconds);
}

uint64_t HashBoard(const Board& board) {
    // FNV-1a with its 64-bit constants, but taking in a whole int at each step, not a byte. The
    // order of layers, tiles and values affects the result, so changing it makes earlier hashes
    // useless.
    uint64_t hash = 14695981039346656037u;
    const auto add = [&hash](int value) { hash = (hash ^ uint32_t(value)) * 1099511628211u; };
    for (const Array2D<Tile*>* const layer : {&board.BackgroundTiles(), &board.Tiles(), &board.ForegroundTiles()})
        for (const Tile* const tile : *layer) {
            add(int(tile->Type()));
            // Tiles without properties add their type alone.
            if (tile->Properties()) {
                add(int(tile->Colour()));
                add(tile->Health());
                add(tile->Value());
            }
        }
    return hash;
}

std::string WriteBoard(const Board& board) {
    std::string text;
    for (int i = 0; i < board.Tiles().Size(); ++i) {
        const Tile& tile = *board.Tiles().Get(i);
        const std::string type = tile.Type() == TileType::Tile ? "" : GetEnumName(tile.Type()).substr(0, 2);
        const std::string colour = tile.Colour() == TileColourNone ? "" : std::to_string(int(tile.Colour()));
        // Four characters per tile: a plain tile of colour 3 gives "3", other types put two
        // letters of their name before it, and a tile without properties is a dot.
        text += fmt::format("{:<4}", tile.Properties() ? fmt::format("{}{}", type, colour) : ".");
        if ((i + 1) % board.Width() == 0)
            text += '\n';
    }
    return text;
}

} // namespace game
