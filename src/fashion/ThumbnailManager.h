// Pictures of catalogue items, dances and dance steps, by name.
#pragma once
#include "engine/core/Describe.h"
#include "engine/display/Sprite.h"

#include <map>
#include <string>
#include <string_view>

namespace game {

class ThumbnailManager {
public:
    static void Describe(engine::Describer<ThumbnailManager>& type);

    // None for a name without a picture.
    engine::Asset<engine::Sprite> GetThumbnail(std::string_view name) const;

private:
    // Only for pictures that are called otherwise: the others are sprites of that very name.
    std::map<std::string, engine::Asset<engine::Sprite>, std::less<>> m_thumbnailDictionary;
};

} // namespace game
