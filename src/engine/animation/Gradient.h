// Colours that change over a way from 0 to 1.
#pragma once
#include "engine/core/Describe.h"
#include "engine/data/Json.h"

#include <vector>

namespace engine {

// Colour and opacity have keys of their own. Data gives {"colours": [{"colour": "#FFCB3D", "time": 0}], "alphas": [{"alpha": 1,
// "time": 0}]}, or by hand one colour, or a list of evenly spread ones: ["#FFCB3D", "#FFCB3D00"].
class Gradient {
public:
    enum class Mode : uint8_t { Blend, Fixed }; // Fixed: each key's value holds from the key before up to its own time
    struct ColourKey {
        Colour colour; // without its alpha
        float time = 0;
        bool operator==(const ColourKey&) const = default;
        static void Describe(Describer<ColourKey>& type);
    };
    struct AlphaKey {
        float alpha = 1;
        float time = 0;
        bool operator==(const AlphaKey&) const = default;
        static void Describe(Describer<AlphaKey>& type);
    };

    // White throughout.
    Gradient() = default;
    explicit Gradient(const std::vector<Colour>& evenlySpread);

    Colour Evaluate(float place) const;

    const std::vector<ColourKey>& GetColourKeys() const { return m_colours; }
    const std::vector<AlphaKey>& GetAlphaKeys() const { return m_alphas; }
    void SetKeys(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas);
    // Every colour key takes this colour; times and opacity stay.
    void SetColour(const Colour& colour);
    Mode GetMode() const { return m_mode; }
    void SetMode(Mode mode) { m_mode = mode; }

    bool operator==(const Gradient&) const = default;
    static void Describe(Describer<Gradient>& type);

private:
    void Sort();

    std::vector<ColourKey> m_colours;
    std::vector<AlphaKey> m_alphas;
    Mode m_mode = Mode::Blend;
};

template <>
struct EnumerationNames<Gradient::Mode> {
    static constexpr EnumerationValue values[] = {{"Blend", 0}, {"Fixed", 1}};
};

template <>
struct JsonForm<Gradient> {
    static bool Read(JsonReader& reader, const Json& json, Gradient& gradient);
    static Json Write(const Gradient& gradient);
};

} // namespace engine
