// What frames are drawn into: the screen's own picture, and Targets.
#pragma once
#include "platform/drawing/renderer.h"
#include "platform/drawing/texture.h"

class Surface {
public:
    Surface(int width, int height);
    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    void paint(const Composition&);   // all of it, on clear ground
    // Paints only what differs from the last call. Returns false when nothing does.
    bool update(const Composition&);
    void show_in_window(Vec2 pixels) const;
    Pixels read() const;
    const std::shared_ptr<Texture>& texture() const { return _texture; }
    int width() const { return _texture->width; }
    int height() const { return _texture->height; }

private:
    std::shared_ptr<Texture> _texture;
    GLuint _framebuffer = 0;
    std::unique_ptr<struct Traces> _last;
};
