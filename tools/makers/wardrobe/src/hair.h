// Hairdos, drawn in head space (Figure::ToHead): skull centre 0, 1.482, -0.006 with radius 0.126, eyes at 1.437.
// All hair is near white; the worn hair colour tints it.
#pragma once
#include "item.h"
#include <optional>

struct Lock {
    std::vector<Vec> through;
    std::vector<float> radii;
    bool both = true; // drawn on the right side too
};
struct Bun {
    Vec at, radius;
    float twist = .0035f;
    bool both = false;
};
// Long hair behind the shoulders.
struct LongHair {
    float bottom;        // height of the ends
    float width = .150f; // half width at the shoulders
    float wave = .0075f; // depth of the strands
    int strands = 11;
};
struct Braid {
    std::vector<Vec> through;
    float radius = .026f;
    bool both = false;
};
struct Curls {
    int count;
    float radius;
    float puff = 0; // how far beyond the head
    float lowest = 1.41f;
};

struct Hairdo {
    float volume = .012f; // thickness over the skull
    float line = 1.565f;  // hairline above the forehead
    float side = .120f;   // half width of the face opening
    bool ears = false;    // short at the sides, ears free
    float nape = 1.30f;   // where short hair ends at the back
    std::vector<Lock> locks = {};
    std::vector<Bun> buns = {};
    std::optional<LongHair> back = {};
    std::vector<Braid> braids = {};
    std::optional<Curls> curls = {};
    bool fringe = false;               // straight fringe over the forehead
    float bobEnd = 0;                  // height of a bob's lower edge, 0 = none
    std::vector<Solid> ornaments = {}; // ribbons and pins keep their own colour
    int triangles = 1900;
};
Item Comb(const Figure& figure, const Hairdo& hairdo);
Solid HairRibbon(const Figure& figure, Fabric f, Vec at, Vec out, float size); // a bow tied into the hair
