// The designers' tables about texts.
#pragma once
#include "engine/data/Json.h"

namespace engine {

// content/data/NAME.json, read once. A file that is missing or broken is logged and reads as nothing.
const Json& GetTextData(const std::string& name);

} // namespace engine
