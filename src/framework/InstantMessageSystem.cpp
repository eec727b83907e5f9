#include "framework/InstantMessageSystem.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

namespace game {

namespace {

// Called from the last to the first. Counted, because a list that loses its last listener during a send leaves the map.
using Listeners = std::vector<InstantMessageSystem::InstantMessageListener>;

std::map<std::string, std::shared_ptr<Listeners>, std::less<>>& GetListeners() {
    static auto* listeners = new std::map<std::string, std::shared_ptr<Listeners>, std::less<>>;
    return *listeners;
}

} // namespace

bool InstantMessageSystem::AddListener(std::string_view key, const InstantMessageListener& listener, bool callFirst) {
    if (key.empty() || !listener)
        return false;
    std::shared_ptr<Listeners>& list = GetListeners()[std::string(key)];
    if (!list)
        list = std::make_shared<Listeners>();
    if (std::find(list->begin(), list->end(), listener) != list->end())
        return false;
    list->insert(callFirst ? list->end() : list->begin(), listener);
    return true;
}

bool InstantMessageSystem::RemoveListener(std::string_view key, const InstantMessageListener& listener) {
    const auto entry = GetListeners().find(key);
    if (entry == GetListeners().end())
        return false;
    Listeners& list = *entry->second;
    const auto found = std::find(list.begin(), list.end(), listener);
    if (found == list.end())
        return false;
    list.erase(found);
    if (list.empty())
        GetListeners().erase(entry);
    return true;
}

bool InstantMessageSystem::SendMessage(std::string_view key, const Parameters* parameters) {
    const auto entry = GetListeners().find(key);
    if (entry == GetListeners().end())
        return false;
    const std::shared_ptr<Listeners> list = entry->second;
    bool handled = false;
    // The list may change under the walk: what was added behind it is not called, and positions that are gone are passed over.
    for (size_t i = list->size(); i-- > 0;) {
        if (i >= list->size())
            continue;
        const InstantMessageListener listener = (*list)[i];
        try {
            handled |= listener(parameters);
        } catch (...) {
            engine::LogCurrentException(key);
        }
    }
    return handled;
}

} // namespace game
