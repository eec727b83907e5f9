// Shows the board of a level: lays out its cells and gives each tile a renderer.
#pragma once
#include "engine/data/Template.h"
#include "match3/play/BoardView.h"
#include "match3/view/BoardPieces.h"
#include "match3/view/TileRenderer.h"

#include <map>

namespace game {

class BoardScenery;
struct TileSpawningInfo;

class BoardRenderer final : public BoardView {
public:
    static void Describe(engine::Describer<BoardRenderer>& type);
    void EachLateFrame() override;
    void WhenDestroyed() override;

    void Initialise() override;
    void SetupFromBoard(Board& board) override;
    bool StartEvents() override;
    bool AnyMovingTiles() const override { return TileRenderer::AnyMovingTiles(); }
    void SetSpeedScale(float scale) override { TileRenderer::SetSpeedScale(scale); }
    void AbortHints() override;
    void EnableVoidStencils(bool on) override;
    void FlyBooster(const DressBoosterAbility& ability, Tile& tile, engine::RectTransform* origin, bool isStraight) override;
    void ShowBubble(const Board& board, Tile& spreader) override;
    engine::RectTransform* GetRectOf(const Tile& tile) const override;
    // Lays everything but the tiles out anew, after the board's shape has changed.
    void BoardShapeChanged() override;
    void DecoupleFromBoard();

    // What stands on the board now, for those who point at cells.
    using Renderers = TileRenderer::Pool;
    const Renderers& GetActiveRenderTiles() const { return m_activeRenderTiles; }
    const std::vector<engine::Ref<EdgingPanel>>& GetActiveChecks() const { return m_checks.active; }
    const std::vector<engine::Ref<EdgingPanel>>& GetActiveSpreaderEdges() const { return m_spreaderEdges.active; }

private:
    // Copies of one template that are laid out anew for each board.
    template <class T>
    struct CellPool {
        engine::Asset<engine::Template> reference;
        std::vector<engine::Ref<T>> active;
        std::vector<engine::Ref<T>> free;

        T& Take(engine::SceneObject* parent);
        void ReturnAll();
        void Refresh() const;
    };
    using CellTest = bool (*)(const Board& board, int x, int y);

    static bool IsFloor(const Board& board, int x, int y);
    static bool IsPartOfBoard(const Board& board, int x, int y);
    static bool IsSpreader(const Board& board, int x, int y);
    static EdgingPanel::Surroundings GetSurroundings(const Board& board, int x, int y, CellTest isInside);

    void FitPanel(const Board& board);
    void SpawnTiles(Board& board);
    void Refresh();
    void InitBoardSurrounds();
    void InitStencils();
    void InitEdges();
    void InitSpreaderEdges();

    void FillPool(Renderers& pool, const std::string& templateName, engine::SceneObject* parent);
    TileRenderer& TakeRenderer(Tile& tile, engine::SceneObject* parent);
    void TileSpawnsFromPoint(Tile& tile, const TileSpawningInfo& info);
    void TileFullyVanished(TileRenderer& renderer, bool fullyPlayed);
    void RefreshSpreaderEdges(TileRenderer& renderer, bool scoring);
    void PopBubbles(TileRenderer& renderer, bool scoring);
    void ApplyingForce(TileRenderer& source, const TileEvent& event);
    void Listen(bool on);

    engine::Ref<engine::RectTransform> m_boardTransform;
    float m_cellSize = 124;
    float m_largestBoard = 992;                      // boards with more cells than fit have smaller ones
    engine::Asset<engine::Template> m_referenceTile; // for kinds without one of their own
    engine::Asset<engine::Template> m_referenceSelected;
    engine::Asset<engine::Template> m_referenceStencil;
    engine::Asset<engine::Template> m_referenceEdge;
    engine::Asset<engine::Template> m_referenceSpreaderEdge; // none: spreaders have no edge
    engine::Ref<engine::SceneObject> m_foregroundParent;
    engine::Ref<engine::SceneObject> m_boardParent;
    engine::Ref<engine::SceneObject> m_backgroundParent;
    engine::Ref<engine::SceneObject> m_uncoverParent;
    engine::Ref<engine::SceneObject> m_stencilParent;
    engine::Ref<engine::SceneObject> m_edgeParent;
    engine::Ref<engine::SceneObject> m_floorParent;
    engine::Ref<BoardScenery> m_boardScenery;
    engine::Ref<ParticleEffectManager> m_particleEffects;
    engine::Ref<FloatyScorePool> m_floatyScores;
    engine::Ref<FlyerManager> m_objectiveFlyer;
    engine::Ref<FlyerManager> m_boosterFlyer; // from the dance steps to the board
    engine::Ref<FlyerManager> m_straightBoosterFlyer;
    engine::Ref<FlyerManager> m_fishFlyer;
    engine::Ref<FlyerManager> m_nukeFlyer; // of colour bombs and large ones
    engine::Ref<FlyerManager> m_lineFlyer;
    engine::Asset<engine::Sprite> m_check1;
    engine::Asset<engine::Sprite> m_check2;
    engine::Asset<engine::Sprite> m_solidCheck1; // the same with what is seen around them
    engine::Asset<engine::Sprite> m_solidCheck2;

    Board* m_board = nullptr;
    bool m_started = false;
    engine::Vector2 m_oldBoardTransformSize{0, 0};
    engine::Ref<engine::SceneObject> m_selectedTile;
    Renderers m_activeRenderTiles;
    Renderers m_starting;                         // kept for its memory
    std::map<std::string, Renderers> m_tilePools; // by the name of their template
    CellPool<StencilRenderer> m_stencils;         // where there is no floor: pieces are seen there during a shuffle
    CellPool<EdgingPanel> m_edges;
    CellPool<EdgingPanel> m_checks;
    CellPool<EdgingPanel> m_spreaderEdges;
    std::vector<engine::Ref<ParticleEffect>> m_bubbles; // all that ever rose from spreaders
};

} // namespace game
