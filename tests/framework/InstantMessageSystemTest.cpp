/*
 * Checks the order in which listeners of a key are called, how their answers combine, and what
 * happens when the list changes in the middle of a send. Each listener adds its letter to one
 * shared string, so a whole send reads as a word such as "dcab". The fixture's Send returns that
 * word and empties the string for the next one.
 */
#include "framework/InstantMessageSystem.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Bind;
using game::InstantMessageSystem;
using testing::ElementsAre;

namespace {

std::string g_calls;

// Notes its name, then does what the test told it to.
class Listener final : public engine::Object {
public:
    explicit Listener(char name) : m_name(name) {}
    // The system holds a callback bound to this object, so it must be gone before the object is,
    // even when a test stops early.
    ~Listener() override { Leave(); }
    bool Hear(const InstantMessageSystem::Parameters* parameters) {
        g_calls += m_name;
        if (const auto* text = dynamic_cast<const game::InstantMessageString*>(parameters))
            g_calls += text->Value;
        // Runs after the name is noted, so a listener that throws here still shows in the calls
        // but gives no answer.
        if (m_then)
            m_then();
        return m_answer;
    }
    bool Join(bool callFirst = false) { return InstantMessageSystem::AddListener("Key", Bind<&Listener::Hear>(this), callFirst); }
    // A newly made binding finds the one from Join, so bindings compare by object and method. That
    // is also how a second Join is recognised and refused.
    bool Leave() { return InstantMessageSystem::RemoveListener("Key", Bind<&Listener::Hear>(this)); }

    bool m_answer = false;
    std::function<void()> m_then;

private:
    char m_name;
};

class MessageBus : public test::Game {
protected:
    static std::string Send() {
        InstantMessageSystem::SendMessage("Key");
        return std::exchange(g_calls, {});
    }
    Listener a{'a'}, b{'b'}, c{'c'}, d{'d'};
};

TEST_F(MessageBus, CallsInOrderAndCollectsTheAnswers) {
    EXPECT_FALSE(InstantMessageSystem::AddListener("", Bind<&Listener::Hear>(&a)));
    EXPECT_FALSE(InstantMessageSystem::AddListener("Key", nullptr));
    // The operands run from left to right: a, b, then c in front of them, then d in front of c,
    // which makes "dcab".
    EXPECT_TRUE(a.Join() && b.Join() && c.Join(true) && d.Join(true));
    EXPECT_FALSE(a.Join());
    EXPECT_EQ(Send(), "dcab");
    EXPECT_FALSE(InstantMessageSystem::SendMessage("Key"));
    c.m_answer = true;
    d.m_then = [] { throw std::runtime_error("broken"); };
    // The direct SendMessage above left its letters behind, since only the fixture's Send empties
    // the string.
    g_calls.clear();
    // One true answer, from c, is enough for true, although d throws and the others say false.
    EXPECT_TRUE(InstantMessageSystem::SendMessage("Key", std::make_unique<game::InstantMessageString>("!").get()));
    EXPECT_EQ(std::exchange(g_calls, {}), "d!c!a!b!");
    EXPECT_THAT(TakeLog(), ElementsAre("exception: Key: broken"));
    EXPECT_TRUE(a.Leave() && b.Leave() && c.Leave() && d.Leave());
    EXPECT_FALSE(a.Leave());
    EXPECT_FALSE(InstantMessageSystem::SendMessage("Key"));
}

TEST_F(MessageBus, ListenersMayComeAndGoDuringASend) {
    struct Case {
        std::function<void()> then; // done by b, of a, b and c
        const char* calls;
        const char* callsAfter;
    };
    // The results are those of a list kept last to first and walked down by place. In c b a, b
    // stands at place 1 and place 0 is next. If c leaves, b slides to place 0 and is called again;
    // if d joins at the end, it lands on place 0 and c is passed over.
    const Case cases[] = {
        {[&] { b.Leave(); }, "abc", "ac"},
        {[&] { a.Leave(); }, "abc", "bc"},
        {[&] { c.Leave(); }, "abb", "ab"}, // what was called moves into the place of the one that left
        {[&] { a.Leave(), b.Leave(), c.Leave(); }, "ab", ""},
        {[&] { d.Join(true); }, "abc", "dabc"},
        {[&] { d.Join(); }, "abd", "abcd"}, // it takes the place of the next one
    };
    for (const Case& each : cases) {
        a.Join(), b.Join(), c.Join();
        // Cleared before the action runs, so that a second call of b, as in the third case, does
        // not repeat it.
        b.m_then = [&] { std::exchange(b.m_then, nullptr), each.then(); };
        EXPECT_EQ(Send(), each.calls);
        EXPECT_EQ(Send(), each.callsAfter);
        a.Leave(), b.Leave(), c.Leave(), d.Leave();
    }
}

} // namespace
