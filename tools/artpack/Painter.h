// Makes the picture of a sprite from its recipe.
#pragma once
#include "Bitmap.h"
#include "Recipe.h"

#include <filesystem>
#include <optional>

class Painter {
public:
    explicit Painter(const std::filesystem::path& project);

    // None, and an error in the log, when a picture is missing or broken. Any thread.
    std::optional<Bitmap> Paint(const std::string& name, const SpriteRecipe& recipe) const;
    // The file that the layer is made from.
    std::filesystem::path GetSource(const Layer& layer) const;

private:
    bool AddLayer(const Layer& layer, float detail, Bitmap& result) const;
    std::optional<Bitmap> Load(const Layer& layer, float detail) const;
    std::optional<Bitmap> LoadDrawing(const std::filesystem::path& file, float detail, float fit) const;

    std::filesystem::path m_emoji;
    std::filesystem::path m_art;
};
