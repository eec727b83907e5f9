/*
 * Turns the living particles of a system into textured squares in a canvas mesh. For each one it
 * turns and scales the two directions of the picture, places the corners around the particle's
 * middle, and picks the tile of the sheet that fits its age. The shape of the picture is the same
 * for all particles, so it is found once before the loop.
 */
#include "engine/animation/ParticleMesh.h"

#include "engine/display/Sprite.h"

#include <glm/geometric.hpp>

namespace engine {

namespace {

// The picture that a particle shows now, as a part of the sheet.
Rect FindTile(const Particle& particle, const ParticleSettings& settings) {
    const int across = settings.tilesX;
    const int count = across * settings.tilesY;
    // With 4 by 2 tiles, one cycle and 0.5 of 2 seconds remaining, progress is 0.75. The whole
    // sheet then shows tile 6, whose corner is at 0.5, 0.5; a sheet by rows with row 1 starts at
    // tile 4 and shows tile 7.
    const float rounds = (1 - particle.remaining / particle.lifetime) * settings.cycles;
    const float progress = rounds - std::floor(rounds);
    const int first = settings.sheet == ParticleSettings::Sheet::Row ? settings.row * across : 0;
    const int shown = settings.sheet == ParticleSettings::Sheet::Row ? across : count;
    const int tile = (first + int(progress * float(shown))) % count;
    const Vector2 size(1 / float(across), float(across) / float(count));
    return {float(tile % across) * size.x, float(tile / across) * size.y, size.x, size.y};
}

// The part of a rectangle that a smaller one with sides from 0 to 1 names.
Rect Within(const Rect& whole, const Rect& part) {
    return {whole.x + part.x * whole.width, whole.y + part.y * whole.height, part.width * whole.width,
            part.height * whole.height};
}

// Where the picture lies around the middle of a particle of size 1. The longer side of a picture has the particle's size, and the
// atlas leaves empty rims out.
Rect FindShownPart(const Sprite& sprite, const ParticleSettings& settings) {
    // A picture of 200 by 100 in one tile without a trim gives -0.5, -0.25, 1, 0.5: full width and
    // half the height. Without a size it fills the square.
    const Vector2 tile = sprite.size / Vector2(settings.tilesX, settings.tilesY);
    if (tile.x <= 0 || tile.y <= 0)
        return {-0.5f, -0.5f, 1, 1};
    const float longest = std::max(tile.x, tile.y);
    // The trim belongs to the whole picture, so it counts only when the sheet is a single tile.
    const bool isTrimmed = tile == sprite.size && sprite.trim.width > 0;
    const Rect held = isTrimmed ? sprite.trim : Rect{0, 0, tile.x, tile.y};
    return {(held.x - tile.x / 2) / longest, (held.y - tile.y / 2) / longest, held.width / longest, held.height / longest};
}

} // namespace

void AddParticles(const ParticleSystem& system, const Matrix4& toMesh, Vector3 right, Vector3 up, const Colour& tint,
                  CanvasMesh& mesh) {
    const ParticleSettings& settings = system.GetSettings();
    const Sprite plain;
    const Sprite& sprite = settings.sprite ? *settings.sprite : plain;
    const Rect shown = FindShownPart(sprite, settings);
    // Taken from the x axis alone, so the matrix should scale evenly.
    const float scale = glm::length(Vector3(toMesh[0]));
    mesh.Begin(sprite.texture.Get());
    for (const Particle& particle : system.GetParticles()) {
        if (particle.remaining <= 0)
            continue;
        // The minus makes positive rotations turn clockwise: at 90 degrees the picture's right
        // side points down.
        const float angle = -DegreesToRadians(particle.rotation);
        const Vector3 x = (right * std::cos(angle) + up * std::sin(angle)) * (particle.size * scale);
        const Vector3 y = (up * std::cos(angle) - right * std::sin(angle)) * (particle.size * scale);
        const Vector3 middle(toMesh * Vector4(particle.position, 1));
        const Rect uv = Within(sprite.uv, FindTile(particle, settings));
        const uint32_t colour = PackColour(particle.colour * tint);
        const auto corner = [&](float across, float upwards, float u, float v) {
            return CanvasVertex{.position = middle + x * across + y * upwards, .uv = {u, v}, .colour = colour};
        };
        mesh.AddQuad({corner(shown.x, shown.y, uv.x, uv.y), corner(shown.x, shown.Top(), uv.x, uv.Top()),
                      corner(shown.Right(), shown.Top(), uv.Right(), uv.Top()),
                      corner(shown.Right(), shown.y, uv.Right(), uv.y)});
    }
}

} // namespace engine
