#include "services/TextureManager.h"

#include "engine/display/Picture.h"

namespace game {

std::shared_ptr<AssetJob<engine::Texture>> TextureManager::MakeJob(const Place& place) const {
    class ReadTexture final : public AssetJob<engine::Texture> {
    public:
        explicit ReadTexture(Place place_) : m_place(std::move(place_)) {}
        void Read() override { m_picture = engine::ReadPicture(m_place.Read().value_or("")); }
        std::shared_ptr<engine::Texture> Finish() override {
            if (!m_picture)
                return nullptr;
            auto texture = std::make_shared<engine::Texture>(m_picture->width, m_picture->height);
            texture->GetPixels() = std::move(m_picture->pixels);
            texture->MarkChanged();
            texture->hasMipmaps = true;
            return texture;
        }

    private:
        const Place m_place;
        std::optional<engine::Picture> m_picture;
    };
    return std::make_shared<ReadTexture>(place);
}

} // namespace game
