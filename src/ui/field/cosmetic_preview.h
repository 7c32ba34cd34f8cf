// A small well that plays one cosmetic option over and over. Pickers show it beside a choice.
#pragma once
#include "platform/controls/control.h"
#include "ui/field/board_view_styles.h"
#include <optional>

class CosmeticPreview : public Control {
public:
    static constexpr int VIS_ROWS = 8;

    CosmeticPreview();
    // "clear_fx", "block_skin" ...; an empty option is "default"
    void configure(std::string category, std::string option);

protected:
    void draw(Canvas&) override;

private:
    struct Demo {
        std::string_view category;
        float loop;   // length in seconds; 0: the look never changes
        void (CosmeticPreview::*begin)();
        void (CosmeticPreview::*draw)(Canvas&);
    };
    static const Demo DEMOS[];

    void _step(float seconds);
    void _restart();
    void _lay_out();
    void _begin_clear(), _begin_drop(), _begin_lock(), _begin_flourish();
    void _draw_skin(Canvas&), _draw_frame(Canvas&), _draw_clear(Canvas&), _draw_drop(Canvas&), _draw_lock(Canvas&),
        _draw_ghost(Canvas&), _draw_spawn(Canvas&), _draw_flourish(Canvas&), _draw_death_field(Canvas&);
    void _draw_stack(Canvas&, int rows) const;
    Rect _well() const { return _grid.cells(1, 1, FieldGrid::W, VIS_ROWS); }

    const Demo* _demo = nullptr;
    std::string _option = "default";
    FieldGrid _grid;
    Particles _particles;
    float _cycle = 0;   // seconds since the present loop began
    std::optional<ClearFx> _clear;
    std::optional<DropFx> _drop;
    std::optional<SettleFx> _settle;
};
