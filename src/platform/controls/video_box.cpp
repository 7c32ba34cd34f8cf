// Films. A new picture goes into the same texture, so it costs no draw callback.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/drawing/video_decoder.h"

struct VideoState {
    VideoFeed feed;
    Picture picture;
    Vec2 size;
    Fit fit = Fit::inside;
};

Video::Video() : _video(std::make_unique<VideoState>()) {
    _video->feed.finished.connect(this, [this] { finished.emit(); });
    _video->feed.changed.connect(this, [this] {
        const Pixels& pixels = _video->feed.picture();
        const Vec2 size{float(pixels.width), float(pixels.height)};
        if (!pixels) return;
        if (_video->picture && size == _video->size) {
            _video->picture.replace(pixels);
            if (shown()) scene_data().changed = true;
            return;
        }
        _video->picture = Picture(pixels);
        _video->size = size;
        redraw();
    });
}
Video::~Video() = default;
void Video::play(std::string_view path) { _video->feed.play(path); }
void Video::stop() {
    _video->feed.stop();
    if (!_video->picture) return;
    _video->picture = {};
    redraw();
}
void Video::set_paused(bool on) { _video->feed.set_paused(on); }
void Video::set_loop(bool on) { _video->feed.set_loop(on); }
void Video::set_bus(Bus& bus) { _video->feed.set_bus(bus); }
void Video::set_fit(Fit fit) {
    if (std::exchange(_video->fit, fit) != fit) redraw();
}
bool Video::playing() const { return _video->feed.playing(); }
void Video::draw(Canvas& c) { draw_fitted(c, _video->picture, size(), _video->fit); }
