/*
 * Checks components whose events are wired up by data. Make builds an object with the component
 * under test and a Bell, then points the named events at the Bell's Ring, so that g_calls counts
 * how often events fire. The tests compare that count after messages sent by key and after nested
 * enters and leaves.
 */
#include "framework/InstantMessage.h"
#include "support/TestGame.h"

namespace {

int g_calls;

class Bell final : public engine::Component {
public:
    static void Describe(engine::Describer<Bell>& type) { type.Base<Component>().Action("Ring", &Bell::Ring); }
    void Ring() { ++g_calls; }
};

class Messages : public test::Game {
protected:
    Messages() { g_calls = 0; }
    // Sets members as scene data does, then activates the object.
    template <class T>
    T& Make(std::initializer_list<std::string_view> events, std::string key = {}) {
        // Stays inactive until its fields are filled, so the component is activated with its key
        // and calls already in place.
        engine::SceneObject& object = engine::SceneObject::CreateInactive("object", nullptr, false);
        T& component = object.AddComponent<T>();
        auto& bell = object.AddComponent<Bell>();
        const engine::Type& type = engine::TypeOf<T>();
        // Fields are found by name and cast without a check, so each name must be that of a
        // DesignerEvent without arguments.
        for (const std::string_view name : events)
            static_cast<engine::DesignerEvent<>*>(type.FindField(name)->address(&component))
                ->GetCalls()
                .push_back({&bell, engine::TypeOf<Bell>().FindAction("Ring"), {}});
        if (!key.empty())
            *static_cast<std::string*>(type.FindField("m_listenerKey")->address(&component)) = key;
        object.SetActive(true);
        return component;
    }
};

TEST_F(Messages, MakeTheCallsOfSceneData) {
    // It has the key but no actions, and the send comes back false, as if nobody listened.
    auto& silent = Make<game::InstantMessage>({}, "Key");
    EXPECT_FALSE(game::InstantMessageSystem::SendMessage("Key"));
    auto& message = Make<game::InstantMessage>({"m_listenerActions"}, "Key");
    EXPECT_TRUE(game::InstantMessageSystem::SendMessage("Key"));
    silent.SendInstantMessage("Key");
    // One ring from the direct send and one from the send that the silent component made.
    EXPECT_EQ(g_calls, 2);
    engine::DestroyNow(&message.GetObject());
    EXPECT_FALSE(game::InstantMessageSystem::SendMessage("Key"));
}

TEST_F(Messages, NestedEventsCallAtTheOutermostOnly) {
    auto& nested = Make<game::NestedEvent>({"m_firstEnterActions", "m_finalLeaveActions"});
    for (const int calls : {1, 1}) {
        nested.Enter();
        EXPECT_EQ(g_calls, calls);
    }
    // After two enters the first leave is still inside, the second is the outermost and rings, and
    // the third has no enter to match and does nothing.
    for (const int calls : {1, 2, 2}) {
        nested.Leave();
        EXPECT_EQ(g_calls, calls);
    }
}

} // namespace
