// A pair of texts, as the backend and saves hold named facts.
#pragma once
#include "engine/core/Describe.h"

#include <string>

namespace game {

struct KvPair {
    std::string Key;
    std::string Val;

    bool operator==(const KvPair&) const = default;
    static void Describe(engine::Describer<KvPair>& type) { type.Field<&KvPair::Key>("Key").Field<&KvPair::Val>("Val"); }
};

} // namespace game
