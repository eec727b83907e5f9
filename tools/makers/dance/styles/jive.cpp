// Jive: knees like springs, arms like a locomotive, and legs that are always somewhere else. Chapter 2: keep up with Wanda.
#include "dance.h"

namespace {
constexpr float kKnees = 4, kBounce = 2.2f; // of the style
constexpr Formation kBeside = SideBySide(62), kNear = FaceToFace(64, 36);

constexpr Arm Joined(Side partners, float up, float open) {
    return {.kind = Arm::Kind::Joined, .at = {0, up, open}, .elbow = {1, -.30f, -.35f}, .curl = .8f, .hand = partners};
}
// Both hands; the ones near the audience and the others go up and down like a locomotive's rods.
Hold Pump(float front, float back) {
    return {{Joined(R, front, .17f), Joined(L, back, -.15f)}, {Joined(R, back, -.15f), Joined(L, front, .17f)}};
}
const Hold kJive = Pump(-.20f, -.20f), kFrontUp = Pump(.02f, -.36f), kBackUp = Pump(-.36f, .02f);
const Arm kSpring{.at = {.28f, .40f, .36f}, .elbow = {.7f, -.8f, -.2f}, .curl = .15f}; // bent, the open hand beside the head
const Arm kShout{.at = {.32f, .72f, .14f}, .elbow = {1, -.2f, -.2f}, .curl = .05f};
const Arm kScratch{.kind = Arm::Kind::OwnBody, .at = {.07f, .23f, .02f}, .elbow = {1, .5f, .2f}, .curl = .7f, .bone = kHead};

constexpr Formation kLine{{26, 0, -6}, {-26, 0, 6}}, kOutwards{{22, 0, 17}, {-24, 0, -26}};
const Hold kWing{{kSpring, Joined(L, -.25f, .02f)}, {Joined(R, -.25f, .02f), kSpring}}; // the inner hands
const Arm kElbows{.at = {.16f, -.40f, .48f}, .elbow = {.9f, -.5f, -.6f}, .curl = .9f};
const Hold kHips{{kElbows, kElbows}, {kOnHip, kOnHip}};

const Leg kHerKick{.at = {.22f, -.58f, .72f}, .knee = {.2f, .6f, .7f}},
    kHisKick{.at = {.27f, .38f, .84f}, .knee = {.2f, .9f, .4f}},
    kFlick{.at = {.06f, -.36f, -.50f}, .knee = {.1f, -1, .1f}, .point = 1},
    kTuck{.at = {.14f, -.58f, -.12f}, .knee = {.35f, 0, 1}}, kHisHalfKick{.at = {.10f, -.18f, .90f}, .knee = {.2f, .9f, .4f}};

void Rods(Sheet& s, float first, float last, float every = 1) {
    for (int i = 0; first + float(i) * every < last + .01f; ++i)
        s.Hold(first + float(i) * every, i % 2 ? kBackUp : kFrontUp, .8f * every);
}

// They cannot stand still: a step, a flick, and now and then a look at who is watching.
void Idle(Sheet& s) {
    s.Loop();
    Rods(s, 2, 15, 2);
    for (float c = 1.4f; c < 15; c += 4) {
        s.her.Step(c, L).Touch(c + 1, R, {-18, 2, 20}).Step(c + 2, R);
        s.him.Step(c, R).Touch(c + 1, L, {-14, 2, 14}).Step(c + 2, L);
        if (c < 13)
            s.her.Touch(c + 3, L, {-18, 2, 20}), s.him.Touch(c + 3, R, {-14, 2, 14});
    }
    s.her.Look(5, kAudience).Look(9, kGlance).Tilt(6, 9).Tilt(8, 8).Tilt(10, 0);
    s.him.Look(12, kFloor).Look(14, kGlance).Nod(2, 0).Nod(3, 6).Nod(4, 0).Nod(5, 6).Nod(6, 0);
}

// ---- Whole steps, eight counts
// Kick, kick, and the big one. Hers is perfect. His sends a shoe into the pond, and he looks where it lands.
void Kick(Sheet& s) {
    s.Form(2, kOutwards, 1.4f)
        .Form(5, kOutwards)
        .Form(5.8f, {{19, 0, -2}, {-24, 0, -22}})
        .Form(7.1f, {{19, 0, -2}, {-24, 0, -22}})
        .Hold(2, kWing)
        .Hold(7.2f, kWing);
    s.her.Touch(2.1f, R, {56, 4, 26})
        .Step(3, R)
        .Touch(4.1f, L, {56, 4, 26})
        .Step(5, L)
        .Leg(6, R, kHerKick)
        .Leg(6.8f, R, kHerKick)
        .Leg(7.8f, R, kStands);
    s.him.Touch(2.1f, L, {60, 4, 28})
        .Step(3, L)
        .Touch(4.1f, R, {60, 4, 28})
        .Step(5, R)
        .Leg(6, L, kHisKick)
        .Leg(6.8f, L, kHisKick)
        .Leg(7.8f, L, kStands);
    for (Dancer* d : {&s.her, &s.him})
        d->Lean(2.1f, -9)
            .Lean(3, 4)
            .Lean(4.1f, -9)
            .Lean(5, 6)
            .Lean(6, -15)
            .Lean(6.8f, -15)
            .Look(2, kAudience)
            .Look(7.6f, kGlance);
    s.her.Arm(6, R, kShout).Arm(6.8f, R, kShout);
    s.him.Arm(6, L, kShout).Arm(6.8f, L, kShout).Look(6.8f, kSky).Look(7.8f, kGlance);
    s.her.Smile(6, 1).Smile(7, 1);
    s.him.Smile(6, 1).Smile(6.9f, .1f).Smile(7.6f, .1f).Mouth(6.2f, 0).Mouth(6.9f, .8f).Mouth(7.6f, .8f);
}

// Heels fly up behind them, outwards, and both look over the shoulder whether they are still there.
void Flick(Sheet& s) {
    s.Form(1.6f, FaceToFace(46, 18)).Form(7, FaceToFace(46, 18)).Hold(1.6f, Pump(-.34f, -.34f)).Hold(7, Pump(-.34f, -.34f));
    for (Dancer* d : {&s.her, &s.him}) {
        const Side one = d == &s.her ? R : L, two = one == L ? R : L;
        d->Leg(2, one, kFlick)
            .Leg(2.9f, one, kStands, .9f)
            .Leg(3.9f, two, kFlick)
            .Leg(4.8f, two, kStands, .9f)
            .Leg(5.9f, one, kFlick)
            .Leg(6.8f, one, kFlick)
            .Leg(7.7f, one, kStands, .9f);
        d->Rise(2, 2).Rise(2.9f, -5).Rise(3.9f, 2).Rise(4.8f, -5).Rise(5.9f, 2).Rise(6.8f, 2);
    }
    for (Dancer* d : {&s.her, &s.him})
        d->Lean(2, 12).Lean(3, 4).Lean(4, 12).Lean(5, 4).Lean(5.9f, 17).Lean(6.6f, 17);
    s.her.Look(5.8f, kAudience).Look(7.2f, kGlance);
    s.him.Look(5.8f, kAudience).Look(7.2f, kGlance);
    for (Dancer* d : {&s.her, &s.him})
        d->Smile(5.8f, 1).Smile(7, 1);
}

// Small hop, small hop, and one in which somebody flies. He lands a little after the music.
void Hop(Sheet& s) {
    s.Form(1.8f, kLine).Form(7, kLine).Hold(1.8f, kWing).Hold(7, kWing);
    for (Dancer* d : {&s.her, &s.him}) {
        const bool she = d == &s.her;
        const float late = she ? 0 : .2f, high = she ? 17 : 10;
        d->Rise(1.6f, -6)
            .Rise(2, 0)
            .Fly(1.8f, 0)
            .Fly(2.3f, 7)
            .Fly(2.8f, 0)
            .Rise(3, -6)
            .Rise(3.4f, 0)
            .Fly(3.2f, 0)
            .Fly(3.7f, 7)
            .Fly(4.2f, 0);
        d->Rise(4.7f, -17)
            .Rise(5.3f, 0)
            .Fly(4.9f, 0)
            .Fly(5.5f + late, high)
            .Fly(5.9f + late, high)
            .Fly(6.7f + late, 0)
            .Rise(6.7f + late, 0)
            .Rise(7.2f + late, -12)
            .Rise(8, 0);
        for (const Side leg : {L, R})
            d->Leg(5.6f + late, leg, kTuck, .8f).Leg(6 + late, leg, kTuck).Leg(6.7f + late, leg, kStands, .7f);
        d->Lean(4.7f, 14).Lean(5.7f, -6).Lean(7, 10).Look(1.8f, kAudience).Look(7.6f, kGlance);
    }
    s.her.Arm(5.5f, R, kShout, .8f).Arm(6.2f, R, kShout);
    s.him.Arm(5.7f, L, kShout, .8f).Arm(6.4f, L, kShout);
    for (Dancer* d : {&s.her, &s.him})
        d->Smile(5, 1).Smile(7, 1).Mouth(5, 0).Mouth(5.6f, .7f).Mouth(6.6f, .7f);
}

// Into the knees from count to count, without the style's bounce.
void Sink(Dancer& d, float from, float to, float low, float lower) {
    for (float c = from; c < to + .1f; c += .5f)
        d.Rise(c, Lerp(low, lower, (c - from) / (to - from)) + (c == std::floor(c) ? kBounce : 0));
}
// Both knees to the left, then to the right.
void KneesTo(Dancer& d, float count, float left) {
    for (const Side leg : {L, R})
        for (const float c : {count, count + .2f})
            d.Leg(c, leg, Bent(leg == L ? left : -left), c == count ? .8f : .1f);
    for (const float c : {count, count + .2f})
        d.Hips(c, left * -8).Bend(c, left * 9);
}
// On the balls of the feet, lower every time. She comes up again by herself; he needs a hand.
void Swivel(Sheet& s) {
    s.Form(1.4f, kLine).Form(7, kLine).Hold(1.4f, kHips).Hold(8.2f, kJive, 1.5f);
    for (Dancer* d : {&s.her, &s.him}) {
        const bool she = d == &s.her;
        const float end = she ? 6.8f : 7.6f, low = she ? -17 : -24;
        Sink(*d, 1.5f, 5, -7, low);
        Sink(*d, 5, she ? 6 : 6.5f, low, low);
        for (int i = 0; i < 5; ++i)
            KneesTo(*d, 1.8f + float(i), i % 2 ? -1.3f : 1.3f);
        d->Leg(end, L, kStands)
            .Leg(end, R, kStands)
            .Hips(end, 0)
            .Bend(end, 0)
            .Rise(end, 0)
            .Look(1.6f, kAudience)
            .Look(7.4f, kGlance);
    }
    s.him.Arms(6, kShout, kShout, .8f).Arms(6.6f, kShout, kShout).Arms(7.3f, kElbows, kElbows, .7f).Look(6.2f, kPartner);
    s.her.Look(6.8f, kPartner).Smile(5, .6f).Smile(6.6f, 1);
    s.him.Smile(5, .6f).Smile(6, .1f).Smile(6.8f, .1f).Mouth(5.2f, 0).Mouth(6, .7f).Mouth(6.8f, .7f);
}

// A mattress with two ends: whenever she goes down, he goes up.
void Bounce(Sheet& s) {
    s.Form(1.5f, FaceToFace(60, 44)).Form(7, FaceToFace(60, 44));
    Rods(s, 1.6f, 7);
    for (int i = 0; i < 7; ++i) {
        const float c = 1.5f + float(i) * .9f;
        s.her.Rise(c, i % 2 ? 4 : -20).Lean(c, i % 2 ? -6 : 14);
        s.him.Rise(c, i % 2 ? -20 : 4).Lean(c, i % 2 ? 14 : -6);
    }
    s.her.Look(3, kAudience).Look(7, kGlance);
    s.him.Look(4, kAudience).Look(7, kGlance);
}

// ---- Half steps, four counts
void HalfKick(Sheet& s) {
    s.Form(1.8f, kOutwards).Form(2.7f, kOutwards).Hold(1.8f, kWing).Hold(2.7f, kWing);
    s.her.Leg(2.1f, R, kHerKick, 1.2f)
        .Leg(2.7f, R, kHerKick)
        .Leg(3.7f, R, kStands)
        .Lean(2, -14)
        .Lean(2.6f, -14)
        .Look(1.8f, kAudience)
        .Look(3.4f, kGlance);
    s.him.Leg(2.1f, L, kHisHalfKick, 1.2f)
        .Leg(2.7f, L, kHisHalfKick)
        .Leg(3.7f, L, kStands)
        .Lean(2, -14)
        .Lean(2.6f, -14)
        .Look(1.8f, kAudience)
        .Look(3.4f, kGlance);
}
void HalfFlick(Sheet& s) {
    s.Form(1.7f, FaceToFace(46, 18)).Form(2.8f, FaceToFace(46, 18)).Hold(1.7f, Pump(-.34f, -.34f)).Hold(2.8f, Pump(-.34f, -.34f));
    s.her.Leg(2, R, kFlick)
        .Leg(2.8f, R, kFlick)
        .Leg(3.8f, R, kStands)
        .Lean(2, 15)
        .Lean(2.7f, 15)
        .Look(2, kAudience)
        .Look(3.4f, kGlance);
    s.him.Leg(2, L, kFlick).Leg(2.8f, L, kFlick).Leg(3.8f, L, kStands).Lean(2, 15).Lean(2.7f, 15);
}
void HalfHop(Sheet& s) {
    s.Hold(2.2f, Pump(.10f, .10f)).Hold(2.7f, Pump(.10f, .10f));
    for (Dancer* d : {&s.her, &s.him}) {
        const float high = d == &s.her ? 15 : 9;
        d->Rise(1.3f, -11)
            .Rise(1.8f, 0)
            .Fly(1.6f, 0)
            .Fly(2.2f, high)
            .Fly(2.5f, high)
            .Fly(3.2f, 0)
            .Rise(3.2f, 0)
            .Rise(3.6f, -8)
            .Rise(4.3f, 0)
            .Hit(3.4f);
        for (const Side leg : {L, R})
            d->Leg(2.3f, leg, kTuck, .7f).Leg(2.6f, leg, kTuck).Leg(3.2f, leg, kStands, .6f);
        d->Look(1.7f, kAudience).Look(3.6f, kGlance);
    }
}
void HalfSwivel(Sheet& s) {
    s.Form(1.6f, kLine).Form(3, kLine).Hold(1.6f, kHips).Hold(2.9f, kHips);
    for (Dancer* d : {&s.her, &s.him}) {
        Sink(*d, 1.5f, 3, -9, -13);
        KneesTo(*d, 1.7f, 1.3f);
        KneesTo(*d, 2.7f, -1.3f);
        d->Leg(3.8f, L, kStands)
            .Leg(3.8f, R, kStands)
            .Hips(3.8f, 0)
            .Bend(3.8f, 0)
            .Rise(3.9f, 0)
            .Look(1.6f, kAudience)
            .Look(3.4f, kGlance);
    }
}
void HalfBounce(Sheet& s) {
    Rods(s, 1.4f, 3.4f);
    s.her.Rise(1.4f, -18)
        .Rise(2.3f, 4)
        .Rise(3.2f, -12)
        .Rise(4.1f, 0)
        .Lean(1.4f, 12)
        .Lean(2.3f, -5)
        .Look(2, kAudience)
        .Look(3.4f, kGlance);
    s.him.Rise(1.4f, 4).Rise(2.3f, -18).Rise(3.2f, 3).Rise(4.1f, 0).Lean(1.4f, -5).Lean(2.3f, 12);
}

// ---- For whole choreographies
// He is still tying his shoe when the music starts. She is not going to wait.
void Intro(Sheet& s) {
    s.From(kBeside, kApart).Form(6.6f, kNear, 2.4f).Hold(5.4f, kJive, 1.3f);
    s.him.Lean(2, 58)
        .Lean(3.2f, 60)
        .Rise(2, -16)
        .Rise(3.2f, -16)
        .Lean(4.6f, 0)
        .Rise(4.4f, 0)
        .Look(1.6f, kFloor)
        .Look(4, kGlance)
        .Step(5, R)
        .Step(6, L)
        .Step(7, R);
    s.her.Arms(2, kOnHip, kOnHip)
        .Arms(3.4f, kOnHip, kOnHip)
        .Hips(2, 9)
        .Hips(3.4f, 9)
        .Touch(1.5f, R, {10, 4})
        .Touch(2.2f, R, {10, 4, 5})
        .Touch(2.8f, R, {10, 4})
        .Look(1, kAudience)
        .Look(2.6f, kGlance);
    s.her.Step(4, R).Step(5, L).Step(6, R).Step(7, L).Bend(4.8f, -10).Bend(5.8f, 0);
    s.him.Smile(3.2f, .5f).Smile(4.4f, 1);
}
// One last kick, both arms up. Then he notices that one shoe feels lighter.
void Outro(Sheet& s) {
    s.Form(2.4f, SideBySide(58), 1.6f).To(kBeside, kApart);
    s.Hold(2.4f, kWing);
    s.her.Step(1.6f, L)
        .Touch(3, R, {56, 6, 20})
        .Step(4, R, {0, 6})
        .Arms(4.3f, kShout, kShout)
        .Arms(6.6f, kShout, kShout)
        .Look(2, kAudience)
        .Look(7, kGlance)
        .Lean(3, -12)
        .Lean(4, 0)
        .Hips(4.4f, 7)
        .Hips(6.6f, 7);
    s.him.Step(1.6f, R)
        .Touch(3, L, {70, 6, 50})
        .Step(4, L, {0, 6})
        .Arms(4.3f, kShout, kShout)
        .Arms(5, kShout, kShout)
        .Look(2, kAudience)
        .Lean(3, -14)
        .Lean(4, 0);
    s.him.Touch(5.8f, L, {12, 6, 26})
        .Touch(7, L, {12, 6, 26})
        .Arm(5.8f, R, kScratch)
        .Arm(7, R, kScratch)
        .Arm(5.8f, L, kSpring)
        .Look(5.6f, kFloor)
        .Lean(5.8f, 18)
        .Lean(7, 18);
    s.him.Smile(5, 1).Smile(5.9f, .1f).Smile(7, .1f);
    s.her.Smile(5, 1).Smile(7, 1);
}
// There and back in a gallop, as if they were late for something on both sides.
void Travel(Sheet& s) {
    s.Form(1.8f, kLine)
        .Form(7, kLine)
        .Hold(1.8f, kWing)
        .Hold(7, kWing)
        .Go(1.4f, 0, 0)
        .Go(3.7f, 28, 10)
        .Go(4.6f, 28, 10)
        .Go(7.2f, -4, 0);
    for (Dancer* d : {&s.her, &s.him}) {
        d->Walk(1.9f, 3.9f, L, .5f)
            .Walk(4.9f, 6.9f, R, .5f)
            .Bend(2, -12)
            .Bend(3.5f, -14)
            .Bend(4.4f, 10)
            .Bend(5.2f, 14)
            .Bend(6.6f, 12)
            .Look(1.8f, kAudience)
            .Look(7.4f, kGlance);
        for (const float c : {2.f, 3.f, 5.f, 6.f})
            d->Rise(c, -4).Rise(c + .5f, 4);
    }
}
} // namespace

Repertoire GetRepertoire() {
    return {{.name = "jive",
             .tempo = 172.3f,
             .home = kNear,
             .hold = kJive,
             .knees = kKnees,
             .bounce = kBounce,
             .hips = 7,
             .lift = 5,
             .ride = .6f,
             .his = kGlance,
             .hers = kGlance},
            {{"danceIdle", 16, Idle},
             {"Static_1", 8, Kick},
             {"Static_2", 8, Flick},
             {"Static_3", 8, Hop},
             {"Static_4", 8, Swivel},
             {"Static_5", 8, Bounce},
             {"Half_1", 4, HalfKick},
             {"Half_2", 4, HalfFlick},
             {"Half_3", 4, HalfHop},
             {"Half_4", 4, HalfSwivel},
             {"Half_5", 4, HalfBounce},
             {"Intro_1", 8, Intro},
             {"Outro_1", 8, Outro},
             {"Travel_1", 8, Travel}}};
}
