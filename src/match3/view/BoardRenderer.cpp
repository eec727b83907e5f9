/*
 * Builds and keeps up the picture of a Board: tile renderers, stencils over cells without floor,
 * check panels with their frame, and the edge around spreaders. SetupFromBoard initialises once,
 * sizes the panel, gives the shown tiles their renderers and then lays out the cells. From then on
 * events drive it: a spawn takes a renderer from the pool of its template, and a tile that has
 * fully vanished gives it back. Cell pieces are pooled too, but are all returned and taken anew at
 * each layout. The layout methods read m_board without a test, so it has to be set before them.
 */
#include "match3/view/BoardRenderer.h"

#include "engine/canvas/Image.h"
#include "engine/core/Random.h"
#include "engine/display/Material.h"
#include "match3/rules/Board.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/DressBoosterData.h"
#include "match3/view/BoardLayout.h"
#include "match3/view/BoardScenery.h"
#include "match3/view/FloatyScorePool.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/ObjectiveRenderer.h"
#include "match3/view/ParticleEffectManager.h"

namespace game {

using engine::Bind;
using engine::SceneObject;
using engine::Vector2;
using enum TileProperty;

namespace {

constexpr uint32_t kBubbleEffect = engine::HashName("SpreaderBubble");
// A Static tile with one of these still counts as floor in IsFloor.
constexpr uint64_t kCanBeOpened = PropertyBits(AdjacentMatchReducesHealth, AdjacentMatchOfColourReducesHealth, VanishWhenFree);

} // namespace

void BoardRenderer::Describe(engine::Describer<BoardRenderer>& type) {
    type.Base<BoardView>()
        .Field<&BoardRenderer::m_boardTransform>("m_boardTransform")
        .Field<&BoardRenderer::m_cellSize>("m_cellSize")
        .Field<&BoardRenderer::m_largestBoard>("m_largestBoard")
        .Field<&BoardRenderer::m_referenceTile>("m_referenceTile")
        .Field<&BoardRenderer::m_referenceSelected>("m_referenceSelected")
        .Field<&BoardRenderer::m_referenceStencil>("m_referenceStencil")
        .Field<&BoardRenderer::m_referenceEdge>("m_referenceEdge")
        .Field<&BoardRenderer::m_referenceSpreaderEdge>("m_referenceSpreaderEdge")
        .Field<&BoardRenderer::m_foregroundParent>("m_foregroundParent")
        .Field<&BoardRenderer::m_boardParent>("m_boardParent")
        .Field<&BoardRenderer::m_backgroundParent>("m_backgroundParent")
        .Field<&BoardRenderer::m_uncoverParent>("m_uncoverParent")
        .Field<&BoardRenderer::m_stencilParent>("m_stencilParent")
        .Field<&BoardRenderer::m_edgeParent>("m_edgeParent")
        .Field<&BoardRenderer::m_floorParent>("m_floorParent")
        .Field<&BoardRenderer::m_boardScenery>("m_boardScenery")
        .Field<&BoardRenderer::m_particleEffects>("m_particleEffects")
        .Field<&BoardRenderer::m_floatyScores>("m_floatyScores")
        .Field<&BoardRenderer::m_objectiveFlyer>("m_objectiveFlyer")
        .Field<&BoardRenderer::m_boosterFlyer>("m_boosterFlyer")
        .Field<&BoardRenderer::m_straightBoosterFlyer>("m_straightBoosterFlyer")
        .Field<&BoardRenderer::m_fishFlyer>("m_fishFlyer")
        .Field<&BoardRenderer::m_nukeFlyer>("m_nukeFlyer")
        .Field<&BoardRenderer::m_lineFlyer>("m_lineFlyer")
        .Field<&BoardRenderer::m_check1>("m_check1")
        .Field<&BoardRenderer::m_check2>("m_check2")
        .Field<&BoardRenderer::m_solidCheck1>("m_solidCheck1")
        .Field<&BoardRenderer::m_solidCheck2>("m_solidCheck2");
}

// The parent only matters for a new piece; one that is reused stays where it was, so a caller
// whose parent varies has to set it itself, as InitEdges does.
template <class T>
T& BoardRenderer::CellPool<T>::Take(SceneObject* parent) {
    if (free.empty())
        free.push_back(&reference->template InstantiateAs<T>(parent));
    active.push_back(free.back());
    free.pop_back();
    active.back()->GetObject().SetActive(true);
    return *active.back();
}

// Pieces are hidden, not destroyed. Emptying from the back turns the order round, and Take turns
// it back: A, B, C go to the free list as C, B, A, and A is the first to be taken again.
template <class T>
void BoardRenderer::CellPool<T>::ReturnAll() {
    for (; !active.empty(); active.pop_back()) {
        active.back()->GetObject().SetActive(false);
        free.push_back(active.back());
    }
}

template <class T>
void BoardRenderer::CellPool<T>::Refresh() const {
    for (const auto& piece : active)
        piece->RefreshBoardPosition();
}

// One list serves both ways, so whatever is added at the start is also removed at the end.
void BoardRenderer::Listen(bool on) {
    const auto set = [on](auto& event, auto call) { on ? event.Add(call) : event.Remove(call); };
    set(TileRenderer::TileFullySpawned, Bind<&BoardRenderer::RefreshSpreaderEdges>(this));
    set(TileRenderer::TileRemoved, Bind<&BoardRenderer::RefreshSpreaderEdges>(this));
    set(TileRenderer::TileRemoved, Bind<&BoardRenderer::PopBubbles>(this));
    set(TileRenderer::TileFullyVanished, Bind<&BoardRenderer::TileFullyVanished>(this));
    set(TileRenderer::ApplyingForce, Bind<&BoardRenderer::ApplyingForce>(this));
    set(Board::OnSpawn, Bind<&BoardRenderer::TileSpawnsFromPoint>(this));
}

void BoardRenderer::Initialise() {
    // SetupFromBoard comes here for each board; a second pass would add all listeners twice.
    if (m_started)
        return;
    m_started = true;
    // This and the values set on TileRenderer and ObjectiveRenderer below are shared and not kept
    // per object, so the board renderer that was initialised last provides them for all.
    BoardLayout::BoardTransform = m_boardTransform;
    m_oldBoardTransformSize = m_boardTransform->GetSize();
    m_stencils.reference = m_referenceStencil;
    // Frame and checks are copies of one template, but in two pools: only the checks are ever
    // given sprites, so a reused frame panel carries none.
    m_edges.reference = m_checks.reference = m_referenceEdge;
    m_spreaderEdges.reference = m_referenceSpreaderEdge;
    TileRenderer::ResetTilesInMovementCounters();
    TileRenderer::ParticleEffectManager = m_particleEffects;
    TileRenderer::FloatyScorePool = m_floatyScores;
    TileRenderer::LoopyFishFlyerManager = m_fishFlyer;
    TileRenderer::NukeFlyerManager = m_nukeFlyer;
    TileRenderer::LineFlyerManager = m_lineFlyer;
    ObjectiveRenderer::FlyerManager = m_objectiveFlyer;
    if (m_referenceSelected) {
        m_selectedTile = &m_referenceSelected->Instantiate(m_boardParent.Get());
        m_selectedTile->SetActive(false);
        TileRenderer::SelectedTile = m_selectedTile;
    }
    Listen(true);
}

// The events outlive this object and would otherwise call into it after its end. If it never
// started, nothing was added.
void BoardRenderer::WhenDestroyed() {
    if (m_started)
        Listen(false);
}

void BoardRenderer::SetupFromBoard(Board& board) {
    Initialise();
    // Has to be set before SpawnTiles, which ends with the layout of the cells, and that reads
    // m_board.
    m_board = &board;
    FitPanel(board);
    SpawnTiles(board);
}

void BoardRenderer::FitPanel(const Board& board) {
    // The longer side decides. With the default sizes, 8 cells give 992 / 8 = 124, the full size,
    // while 9 give about 110.2. The panel itself always spans the fixed panel size in cells,
    // however small the board is.
    const float cell = std::min(m_cellSize, m_largestBoard / float(std::max(board.Width(), board.Height())));
    m_boardTransform->SetSize(Vector2(BoardProperties::BoardPanelWidth, BoardProperties::BoardPanelHeight) * cell);
}

void BoardRenderer::SpawnTiles(Board& board) {
    // Of tiles linked to one piece only the master gets a renderer; the others would draw the
    // piece again.
    const auto isShown = [](const Tile* tile) {
        return tile->Properties() && tile->Type() != TileType::Void && (!tile->LinkedTile() || tile->LinkedTileMaster());
    };
    for (Tile* tile : board.BackgroundTiles())
        if (isShown(tile))
            TakeRenderer(*tile, m_backgroundParent.Get());
    for (Tile* tile : board.Tiles()) {
        if (!isShown(tile))
            continue;
        // The layer in which a tile is drawn can differ from the one in which it is kept: a tile
        // of the main grid may still be drawn in front.
        TileRenderer& renderer =
            TakeRenderer(*tile, (tile->HasProperty(ForegroundRenderLayer) ? m_foregroundParent : m_boardParent).Get());
        const bool isStencilled = !tile->HasProperty(Static) && !tile->HasProperty(NotStencilled);
        renderer.SetStencilled(isStencilled);
        if (!isStencilled)
            renderer.GetObject().SetAsFirstSibling(); // those of a kind side by side are drawn together
    }
    for (Tile* tile : board.ForegroundTiles())
        if (isShown(tile))
            TakeRenderer(*tile, m_foregroundParent.Get());
    for (Tile& tile : board.UncoverTiles())
        if (tile.Properties())
            TakeRenderer(tile, m_uncoverParent.Get());
    InitBoardSurrounds();
}

// At least one, whatever the template says.
void BoardRenderer::FillPool(Renderers& pool, const std::string& templateName, SceneObject* parent) {
    // An empty name and a template that can't be found both end at the common m_referenceTile.
    const auto own = templateName.empty() ? m_referenceTile : engine::Asset<engine::Template>(templateName);
    engine::Template& reference = own ? *own : *m_referenceTile;
    // The size of a batch is only known from a finished renderer, so one is made before the test:
    // a size of 5 gives five, a size of 0 still gives one.
    do {
        auto* renderer = &reference.InstantiateAs<TileRenderer>(parent);
        renderer->SetPool(pool);
        renderer->GetObject().SetActive(false);
        pool.push_back(renderer);
    } while (int(pool.size()) < pool.back()->GetPoolIncrementSize());
}

TileRenderer& BoardRenderer::TakeRenderer(Tile& tile, SceneObject* parent) {
    const std::string& templateName = tile.Properties()->m_referenceTile;
    // An unknown name makes an empty pool here. Entries of a std::map stay in place when others
    // are added, so the pool passed to SetPool keeps its address.
    Renderers& pool = m_tilePools[templateName];
    if (pool.empty())
        FillPool(pool, templateName, parent);
    TileRenderer& renderer = *pool.back();
    pool.pop_back();
    // A pool belongs to a template and not to a layer, so the renderer may last have been used
    // under another parent.
    if (renderer.GetObject().GetParent() != parent)
        renderer.GetObject().SetParent(parent, false);
    m_activeRenderTiles.push_back(&renderer);
    renderer.SetupFromTile(tile);
    return renderer;
}

// The renderer leaves the active list before it goes back, so that it is never both on the board
// and free to be taken.
void BoardRenderer::TileFullyVanished(TileRenderer& renderer, bool) {
    std::erase(m_activeRenderTiles, &renderer);
    renderer.ReturnToPool();
}

// Gives a tile that appears during play its renderer. The background wins if a tile has properties
// of several layers, then the foreground.
void BoardRenderer::TileSpawnsFromPoint(Tile& tile, const TileSpawningInfo& info) {
    const bool isInFront = tile.HasProperty(ForegroundLayer) || tile.HasProperty(ForegroundRenderLayer);
    const auto& parent = tile.HasProperty(BackgroundLayer) ? m_backgroundParent : isInFront ? m_foregroundParent : m_boardParent;
    TileRenderer& renderer = TakeRenderer(tile, parent.Get());
    renderer.SetStencilled(!tile.HasProperty(Static));
    const Vector2 start(info.m_x, info.m_y);
    if (info.m_instant)
        return renderer.SpawnInstant(start, info.m_scoring);
    if (info.m_delayTime > 0)
        renderer.SpawnDelay(info.m_delayTime);
    // The last argument is true for a tile that was delayed or starts on its own cell. One for (3,
    // 4) that comes from (3, -1) without delay passes false.
    renderer.Spawn(start, info.m_scoring, info.m_delayTime > 0 || start == Vector2(tile.X(), tile.Y()));
}

// All of them start, whatever the first ones answer. A tile that is at its end at once leaves the list meanwhile.
bool BoardRenderer::StartEvents() {
    bool any = false;
    // A copy is walked because TileFullyVanished erases from the active list, which would break a
    // loop over it.
    m_starting = m_activeRenderTiles;
    // Unlike ||, the |= doesn't stop at the first true, so each renderer gets its call.
    for (const auto& renderer : m_starting)
        any |= renderer->StartEvents();
    return any;
}

void BoardRenderer::AbortHints() {
    for (const auto& renderer : m_activeRenderTiles)
        renderer->AbortHint();
}

// The picture is set on the image at the origin itself. Without an icon of the ability it is the
// tile's sprite, whose index is one less than the number of the colour: colour 3 takes sprite 2.
void BoardRenderer::FlyBooster(const DressBoosterAbility& ability, Tile& tile, engine::RectTransform* origin, bool isStraight) {
    if (auto* const image = origin ? origin->GetComponent<engine::Image>() : nullptr)
        image->SetSprite(ability.m_flyerIcon ? ability.m_flyerIcon : tile.Properties()->GetSprite(int(tile.Colour()) - 1));
    ObjectFlyer::Fly((isStraight ? m_straightBoosterFlyer : m_boosterFlyer).Get(), origin, GetRectOf(tile), {});
}

// Inside the spreader, and near its edges only where the next cell is soap too.
void BoardRenderer::ShowBubble(const Board& board, Tile& spreader) {
    const auto* const renderer = static_cast<const TileRenderer*>(spreader.View());
    ParticleEffect* const bubble = renderer && m_particleEffects ? m_particleEffects->SpawnEffect(kBubbleEffect) : nullptr;
    if (!bubble)
        return;
    // PopBubbles finds the bubble by this holder. An effect that is used again gets its new holder
    // here and is not listed twice.
    bubble->SetHolder(*renderer);
    if (std::ranges::find(m_bubbles, bubble) == m_bubbles.end())
        m_bubbles.push_back(bubble);
    constexpr float kRim = 0.25f;
    const int x = spreader.X(), y = spreader.Y();
    // The rim is kept free only towards cells that are no spreaders. With one on the right and
    // none on the left, x is drawn between 0.25 and 1.
    const auto rim = [&](int dx, int dy) { return IsSpreader(board, x + dx, y + dy) ? 0 : kRim; };
    const Vector2 place(engine::RandomRange(rim(-1, 0), 1 - rim(1, 0)), engine::RandomRange(rim(0, -1), 1 - rim(0, 1)));
    // The place runs from 0 to 1 across the cell, while whole coordinates stand for its middle; so
    // 0.5 has to end at x itself.
    BoardLayout::Place(bubble->GetRect(), Vector2(x, y) + place - Vector2(0.5f, 0.5f));
}

// Those of a spreader go with it.
void BoardRenderer::PopBubbles(TileRenderer& renderer, bool) {
    // Bubbles that were stopped stay in the list, and the Ref is tested because an effect may be
    // gone by now.
    for (const auto& bubble : m_bubbles)
        if (bubble && bubble->IsHeldBy(renderer))
            m_particleEffects->StopEffect(bubble.Get());
}

// Null while the tile has no view. The cast is unchecked and relies on each view of a tile being a
// TileRenderer.
engine::RectTransform* BoardRenderer::GetRectOf(const Tile& tile) const {
    const auto* renderer = static_cast<const TileRenderer*>(tile.View());
    return renderer ? &renderer->GetRect() : nullptr;
}

// Everything active is told, without a test of distance here.
void BoardRenderer::ApplyingForce(TileRenderer& source, const TileEvent& event) {
    for (const auto& renderer : m_activeRenderTiles)
        renderer->ApplyForce(source, event);
}

// The loop ends only because each renderer leaves the active list when it is decoupled, which
// TileFullyVanished does; so the listeners must still be in place. The board is let go last, as
// events during the loop may still lay out the spreader edges.
void BoardRenderer::DecoupleFromBoard() {
    while (!m_activeRenderTiles.empty())
        m_activeRenderTiles.back()->ForceDecouple();
    m_board = nullptr;
}

// Needs a board. Spreader edges are only placed again here and not rebuilt, as they follow the
// spreaders and not the floor.
void BoardRenderer::BoardShapeChanged() {
    InitStencils();
    InitEdges();
    Refresh();
}

// Pieces are placed for one size of the panel, so a change from any side, FitPanel included, has
// them all placed again. The test of m_started comes first, as there is no size to compare with
// before Initialise.
void BoardRenderer::EachLateFrame() {
    if (!m_started || m_boardTransform->GetSize() == m_oldBoardTransformSize)
        return;
    m_oldBoardTransformSize = m_boardTransform->GetSize();
    Refresh();
}

void BoardRenderer::Refresh() {
    for (const auto& renderer : m_activeRenderTiles)
        renderer->RefreshBoardPosition();
    m_stencils.Refresh();
    m_edges.Refresh();
    m_checks.Refresh();
    m_spreaderEdges.Refresh();
}

// Outside the grid SafeGet gives null, so callers may ask about cells beyond the edge. A Static
// tile is no floor unless it is a YinYang or can be opened.
bool BoardRenderer::IsFloor(const Board& board, int x, int y) {
    const Tile* tile = board.Tiles().SafeGet(x, y);
    return tile &&
           (!tile->HasProperty(Static) || tile->Type() == TileType::YinYang || tile->Properties()->HasAnyProperty(kCanBeOpened));
}

// Solid walls lie inside the frame without being floor, so they get a check panel, but without the
// floor's material and parent.
bool BoardRenderer::IsPartOfBoard(const Board& board, int x, int y) {
    const Tile* tile = board.Tiles().SafeGet(x, y);
    return IsFloor(board, x, y) || (tile && tile->Type() == TileType::SolidWall);
}

bool BoardRenderer::IsSpreader(const Board& board, int x, int y) {
    const Tile* tile = board.Tiles().SafeGet(x, y);
    return tile && tile->Type() == TileType::Spreader;
}

EdgingPanel::Surroundings BoardRenderer::GetSurroundings(const Board& board, int x, int y, CellTest isInside) {
    const auto test = [&](int dx, int dy) { return isInside(board, x + dx, y + dy); };
    // The order has to be that of EdgingPanel::Surrounding: top, left, right, bottom, then the
    // corners TL, TR, BL, BR. y grows downwards, so the top is y - 1.
    return {test(0, -1), test(-1, 0), test(1, 0), test(0, 1), test(-1, -1), test(1, -1), test(-1, 1), test(1, 1)};
}

void BoardRenderer::InitBoardSurrounds() {
    InitStencils();
    InitEdges();
    InitSpreaderEdges();
    if (m_boardScenery)
        m_boardScenery->Setup(*m_board);
}

void BoardRenderer::InitStencils() {
    m_stencils.ReturnAll();
    for (int y = 0; y < m_board->Height(); ++y)
        for (int x = 0; x < m_board->Width(); ++x) {
            if (IsFloor(*m_board, x, y))
                continue;
            StencilRenderer& stencil = m_stencils.Take(m_stencilParent.Get());
            stencil.SetXY(x, y);
            // Take shows the piece, but stencils stay hidden until EnableVoidStencils. A new
            // layout therefore hides them even if they were on.
            stencil.GetObject().SetActive(false);
        }
}

void BoardRenderer::EnableVoidStencils(bool on) {
    for (const auto& stencil : m_stencils.active)
        stencil->GetObject().SetActive(on);
}

void BoardRenderer::InitEdges() {
    const engine::Asset<engine::Material> floor("StencilFloor");
    m_edges.ReturnAll();
    m_checks.ReturnAll();
    // One cell further on each side, since cells outside draw their quarters of the frame too: a
    // board 9 wide runs from -1 to 9, which is 11 columns.
    for (int y = -1; y <= m_board->Height(); ++y)
        for (int x = -1; x <= m_board->Width(); ++x) {
            const bool isInside = IsPartOfBoard(*m_board, x, y);
            const EdgingPanel::Surroundings surroundings = GetSurroundings(*m_board, x, y, &IsPartOfBoard);
            // Neither inside nor next to anything inside: no part of the frame touches this cell.
            if (!isInside && surroundings == EdgingPanel::Surroundings())
                continue;
            EdgingPanel& panel = (isInside ? m_checks : m_edges).Take(m_edgeParent.Get());
            const bool isFloor = IsFloor(*m_board, x, y);
            // Set in both cases, since a reused panel may still have the floor's material from the
            // last layout. The same goes for the parent.
            panel.SetMaterial(isFloor ? floor : engine::Asset<engine::Material>());
            panel.GetObject().SetParent((isFloor ? m_floorParent : m_edgeParent).Get(), false); // each draws in one go
            panel.SetXY(x, y);
            panel.Setup(isInside, surroundings);
            // Neighbours in a row or column differ by one in x + y, which gives the check pattern:
            // (2, 3) has 5 and takes the second sprite, (3, 3) has 6 and takes the first. Inside
            // cells have no negative coordinates, so the remainder is 0 or 1.
            if (isInside)
                (x + y) % 2 ? panel.SetSprite(m_check2, m_solidCheck2) : panel.SetSprite(m_check1, m_solidCheck1);
        }
}

void BoardRenderer::InitSpreaderEdges() {
    m_spreaderEdges.ReturnAll();
    if (!m_referenceSpreaderEdge)
        return;
    for (int y = -1; y <= m_board->Height(); ++y)
        for (int x = -1; x <= m_board->Width(); ++x) {
            // The same walk as in InitEdges, but inside means a spreader here, so neighbouring
            // ones share one outline.
            const bool isInside = IsSpreader(*m_board, x, y);
            const EdgingPanel::Surroundings surroundings = GetSurroundings(*m_board, x, y, &IsSpreader);
            if (!isInside && surroundings == EdgingPanel::Surroundings())
                continue;
            EdgingPanel& panel = m_spreaderEdges.Take(m_foregroundParent.Get());
            panel.SetXY(x, y);
            panel.Setup(isInside, surroundings);
        }
}

// One spreader more or less changes what its neighbours draw, so all edges are laid out anew.
// Tiles of other types change nothing here, and without a board there is nothing to read.
void BoardRenderer::RefreshSpreaderEdges(TileRenderer& renderer, bool) {
    if (renderer.GetProperties().m_tileType == TileType::Spreader && m_board)
        InitSpreaderEdges();
}

} // namespace game
