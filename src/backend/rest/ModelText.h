// Models of the backend as JSON text and back.
#pragma once
#include "engine/data/JsonFields.h"

#include <stdexcept>

namespace game::rest {

namespace detail {
void ReadModel(const engine::Json& json, void* model, const engine::ValueType& type);
std::string ToString(const void* value, const engine::ValueType& type);
} // namespace detail

// All members in their order on one line; absent ones as null.
template <class Model>
std::string WriteModel(const Model& model) {
    return engine::WriteJson(model).Write();
}

// Indented, for files and for people who may know everything in it.
template <class Model>
std::string ToJson(const Model& model) {
    return engine::WriteJson(model).Write(2);
}

// For logs: a line for each member. Lists and bytes only tell that they are such, and secrets that there are some.
template <class Model>
std::string ToString(const Model& model) {
    return detail::ToString(&model, engine::ValueTypeOf<Model>());
}

// Unlike the reader of settings it says nothing in the log: what the backend sends may be secret. Throws when a member is of
// another kind than the model's. Letter case of names doesn't matter, and unknown members are skipped.
template <class Model>
Model ReadModel(const engine::Json& json) {
    Model model{};
    detail::ReadModel(json, &model, engine::ValueTypeOf<Model>());
    return model;
}

// The same from text, which may be no JSON at all: that throws too.
engine::Json ParseReply(const std::string& text);
template <class Model>
Model ReadModel(const std::string& text) {
    return ReadModel<Model>(ParseReply(text));
}

} // namespace game::rest
