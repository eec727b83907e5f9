// What texts cost the main thread.
#include "engine/core/RectTransform.h"
#include "engine/core/SceneObject.h"
#include "engine/text/FontFace.h"
#include "engine/text/Text.h"
#include "engine/text/TextTypes.h"

#include <benchmark/benchmark.h>

namespace {

const std::string kParagraph = "The blue ball gown gives <b>2 extra moves</b> in every level, and nobody at the old bandstand has seen one like it "
                               "since the lights went out. Put it on, take a deep breath and dance.";

// Makes a text in a box of the given size. The box is set before the component is added, so the
// text finds its final size from the beginning.
engine::Text& Make(const char* style, engine::Vector2 size) {
    engine::RegisterTextTypes();
    engine::SceneObject& object = engine::SceneObject::CreateWithRect("text");
    object.FindRect()->SetSizeDelta(size);
    engine::Text& text = object.AddComponent<engine::Text>();
    text.SetStyle(engine::Asset<engine::TextStyle>(style));
    return text;
}

// The first page of texts: letters, digits and signs, drawn as distances.
void DrawLatinGlyphs(benchmark::State& state) {
    // The font and the buffers are made once, outside the loop, so the time is that of reading
    // outlines and drawing them.
    const engine::FontFace* face = engine::FontFace::Open("@fontsource/m-plus-rounded-1c/files/m-plus-rounded-1c-latin-900-normal.woff");
    std::vector<engine::OutlineLine> outline;
    constexpr int kWidth = 70, kHeight = 80;
    // One byte for each pixel, 70 * 80 = 5600, with rows that follow each other without gaps: the
    // last argument of DrawDistanceField is the width again.
    std::vector<uint8_t> pixels(kWidth * kHeight);
    // These are glyph indices of the font, not character codes. Index 0, by convention the sign
    // for a missing character, is left out, which makes 95 glyphs an iteration.
    for (auto _ : state)
        for (uint32_t glyph = 1; glyph < 96; ++glyph) {
            face->ReadOutline(glyph, outline);
            // Both ends of each line move by the same amount, so the shape stays as it is and gets
            // room on the sides where it starts: a point at (-3, -10) lands at (9, 14).
            for (engine::OutlineLine& line : outline) {
                line.from += engine::Vector2(12, 24);
                line.to += engine::Vector2(12, 24);
            }
            engine::DrawDistanceField(outline, kWidth, kHeight, pixels.data(), kWidth);
        }
}
BENCHMARK(DrawLatinGlyphs)->Unit(benchmark::kMillisecond);

void CounterChanges(benchmark::State& state) {
    engine::Text& text = Make("MovesLeft", {300, 150});
    int number = 0;
    for (auto _ : state) {
        // Runs from 0 to 99 and begins again, so each iteration sets a text other than the one
        // before, of one or two digits.
        text.SetText(std::to_string(number++ % 100));
        benchmark::DoNotOptimize(text.GetMesh().GetVertices().data());
    }
}
BENCHMARK(CounterChanges);

void ParagraphChanges(benchmark::State& state) {
    engine::Text& text = Make("SceneText", {800, 500});
    // Built before the loop, so that joining the strings is not measured. The two texts take
    // turns, which makes each SetText a real change.
    const std::string other = kParagraph + " Now!";
    bool isOther = false;
    for (auto _ : state) {
        isOther = !isOther;
        text.SetText(isOther ? other : kParagraph);
        benchmark::DoNotOptimize(text.GetMesh().GetVertices().data());
    }
}
BENCHMARK(ParagraphChanges);

void NothingChanges(benchmark::State& state) {
    engine::Text& text = Make("Body", {800, 500});
    for (auto _ : state) {
        // Only the first iteration brings a new text. The others show what setting an equal one
        // costs.
        text.SetText(kParagraph);
        benchmark::DoNotOptimize(text.GetMesh().GetVertices().data());
    }
}
BENCHMARK(NothingChanges);

} // namespace

BENCHMARK_MAIN();
