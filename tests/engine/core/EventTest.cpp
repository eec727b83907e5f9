/*
 * Checks that an event copes with listeners that throw, die, or join and leave while it is being
 * raised, and that a bound call can be removed by an equal one. The listener holds a reference to
 * the event so that it can change the list from inside a call.
 */
#include "engine/core/Event.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Bind;
using engine::Event;
using testing::ElementsAre;

namespace {

class Listener : public engine::Object {
public:
    explicit Listener(Event<int>& event_) : event(event_) {}
    void Hear(int number) { heard.push_back(number); }
    void HearOnce(int number) {
        heard.push_back(number);
        // Swaps itself for Hear in mid-raise. Hear must wait for the next raise, or 0 would be
        // heard twice.
        event.Remove(Bind<&Listener::HearOnce>(this));
        event.Add(Bind<&Listener::Hear>(this));
    }
    void HearNamed(int number, const std::string& name) {
        heard.push_back(number);
        names.push_back(name);
    }
    void Break(int) { throw std::runtime_error("broken"); }

    Event<int>& event;
    std::vector<int> heard;
    std::vector<std::string> names;
};

class Events : public test::Game {
protected:
    // Declared before the listener, which is built with a reference to it.
    Event<int> event;
    Listener listener{event};
};

TEST_F(Events, ListenersJoinAndLeaveWhileItIsRaised) {
    event.Add(Bind<&Listener::Break>(&listener));
    event.Add(Bind<&Listener::HearOnce>(&listener));
    {
        // Dies while still bound, so the event has to notice that by itself.
        Listener gone(event);
        event.Add(Bind<&Listener::Hear>(&gone));
    }
    for (int i = 0; i < 3; ++i)
        event.Raise(i);
    EXPECT_THAT(listener.heard, ElementsAre(0, 1, 2));
    // One entry for each raise, from Break; its exception does not keep the others from being
    // called.
    EXPECT_EQ(TakeLog().size(), 3u);
}

TEST_F(Events, AListenerIsKnownByItsObjectOperationAndValue) {
    const std::string longName = "a name that is too long to lie in the call itself";
    event.Add(Bind<&Listener::HearNamed>(&listener, std::string("Anna")));
    event.Add(Bind<&Listener::HearNamed>(&listener, longName));
    // A different string object with equal text matches; the next call removes a name that was
    // never added and changes nothing.
    event.Remove(Bind<&Listener::HearNamed>(&listener, std::string("Anna")));
    event.Remove(Bind<&Listener::HearNamed>(&listener, std::string("Eleni")));
    event.Raise(1);
    EXPECT_THAT(listener.names, ElementsAre(longName));
}

} // namespace
