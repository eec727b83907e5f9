/*
 * Looks a picture up in the dictionary first and then among the sprites, so a dictionary entry
 * wins over a sprite of the same name.
 */
#include "fashion/ThumbnailManager.h"

namespace game {

void ThumbnailManager::Describe(engine::Describer<ThumbnailManager>& type) {
    type.Field<&ThumbnailManager::m_thumbnailDictionary>("m_thumbnailDictionary");
}

engine::Asset<engine::Sprite> ThumbnailManager::GetThumbnail(std::string_view name) const {
    if (name.empty())
        return {};
    const auto found = m_thumbnailDictionary.find(name);
    return found != m_thumbnailDictionary.end() ? found->second : engine::Asset<engine::Sprite>::Find(name);
}

} // namespace game
