// How sprites are made: content/art/sprites.json, which says at its top what each member means.
#pragma once
#include "engine/core/Describe.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

// One picture and what is done to it.
struct Layer {
    std::string emoji;
    std::string drawing;
    std::string picture;
    float fit = 0;
    engine::Vector2 at{0, 0};
    float turn = 0;
    float alpha = 1;
    engine::Vector3 modulate{100, 100, 100};
    engine::Colour tint;
    float rim = 0;
    bool shadow = false;

    static void Describe(engine::Describer<Layer>& type);
};

// Layers lie above the sprite's own picture, where it has one.
struct SpriteRecipe : Layer {
    engine::Vector2 size{0, 0};
    float detail = 1;
    engine::Vector4 slices{0, 0, 0, 0}; // top, right, bottom, left
    bool tiles = false;
    bool hollow = false;
    bool joins = false;
    bool photo = false;
    std::vector<Layer> layers;

    static void Describe(engine::Describer<SpriteRecipe>& type);
};

struct PageRecipe {
    bool isAlone = false; // one sprite, without a rim
    std::map<std::string, SpriteRecipe> sprites;
};

// By name of the page; none, and errors in the log, when something is wrong with the file.
std::optional<std::map<std::string, PageRecipe>> ReadRecipes(const std::filesystem::path& file);
