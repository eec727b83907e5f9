#pragma once

namespace engine {

// Makes texts, their fonts and their styles known to scene data.
void RegisterTextTypes();

} // namespace engine
