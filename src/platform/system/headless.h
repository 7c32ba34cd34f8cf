// The whole program without display and sound: for tests, demonstrations and benchmarks.
#pragma once
#include "base/frame_loop.h"
#include "platform/controls/control.h"
#include "platform/system/system.h"

class Headless : public FakeTime {
public:
    explicit Headless(Vec2 size = {1280, 860});
    ~Headless() override;
    void frame() override;
    void send(Event);   // with the next frame
    void press(Key);    // down and up
    void hold(Key);
    void release(Key);
    void press(std::string_view action);
    void click(Vec2 at);
    void click(const Control&);
    void drag(Vec2 from, Vec2 to);
    void type(std::string_view text);
    Pixels picture() const;   // of the last frame
    void resize(Vec2 pixels);
    // What is_phone() answers; set before screens are built
    void set_phone(bool);
    void set_pad(bool connected);
    void set_keyboard_height(float pixels);
    // Every frame, as windows do; at first only picture() paints, as that takes long
    void set_painting(bool on) { _paints = on; }

private:
    std::vector<Event> _events;
    bool _paints = false;
    Pretended _pretended;   // as it was before
};
