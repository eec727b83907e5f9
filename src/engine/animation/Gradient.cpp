/*
 * Works out the colour at a place from two separate lists of keys, one for colour and one for
 * opacity, and reads and writes them as JSON. Evaluate searches both lists from the front and
 * relies on their order, so loading and SetKeys both end in Sort.
 */
#include "engine/animation/Gradient.h"

#include "engine/animation/KeyOrder.h"
#include "engine/data/JsonFields.h"

namespace engine {

namespace {

// The two keys around the place and how far it lies between them.
template <class Key>
struct Around {
    const Key& before;
    const Key& after;
    float part;
};
// Needs at least one key, in order of time. With keys at 0, 0.5 and 1, place 0.25 lies between the
// first two with part 0.5; Fixed takes the key at 0.5 alone. Places outside the keys get the
// nearest end. The key before is earlier than the place, so the two times differ and InverseLerp
// has a distance to divide by.
template <class Key>
Around<Key> FindAround(const std::vector<Key>& keys, float place, Gradient::Mode mode) {
    const auto after = std::find_if(keys.begin(), keys.end(), [place](const Key& key) { return key.time >= place; });
    if (after == keys.end())
        return {keys.back(), keys.back(), 0};
    if (after == keys.begin() || mode == Gradient::Mode::Fixed)
        return {*after, *after, 0};
    return {after[-1], *after, InverseLerp(after[-1].time, after->time, place)};
}

} // namespace

void Gradient::ColourKey::Describe(Describer<ColourKey>& type) {
    type.Field<&ColourKey::colour>("colour").Field<&ColourKey::time>("time");
}
void Gradient::AlphaKey::Describe(Describer<AlphaKey>& type) {
    type.Field<&AlphaKey::alpha>("alpha").Field<&AlphaKey::time>("time");
}
void Gradient::Describe(Describer<Gradient>& type) {
    type.Field<&Gradient::m_colours>("colours")
        .Field<&Gradient::m_alphas>("alphas")
        .Field<&Gradient::m_mode>("mode")
        .AfterLoad<&Gradient::Sort>();
}

Gradient::Gradient(const std::vector<Colour>& evenlySpread) {
    // Three colours come to lie at 0, 0.5 and 1. Counting at least two keeps a single colour at 0
    // / 1 instead of 0 / 0.
    const auto steps = float(std::max<size_t>(evenlySpread.size(), 2) - 1);
    for (size_t i = 0; i < evenlySpread.size(); ++i) {
        m_colours.push_back({evenlySpread[i].WithAlpha(1), float(i) / steps});
        m_alphas.push_back({evenlySpread[i].a, float(i) / steps});
    }
}

void Gradient::Sort() {
    SortByTime(m_colours);
    SortByTime(m_alphas);
}

void Gradient::SetKeys(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas) {
    m_colours = std::move(colours);
    m_alphas = std::move(alphas);
    Sort();
}

void Gradient::SetColour(const Colour& colour) {
    for (ColourKey& key : m_colours)
        key.colour = colour;
}

Colour Gradient::Evaluate(float place) const {
    Colour result;
    if (!m_colours.empty()) {
        const auto [before, after, part] = FindAround(m_colours, place, m_mode);
        result = Lerp(before.colour, after.colour, part);
    }
    // Opacity comes from the alpha keys alone; without any it is full.
    result.a = 1;
    if (!m_alphas.empty()) {
        const auto [before, after, part] = FindAround(m_alphas, place, m_mode);
        result.a = Lerp(before.alpha, after.alpha, part);
    }
    return result;
}

bool JsonForm<Gradient>::Read(JsonReader& reader, const Json& json, Gradient& gradient) {
    // Null counts as read and leaves the gradient as it was.
    if (json.IsNull())
        return true;
    if (json.IsObject())
        return reader.ReadFields(json, &gradient, TypeOf<Gradient>());
    std::vector<Colour> colours(1);
    if (!(json.IsText() ? reader.Read(json, colours.front()) : reader.Read(json, colours)))
        return false;
    // The short forms replace everything, so the mode is Blend again.
    gradient = Gradient(colours);
    return true;
}

// Writes the long form even for a gradient that was read from a single colour or a list.
Json JsonForm<Gradient>::Write(const Gradient& gradient) {
    Json json = Json::Object();
    json.Set("colours", WriteJson(gradient.GetColourKeys()));
    json.Set("alphas", WriteJson(gradient.GetAlphaKeys()));
    json.Set("mode", Json(int64_t(gradient.GetMode())));
    return json;
}

} // namespace engine
