// The couple in menu, wardrobe and story: two people who wait for a dance. She knows that she is watched; he watches her.
// A count is half a second. All idles last 6 s and share a look at 4.5 s, so that eyes meet whichever two play together.
#include "dance.h"

namespace {
constexpr Formation kMenu{{29, 0, -14}, {-31, 0, 12}};
constexpr Arm On(int bone, float out, float up, float ahead, float curl = .3f, Vec elbow = {.8f, -.7f, 0}) {
    return {.kind = Arm::Kind::OwnBody, .at = {out, up, ahead}, .elbow = elbow, .curl = curl, .bone = bone};
}
constexpr Arm Air(float out, float up, float ahead, float curl = .2f, Vec elbow = {.45f, -.75f, -.5f}) {
    return {.at = {out, up, ahead}, .elbow = elbow, .curl = curl};
}
constexpr Arm kHip = On(kHips, .135f, .035f, .035f, .6f, {1, .05f, -.45f});
constexpr Arm kHisSoft = Air(.24f, -.90f, .12f, .45f, {.5f, -.2f, -1}), kHerSoft = Air(.36f, -.80f, .24f, .25f, {.4f, -.3f, -1});
const Hold kWaiting{{kHisSoft, kOnBack}, {kHerSoft, kHip}};

// How they stand between all these clips: she on one leg with a hip out, he straight, a little towards her.
void Stand(Sheet& s, float end, bool returns = true) {
    s.her.Touch(.5f, L, {7, 3});
    s.him.Touch(.5f, R, {4, 2});
    for (const float count : {.5f, returns ? end + .5f : .5f}) {
        s.her.Weight(count, R).Hips(count, -8).Bend(count, -5).Tilt(count, 6).Rise(count, -.5f);
        s.him.Weight(count, L, .7f).Hips(count, 4).Bend(count, 2).Tilt(count, -3);
    }
}
void RestHer(Sheet& s, float count, float over = 1.2f) {
    s.her.Arms(count, kWaiting.hers[L], kWaiting.hers[R], over);
}
void RestHim(Sheet& s, float count, float over = 1.2f) {
    // Not past her nose.
    s.him.Arm(count, L, kHisSoft, over).Arm(count - .5f, R, kHisSoft, over).Arm(count + .3f, R, kOnBack, .9f);
}

// ---- Waiting
void Idle(Sheet& s) {
    s.Loop().OwnPlaces();
    Stand(s, 12);
    s.her.Look(9, kGlance).Smile(9, 1).Smile(10.5f, 1).Look(11, kAudience);
    s.him.Look(9, kPartner).Smile(9, .9f).Smile(10.5f, .9f);
}
// She lets the skirt swing. He rocks on his heels and counts the lamps.
void Breathe(Sheet& s) {
    Idle(s);
    const Arm skirt = Air(.50f, -.76f, .22f, .7f, {.8f, -.3f, -.6f});
    s.her.Weight(3, L).Hips(3, 9).Bend(3, 5).Tilt(3, -6).Weight(7, L).Hips(7, 8).Bend(7, 4).Tilt(7, -5);
    s.her.Arms(2.6f, skirt, skirt, 1.4f);
    s.her.Twist(2.4f, 0).Twist(3.2f, 17).Twist(4, -17).Twist(4.8f, 15).Twist(5.6f, -12).Twist(6.4f, 0).Look(6, kAudience);
    RestHer(s, 7.8f, 1.5f);
    s.him.Rise(1.5f, 0).Rise(2.3f, 4).Rise(3.2f, 4).Rise(3.9f, 0).Rise(4.6f, 4).Rise(5.3f, 0).Lean(2.3f, -4).Lean(3.9f, 2);
    s.him.Lean(4.6f, -3).Lean(5.5f, 0);
    s.him.Look(2, kSky).Look(4.4f, kSky).Look(5.6f, kAudience).Look(7.5f, kAudience);
}
// She approves of her nails, then of her hair. His bow tie sits; now it doesn't; now it sits.
void Preen(Sheet& s) {
    Idle(s);
    const Arm nails = Air(-.16f, -.10f, .56f, .5f, {.7f, -.8f, .1f}), far = Air(.02f, .10f, .90f, .1f, {.7f, -.8f, .1f});
    const Arm hair = On(kHead, .135f, .09f, -.04f, .5f, {1, .5f, .1f});
    s.her.Arm(1.8f, L, nails).Arm(2.8f, L, nails).Arm(3.5f, L, far, .7f).Arm(4.4f, L, far).Look(1.8f, kFloor);
    s.her.Look(2.8f, kFloor).Look(3.5f, kAhead).Nod(3.5f, 0).Nod(4.2f, 5).Nod(4.9f, 0);
    s.her.Tilt(1.8f, -10).Tilt(2.8f, -8).Tilt(3.5f, 10).Tilt(4.4f, 10).Mouth(2.3f, 0).Mouth(2.5f, .35f).Mouth(2.9f, 0);
    s.her.Arms(5.9f, kHerSoft, hair, 1.2f).Arms(7, kHerSoft, hair).Look(5.6f, kAudience).Nod(6.2f, -8).Nod(7, -8).Nod(7.8f, 0);
    s.her.Tilt(6.2f, -12).Tilt(7, -10);
    RestHer(s, 8.2f);
    const Arm tie = On(kChest, .035f, .155f, .125f, .8f, {1, -.35f, .1f}),
              out = On(kChest, .075f, .155f, .125f, .8f, {1, -.2f, .1f});
    s.him.Arms(2.2f, tie, tie, 1.3f).Arms(2.9f, out, out, .4f).Arms(3.4f, tie, tie, .4f).Arms(4.2f, tie, tie);
    s.him.Arms(4.8f, out, out, .4f).Arms(5.3f, tie, tie, .4f);
    s.him.Look(2, kAudience).Look(7.6f, kAudience).Nod(2.4f, -12).Nod(5.6f, -10).Nod(6.5f, 0).Tilt(2.9f, 10).Tilt(3.6f, -10);
    s.him.Tilt(4.8f, 9).Tilt(5.5f, 0);
    RestHim(s, 7.2f, 1.3f);
    s.him.Shoulders(6.2f, 0).Shoulders(6.9f, -3).Shoulders(8.3f, -3).Lean(6.9f, -6).Lean(8.3f, -5).Smile(4, .2f);
    s.him.Smile(5.4f, .3f).Smile(6.6f, 1);
}
// She looks at him; he looks; she was looking at the ceiling all the time. Then he is caught himself.
void Glances(Sheet& s) {
    Idle(s);
    const Arm behind = kOnBack;
    s.her.Look(1.8f, kPartner).Look(3.5f, kPartner).Look(4.1f, kSky, .5f).Look(6, kSky).Look(7, kGlance, .8f).Bend(1.8f, 4);
    s.her.Bend(3.5f, 5);
    s.her.Arms(4.6f, behind, behind).Arms(6.6f, behind, behind).Twist(4.2f, 0).Twist(4.8f, 12).Twist(5.5f, -12).Twist(6.2f, 0);
    s.her.Tilt(4.6f, -8).Tilt(5.8f, 8);
    RestHer(s, 8.4f);
    s.him.Look(1.5f, kAudience).Look(3.4f, kPartner, .5f).Look(5.6f, kPartner).Look(6.6f, kFloor).Look(7.8f, kFloor);
    s.him.Bend(3.5f, -6).Bend(5.5f, -7).Bend(6.6f, 4);
    s.him.Arms(6.6f, kOnNeck, kOnBack, 1.2f).Arms(8.2f, kOnNeck, kOnBack).Shoulders(6.8f, 4).Shoulders(8.4f, 3);
    s.him.Shoulders(9.2f, 0).Smile(6.6f, 1);
    RestHim(s, 9.8f);
}
// Two steps to the side and back, as if it were nothing. He does it too; his feet have another opinion.
void Practise(Sheet& s) {
    Idle(s);
    const Arm skirt = Air(.56f, -.66f, .25f, .7f, {.8f, -.3f, -.6f});
    s.her.Arms(1.8f, skirt, skirt).Arms(6, skirt, skirt).Go(2.5f, 0, -8).Go(4.5f, 0, 5).Go(6.3f, 0, 0).Walk(2, 6, R, .5f);
    s.her.Look(2, kAudience);
    for (float count = 2; count < 6; ++count)
        s.her.Hips(count, -11).Hips(count + .5f, 11);
    RestHer(s, 7.3f);
    s.him.Look(1.8f, kFloor).Look(2.8f, kPartner).Look(3.6f, kFloor).Look(6, kFloor).Look(6.9f, kAudience).Look(8, kAudience);
    s.him.Step(3.2f, L, {0, 10}).Step(4, R, {0, -3}).Step(4.8f, L, {9, -10}).Touch(5.6f, R, {4, 14, 14}).Step(6.6f, R, {0, 4});
    s.him.Step(7.4f, L);
    const Arm high = Air(.72f, .55f, .1f), inner = Air(.12f, .80f, .30f);
    s.him.Arms(4.7f, kHisSoft, kHisSoft, .8f).Arms(5.6f, high, inner, .7f).Arms(6.2f, high, inner);
    s.him.Bend(4.8f, 0).Bend(5.6f, 16).Bend(6.2f, 13).Bend(6.9f, 0).Mouth(5, 0).Mouth(5.6f, .9f).Mouth(6.4f, .6f).Mouth(7, 0);
    s.him.Smile(5.4f, 0).Smile(6.4f, 0).Smile(7.2f, 1);
    // It was meant as a bow.
    s.him.Arms(7.2f, kOnHeart, kOnBack).Arms(8, kOnHeart, kOnBack).Lean(6.6f, 0).Lean(7.3f, 32).Lean(7.8f, 32).Lean(8.7f, 0);
    RestHim(s, 9);
}
// She waves at somebody she likes: you. He polishes a shoe on his trousers, which takes one leg more than he has.
void Greet(Sheet& s) {
    Idle(s);
    const Arm out = Air(.68f, .56f, .22f, .05f, {.7f, -.8f, 0}), in = Air(.40f, .68f, .22f, .05f, {.7f, -.8f, 0});
    s.her.Arm(2.3f, R, out, 1.3f).Arm(2.9f, R, in, .6f).Arm(3.5f, R, out, .6f).Arm(4.1f, R, in, .6f).Arm(4.7f, R, out, .6f);
    s.her.Arm(5.2f, R, out);
    s.her.Smile(2.3f, 1).Smile(5, 1).Smile(7, .7f).Tilt(2.3f, -9).Tilt(5, -8).Rise(2.3f, 2).Rise(5, 1.5f).Bend(2.3f, 6);
    s.her.Bend(5, 6);
    RestHer(s, 6.8f, 1.4f);
    s.him.Touch(2.5f, R, {-13, -12, 20}).Touch(3.2f, R, {-13, -12, 31}).Touch(3.9f, R, {-13, -12, 20});
    s.him.Touch(4.6f, R, {-13, -12, 31}).Step(6, R, {8, 6});
    s.him.Look(2, kFloor).Look(5, kFloor).Look(6.4f, kAudience).Look(8, kAudience).Lean(2.5f, 9).Lean(4.8f, 9).Lean(5.8f, -6);
    s.him.Lean(6.8f, 0);
    const Arm left = Air(.82f, -.25f, .2f), up = Air(.75f, .45f, .15f), ahead = Air(.02f, -.30f, .68f);
    s.him.Arms(2.5f, left, ahead).Arms(4.6f, left, ahead).Arms(5.3f, up, ahead, .6f).Arms(5.8f, up, ahead).Bend(4.6f, 0);
    s.him.Bend(5.3f, 11).Bend(6, -5).Bend(6.8f, 0);
    s.him.Mouth(5, 0).Mouth(5.4f, .8f).Mouth(6.2f, 0).Smile(5.2f, .2f).Smile(6.4f, .9f);
    RestHim(s, 7.4f);
}

// ---- Story: each of them both ways, because either may speak. Inner arms stay out of the other's face.
void Answer(Sheet& s, float end) {
    s.OwnPlaces();
    Stand(s, end);
    s.her.Look(1.5f, kGlance).Look(end - .5f, kGlance);
    s.him.Look(1.5f, kGlance).Look(end - .5f, kGlance);
    RestHer(s, end + .2f);
    RestHim(s, end + .2f);
}
void Talk1(Sheet& s) { // an open hand, and a point to make
    Answer(s, 5);
    const Arm open = Air(.30f, -.22f, .70f, .05f), out = Air(.72f, -.20f, .50f, .05f), down = Air(.45f, -.50f, .55f, .05f);
    s.her.Talk(.8f, 4.6f).Arm(1.5f, R, open).Arm(2.2f, R, out, .6f).Arm(2.9f, R, down, .5f).Arm(3.6f, R, out, .6f);
    s.her.Arm(4.1f, R, out);
    s.her.Nod(1.5f, 6).Nod(2.1f, -4).Nod(2.9f, 9).Nod(3.5f, -4).Tilt(1.5f, 8).Tilt(2.3f, -8).Tilt(3.6f, 10).Hips(2, 3);
    s.her.Hips(3.6f, -8);
    s.him.Talk(.8f, 4.6f).Arm(1.5f, L, open).Arm(2.3f, L, down, .6f).Arm(3, L, out, .6f).Arm(3.7f, L, down, .6f);
    s.him.Arm(4.1f, L, down);
    s.him.Nod(1.6f, 7).Nod(2.3f, -3).Nod(3, 9).Nod(3.7f, -2).Lean(1.8f, 7).Lean(3.8f, 5).Tilt(2.2f, 7).Tilt(3.5f, -7);
}
void Talk2(Sheet& s) { // this big!
    Answer(s, 5);
    const Arm near = Air(.08f, -.30f, .62f, .1f), wide = Air(.80f, .10f, .42f, .05f), inner = Air(.16f, -.15f, .85f, .05f);
    s.her.Talk(.7f, 4.5f).Arms(1.5f, near, near).Arms(2.5f, inner, wide, .7f).Arms(3.7f, inner, wide).Rise(1.5f, -.5f);
    s.her.Rise(2.8f, 2).Rise(3.6f, 1.5f);
    s.her.Tilt(2.5f, -9).Tilt(3.5f, 8).Look(2.5f, kAudience).Look(3.5f, kGlance).Smile(2.5f, 1).Smile(4, 1).Lean(1.5f, 6);
    s.her.Lean(2.5f, -6).Lean(3.6f, -5);
    s.him.Talk(.7f, 4.5f).Arms(1.6f, near, near).Arms(2.7f, wide, inner, .7f).Arms(3.7f, wide, inner).Shoulders(2.7f, 5);
    s.him.Shoulders(3.7f, 4);
    s.him.Tilt(2.7f, 11).Tilt(3.7f, 9).Bend(2.7f, 6).Bend(3.7f, 5).Rise(1.6f, -2).Rise(2.7f, 0);
}
void Listen1(Sheet& s) { // all ears: leans over and nods
    Answer(s, 5);
    const Arm folded = On(kHips, .0f, .02f, .19f, .5f, {1, -.2f, -.3f}), heart = On(kChest, .0f, .08f, .15f, .3f, {1, -.5f, 0});
    s.her.Arms(1.6f, heart, heart).Arms(3.8f, heart, heart).Bend(1.6f, 9).Bend(3.8f, 8).Tilt(1.6f, -11).Tilt(3.8f, -9);
    s.her.Nod(2.1f, 9).Nod(2.6f, 0).Nod(3.1f, 9).Nod(3.7f, 0).Smile(2.5f, .9f);
    s.him.Arms(1.6f, folded, folded).Arms(4, folded, folded).Bend(1.6f, -11).Bend(4, -10).Lean(1.6f, 10).Lean(4, 9);
    s.him.Tilt(1.6f, 9).Tilt(4, 8);
    for (const float count : {1.9f, 2.7f, 3.5f})
        s.him.Nod(count, 11).Nod(count + .4f, 0);
}
void Listen2(Sheet& s) { // a finger at the chin
    Answer(s, 5);
    const Arm chin = On(kHead, .03f, -.055f, .135f, .8f, {.5f, -1, .2f}),
              under = On(kChest, -.09f, -.06f, .13f, .5f, {.9f, -.5f, .2f});
    s.her.Arms(1.6f, under, chin).Arms(4, under, chin).Tilt(1.8f, 11).Tilt(2.8f, -8).Look(2.8f, kSky).Look(3.8f, kGlance);
    s.her.Smile(2, .2f).Smile(3.2f, .2f).Smile(4, 1).Nod(3.6f, 0).Nod(4, 9).Nod(4.5f, 0);
    s.him.Arms(1.7f, chin, under).Arms(4, chin, under).Tilt(1.8f, -10).Tilt(3, 10).Look(2.6f, kFloor).Look(3.7f, kGlance);
    s.him.Smile(2, .2f).Smile(3.4f, .2f).Smile(4, .9f).Lean(1.8f, 5).Lean(3.8f, 3);
}
void Laugh(Sheet& s) { // she behind her hand, he from the belly
    Answer(s, 5);
    for (Dancer* d : {&s.her, &s.him})
        for (float count = 1.5f; count < 4; count += .5f)
            d->Shoulders(count, 5)
                .Shoulders(count + .25f, 0)
                .Mouth(count, 1)
                .Mouth(count + .25f, .5f)
                .Rise(count, 1.2f)
                .Rise(count + .25f, -.8f);
    const Arm mouth = On(kHead, .05f, -.10f, .115f, .35f, {.6f, -.9f, .2f});
    s.her.Arms(1.5f, kHerSoft, mouth, .8f).Arms(3.9f, kHerSoft, mouth).Lean(1.4f, 14).Lean(2.5f, -16).Lean(3.7f, 12);
    s.her.Bend(1.4f, 4).Bend(2.5f, -12).Bend(3.7f, 5).Eyes(1.4f, .8f).Eyes(3.9f, .8f).Smile(1.4f, 1).Smile(4.4f, 1);
    const Arm belly = On(kSpine, .0f, .02f, .16f, .2f, {1, -.2f, 0}), knee = Air(.20f, -.80f, .45f, .1f);
    s.him.Arms(1.5f, belly, kOnBack, .8f).Arms(2.3f, belly, kOnBack).Arms(3, knee, kOnBack, .6f).Arms(3.8f, knee, kOnBack);
    s.him.Lean(1.4f, -17).Lean(2.2f, -15).Lean(3.1f, 42).Lean(3.7f, 38).Bend(2.2f, 7).Bend(3.1f, -8).Bend(3.7f, -8);
    s.him.Eyes(1.4f, .85f).Eyes(3.9f, .85f).Smile(1.4f, 1).Smile(4.4f, 1);
}
void Surprise(Sheet& s) { // she: no! He: oh no.
    Answer(s, 5);
    const Arm cheek = On(kHead, .115f, -.085f, .055f, .15f, {.55f, -1, .25f}), up = Air(.50f, .38f, .42f, .05f, {.7f, -.8f, 0}),
              inner = Air(.18f, .28f, .62f, .05f, {.7f, -.8f, 0});
    s.her.Arms(1.4f, cheek, cheek, .5f).Arms(3.4f, cheek, cheek).Lean(1.1f, 5).Lean(1.5f, -13).Lean(3.2f, -10).Rise(2, 2);
    s.her.Rise(3, 2);
    s.her.Mouth(1.1f, 0).Mouth(1.5f, 1).Mouth(3, .9f).Mouth(3.8f, .2f).Smile(1.4f, 0).Smile(3, .2f).Smile(4, 1);
    s.him.Arms(1.3f, up, inner, .45f).Arms(3, up, inner).Arms(3.9f, kHisSoft, Air(.0f, -.5f, .5f)).Lean(1, 5).Lean(1.5f, -16);
    s.him.Lean(3, -12).Rise(1, -2).Rise(1.5f, 3).Rise(2, 0);
    s.him.Mouth(1.1f, 0).Mouth(1.4f, 1).Mouth(2.8f, 1).Mouth(3.8f, 0).Smile(1.4f, 0).Smile(3.4f, 0).Step(1.6f, R, {-17, 4});
    s.him.Touch(4.3f, R, {4, 2});
}

// ---- Wardrobe
// Is that me? Once around, to be sure. It is!
void ChangeDress(Sheet& s) {
    s.OwnPlaces();
    Stand(s, 6);
    const Arm skirt = Air(.58f, -.66f, .25f, .7f, {.8f, -.3f, -.6f}), fly = Air(.68f, -.60f, .2f, .1f),
              joy = On(kChest, .015f, .10f, .16f, .5f, {1, -.45f, 0});
    s.her.Arms(1.3f, skirt, skirt, .8f).Arms(2, skirt, skirt).Arms(2.8f, fly, fly).Arms(3.7f, fly, fly).Look(1.2f, kFloor, .6f);
    s.her.Look(2, kFloor).Nod(1.3f, 10).Nod(2, 8).Nod(2.6f, 0);
    s.her.Twist(.8f, 0).Twist(1.3f, 14).Twist(1.9f, -14).Twist(2.4f, 0).Turn(2, 4.1f, 1).Walk(2.3f, 3.7f, L, .45f);
    s.her.Touch(4.2f, L, {7, 3}).Look(2.8f, kAudience).Look(5.6f, kAudience);
    s.her.Arms(4.5f, joy, joy, .8f).Arms(5.6f, joy, joy).Rise(4.3f, -3).Rise(4.7f, 0).Fly(4.5f, 0).Fly(4.85f, 5).Fly(5.2f, 0);
    s.her.Rise(5.3f, -3).Rise(6, 0).Shoulders(4.2f, 0).Shoulders(4.7f, 5).Shoulders(5.6f, 4);
    s.her.Smile(1.3f, .4f).Smile(2, .9f).Smile(5.8f, 1).Mouth(4, 0).Mouth(4.6f, .6f).Mouth(5.6f, .3f).Eyes(4.6f, 0);
    s.her.Eyes(4.9f, .7f).Eyes(5.4f, .7f).Eyes(5.8f, 0);
    s.him.Look(1.3f, kPartner).Mouth(1.4f, 0).Mouth(2, .9f).Mouth(4, .8f).Mouth(4.8f, 0).Lean(2, -7).Lean(3.8f, -7);
    s.him.Arms(4.6f, kOnHeart, kOnHeart).Arms(5.4f, kOnHeart, kOnHeart).Tilt(4.6f, 10).Tilt(5.5f, 9).Smile(2, .3f);
    s.him.Smile(4, .4f).Smile(5, 1).Eyes(4.6f, 0).Eyes(5, .9f).Eyes(5.4f, .9f).Eyes(5.8f, 0);
}
// Closer, please: left, right, and the eyes. No hand hides what she has on.
void ShowFace(Sheet& s) {
    s.OwnPlaces();
    Stand(s, 5);
    s.her.Arms(1.4f, kOnBack, kOnBack, .9f).Arms(4.2f, kOnBack, kOnBack).Lean(1.4f, 14).Lean(4.1f, 14).Look(1.5f, kAhead);
    s.her.Look(3.1f, kAhead).Look(3.8f, kAudience).Nod(1.4f, -8).Nod(4.1f, -6);
    s.her.Twist(1.3f, 0).Twist(1.9f, 24).Twist(2.2f, 26).Twist(2.9f, -34).Twist(3.2f, -34).Twist(3.9f, 0).Tilt(1.9f, -13);
    s.her.Tilt(2.2f, -13).Tilt(2.9f, 13).Tilt(3.2f, 13).Tilt(3.9f, 0);
    s.her.Eyes(3.5f, 0).Eyes(3.75f, 1).Eyes(4.1f, 1).Eyes(4.35f, 0).Smile(1.6f, 1).Smile(4.8f, 1);
    s.him.Look(1.5f, kPartner).Lean(2, 12).Lean(3.8f, 12).Bend(2, -8).Bend(3.8f, -8).Tilt(2, 8).Tilt(3.8f, 8).Smile(2.2f, 1);
    s.him.Smile(4.5f, 1);
}
// To the side, one foot across the other: he leaves the floor to her, or both leave it to the furniture.
constexpr float kFar = 130;
void Aside(Sheet& s, float hisStart, float hisEnd, float herStart, float herEnd, Side way) {
    const Formation from{{29 + hisStart, 0, -14}, {-31 - herStart, 0, 12}}, to{{29 + hisEnd, 0, -14}, {-31 - herEnd, 0, 12}};
    s.From(from, kWaiting).To(to, kWaiting).Travels();
    Stand(s, 6);
    s.Form(5.7f, to, 5.2f);
    for (Dancer* d : {&s.her, &s.him})
        d->Rise(1.3f, -3).Rise(5, -3);
    for (int i = 0; i < 7; ++i)
        for (Dancer* d : {&s.her, &s.him}) { // the free foot begins
            const Side free = d == &s.her ? L : R, foot = i % 2 ? (free == L ? R : L) : free;
            d->Step(1.2f + .6f * float(i), foot, foot == way ? Spot{2, 3} : Spot{8, -3});
        }
}
void StepLeft(Sheet& s) {
    Aside(s, 0, kFar, kFar, 0, L);
}
void StepRight(Sheet& s) {
    Aside(s, kFar, 0, 0, kFar, R);
}

// ---- The way into a place and into a dance
constexpr Vec kMenuEye{0, 1.15f, 5.5f}, kMenuAim{0, .65f, 0};
// They have found a place. What a place! She would like to show it to you.
void Arrive(Sheet& s) {
    const Arm his{.kind = Arm::Kind::Joined, .at = {0, -.36f, .04f}, .elbow = {.2f, -.2f, -1}, .curl = .75f, .hand = R},
        point = Air(.62f, .62f, .35f, .1f);
    Arm hers = his;
    hers.hand = L;
    const Hold found{{his, kHisSoft}, {kHerSoft, hers}};
    s.From({{31, 0, -192}, {-31, 0, 192}}, found).To(kMenu, kWaiting).ToOwnPlaces();
    Stand(s, 8);
    s.Shot(.5f, {-1.6f, 1.9f, 8.2f}, {0, 1.85f, 0}).Shot(7.3f, kMenuEye, kMenuAim).Shot(8.5f, kMenuEye, kMenuAim);
    s.Form(5.2f, kMenu, 2.2f).Hold(3.2f, found).Hold(4.2f, kWaiting);
    s.her.Look(.5f, kSky).Look(2, kSky).Look(3.6f, kPartner).Look(5, kAudience).Arm(1.6f, L, point).Arm(2.8f, L, point);
    s.her.Walk(3.4f, 5.2f, R, .6f);
    const Arm welcome = Air(.80f, -.05f, .45f, .05f);
    s.her.Arm(5.6f, R, welcome).Arm(6.8f, R, welcome).Smile(5, 1).Smile(7, 1);
    s.him.Look(.5f, kSky).Look(2.6f, kSky).Look(4, kPartner).Look(5.6f, kAudience).Walk(3.7f, 5.5f, L, .6f);
}
// There is no time to lose: hands, hold, and off.
void ToDance(Sheet& s) {
    s.From(kMenu, kWaiting).To(FaceToFace(48, 38), kClosed).FromOwnPlaces();
    Stand(s, 3, false);
    s.her.Step(3.5f, L).Look(3.1f, kPartner);
    s.him.Step(3.5f, R).Look(3.1f, kPartner);
    s.Form(2.8f, FaceToFace(48, 38), 2).Hold(2.9f, kClosed, 1.2f);
    s.him.Arm(1.5f, L, kOffer, .9f).Look(1.2f, kPartner);
    s.her.Look(1.2f, kPartner).Rise(1.2f, -2).Rise(1.8f, 2);
    s.her.Walk(1.4f, 2.8f, L, .7f);
    s.him.Walk(1.5f, 2.9f, R, .7f);
}
} // namespace

Repertoire GetRepertoire() {
    return {{.name = "menu",
             .tempo = 120,
             .home = kMenu,
             .hold = kWaiting,
             .knees = 1.6f,
             .hips = 0,
             .lift = 3,
             .ride = .8f,
             .his = kGlance,
             .hers = kAudience},
            {{"metaIdle", 12, Breathe},
             {"metaIdle_2", 12, Preen},
             {"metaIdle_3", 12, Glances},
             {"metaIdle_4", 12, Practise},
             {"metaIdle_5", 12, Greet},
             {"talk_1", 5, Talk1},
             {"talk_2", 5, Talk2},
             {"listen_1", 5, Listen1},
             {"listen_2", 5, Listen2},
             {"laugh", 5, Laugh},
             {"surprise", 5, Surprise},
             {"ChangeDress", 6, ChangeDress},
             {"ShowFace", 5, ShowFace},
             {"wardrobeStepLeft", 6, StepLeft},
             {"wardrobeStepRight", 6, StepRight},
             {"envIntro", 8, Arrive},
             {"metaToDance", 3, ToDance}}};
}
