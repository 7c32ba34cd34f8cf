#include "ui/play/touch_controls.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/touch_bar.h"
#include "ui/play/touch_input.h"

// Only buttons keep a finger from the gestures.
static void let_through(Control& parts) {
    for (Control* part : parts.children()) {
        if (dynamic_cast<Button*>(part)) continue;
        part->set_pointer(Pointer::ignore);
        let_through(*part);
    }
}

void add_touch_controls(GameView& view, IngameChat& chat) {
    Control& area = *view.play_area;
    const auto on_screen = [&area](Vec2 at) { return area.rect_in(scene.root()).at() + at; };
    auto& input = area.attach<TouchInput>(
        TouchInput::Table{.cell = [&board = *view.board_view] { return board.visible() ? board.grid.cell : 0; },
            .well =
                [&area, &board = *view.board_view] {
                    return board.board_rect_global().moved(area.rect_in(scene.root()).at() * -1);
                },
            .seat_at = [&others = *view.opponents, on_screen](Vec2 at) { return others.slot_at_global(on_screen(at)); },
            .suggestion_at = [&board = *view.board_view, on_screen](
                                 Vec2 at) { return board.assist_at_global(on_screen(at)); },
            .open_wheel = [&chat] { chat.open_wheel(); },
            .close_wheel = [&chat] { chat.close_wheel(); },
            .hide_wheel = [&chat] { chat.force_hide_wheel(); },
            .tap_name = [&others = *view.opponents, on_screen](
                            Vec2 at) { return others.press_title_at_global(on_screen(at)); }});

    let_through(area);
    area.set_pointer(Pointer::stop);
    area.input.connect(&area, [&view, &input, &board = *view.board_view, on_screen](Event& e) {
        if (!e.touch()) return;
        if (e.kind == Event::press && board.press_title_at_global(on_screen(e.at))) e.used = true;
        else input.handle(e);
        if (e.kind == Event::release && input.moved()) view.count_swipe();
    });
    each_frame(&area, [&input](float seconds) { input.step(seconds); });
    view.touch_foot->add<TouchBar>().place(Align::fill, Align::end);
}
