/*
 * Holds the GLSL for surfaces in the world, one vertex and one fragment text, and makes a table of
 * programs from them that differ only in their defines. The vertex stage moves points by bone rows
 * into a space with the eye at its origin and passes on the surface values. The fragment stage
 * reckons in linear light, mixes in fog by distance from the eye, converts to display values and
 * last of all multiplies by alpha. Lookups hand out entries of one shared table; a program is
 * compiled later, when Shader::Use first runs on it.
 */
#include "engine/display/SceneShaders.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <array>
#include <span>

namespace engine {

namespace {

// Places are relative to the eye, so that they are exact wherever in the world it stands.
constexpr std::string_view kVertexShader = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec4 a_colour;
layout(location = 3) in vec2 a_uv;
layout(location = 4) in vec4 a_weights;
layout(location = 5) in uvec4 a_bones;
layout(location = 6) in uint a_surface;
uniform mat4 u_matrix;
uniform vec4 u_bones[64 * 3];
uniform vec4 u_surfaces[8 * 3]; // see below
uniform vec4 u_obstacles[9]; // the way out, with 1 when there are any; then the ends of four lines, the first with its thickness
out vec3 v_place;
out vec3 v_normal;
out vec4 v_colour;
out vec2 v_uv;
flat out vec4 v_baseColour;
flat out vec4 v_surface;
flat out vec4 v_emission;
#ifdef HAIR
out vec3 v_up; // of the head
#endif

#ifdef SKINNED
vec3 GiveWay(vec3 place) {
    for (int i = 1; i < 9; i += 2) {
        vec3 line = u_obstacles[i + 1].xyz - u_obstacles[i].xyz;
        vec3 from = place - u_obstacles[i].xyz;
        vec3 away = from - line * clamp(dot(from, line) / dot(line, line), 0.0, 1.0);
        float ahead = dot(away, u_obstacles[0].xyz);
        float beside = length(away - u_obstacles[0].xyz * ahead);
        float radius = u_obstacles[i].w;
        float part = 1.0 - smoothstep(radius, radius * 2.5, beside);
        place += u_obstacles[0].xyz * (max(radius - ahead, 0.0) * part);
    }
    return place;
}
#endif

void main() {
    vec4 place = vec4(a_position, 1);
    vec4 rows[3];
#ifdef SKINNED
    rows = vec4[3](vec4(0), vec4(0), vec4(0));
    for (int i = 0; i < 4; ++i)
        for (int row = 0; row < 3; ++row)
            rows[row] += u_bones[int(a_bones[i]) * 3 + row] * a_weights[i];
#else
    for (int row = 0; row < 3; ++row)
        rows[row] = u_bones[int(a_bones.x) * 3 + row];
#endif
    v_place = vec3(dot(rows[0], place), dot(rows[1], place), dot(rows[2], place));
    v_normal = vec3(dot(rows[0].xyz, a_normal), dot(rows[1].xyz, a_normal), dot(rows[2].xyz, a_normal));
#ifdef SKINNED
    if (u_obstacles[0].w > 0.0)
        v_place = GiveWay(v_place);
#endif
#ifdef HAIR
    v_up = vec3(rows[0].y, rows[1].y, rows[2].y);
#endif
    v_colour = a_colour;
    v_uv = a_uv;
    int surface = int(a_surface) * 3;
    v_baseColour = u_surfaces[surface];
    v_surface = u_surfaces[surface + 1];
    v_emission = u_surfaces[surface + 2];
    gl_Position = u_matrix * vec4(v_place, 1);
}
)";

// Hemisphere light, a key light that reaches around edges, one broad highlight; characters get light from behind and warm skin.
// All sums are linear; the result is what displays expect.
constexpr std::string_view kFragmentShader = R"(
uniform mediump sampler2D u_textures[1];
uniform vec4 u_keyDirection; // to the light
uniform vec4 u_keyColour;
uniform vec4 u_sky;
uniform vec4 u_horizon;
uniform vec4 u_ground;
uniform vec4 u_fogColour; // alpha: whether there is fog
uniform vec4 u_fogRange;
in vec3 v_place;
in vec3 v_normal;
in vec4 v_colour;
in vec2 v_uv;
flat in vec4 v_baseColour; // alpha: strength
flat in vec4 v_surface;    // roughness, metal, gloss; of the texture's alpha: 1 it is opacity, -1 glitter, 0 nothing
flat in vec4 v_emission;   // of water: the colour of its depths
#ifdef HAIR
in vec3 v_up;
#endif
out vec4 o_colour;

const vec3 kRimDirection = vec3(0.667, 0.477, -0.572);

vec3 ToDisplay(vec3 linear) {
    vec3 colour = clamp(linear, 0.0, 1.0);
    return mix(12.92 * colour, 1.055 * pow(colour, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, colour));
}

vec4 ReadTexture() {
    vec4 read = texture(u_textures[0], v_uv);
    vec3 colour = mix(read.rgb, read.rgb / max(read.a, 0.004), max(v_surface.w, 0.0));
    return vec4(colour * (colour * (colour * 0.305306011 + 0.682171111) + 0.012522878), read.a);
}

// Makeup has grains that flash up, each in a direction of its own.
vec3 Glitter(float amount) {
    vec2 grain = floor(v_uv * 700.0);
    float chance = fract(sin(dot(grain, vec2(12.9898, 78.233))) * 43758.5453);
    float flash = fract(chance + dot(normalize(v_place), vec3(3.0, 2.0, 4.0)));
    return u_keyColour.rgb * amount * smoothstep(0.85, 1.0, flash);
}

#ifdef HAIR
// Light runs around the head as a band.
float Band(vec3 normal, vec3 halfway) {
    vec3 up = normalize(v_up);
    vec3 along = normalize(up - normal * dot(up, normal) - normal * 0.06);
    float across = dot(along, halfway);
    return pow(max(1.0 - across * across, 0.0), 40.0) * clamp(dot(normal, halfway) * 1.6, 0.0, 1.0);
}
#endif

vec3 Shade(vec3 colour, float gloss) {
    vec3 normal = normalize(gl_FrontFacing ? v_normal : -v_normal);
    vec3 eye = normalize(-v_place);
    float towards = dot(normal, u_keyDirection.xyz);
    float key = clamp((towards + 0.4) / 1.4, 0.0, 1.0);
    key *= key;
    vec3 ambient = normal.y > 0.0 ? mix(u_horizon.rgb, u_sky.rgb, normal.y) : mix(u_horizon.rgb, u_ground.rgb, -normal.y);
    vec3 light = ambient + u_keyColour.rgb * key;
    float shine = clamp(dot(normal, normalize(u_keyDirection.xyz + eye)), 0.0, 1.0);
    float edge = pow(1.0 - clamp(dot(normal, eye), 0.0, 1.0), 3.0);

#ifdef CHARACTER
    if (!gl_FrontFacing) {
        colour *= vec3(0.5, 0.42, 0.52); // the inside of clothes
        gloss = 0.0;
    }
    vec3 result = colour * light;
#ifdef HAIR
    result += (colour + 0.08) * u_keyColour.rgb * (0.55 * Band(normal, normalize(u_keyDirection.xyz + eye)));
#endif
#ifdef SKIN
    if (gloss < 0.4) { // eyes and lips lie on the skin but do not glow like it
        float band = clamp(1.0 - abs(towards + 0.05) * 1.5, 0.0, 1.0); // light that has travelled through the skin
        result += colour * vec3(0.07, 0.03, 0.0) * (1.0 - key);
        result = result * vec3(1.0 + 0.14 * band, 1.0 + 0.02 * band, 1.0) + vec3(0.05, 0.008, 0.004) * band * u_keyColour.r;
    }
#endif
    result += u_keyColour.rgb * pow(shine, mix(7.0, 70.0, gloss)) * mix(0.04, 0.6, gloss * gloss);
    float rim = edge * clamp(dot(normal, kRimDirection) + 0.55, 0.0, 1.0) * 0.4;
    result += mix(colour, vec3(1.0, 0.9, 0.95), 0.45) * u_keyColour.rgb * rim;
    if (gloss > 0.8) { // metal and sequins mirror a bright floor
        float up = reflect(-eye, normal).y;
        result = result * mix(0.82, 1.22, smoothstep(-0.25, 0.35, up)) + colour * (0.5 * edge);
    }
#else
    float roughness = v_surface.x;
    float strength = mix(0.5, 0.055, smoothstep(0.15, 0.55, roughness)) * 0.8;
    vec3 result = colour * light + u_keyColour.rgb * pow(shine, mix(80.0, 7.0, roughness)) * strength;
    result += colour * (edge * 0.8 * step(0.001, v_surface.y));
#endif
    return result;
}

void main() {
    vec4 read = ReadTexture();
    vec3 colour = v_colour.rgb * v_baseColour.rgb * read.rgb;
    float alpha = v_baseColour.a;
#if defined(WATER)
    colour = mix(v_emission.rgb, v_baseColour.rgb, v_colour.r);
#elif defined(UNLIT)
    alpha *= v_colour.a * mix(1.0, read.a, max(v_surface.w, 0.0));
#ifdef LIGHT
    alpha = pow(alpha, 0.75); // faint light shows more than its share on a display
#endif
#else
    colour = Shade(colour, v_colour.a * v_surface.z) + colour * v_emission.rgb;
#endif
#ifdef SKIN
    colour += Glitter(read.a * max(-v_surface.w, 0.0));
#endif
    float fog = clamp((length(v_place) - u_fogRange.x) * u_fogRange.y, 0.0, 1.0) * u_fogColour.a;
    colour = mix(colour, u_fogColour.rgb, fog);
    o_colour = vec4(ToDisplay(colour) * alpha, alpha);
}
)";

// A material's name with its two programs. Both share the fragment text, so a lit surface looks
// the same whether it bends or not: a normal at right angles to the key light still gets (0.4 /
// 1.4) squared, about 0.08 of it.
struct Named {
    std::string_view name;
    // Each vertex follows one bone, a_bones.x, at full weight. A bone takes three vectors, the
    // rows of its matrix: bone 5 reads u_bones 15, 16 and 17. The array ends after bone 63, so its
    // size and kMostBones have to change together, as do u_surfaces and kMostSurfaces.
    Shader still;
    // Blends the rows of four bones. The shader does not even out the weights, so they must add up
    // to 1: with a sum of 0.9 the vertex would slide a tenth of the way to the eye, which is the
    // origin here. Only this variant reads u_obstacles, one line after another, each seeing the
    // place the last one left. With a radius of 0.1, a point on the line moves 0.1 along the way
    // out, and one that is 0.25 or more to the side stays put.
    Shader skinned;
};

// Created at the first call and never deleted, so references and pointers into the table hold
// until the program ends, and no Shader is destroyed at exit. Filling it only puts source text
// together; nothing is compiled here.
std::span<Named> GetShaders() {
    // Each word after the two texts becomes a define in both stages. CHARACTER brings the rim
    // light, the darker inside of clothes and the mirrored floor; SKIN and HAIR build on it and
    // need it beside them, as their shading sits inside its branch. UNLIT and WATER pass Shade by.
    // LIGHT acts only within UNLIT, where it lifts faint alpha: 0.0625 to the power of 0.75 is
    // 0.125. With none of these, the highlight follows the surface's roughness. SKINNED is the
    // sole difference between the two programs of a row.
    static auto* shaders = new std::array<Named, 7>{{
        {"Scenery", {kVertexShader, kFragmentShader}, {kVertexShader, kFragmentShader, "SKINNED"}},
        {"Character", {kVertexShader, kFragmentShader, "CHARACTER"}, {kVertexShader, kFragmentShader, "CHARACTER SKINNED"}},
        {"Skin", {kVertexShader, kFragmentShader, "CHARACTER SKIN"}, {kVertexShader, kFragmentShader, "CHARACTER SKIN SKINNED"}},
        {"Hair", {kVertexShader, kFragmentShader, "CHARACTER HAIR"}, {kVertexShader, kFragmentShader, "CHARACTER HAIR SKINNED"}},
        {"Unlit", {kVertexShader, kFragmentShader, "UNLIT"}, {kVertexShader, kFragmentShader, "UNLIT SKINNED"}},
        {"Light", {kVertexShader, kFragmentShader, "UNLIT LIGHT"}, {kVertexShader, kFragmentShader, "UNLIT LIGHT SKINNED"}},
        {"Water", {kVertexShader, kFragmentShader, "WATER"}, {kVertexShader, kFragmentShader, "WATER SKINNED"}},
    }};
    return *shaders;
}

} // namespace

// The result may not be compiled yet, so callers go through Use before they set values. Names are
// compared exactly, capitals included.
Shader& FindSceneShader(std::string_view name, bool isSkinned) {
    // The const covers the view, not what it looks at, so a Shader that can be changed may be
    // returned from it.
    const std::span<Named> shaders = GetShaders();
    const auto found = std::ranges::find(shaders, name, &Named::name);
    // The fallback is whichever row comes first, so "Scenery" has to stay at the top of the table.
    Named& shader = found == shaders.end() ? shaders.front() : *found;
    return isSkinned ? shader.skinned : shader.still;
}

// Tells a real name from one that FindSceneShader would quietly replace with the fallback.
bool HasSceneShader(std::string_view name) {
    // Both calls view the same array, so the two iterators can be compared, and a span's iterators
    // outlive the temporary span.
    return std::ranges::find(GetShaders(), name, &Named::name) != GetShaders().end();
}

// Goes through the table from the top, the skinned program of a row before the still one, and
// gives the same shader again until somebody uses it. A shader that failed to compile counts as
// built, because its program exists by then; otherwise a caller that builds one after another
// would never get past it.
Shader* FindUnbuiltSceneShader() {
    for (Named& named : GetShaders())
        for (Shader* const shader : {&named.skinned, &named.still})
            if (!shader->IsBuilt())
                return shader;
    return nullptr;
}

} // namespace engine
