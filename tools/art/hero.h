// The hero of the star trials' slides: a figure of the cast with a cape and one pose for each slide.
#pragma once
#include "campaign/soldier.h"

class Hero : public Soldier {
public:
    uint32_t shine = 0xffffff;  // the sky's light on his edges
    Hero() : Soldier({.plate = 0xffb93a, .suit = 0x4468d8, .dark = 0x2f3f96, .skin = 0xf4b890, .girth = 0.88f}) {
        build = {.thigh = 24, .shin = 25, .hips = 8, .spine = 29, .ribs = 16, .upper = 22, .fore = 21, .neck = {3, -21}, .head = 22, .hand = 5.5f};
        armed = false;
        Pose wait = waiting();
        wait.hand[0] = {104, 0.9f}, wait.hand[1] = {74, 0.9f}, wait.elbow[1] = 1, wait.foot[0] = {-12, 0}, wait.foot[1] = {12, 0}, wait.brow = 0;
        wait.smile = 0.5f;
        const auto slide = [&](const char* name, auto change) { motions.push_back({name, 1, {{0, from(wait, change)}}}); };
        motions.clear();
        slide("intro_1", [](Pose& p) {  // he asks the star for its name
            p.hand[1] = {-62, 0.97f}, p.nod = -20, p.look = {0.3f, -0.45f}, p.gaze = {0.5f, -0.9f}, p.lids = -0.15f, p.mouth = 0.35f, p.lean = -4;
        });
        slide("intro_2", [](Pose& p) {  // twelve gods wake, and he steps back
            p.hand[0] = {-150, 0.75f}, p.hand[1] = {-35, 0.75f}, p.elbow[0] = -1, p.lean = -14, p.nod = -14, p.look = {0.2f, -0.35f}, p.gaze = {0.2f, -0.8f};
            p.foot[0] = {-26, 0}, p.foot[1] = {16, -5}, p.toe[1] = -18, p.lids = -0.35f, p.brow = -0.9f, p.mouth = 0.9f, p.smile = -0.2f;
        });
        slide("intro_3", [](Pose& p) {  // it rains blocks
            p.hips = {0, 17}, p.lean = 14, p.curl = 12, p.nod = 6, p.hand[0] = {-78, 0.78f}, p.hand[1] = {-72, 0.8f}, p.elbow[0] = -1, p.elbow[1] = 1;
            p.look = {0.35f, -0.2f}, p.gaze = {0.4f, -1}, p.foot[0] = {-22, 0}, p.foot[1] = {18, 0}, p.brow = -1, p.smile = -0.9f, p.mouth = 0.15f;
        });
        slide("intro_4", [](Pose& p) {  // he starts up the stair
            p.hips = {3, 3}, p.lean = 9, p.foot[0] = {-17, 0}, p.foot[1] = {24, -24}, p.knee[1] = 1, p.hand[0] = {128, 0.8f}, p.hand[1] = {-50, 0.95f};
            p.look = {0.5f, -0.3f}, p.nod = -12, p.gaze = {0.8f, -0.6f}, p.brow = 0.7f, p.smile = 0.9f;
        });
        slide("ending_1", [](Pose& p) {  // the wheel breaks
            p.hand[0] = {-122, 0.98f}, p.hand[1] = {-58, 0.98f}, p.elbow[0] = -1, p.nod = -12, p.look = {0.25f, -0.3f}, p.stretch = 1.06f, p.hips.y = -2;
            p.foot[0] = {-20, 0}, p.foot[1] = {20, 0}, p.mouth = 1, p.smile = 1, p.gaze = {0.2f, -0.5f}, p.brow = 0.2f;
        });
        slide("ending_2", [](Pose& p) {  // sits and is quiet
            p.hips = {2, 36}, p.lean = -6, p.curl = 8, p.foot[0] = {26, 0}, p.foot[1] = {38, 0}, p.knee[0] = p.knee[1] = 1;
            p.hand[0] = {104, 0.96f}, p.hand[1] = {52, 0.72f};
            p.look = {0.45f, -0.25f}, p.nod = -8, p.gaze = {0.5f, -0.6f}, p.smile = 0.6f, p.lids = 0.25f;
        });
        slide("ending_3", [](Pose& p) {  // good-bye
            p.hand[0] = {118, 0.75f}, p.hand[1] = {-48, 0.97f}, p.fist[1] = -20, p.look = {0.15f, -0.15f}, p.nod = 7, p.lids = 1, p.smile = 1, p.mouth = 0.5f;
            p.foot[1] = {15, -4}, p.toe[1] = 24;
        });
        slide("ending_4", [](Pose& p) {  // he sees a new sign that looks like him
            p.hand[0] = {112, 0.52f}, p.hand[1] = {60, 0.52f}, p.elbow[0] = 1, p.elbow[1] = -1, p.foot[0] = {-19, 0}, p.foot[1] = {19, 0}, p.lean = -6;
            p.look = {0.4f, -0.4f}, p.nod = -15, p.gaze = {0.5f, -0.8f}, p.smile = 1, p.brow = 0.4f;
        });
        slide("ending_5", [](Pose& p) {  // he stretches in the morning sun
            p.hand[0] = {-168, 0.92f}, p.hand[1] = {-14, 0.92f}, p.elbow[0] = -1, p.lean = -5, p.nod = -10, p.look = {-0.35f, -0.1f}, p.lids = 1, p.smile = 1;
            p.stretch = 1.03f;
        });
    }
    void loosen() override { Soldier::loosen(), _cape = Tail(5, 66, 0.8f); }
    void hang(const Body& b) override { Soldier::hang(b), _cape.step(b.chest({-3, -5}), {-0.55f, 1}, {-0.8f, 0.5f}, 0.3f); }

protected:
    void behind(Sketch& s, const Body&) override {
        const auto& way = _cape.points();
        std::vector<Rib> ribs;
        for (size_t i = 0; i < way.size(); ++i) ribs.push_back({way[i], 24 + 8 * float(i)});
        s.rim = shine;
        s.part(), s.line = 2;
        s.fill(grounded(tube(ribs, false)), 0xe8304a);
        for (const float side : {-0.25f, 0.08f, 0.33f}) {  // folds
            const V2 down = way.back() - way.front(), across{-down.y, down.x};
            const V2 top = way[1] + across * (side * 0.25f), low = way.back() + across * (side * 0.75f);
            s.crease({{top.x, top.y}, {mix(top, low, 0.5f).x + 2, mix(top, low, 0.5f).y}, {low.x, low.y}}, Place{}, 2, 0xa01838);
        }
        base(s);
    }
    void torso(Sketch& s, const Body& b) override {
        Soldier::torso(s, b);
        s.part(), s.line = 1.6f, s.cast = 2;
        s.fill(tube({{b.chest({b.ribs[0], -4}), 8}, {b.chest({0, -9}), 9}, {b.chest({b.ribs[1], -5}), 8}}), 0xe8304a);  // his collar
        base(s);
    }
    void upper_arm(Sketch& s, const Body& b, int i) override {  // unlike soldiers, he has no armour on his shoulders
        const Limb& a = b.arm[i];
        s.part();
        s.fill(tube({{a.root, 15}, {a.root + (a.bend - a.root) * 0.6f, 13.5f}, {a.bend, 11}}), _kit.suit);
        base(s);
    }
    void face(Sketch& s, const Place& h, const Pose& p) override {
        const float x = p.look.x * 0.5f, up = 0.3f * p.look.y;
        constexpr uint32_t hair = 0x8a4a26;
        fine(s, h);
        s.fill(h(curve({{-0.1f, -1.15f}, {-1.12f, -0.7f}, {-1.2f, 0.15f}, {-0.95f, 0.62f}, {-0.3f, 0.6f, 0.3f}, {0, 0}})), hair);
        skull(s, h, p, {.cheek = 0.97f, .jaw = 0.62f, .chin = 1.04f}, _kit.skin);
        draw_mouth(s, h, p, {.mouth_at = 0.64f, .mouth_wide = 0.28f});
        const float c = p.look.x * 0.8f, low = 0.3f + up;
        s.crease({{c, low - 0.1f}, {c + 0.14f, low + 0.05f}, {c, low + 0.09f}}, h, 0.06f * length(h.x), 0xb06a50, false);
        draw_eyes(s, h, p, {.eyes = {0.4f, 0.02f}, .eye = {0.24f, 0.3f}, .iris = 0x2a56c8, .brow = 0x6a3418, .brow_width = 0.12f, .brow_high = 0.08f});
        ear(s, h, _kit.skin);
        fine(s, h);  // a shock of hair, its ends square
        s.fill(h(curve({{1.02f, -0.3f + up, 0},
                        {0.98f, -0.75f, 0.3f},
                        {0.9f, -1.2f, 0},
                        {0.55f, -1.12f, 0},
                        {0.42f, -1.5f, 0},
                        {-0.05f, -1.28f, 0},
                        {-0.35f, -1.52f, 0},
                        {-0.72f, -1.15f, 0},
                        {-1.08f, -1.0f, 0},
                        {-1.12f, -0.45f, 0.3f},
                        {-1.1f, 0.05f},
                        {-0.84f, 0.06f, 0.2f},
                        {-0.72f, -0.42f + up, 0},
                        {-0.36f + x, -0.42f + up, 0},
                        {-0.3f + x, -0.66f + up, 0},
                        {0.08f + x, -0.4f + up, 0},
                        {0.22f + x, -0.68f + up, 0},
                        {0.6f + x * 0.5f, -0.44f + up, 0}})),
               hair);
    }
    void gun(Sketch&, const Place&) override {}

private:
    Tail _cape{5, 66};
};
