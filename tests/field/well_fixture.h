// The own well in a window of 400 x 600 units, a pixel each, on a clock that the test moves.
#pragma once
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/compare.h"
#include "support/services.h"
#include "ui/field/board_view.h"
#include "ui/field/play_keys.h"
#include <gtest/gtest.h>

class WellTest : public testing::Test {
protected:
    WellTest() {
        scene.set_content_scale(1 / std::min(SIZE.x / 1280, SIZE.y / 860));
        add_well();
        screen.frame();
    }
    void add_well() {   // and plays on it
        well = &scene.root().add<BoardView>();
        keys.play_on(*well);
    }
    ~WellTest() override {
        scene.root().clear();
        screen.frame();
    }

    // The lowest rows: "." empty, "1" to "5" colours, letters specials as on the wire.
    void fill(const std::vector<std::string_view>& lowest, int garbage = 0) {
        Game->field = Game->garbage = {};
        size_t at = Game->field.size() - lowest.size() * BoardView::W;
        for (const std::string_view row : lowest)
            for (const char c : row) {
                Game->field[at] = uint8_t(c == '.'               ? 0
                                          : c >= '1' && c <= '5' ? c - '0'
                                                                 : Protocol::spec_to_num({&c, 1}));
                Game->garbage[at] = uint8_t(Game->field[at] ? garbage : 0);
                ++at;
            }
        Game->our_field_changed.emit();
    }
    void start_game() {   // an empty field; the first piece falls
        Game->start_local_game();
        while (!Game->active.type) screen.frame();
    }
    void put(int type, int col, int row = 1) { Game->active = {type, 0, col, row, {}}; }
    void frames(int count) {
        for (int i = 0; i < count; ++i) screen.frame();
    }
    void redraw(int times = 1) {
        while (times-- > 0) {
            well->redraw();
            screen.frame();
        }
    }
    std::string way() const { return well->prof()["fmode"].text(); }   // in which the field was painted last

    static constexpr Vec2 SIZE{400, 600};
    Headless screen{SIZE};
    GameServices services;
    PlayKeys keys;
    BoardView* well = nullptr;
};
