#include "collection.h"

namespace {
void Add(std::vector<Ware>& list, bool woman, const std::string& id, const std::string& name, HairStyle style, Sale sale,
         Hairdo hairdo) {
    Ware w{.id = (woman ? "Hair_F_" : "Hair_M_") + id,
           .name = name,
           .kind = Kind::Hair,
           .subType = (int)style,
           .woman = woman,
           .sale = sale};
    w.make = [=] { return Comb(woman ? Woman() : Man(), hairdo); };
    list.push_back(std::move(w));
}
} // namespace

std::vector<Ware> HairSalon() {
    const auto rolled = [](float s) {
        return Lock{{{s * .02f, 1.600f, .055f},
                     {s * .072f, 1.585f, .088f},
                     {s * .118f, 1.530f, .072f},
                     {s * .137f, 1.462f, .024f},
                     {s * .118f, 1.42f, -.05f}},
                    {.016f, .031f, .028f, .024f, .02f}};
    };
    const Lock tendril{{{.120f, 1.475f, .058f}, {.128f, 1.42f, .052f}, {.120f, 1.365f, .058f}, {.126f, 1.330f, .055f}},
                       {.009f, .0085f, .0075f, .003f}};
    std::vector<Ware> w;
    Add(w, true, "N001", "Loose Waves", HairStyle::Loose, {},
        {.volume = .018f,
         .side = .118f,
         .locks = {{{{.012f, 1.606f, .050f},
                     {.070f, 1.578f, .086f},
                     {.122f, 1.512f, .074f},
                     {.143f, 1.445f, .036f},
                     {.152f, 1.360f, .034f},
                     {.130f, 1.275f, .064f},
                     {.140f, 1.195f, .068f},
                     {.112f, 1.140f, .086f}},
                    {.022f, .034f, .035f, .033f, .036f, .036f, .030f, .010f}},
                   {{{.020f, 1.612f, .01f},
                     {.080f, 1.580f, .03f},
                     {.138f, 1.505f, .015f},
                     {.158f, 1.42f, -.02f},
                     {.166f, 1.33f, -.035f},
                     {.145f, 1.245f, -.082f},
                     {.128f, 1.16f, -.090f}},
                    {.024f, .036f, .036f, .038f, .040f, .038f, .016f}}},
         .back = LongHair{1.065f},
         .triangles = 6300});
    Add(w, true, "N002", "Ballet Bun", HairStyle::TiedBack, {},
        {.locks = {rolled(1), tendril}, .buns = {{{0, 1.655f, -.035f}, {.066f, .052f, .064f}}}});
    Add(w, true, "N003", "Bob with a Fringe", HairStyle::Loose, {.cost = 400, .level = 5},
        {.volume = .016f,
         .line = 1.560f,
         .locks = {{{{.06f, 1.60f, .03f},
                     {.125f, 1.54f, .035f},
                     {.143f, 1.44f, .030f},
                     {.145f, 1.355f, .032f},
                     {.112f, 1.315f, .055f}},
                    {.03f, .030f, .031f, .030f, .010f}}},
         .fringe = true,
         .bobEnd = 1.318f,
         .triangles = 6300});
    Add(w, true, "N004", "High Ponytail", HairStyle::TiedBack, {.cost = 500, .level = 9},
        {.volume = .011f,
         .locks = {rolled(1),
                   {{{.002f, 1.600f, -.090f},
                     {.014f, 1.640f, -.150f},
                     {.032f, 1.565f, -.205f},
                     {.030f, 1.440f, -.200f},
                     {.022f, 1.310f, -.178f},
                     {.004f, 1.195f, -.190f}},
                    {.020f, .030f, .038f, .040f, .034f, .006f}},
                   {{{0, 1.600f, -.090f},
                     {0, 1.645f, -.155f},
                     {0, 1.565f, -.225f},
                     {0, 1.430f, -.218f},
                     {0, 1.300f, -.190f},
                     {.01f, 1.215f, -.200f}},
                    {.022f, .034f, .038f, .038f, .032f, .006f},
                    false}},
         .ornaments = {HairRibbon(Woman(), Satin(0xF2564F), {0, 1.650f, -.112f}, {0, .55f, 1}, 1.35f)}});
    Add(w, true, "N005", "Side Braid", HairStyle::TiedBack, {.cost = 650, .tier = Tier::Rare, .level = 15},
        {.volume = .014f,
         .locks = {rolled(1)},
         .braids = {{{{.090f, 1.41f, -.060f},
                      {.128f, 1.35f, .010f},
                      {.118f, 1.28f, .078f},
                      {.090f, 1.20f, .112f},
                      {.078f, 1.11f, .122f}},
                     .033f}},
         .triangles = 6600});
    Add(w, true, "N006", "Pixie", HairStyle::Loose, {.cost = 450, .level = 7},
        {.volume = .012f,
         .side = .124f,
         .ears = true,
         .nape = 1.36f,
         .locks = {{{{-.075f, 1.590f, .040f}, {-.02f, 1.598f, .098f}, {.045f, 1.565f, .118f}, {.098f, 1.515f, .092f}},
                    {.022f, .030f, .027f, .006f},
                    false},
                   {{{-.085f, 1.585f, .010f}, {-.01f, 1.618f, .060f}, {.070f, 1.594f, .078f}, {.122f, 1.530f, .055f}},
                    {.024f, .030f, .028f, .008f},
                    false},
                   {{{-.060f, 1.588f, .070f}, {-.095f, 1.545f, .085f}, {-.116f, 1.500f, .070f}}, {.020f, .022f, .005f}, false},
                   {{{.118f, 1.49f, .050f}, {.122f, 1.455f, .056f}, {.117f, 1.425f, .060f}}, {.014f, .012f, .004f}}}});
    Add(w, true, "N007", "Cloud Curls", HairStyle::Loose, {.cost = 800, .tier = Tier::Rare, .level = 21},
        {.volume = .016f, .line = 1.562f, .side = .118f, .curls = Curls{120, .038f, .038f, 1.345f}, .triangles = 6750});
    Add(w, true, "N008", "Silver Screen", HairStyle::Special,
        {.cost = 12, .currency = Currency::Diamonds, .tier = Tier::Rare, .level = 27},
        {.volume = .016f,
         .side = .116f,
         .locks = {{{{-.055f, 1.606f, .045f},
                     {.010f, 1.606f, .096f},
                     {.085f, 1.560f, .104f},
                     {.128f, 1.490f, .066f},
                     {.155f, 1.420f, .058f},
                     {.130f, 1.350f, .070f},
                     {.150f, 1.285f, .062f},
                     {.118f, 1.250f, .070f}},
                    {.020f, .034f, .034f, .032f, .035f, .032f, .030f, .010f},
                    false},
                   {{{-.060f, 1.604f, .040f},
                     {-.105f, 1.560f, .070f},
                     {-.138f, 1.480f, .040f},
                     {-.152f, 1.400f, .040f},
                     {-.132f, 1.335f, .052f},
                     {-.150f, 1.275f, .040f},
                     {-.120f, 1.245f, .050f}},
                    {.020f, .032f, .032f, .033f, .031f, .029f, .010f},
                    false}},
         .back = LongHair{1.215f, .146f, .009f, 9},
         .triangles = 6300});
    Add(w, true, "N009", "Double Buns", HairStyle::TiedBack, {.cost = 600, .level = 17},
        {.volume = .012f,
         .locks = {rolled(1), tendril},
         .buns = {{{.088f, 1.612f, -.030f}, {.052f, .048f, .052f}, .003f, true}}});
    Add(w, true, "N010", "Ballroom Chignon", HairStyle::Special, {.cost = 900, .tier = Tier::Rare, .level = 33},
        {.volume = .015f,
         .locks = {{{{-.050f, 1.600f, .060f},
                     {.030f, 1.596f, .098f},
                     {.105f, 1.548f, .088f},
                     {.139f, 1.472f, .030f},
                     {.115f, 1.41f, -.055f}},
                    {.018f, .032f, .030f, .026f, .02f},
                    false},
                   {{{-.052f, 1.600f, .058f}, {-.100f, 1.560f, .076f}, {-.137f, 1.472f, .025f}, {-.115f, 1.41f, -.055f}},
                    {.018f, .028f, .026f, .02f},
                    false}},
         .buns = {{{0, 1.405f, -.135f}, {.074f, .054f, .050f}, .005f}},
         .ornaments = {HairRibbon(Woman(), Pearl(), {.062f, 1.432f, -.168f}, {.45f, .25f, -1}, .85f)}});

    std::vector<Lock> quiff, slick, parting;
    for (int i = 0; i < 5; i++) {
        const float x = -.072f + i * .036f;
        quiff.push_back({{{x * 1.05f - .008f, 1.556f, .096f - x * x * 6},
                          {x * 1.12f + .004f, 1.590f + .10f * x, .094f - x * x * 5},
                          {x * 1.10f + .012f, 1.606f + .06f * x, .030f},
                          {x * .9f, 1.585f, -.06f}},
                         {.012f, .027f, .030f, .03f},
                         false});
        slick.push_back({{{x, 1.566f, .094f - x * x * 6},
                          {x * 1.15f, 1.600f - x * x * 3, .040f},
                          {x * 1.25f, 1.585f - x * x * 4, -.055f},
                          {x * 1.05f, 1.50f, -.125f},
                          {x * .8f, 1.41f, -.120f}},
                         {.010f, .019f, .021f, .020f, .010f},
                         false});
        parting.push_back({{{.066f, 1.592f - .005f * i, .060f - .024f * i},
                            {.012f, 1.612f, .076f - .026f * i},
                            {-.062f, 1.590f, .082f - .030f * i},
                            {-.118f, 1.520f, .066f - .032f * i}},
                           {.012f, .024f, .024f, .010f},
                           false});
    }
    Add(w, false, "N001", "Quiff", HairStyle::Special, {},
        {.volume = .009f, .line = 1.555f, .side = .126f, .ears = true, .locks = quiff, .triangles = 5700});
    Add(w, false, "N002", "Curls", HairStyle::Loose, {},
        {.volume = .008f, .line = 1.555f, .side = .126f, .ears = true, .curls = Curls{70, .027f}, .triangles = 6300});
    Add(w, false, "N003", "Side Parting", HairStyle::Loose, {.cost = 300, .level = 5},
        {.volume = .009f, .line = 1.556f, .side = .125f, .ears = true, .locks = parting, .triangles = 5700});
    Add(w, false, "N004", "Buzz Cut", HairStyle::Loose, {.cost = 250, .level = 3},
        {.volume = .0045f, .line = 1.552f, .side = .124f, .ears = true, .triangles = 2700});
    Add(w, false, "N005", "Slick Back", HairStyle::TiedBack, {.cost = 500, .tier = Tier::Rare, .level = 18},
        {.volume = .008f, .line = 1.560f, .side = .125f, .ears = true, .locks = slick, .triangles = 5700});
    Add(w, false, "N006", "Top Knot", HairStyle::TiedBack, {.cost = 600, .level = 25},
        {.volume = .008f,
         .line = 1.560f,
         .side = .125f,
         .ears = true,
         .locks = slick,
         .buns = {{{0, 1.612f, -.070f}, {.040f, .036f, .040f}}},
         .triangles = 6000});
    return w;
}
