#pragma once
#include <algorithm>
#include <vector>

namespace engine {

// Keys in the order of time; those of one time stay as they are. Lists are short and nearly always in order already.
template <class Key>
void SortByTime(std::vector<Key>& keys) {
    for (auto key = keys.begin(); key != keys.end(); ++key)
        std::rotate(std::upper_bound(keys.begin(), key, *key, [](const Key& a, const Key& b) { return a.time < b.time; }), key,
                    key + 1);
}

} // namespace engine
