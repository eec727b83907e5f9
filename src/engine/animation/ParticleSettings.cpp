/*
 * Ties the settings of a particle system to their names in data files and keeps loaded numbers
 * within bounds. KeepWithinReason runs after the fields are loaded, so values that code sets later
 * do not pass through it. Ranges have a JSON form of their own, which takes a plain number as well
 * as a pair.
 */
#include "engine/animation/ParticleSettings.h"

#include "engine/data/JsonFields.h"
#include "engine/display/Material.h"
#include "engine/display/Sprite.h"

namespace engine {

void FloatRange::Describe(Describer<FloatRange>& type) {
    type.Field<&FloatRange::from>("from").Field<&FloatRange::to>("to");
}

void ParticleBurst::Describe(Describer<ParticleBurst>& type) {
    type.Field<&ParticleBurst::time>("time").Field<&ParticleBurst::count>("count");
}

void ParticleSettings::Describe(Describer<ParticleSettings>& type) {
    using S = ParticleSettings;
    type.Field<&S::duration>("duration")
        .Field<&S::loops>("loops")
        .Field<&S::delay>("delay")
        .Field<&S::maxParticles>("maxParticles")
        .Field<&S::rate>("rate")
        .Field<&S::bursts>("bursts")
        .Field<&S::shape>("shape")
        .Field<&S::radius>("radius")
        .Field<&S::box>("box")
        .Field<&S::direction>("direction")
        .Field<&S::spread>("spread")
        .Field<&S::outward>("outward")
        .Field<&S::lifetime>("lifetime")
        .Field<&S::speed>("speed")
        .Field<&S::size>("size")
        .Field<&S::rotation>("rotation")
        .Field<&S::spin>("spin")
        .Field<&S::gravity>("gravity")
        .Field<&S::drag>("drag")
        .Field<&S::colours>("colours")
        .Field<&S::space>("space")
        .Field<&S::sizeOverLife>("sizeOverLife")
        .Field<&S::colourOverLife>("colourOverLife")
        .Field<&S::sprite>("sprite")
        .Field<&S::material>("material")
        .Field<&S::tilesX>("tilesX")
        .Field<&S::tilesY>("tilesY")
        .Field<&S::sheet>("sheet")
        .Field<&S::row>("row")
        .Field<&S::cycles>("cycles")
        .AfterLoad<&S::KeepWithinReason>();
}

// A slip in a file must not fill the memory.
void ParticleSettings::KeepWithinReason() {
    constexpr int kMostParticles = 10000;
    constexpr int kMostTiles = 64;
    maxParticles = std::clamp(maxParticles, 0, kMostParticles);
    // At least one tile each way, because the drawing code divides by these counts.
    tilesX = std::clamp(tilesX, 1, kMostTiles);
    tilesY = std::clamp(tilesY, 1, kMostTiles);
    // Comes after tilesY, whose bounded value sets the limit: with 4 rows, row 9 becomes 3. As
    // tilesY is at least 1, the upper bound can't fall below 0.
    row = std::clamp(row, 0, tilesY - 1);
}

// The number 3 gives from 3 to 3, and [1, 2] gives from 1 to 2. The ends are taken in the order
// given, without sorting. On failure the range keeps its old values.
bool JsonForm<FloatRange>::Read(JsonReader& reader, const Json& json, FloatRange& range) {
    std::vector<float> ends;
    if (json.IsNumber())
        ends.push_back(float(json.GetNumber()));
    else if (!reader.Read(json, ends))
        return false;
    // Also stops an empty list, which has no front or back to take below.
    if (ends.size() != 1 && ends.size() != 2) {
        reader.Report(json, "a range is a number or [from, to]");
        return false;
    }
    range = {ends.front(), ends.back()};
    return true;
}

// Writes a pair in every case, so 3 comes back as [3, 3].
Json JsonForm<FloatRange>::Write(const FloatRange& range) {
    Json json = Json::List();
    json.Add(double(range.from));
    json.Add(double(range.to));
    return json;
}

} // namespace engine
