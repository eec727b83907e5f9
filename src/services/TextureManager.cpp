#include "services/TextureManager.h"

#include "engine/display/Picture.h"

namespace game {

std::shared_ptr<AssetJob<engine::Texture>> TextureManager::MakeJob(const Place& place) const {
    class ReadTexture final : public AssetJob<engine::Texture> {
    public:
        explicit ReadTexture(Place place_) : m_place(std::move(place_)) {}
        void Read() override {
            std::optional<engine::Picture> picture = engine::ReadPicture(m_place.Read().value_or(""));
            if (!picture)
                return;
            m_texture = std::make_shared<engine::Texture>(picture->width, picture->height, engine::Texture::PixelReader());
            m_texture->GetPixels() = std::move(picture->pixels);
            m_texture->MarkChanged();
            m_texture->hasMipmaps = true;
        }
        std::shared_ptr<engine::Texture> Finish() override { return std::move(m_texture); }

    private:
        const Place m_place;
        std::shared_ptr<engine::Texture> m_texture;
    };
    return std::make_shared<ReadTexture>(place);
}

} // namespace game
