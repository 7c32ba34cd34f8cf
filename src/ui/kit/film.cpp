#include "ui/kit/film.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/palette.h"
#include "platform/system/files.h"
#include "ui/kit/kit.h"

bool any_press(const Event& e) {
    return e.kind == Event::press || ((e.kind == Event::pad_down || e.kind == Event::key_down) && !e.repeat);
}
void on_any_press(Control& control, Fn go_on) {
    control.input.connect(&control, [go_on = std::move(go_on), since = now_ms()](Event& e) {
        if (!any_press(e)) return;
        e.used = true;
        if (now_ms() - since > DEAF_MS) go_on();
    });
}

Film::Film(std::vector<std::string> clips, Fn done, int first_after_ms)
    : _clips(std::move(clips)), _done(std::move(done)), _video(add<Video>()) {
    std::erase_if(_clips, [](const std::string& clip) { return !file_exists(clip); });
    set_opaque(true);
    set_pointer(Pointer::stop);
    set_modal(true);
    _video.set_pointer(Pointer::ignore);
    _video.set_bus(Audio->music);
    _video.finished.connect(this, &Film::_next);
    on_any_press(*this, [this] { skip(); });
    if (_clips.empty()) {   // the caller has to finish before done() runs
        _later = later(this, [this] { skip(); });
        return;
    }
    auto& skips = neon_button(*this, "SKIP ▸", Palette->NEON_CYAN);
    skips.place(Align::end, Align::start);
    skips.set_margin(22);
    skips.pressed.connect(this, &Film::skip);
    Audio->stop_music();
    _later = after_ms(this, first_after_ms, [this] { _next(); });
}

void Film::_next() {
    if (_clips.empty()) return skip();
    const std::string clip = _clips.front();
    _clips.erase(_clips.begin());
    _video.play(clip);
    began.emit(clip);
}
void Film::skip() {
    _later.stop();
    _clips.clear();
    _video.stop();
    if (const Fn done = std::exchange(_done, {})) done();
}

void Film::draw(Canvas& c) { c.fill({{}, size()}, {0.031f, 0.016f, 0.059f}); }
