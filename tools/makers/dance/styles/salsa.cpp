// Salsa: never quite still, knees soft, hips first. Quick, quick, slow, and the fourth count belongs to whoever dares.
// Chapter 3: letting others help. She has the spoon, he has the heart.
#include "dance.h"

namespace {
constexpr Formation kBeside = SideBySide(58);
constexpr Formation kBasic = FaceToFace(54, 54);

constexpr Arm Joined(Side partners, Vec at) {
    return {.kind = Arm::Kind::Joined, .at = at, .elbow = {.95f, -.55f, -.2f}, .curl = .8f, .hand = partners};
}
const Arm kRoll{.at = {.30f, -.42f, .52f}, .elbow = {.9f, -.5f, -.6f}, .curl = .9f}; // the free arm: bent, always on its way
const Arm kRollBack{.at = {.42f, -.50f, .12f}, .elbow = {.6f, -.1f, -1}, .curl = .9f};
const Arm kHot{.at = {.40f, .66f, .20f}, .elbow = {1, -.3f, -.2f}, .curl = .1f};  // bent, the hand beside the head
const Arm kOle{.at = {.50f, -.62f, .40f}, .elbow = {.6f, -.2f, -1}, .curl = .1f}; // a cape, if he had one
const Arm kTaste{.kind = Arm::Kind::OwnBody, .at = {.05f, -.07f, .15f}, .elbow = {.7f, -1, .1f}, .curl = .2f, .bone = kHead};
const Arm kWaving{.at = {.26f, .84f, .14f}, .elbow = {.9f, -.3f, -.3f}, .curl = .05f};
const Hold kSalsa{{kRoll, Joined(L, {0, -.20f, .14f})}, {Joined(R, {0, -.20f, .14f}), kRoll}};

const Hold kThereHold{{Joined(R, {0, -.20f, -.10f}), kOnHip}, {kHot, Joined(L, {0, -.20f, -.10f})}}; // on the other's side

// The basic step, on two: one back, one forward, hips on every count but the fourth; the free arm rolls.
void Basic(Dancer& d, float first, Side back) {
    const Side other = back == L ? R : L;
    d.Step(first, back, {-11, 0}).Step(first + 1, other).Step(first + 2, back);
    d.Step(first + 4, other, {10, 0}).Step(first + 5, back).Step(first + 6, other);
}

void Idle(Sheet& s) {
    s.Loop();
    for (const float bar : {2.f, 10.f}) {
        Basic(s.her, bar, R), Basic(s.him, bar, R);
        for (int i = 0; i < 4; ++i) {
            s.her.Arm(bar + float(i) * 2, R, i % 2 ? kRoll : kRollBack, 1.5f);
            s.him.Arm(bar + float(i) * 2, L, i % 2 ? kRoll : kRollBack, 1.5f);
        }
    }
    s.her.Look(6, kAudience).Look(9, kGlance).Tilt(7, 7).Tilt(10, -4).Tilt(14, 6);
    s.him.Look(3, kAudience).Look(5, kGlance).Look(11, kFloor).Look(12.5f, kGlance).Nod(11.5f, 5);
}

// ---- Whole steps, two bars
// Each stirs a pot, hips the other way round. She tastes his, and lets everybody wait for the verdict.
void Stirring(Dancer& d, float first, int quarters, float way) {
    constexpr float kSides[] = {0, 1, 0, -1}, kFar[] = {1, 0, -1, 0};
    for (int i = 0; i < quarters; ++i) {
        const float side = way * .48f * kSides[i % 4], far = kFar[i % 4], when = first + float(i) * .6f;
        const Arm left{.at = {side - .26f, -.24f + .20f * far, .70f + .10f * far}, .elbow = {1, -.2f, 0}, .curl = 1.1f};
        const Arm right{.at = {-side - .26f, -.46f + .20f * far, .62f + .10f * far}, .elbow = {1, -.2f, 0}, .curl = 1.1f};
        d.Arms(when, left, right, 1).Hips(when, -way * 17 * kSides[i % 4]).Lean(when, 8 + 8 * far);
    }
}
void Stir(Sheet& s) {
    s.Form(1.7f, SideBySide(60)).Form(7, SideBySide(60));
    Stirring(s.her, 1.6f, 6, 1), Stirring(s.him, 1.6f, 9, 1);
    const Arm hisPot{.kind = Arm::Kind::Partner, .at = {-.05f, .12f, .30f}, .elbow = {1, -.2f, 0}, .curl = .2f, .bone = kHips};
    s.her.Arm(5.4f, L, hisPot, .8f).Arm(6.3f, L, kTaste, .8f).Arm(7.3f, L, kTaste).Arm(5.4f, R, kOnHip).Arm(7.3f, R, kOnHip);
    s.her.Look(1.6f, kAudience)
        .Look(5.2f, kHands, .5f)
        .Look(6, kAudience, .5f)
        .Hips(5.4f, 8)
        .Hips(6.3f, -14)
        .Hips(7.3f, -14)
        .Lean(5.4f, 10)
        .Lean(6.3f, -5);
    s.her.Bend(4.6f, 0).Bend(5.4f, 12).Bend(6.3f, 0).Walk(1.6f, 2.4f, R, .8f), s.him.Walk(1.6f, 2.4f, R, .8f);
    s.him.Look(1.6f, kHands).Look(3.2f, kAudience).Look(5.8f, kPartner).Bend(6, 0).Bend(6.8f, -9).Bend(7.3f, -9);
}

// He mixes a drink over his shoulder, she is shaken. She stops on the count, he notices a little later.
void Mix(Dancer& him, float first, int shakes) {
    for (int i = 0; i < shakes; ++i) {
        const float up = i % 2 ? .13f : -.13f;
        const Arm left{.at = {.14f, .22f + up, .48f}, .elbow = {1, -.3f, 0}, .curl = 1};
        const Arm right{.at = {-.40f, .06f + up, .50f}, .elbow = {.8f, -.6f, 0}, .curl = 1};
        him.Arms(first + float(i) * .5f, left, right, .5f).Twist(first + float(i) * .5f, i % 2 ? 16 : -16);
    }
}
void Shimmy(Dancer& her, float first, int shakes) {
    for (int i = 0; i < shakes; ++i)
        her.Twist(first + float(i) * .5f, i % 2 ? -28 : 28).Hips(first + float(i) * .5f, i % 2 ? -13 : 13);
}
void Shake(Sheet& s) {
    s.Form(1.8f, SideBySide(58)).Form(6.8f, SideBySide(58));
    Shimmy(s.her, 1.8f, 8), Mix(s.him, 1.9f, 11);
    s.her.Arms(2, kHot, kHot).Arms(5, kHot, kHot).Arms(5.8f, kOnHip, kOnHip, .6f).Arms(7.2f, kOnHip, kOnHip);
    s.her.Rise(2, 0).Rise(4.2f, -9).Rise(5.8f, 0).Hips(6, 15).Hips(7.2f, 15);
    s.him.Rise(2, -5).Rise(4.5f, -1).Rise(6.8f, -6).Bend(2, 9).Bend(6.8f, 9);
    s.her.Walk(1.6f, 2.4f, R, .8f).Look(2, kAudience).Look(6.3f, kPartner);
    s.him.Walk(1.6f, 2.4f, R, .8f).Look(2, kAudience).Look(6.8f, kPartner);
}

// She crosses to his side, shows the audience that it is nicer there, and crosses back. He lets her pass like a bull.
void Cross(Sheet& s) {
    constexpr Formation kPassing{{8, -23, -20}, {0, 17, 20}}, kThere{{-26, -2, 40}, {26, 4, -34}};
    constexpr Formation kMakingWay{{24, -14, -36}, {-24, 13, 40}};
    s.Form(1.6f, kMakingWay).Form(2.7f, kPassing, 1.6f).Form(4.1f, kThere, 1.7f).Form(5, kThere);
    s.Form(6.5f, kPassing, 1.6f).Form(8.4f, kBasic, 2.1f);
    s.Hold(4.2f, kThereHold).Hold(5, kThereHold);
    s.her.Arms(2.5f, kHot, kHot).Arms(3, kHot, kHot).Arms(5.8f, kHot, kOnHip, .8f).Arms(7, kOnHip, kHot);
    s.him.Arms(2.5f, kOle, kOle).Arms(3, kOle, kOle).Arms(6.2f, kOle, kOle).Arms(6.8f, kOle, kOle);
    s.her.Walk(1.5f, 8, R).Look(3, kAudience).Look(7, kPartner).Hips(4.5f, 12);
    s.him.Walk(1.5f, 8, L).Look(4.4f, kPartner).Look(6.5f, kAudience);
}

// A wave runs from her hand through both of them and throws him; she waves to the people behind it.
void Wave(Sheet& s) {
    s.Form(1.6f, SideBySide(50)).Form(7, SideBySide(50)).Go(3.4f, 0, 0).Go(4.2f, -5, 0).Go(7, -4, 0);
    const auto between = [&](float count, float up) {
        s.her.Arm(count, L, Joined(R, {0, up, .16f})), s.him.Arm(count, R, Joined(L, {0, up, .16f}));
    };
    between(1.6f, -.38f), between(2.5f, .04f), between(3.4f, -.38f), between(7, -.38f);
    s.her.Arm(1.6f, R, kHot).Arm(2.5f, R, kRollBack).Arm(4.4f, R, kRollBack);
    s.him.Arm(2.5f, L, kRollBack).Arm(3.4f, L, kWaving).Arm(5, L, kWaving);
    for (int i = 0; i < 5; ++i) { // the people wave back
        Arm wave = kWaving;
        wave.at.x += i % 2 ? .18f : -.10f;
        s.her.Arm(5.2f + float(i) * .5f, R, wave, .5f);
        if (i > 1)
            s.him.Arm(5.4f + float(i) * .5f, L, wave, .5f);
    }
    s.her.Bend(1.6f, -12).Bend(2.5f, -6).Bend(3.4f, 0).Bend(5.2f, 0).Bend(6, 8).Bend(7, 8);
    s.her.Rise(1.6f, 0).Rise(2.4f, 3).Rise(3.2f, -4).Hips(5, 0).Hips(6, 12).Hips(7, 12);
    s.him.Bend(1.6f, 0).Bend(2.4f, 5).Bend(4.2f, 19).Bend(5, 16).Bend(6, 0).Rise(2.4f, -4).Rise(3.4f, 3).Rise(4.2f, -4);
    s.her.Step(1.6f, R).Step(2.4f, L).Look(1.6f, kAudience).Look(3.2f, kPartner).Look(5, kAudience);
    s.him.Step(1.6f, L).Step(2.4f, R).Step(4, L, {0, 13}).Step(5.6f, L).Look(2.5f, kHands).Look(4.2f, kAudience);
}

// She is hot. He touches her hip and burns his fingers.
const Arm kOnHerHip{.kind = Arm::Kind::Partner, .at = {.16f, .02f, .06f}, .elbow = {.8f, -.8f, 0}, .curl = .1f, .bone = kHips};
const Arm kBurnt{.at = {.06f, .38f, .46f}, .elbow = {1, -.5f, 0}, .curl = .05f};
void Burn(Dancer& him, float when) { // in the air half a count later
    him.Arm(when - .4f, R, kOnHerHip, .8f)
        .Arm(when, R, kOnHerHip)
        .Arms(when + .5f, kHot, kBurnt, .45f)
        .Arms(when + 1.2f, kHot, kBurnt);
    him.Fly(when - .1f, 0)
        .Fly(when + .5f, 8)
        .Fly(when + 1.1f, 0)
        .Rise(when + 1, 0)
        .Rise(when + 1.4f, -6)
        .Lean(when - .2f, 9)
        .Lean(when + .5f, -14);
    him.Mouth(when, 0).Mouth(when + .5f, .9f).Mouth(when + 1.4f, 0);
    him.Go(when, 0, 0).Go(when + .5f, -5, 13).Go(when + 1.5f, -5, 13);
    him.Step(when + 1.1f, R).Step(when + 1.15f, L).Look(when - .8f, kHands).Look(when + .5f, kAudience);
}
void Sizzle(Sheet& s) {
    s.Form(1.8f, FaceToFace(58, 62)).Form(6.8f, FaceToFace(58, 62));
    s.her.Arms(2, kAloft, kAloft).Arms(5, kAloft, kAloft).Arms(6, kOnHip, kOnHip).Arms(7.3f, kOnHip, kOnHip);
    for (int i = 0; i < 7; ++i)
        s.her.Hips(1.6f + float(i) * .5f, i % 2 ? -15 : 15);
    s.her.Rise(1.6f, 0).Rise(3.2f, -9).Rise(4.8f, 0).Hips(5.8f, 14).Hips(7.2f, 14);
    s.her.Look(2, kAudience).Look(5.4f, kPartner).Look(6.5f, kAudience);
    Burn(s.him, 3.7f);
    s.him.Arm(1.8f, L, kOnHip)
        .Arm(3, L, kOnHip)
        .Arm(5.8f, R, kTaste)
        .Arm(7.2f, R, kTaste)
        .Arm(5.8f, L, kOnHeart)
        .Arm(7, L, kOnHeart);
    s.him.Lean(5, -10).Lean(6, 12).Lean(7.2f, 12).Look(5.8f, kHands);
}

// ---- Half steps, one bar: an answer to a match
void HalfStir(Sheet& s) {
    s.Form(1.4f, SideBySide(58)).Form(3.2f, SideBySide(58));
    Stirring(s.her, 1.2f, 4, 1), Stirring(s.him, 1.2f, 4, 1);
    s.her.Walk(1.4f, 2.4f, R).Look(1.5f, kAudience);
    s.him.Walk(1.4f, 2.4f, R).Look(1.5f, kPartner);
}
void HalfShake(Sheet& s) {
    s.Form(1.5f, SideBySide(57)).Form(3, SideBySide(57));
    Shimmy(s.her, 1.4f, 5), Mix(s.him, 1.5f, 5);
    s.her.Arms(1.5f, kHot, kHot).Arms(3, kHot, kHot).Rise(2.4f, -6).Look(1.6f, kAudience);
    s.him.Rise(2.2f, -5).Bend(1.6f, 8).Bend(3, 8).Look(1.8f, kPartner);
}
void HalfCross(Sheet& s) { // half way, a look over her shoulder, and back
    constexpr Formation kHalfWay{{14, -10, -14}, {-8, 13, 4}};
    s.Form(2.2f, kHalfWay, 1.5f).Form(2.7f, kHalfWay);
    s.her.Walk(1.5f, 4, R).Arms(2.1f, kOnHip, kHot).Arms(2.9f, kOnHip, kHot).Look(2, kAudience).Hips(2.4f, 12);
    s.him.Walk(1.5f, 4, L).Arms(2.1f, kOle, kOle).Arms(2.8f, kOle, kOle).Look(2, kAudience).Bend(2.3f, 10);
}
void HalfWave(Sheet& s) { // hip to hip, outer hands up
    s.Form(1.6f, SideBySide(46)).Form(3, SideBySide(46));
    s.her.Arm(1.7f, R, kAloft).Arm(2.3f, R, kHot, .6f).Arm(2.9f, R, kAloft, .6f).Step(1.5f, R).Step(2.2f, L);
    s.him.Arm(1.7f, L, kAloft).Arm(2.3f, L, kHot, .6f).Arm(2.9f, L, kAloft, .6f).Step(1.5f, R).Step(2.2f, L);
    s.her.Hips(1.4f, -8).Hips(2, 16).Hips(2.9f, 12).Bend(2, -10).Bend(2.9f, -8).Look(1.7f, kAudience);
    s.him.Hips(1.4f, 8).Hips(2, -14).Hips(2.9f, -10).Bend(2, 10).Bend(2.9f, 8).Look(1.9f, kAudience);
}
void HalfSizzle(Sheet& s) {
    s.her.Arm(1.6f, R, kAloft).Arm(2.8f, R, kAloft).Hips(1.3f, -13).Hips(1.8f, 15).Hips(2.8f, 15).Look(1.8f, kAudience);
    s.her.Arm(1.6f, L, kHot).Arm(2.8f, L, kHot);
    Burn(s.him, 1.9f);
}

// ---- For whole choreographies
// It is too hot to dance. She asks with one hip, then with one hand; he is cured.
void Intro(Sheet& s) {
    s.From(kBeside, kApart).Form(5.4f, kBasic, 2).Hold(4.6f, kSalsa, 1.2f);
    for (int i = 0; i < 5; ++i) // fans himself
        s.him.Arm(1.5f + float(i) * .5f, L, {.at = {i % 2 ? -.14f : .16f, .42f, .44f}, .elbow = {.7f, -1, 0}, .curl = .05f}, .5f);
    s.him.Lean(2, -8).Lean(3.2f, -8).Tilt(2, 10).Tilt(3.2f, 10).Look(1.2f, kSky).Look(2.4f, kAudience).Look(3.8f, kPartner);
    s.her.Hips(1.8f, 15)
        .Hips(2.6f, -15)
        .Hips(3.4f, 15)
        .Look(1, kAudience)
        .Look(3, kPartner)
        .Arm(1.8f, R, kOnHip)
        .Arm(4, R, kOnHip)
        .Arm(3.5f, L, kOffer);
    s.her.Walk(4, 8, R), s.him.Walk(4, 8, L).Hit(4.4f);
    s.her.Look(6.5f, kAudience);
}
// Three quick ones and the last pose. He holds his a little longer than he can.
void Outro(Sheet& s) {
    s.Form(2.6f, SideBySide(48), 1.8f)
        .Form(6.6f, SideBySide(48))
        .To(SideBySide(62), kApart)
        .Go(2.6f, 0, 0)
        .Go(4, 4, 0)
        .Go(6.6f, 4, 0);
    s.her.Walk(1.5f, 2.5f, R).Touch(4, R, {14, 14}, Sole::Point).Step(7.4f, R).Hips(3.2f, -10).Hips(4, 16).Hips(6.6f, 16).Hit(4);
    s.her.Arm(4, R, kWaving, .8f).Arm(6.6f, R, kWaving).Look(2.5f, kAudience).Look(5.8f, kPartner).Look(7.5f, kAudience);
    s.him.Walk(1.5f, 2.5f, L).Step(4, L, {0, 12}).Step(7.6f, L).Rise(4, -9).Rise(6.8f, -9).Look(3, kAudience).Hit(4.1f);
    s.him.Arm(4, L, kWaving, .8f).Arm(7, L, kWaving).Bend(4, 6).Bend(5, 5).Bend(5.4f, 11).Bend(5.8f, 3).Bend(6.2f, 9);
}
// Sideways like crabs, to her side and to his.
void Travel(Sheet& s) {
    s.Form(1.8f, SideBySide(50)).Form(7, SideBySide(50)).Go(4, -36, 16).Go(4.5f, -36, 16).Go(6.6f, -4, 4).Go(7.9f, 0, 0);
    for (Dancer* d : {&s.her, &s.him}) {
        d->Step(1.6f, R, {0, 4})
            .Step(2.5f, L, {8, -12})
            .Step(3.4f, R, {0, 4})
            .Touch(4.2f, L, {6, 8})
            .Step(5.2f, L, {0, 4})
            .Step(6.1f, R, {8, -12});
        d->Step(7, L, {0, 4}).Step(8, R).Hips(4, -15).Hips(4.6f, -15).Hips(6.4f, 12).Look(2, kAudience).Look(7, kPartner);
    }
    s.her.Arm(2, R, kRollBack).Arm(3, R, kRoll).Arm(4, R, kHot).Arm(4.6f, R, kHot).Arm(6, R, kRoll);
    s.him.Arm(2, L, kRoll).Arm(3, L, kRollBack).Arm(5, L, kRoll).Arm(6.6f, L, kHot).Arm(7.1f, L, kHot);
}
} // namespace

Repertoire GetRepertoire() {
    return {{.name = "salsa",
             .tempo = 187.9f,
             .home = kBasic,
             .hold = kSalsa,
             .knees = 3,
             .bounce = .8f,
             .hips = 13,
             .lift = 2,
             .ride = .6f,
             .his = kGlance,
             .hers = kGlance},
            {{"danceIdle", 16, Idle},
             {"Static_1", 8, Stir},
             {"Static_2", 8, Shake},
             {"Static_3", 8, Cross},
             {"Static_4", 8, Wave},
             {"Static_5", 8, Sizzle},
             {"Half_1", 4, HalfStir},
             {"Half_2", 4, HalfShake},
             {"Half_3", 4, HalfCross},
             {"Half_4", 4, HalfWave},
             {"Half_5", 4, HalfSizzle},
             {"Intro_1", 8, Intro},
             {"Outro_1", 8, Outro},
             {"Travel_1", 8, Travel}}};
}
