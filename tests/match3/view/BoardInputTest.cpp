/*
 * Plays finger gestures as pointer input and checks which taps and moves BoardInput reports.
 * Places are given in board cells, converted to screen positions and pushed into the input queue
 * one event per frame. The listener, bound to the two static events, writes down what it hears as
 * text, and each check takes that text away so that the next one starts from an empty list.
 */
#include "match3/play/BoardInput.h"
#include "ViewTest.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/display/InputQueue.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/BoardRectTransformInput.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using engine::InputQueue;
using engine::Vector2;
using game::BoardInput;
using game::BoardProperties;
using testing::ElementsAre;
using testing::IsEmpty;
using Kind = engine::PointerInput::Kind;

namespace {

class Listener final : public engine::Object {
public:
    void Click(int x, int y) { heard.push_back(fmt::format("tap {},{}", x, y)); }
    void Drag(int x1, int y1, int x2, int y2) { heard.push_back(fmt::format("{},{} to {},{}", x1, y1, x2, y2)); }
    // Allows a diagonal from 3,3 to 4,4 and nowhere else.
    bool IsDiagonal(int x1, int y1, int x2, int y2) { return x1 == 3 && y1 == 3 && x2 == 4 && y2 == 4; }

    std::vector<std::string> heard;
};

class BoardInputTest : public test::ViewTest {
protected:
    BoardInputTest() {
        panel.GetComponent<engine::Canvas>()->SetSpace(engine::Canvas::Space::Overlay);
        panel.AddComponent<engine::PointerArea>();
        panel.AddComponent<game::BoardRectTransformInput>();
        BoardInput::OnScaledClick.Add(engine::Bind<&Listener::Click>(&listener));
        BoardInput::OnScaledEndDrag.Add(engine::Bind<&Listener::Drag>(&listener));
    }
    ~BoardInputTest() override {
        // Both are static and would carry over into the next test. The check may also be bound to
        // the listener, which is destroyed with this fixture.
        BoardProperties::AllowDiagonalMatches = false;
        BoardInput::PotentialDiagonalCheck = nullptr;
    }

    // A place on the board, in cells.
    Vector2 ToScreen(Vector2 cell) const {
        // The panel is 900 wide for 9 cells, so a cell is 100. The board has only 8, which leaves
        // half a cell of margin before cell 0, hence the 0.5. The middle of cell 3,3 is 3.5,3.5
        // and lies 400 from the left and 400 from the top.
        const engine::Rect area = panel.FindRect()->GetRect();
        const Vector2 size = Vector2(area.width, area.height) / 9.f;
        return panel.GetTransform().TransformPoint({area.x + (cell.x + 0.5f) * size.x, area.Top() - (cell.y + 0.5f) * size.y, 0});
    }
    void Push(Kind kind, Vector2 cell, int pointer = 0) {
        InputQueue::Push(engine::PointerInput{.kind = kind, .pointer = pointer, .position = ToScreen(cell)});
        RunFrames(1);
    }
    std::vector<std::string> TakeHeard() { return std::exchange(listener.heard, {}); }

    Listener listener;
};

struct Gesture {
    std::vector<Vector2> way;
    std::vector<std::string> heard;
    bool diagonals = false;
};
class Gestures : public BoardInputTest, public testing::WithParamInterface<Gesture> {};

TEST_P(Gestures, MakeOneMoveOrOneTap) {
    BoardProperties::AllowDiagonalMatches = GetParam().diagonals;
    BoardInput::PotentialDiagonalCheck = engine::Bind<&Listener::IsDiagonal>(&listener);
    Push(Kind::Pressed, GetParam().way[0]);
    for (size_t i = 1; i < GetParam().way.size(); ++i)
        Push(Kind::Moved, GetParam().way[i]);
    // Lifts the finger where it last was. When the way has one point, this is a press and release
    // on the spot: a tap.
    Push(Kind::Released, GetParam().way.back());
    EXPECT_EQ(TakeHeard(), GetParam().heard);
}

INSTANTIATE_TEST_SUITE_P(All, Gestures,
                         testing::Values(Gesture{{{3.5f, 3.5f}}, {"tap 3,3"}}, Gesture{{{-0.3f, 3.5f}}, {}}, // beside the board
                                         Gesture{{{3.5f, 3.5f}, {5.9f, 3.2f}}, {"3,3 to 4,3"}},
                                         Gesture{{{3.5f, 3.5f}, {4.6f, 4.7f}}, {"3,3 to 3,4"}}, // more down than aside
                                         Gesture{{{3.5f, 3.5f}, {4.2f, 3.5f}, {2.1f, 3.5f}}, {"3,3 to 4,3"}}, // once is enough
                                         Gesture{{{3.5f, 3.5f}, {3.9f, 3.5f}}, {}}, // never left its cell, and is no tap
                                         Gesture{{{0.5f, 3.5f}, {-0.9f, 3.5f}}, {}}, Gesture{{{3.5f, 7.5f}, {3.5f, 8.9f}}, {}},
                                         // Where a diagonal move is possible, a straight one waits until it is sure
                                         Gesture{{{3.5f, 3.5f}, {4.3f, 3.5f}, {4.3f, 4.2f}}, {"3,3 to 4,4"}, true},
                                         Gesture{{{3.5f, 3.5f}, {4.3f, 3.5f}}, {}, true},
                                         Gesture{{{3.5f, 3.5f}, {4.6f, 3.5f}}, {"3,3 to 4,3"}, true}));

TEST_F(BoardInputTest, ASecondFingerDragsNothingAndTheNextGestureWorks) {
    Push(Kind::Pressed, {1.5f, 1.5f}, 0);
    Push(Kind::Moved, {1.8f, 1.5f}, 0);
    Push(Kind::Pressed, {5.5f, 5.5f}, 1);
    Push(Kind::Moved, {6.5f, 5.5f}, 1);
    Push(Kind::Released, {6.5f, 5.5f}, 1);
    EXPECT_THAT(TakeHeard(), IsEmpty());
    // The first finger's drag from 1,1 has survived the other's press, move and release. The
    // cancel after it adds no second entry.
    Push(Kind::Moved, {2.5f, 1.5f}, 0);
    Push(Kind::Cancelled, {2.5f, 1.5f}, 0);
    EXPECT_THAT(TakeHeard(), ElementsAre("1,1 to 2,1"));
    Push(Kind::Pressed, {5.5f, 5.5f}, 1);
    Push(Kind::Released, {5.5f, 5.5f}, 1);
    EXPECT_THAT(TakeHeard(), ElementsAre("tap 5,5"));
}

} // namespace
