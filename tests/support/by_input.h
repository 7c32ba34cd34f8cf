// Steers the whole game by keys, pad, mouse or fingers alone, as a player who goes by what the screen says.
#pragma once
#include "core/settings.h"
#include "support/main_screen_fixture.h"
#include "ui/connect/host_game.h"
#include "ui/kit/osk.h"
#include <set>

enum class By { keys, pad, mouse, touch };
inline std::string name_of(const testing::TestParamInfo<By>& one) {
    constexpr const char* NAMES[] = {"keys", "pad", "mouse", "touch"};
    return NAMES[int(one.param)];
}
inline const auto EVERY_WAY = testing::Values(By::keys, By::pad, By::mouse, By::touch);

struct ByInput : MainScreenTest, testing::WithParamInterface<By> {
    void first_start() {
        if (GetParam() == By::touch) {
            set_phone(true);
            resize({800, 360});
        } else resize({640, 430});   // the test looks at what happens, not at the picture
        set_pad(GetParam() == By::pad);
        services = std::make_unique<Services>();
        if (GetParam() == By::pad) Settings->osk_mode = 1;
        open();
        main->host_game->dialog_port = 0;   // the usual one may be taken by another test or game on this machine
    }

    // ---- What the player sees: the topmost control with exactly these words, else with them among others
    static Control* thing(const std::string& words) {
        Control* exact = nullptr;
        scene.root().walk([&](Control& control) {
            const auto* button = dynamic_cast<Button*>(&control);
            if (control.visible() && ((button && button->text() == words) || control.name == words)) exact = &control;
            return control.visible();
        });
        return exact ? exact : find_text(words);
    }

    // ---- What the player does
    static const Control* steered() {   // a pad steers the keyboard on the screen while that is open
        const Osk* const keys = part<Osk>();
        return keys ? &keys->marked() : scene.focus();
    }
    static bool steered_to(const Control* at) { return at && steered() && steered()->contains(at); }
    void push(Key key, Pad::Button button) {
        if (GetParam() == By::pad) {
            send({.kind = Event::pad_down, .button = button});
            send({.kind = Event::pad_up, .button = button});
        } else press(key);
        frame();
    }
    void step(Vec2 way) {
        if (std::abs(way.y) > 12) way.y > 0 ? push(Key::down, Pad::down) : push(Key::up, Pad::up);
        else way.x > 0 ? push(Key::right, Pad::right) : push(Key::left, Pad::left);
    }
    void steer(const std::string& words) {   // moves the focus towards the words, and aside where that way ends
        std::set<const Control*> seen;
        for (int steps = 0; steps < 60 && !steered_to(thing(words)); ++steps) {
            const Control *const at = thing(words), *const focus = steered();
            ASSERT_TRUE(at) << "nothing on the screen says: " << words;
            if (const Osk* const keys = part<Osk>(); keys && !keys->contains(at)) {
                back();
                continue;
            }
            const Vec2 way =
                focus ? at->rect_in(scene.root()).center() - focus->rect_in(scene.root()).center() : Vec2{0, 100};
            step(seen.insert(focus).second ? way : Vec2{way.x, 0});
            if (steered() != focus) continue;
            if (GetParam() == By::keys && scene.typing()) push(Key::tab, {});
            else step({way.x == 0 ? 1 : way.x, 0});
        }
        ASSERT_TRUE(steered_to(thing(words))) << "no way leads to: " << words;
    }
    void touch(Vec2 from, Vec2 to) {
        constexpr int STEPS = 4;
        send({.kind = Event::press, .finger = 0, .at = from, .button = 1});
        for (int i = 1; i <= STEPS && from != to; ++i) {
            send({.kind = Event::move, .finger = 0, .at = from + (to - from) * (float(i) / STEPS), .button = 1});
            frame();
        }
        send({.kind = Event::release, .finger = 0, .at = to, .button = 1});
        frame();
    }
    void swipe_up() {   // shows what lies below the lower edge
        const Vec2 from = scene.size() * 0.5f;
        touch(from, {from.x, 0});
        advance_ms(500);
    }
    void choose(const std::string& words) {
        ASSERT_TRUE(wait_until([&] { return thing(words); })) << "nothing on the screen says: " << words;
        frame();
        if (GetParam() == By::keys || GetParam() == By::pad) {
            steer(words);
            advance_ms(100);   // a second press within that time is taken for an echo
            push(Key::enter, Pad::a);
        } else {
            const Control& at = *thing(words);
            for (int swipes = 0;
                GetParam() == By::touch && swipes < 9 && at.rect_in(scene.root()).bottom() > scene.size().y - 14;
                ++swipes)
                swipe_up();
            const Vec2 place = at.rect_in(scene.root()).center();
            GetParam() == By::mouse ? click(place) : touch(place, place);
        }
        frame();
        frame();
    }
    void write_by_pad(TextField& field, const std::string& text) {
        field.name = "the field";
        choose(field.name);
        ASSERT_TRUE(part<Osk>());
        while (!field.text().empty() && !HasFailure()) choose("⌫");
        for (const char sign : text) {
            if (!part<Osk>()->contains(thing({sign}))) choose("?123");
            choose({sign});
        }
        EXPECT_EQ(field.text(), text);
        back();
    }
    void write(TextField& field, const std::string& text) {   // replaces what the field holds
        if (GetParam() == By::pad) return write_by_pad(field, text);
        if (GetParam() == By::keys && shell) steer(field.name);   // Tab leads to the shell's rail
        else if (GetParam() == By::keys) {
            for (int steps = 0; steps < 20 && scene.focus() != &field; ++steps) press(Key::tab), frame();
        } else
            GetParam() == By::mouse ? click(field)
                                    : touch(field.rect_in(scene.root()).center(), field.rect_in(scene.root()).center());
        frame();
        ASSERT_EQ(scene.focus(), &field);
        press(Key::end);
        for (size_t i = utf8_length(field.text()); i > 0; --i) press(Key::backspace);
        type(text);
        frame();
    }
    void back() {
        advance_ms(100);
        GetParam() == By::touch ? press(Key::back) : push(Key::escape, Pad::b);
        frame();
        frame();
    }
    void drop() {   // a piece, to the ground
        const Vec2 from = scene.size() * 0.4f;
        if (GetParam() == By::touch) touch(from, {from.x, scene.size().y * 0.9f});
        else push(Key::space, Pad::y);
    }
};
