#include "platform/drawing/surface.h"
#include <algorithm>

struct TargetData {
    float asked_density = 0, density = 1;
    Vec2 size{};
    std::unique_ptr<Surface> surface;
    Picture picture;

    void paint(Vec2 new_size, const Composition& what) {
        const auto pixels = [this](
                                float length) { return std::clamp(int(std::ceil(length * density - 0.01f)), 1, 4096); };
        const int w = pixels(new_size.x), h = pixels(new_size.y);
        if (!surface || surface->width() != w || surface->height() != h) {
            surface = std::make_unique<Surface>(w, h);
            picture = Picture(surface->texture());
        }
        // The size of whole pixels, so that the picture is drawn pixel for pixel
        size = {float(w) / density, float(h) / density};
        surface->paint(what);
    }
    void choose_density() { density = asked_density > 0 ? asked_density : std::max(0.01f, scene.density()); }
};
Target::Target(float density) : _data(std::make_shared<TargetData>()) { _data->asked_density = density; }
void Target::paint(Vec2 size, const std::function<void(Canvas&)>& draw) {
    _data->choose_density();
    Recording recording;
    recording.record(size, _data->density, {}, draw);
    Composition all;
    Layer layer;
    layer.recording = &recording;
    layer.place = Matrix::scaled(_data->density);
    layer.size = size;
    all.layers.push_back(layer);
    _data->paint(size, all);
}
void Target::paint(Vec2 size, Control& tree) {
    _data->choose_density();
    Composition all;
    scene_list_tree(tree, size, _data->density, all);
    _data->paint(size, all);
}
const Picture& Target::picture() const { return _data->picture; }
Vec2 Target::size() const { return _data->size; }
Pixels Target::pixels() const { return _data->surface ? _data->surface->read() : Pixels(); }
