// A list of calls that whoever is interested joins, made in the order of joining.
#pragma once
#include "engine/core/Delegate.h"
#include "engine/core/Log.h"

#include <vector>

namespace engine {

// Listeners may join and leave while the event is being raised: one that left is not called any more, one that joined is
// called from the next time on. A listener that throws is logged and the others still run.
template <class... Args>
class Event {
public:
    // A listener that has joined already joins once more.
    void Add(Delegate<Args...> listener) { m_listeners.push_back(std::move(listener)); }
    // Removes the latest equal listener; an unknown one is no error.
    void Remove(const Delegate<Args...>& listener) {
        for (size_t i = m_listeners.size(); i-- > 0;) {
            if (!(m_listeners[i] == listener))
                continue;
            if (m_raising)
                m_listeners[i] = nullptr;
            else
                m_listeners.erase(m_listeners.begin() + ptrdiff_t(i));
            return;
        }
    }
    void Clear() {
        if (!m_raising)
            return m_listeners.clear();
        for (auto& listener : m_listeners)
            listener = nullptr;
    }
    bool HasListeners() const {
        for (const auto& listener : m_listeners)
            if (listener)
                return true;
        return false;
    }

    void Raise(Args... args) {
        if (!m_listeners.empty())
            RaiseAll(args...);
    }

private:
    void RaiseAll(Args... args) {
        ++m_raising;
        bool sawGone = false;
        for (size_t i = 0, count = m_listeners.size(); i < count; ++i) {
            const Delegate<Args...> listener = m_listeners[i]; // the list may move while it is called
            if (!listener) {
                sawGone = true;
                continue;
            }
            try {
                listener(args...);
            } catch (...) {
                LogCurrentException("event listener");
            }
        }
        if (--m_raising == 0 && sawGone)
            std::erase_if(m_listeners, [](const auto& listener) { return !listener; });
    }

    std::vector<Delegate<Args...>> m_listeners;
    int m_raising = 0;
};

} // namespace engine
