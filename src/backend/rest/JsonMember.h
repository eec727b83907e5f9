// Lets a described type hold a JSON value as it came.
#pragma once
#include "engine/core/Describe.h"
#include "engine/data/Json.h"

namespace engine {

template <>
struct Description<Json> {
    static void Describe(Describer<Json>&) {}
};
template <>
struct JsonForm<Json> {
    static bool Read(JsonReader&, const Json& json, Json& value) {
        value = json;
        return true;
    }
    static Json Write(const Json& value) { return value; }
};

} // namespace engine
