#include "ui/play/countdown.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/files.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/layers.h"
#include "ui/play/round_flow.h"

static constexpr size_t MOST_WAITING = 4;

Countdown::Countdown(MainScreen& main) : _main(main) {
    Net->pline.connect(this, [this](int seat, const std::string& text) {
        if (seat == 0) _hear(text);
    });
    // A count ends when the player changes the room or loses the connection
    const auto stop = [this] {
        _steps.clear();
        if (_sign) _sign->remove();
    };
    Net->channel_changed.connect(this, stop);
    Net->disconnected.connect(this, stop);
}

std::string Countdown::step_in(const std::string& line) {
    const std::string text = lower(trim(plain_text(line)));
    if (text.starts_with("go!")) return "GO!";
    std::string digits;
    if (text.starts_with("game starting in"))
        std::copy_if(text.begin(), text.end(), std::back_inserter(digits), [](unsigned char c) { return isdigit(c); });
    return digits.substr(0, 4);
}

void Countdown::_hear(const std::string& line) {
    const std::string step = step_in(line);
    if (!step.empty() && Net->versus_mode)
        return _main.pugilox->count(step == "GO!" ? 0 : int(whole_number(step).value_or(0)));
    const bool moves = effects().lively();
    if (step.empty() || !moves || _main.round->in_progress || _steps.size() >= MOST_WAITING) return;
    _steps.push_back(step);
    if (!_next.running()) _show_next();
}
void Countdown::_show_next() {
    if (_main.round->in_progress) _steps.clear();
    if (_steps.empty()) return;
    _show(_steps.front());
    _steps.pop_front();
    _next = after_ms(this, GAP_MS, [this] { _show_next(); });
}

void Countdown::_show(const std::string& step) {
    const struct {
        const char *step, *key;
        float pitch;
    } KNOWN[] = {{"3", "3", 0.9f}, {"2", "2", 1.06f}, {"1", "1", 1.22f}, {"GO!", "go", 1}};
    const auto known = std::find_if(std::begin(KNOWN), std::end(KNOWN), [&](auto& k) { return step == k.step; });
    const bool is_known = known != std::end(KNOWN), go = step == "GO!", classic = classic_chrome();
    if (is_known) Audio->announce(std::string("ann_") + known->key);
    Audio->play_sfx(go ? "spec_chime" : "spec_blip", is_known ? known->pitch : 1);

    if (_sign) _sign->remove();
    auto& sign = _main.add();
    _sign = sign;
    sign.set_pointer(Pointer::ignore);
    sign.set_level(Layer::TOASTS);
    const std::string picture = is_known && !classic ? fmt("assets/images/countdown/cd%s.jpg", known->key) : "";
    if (!picture.empty() && file_exists(picture)) {
        auto& shown = sign.add<PictureBox>(load_soon(picture));
        const float side = std::min(scene.size().x, scene.size().y) * phone_or(0.6f, 0.48f);
        shown.set_min_size({side, side});
        shown.place(Align::center, Align::center);
        shown.set_blend(Blend::add);   // the picture's dark parts let the screen through
    } else {
        const Color color = classic ? (go ? Color{1, 0.28f, 0.22f} : Color{1, 0.85f, 0.2f})
                          : go      ? Palette->NEON_MAGENTA
                                    : Palette->NEON_CYAN;
        Ink ink{.size = phone_or(200, 160), .color = color, .font = I18n->display_font()};
        ink.outline = classic ? 18.f : 10.f;
        ink.outline_color = Color{0, 0, 0, classic ? 0.92f : 0.55f};
        sign.add<Label>(step, ink).set_align(Align::center);
    }
    sign.set_scale({0.4f, 0.4f});
    sign.fade_to(0, 0);
    sign.fade_to(1, 140);
    sign.scale_to({1.15f, 1.15f}, 180, Ease::back_out);
    after_ms(&sign, 180, [&sign] { sign.scale_to({1, 1}, 120, Ease::quad_out); });
    after_ms(&sign, 650, [&sign] { sign.fade_to(0, 250); });
    after_ms(&sign, 900, [&sign] { sign.remove(); });
}
