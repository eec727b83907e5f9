// How single values of described members stand in saves: as text, with a word that tells the type.
#pragma once
#include "engine/core/Type.h"

#include <string>
#include <string_view>

namespace game {

// "int", "long", "float", "bool", "string", "vector" or the name of an enumeration; empty for a type that saves know only as a
// block.
std::string_view GetTypeWord(const engine::ValueType& type);

std::string ConvertValueToText(const void* value, const engine::ValueType& type);
// False, and the value stays as it was, when the text does not fit the type.
bool ConvertTextToValue(std::string_view text, void* value, const engine::ValueType& type);

} // namespace game
