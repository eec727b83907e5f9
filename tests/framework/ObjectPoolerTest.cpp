/*
 * Checks that a pool reuses its copies before it makes new ones. Freed copies are switched off but
 * stay children of the list, and they come back in the order of their places there, not in the
 * order in which they were freed.
 */
#include "framework/ObjectPooler.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

namespace {

class Cell final : public engine::Component {
public:
    static void Describe(engine::Describer<Cell>& type) { type.Base<Component>(); }
};

class Pools : public test::Game {};

TEST_F(Pools, HandOutFreeCopiesInTheOrderOfTheirPlaces) {
    engine::RegisterTypes<Cell>();
    engine::SceneObject& list = engine::SceneObject::Create("list");
    game::ObjectPooler<Cell> pool(test::MakeTemplate("Cell", R"({"Cell": {}})"), list);
    Cell* cells[] = {pool.GetObject(), pool.GetObject(), pool.GetObject()};
    // Copy 0 is freed twice and must still be handed out only once.
    for (const int index : {2, 0, 1, 0})
        pool.FreeObject(cells[index]);
    pool.FreeObject(nullptr);
    for (Cell* cell : cells) {
        EXPECT_FALSE(cell->GetObject().IsActiveSelf());
        EXPECT_EQ(pool.GetObject(), cell);
        EXPECT_TRUE(cell->GetObject().IsActiveSelf());
    }
    EXPECT_EQ(list.GetChildCount(), 3u);
    // All three are in use again, so this one has to be a new copy.
    pool.GetObject();
    EXPECT_EQ(list.GetChildCount(), 4u);
}

} // namespace
