// A small well that plays one cosmetic option over and over: what pickers show beside a choice.
#pragma once
#include "platform/control.h"
#include "ui/field/board_view_styles.h"
#include <optional>

class CosmeticPreview : public Control {
public:
    static constexpr int VIS_ROWS = 8;

    CosmeticPreview();
    void configure(std::string category, std::string option);   // "clear_fx", "block_skin" ...; an empty option is "default"

protected:
    void draw(Canvas&) override;

private:
    void _step(float seconds);

    std::string _category, _option = "default";
    FieldGrid _grid;
    Particles _particles;
    float _cycle = 0;                              // seconds since this round of it began
    std::optional<ClearFx> _clear;
    std::optional<DropFx> _drop;
    std::optional<SettleFx> _settle;
};
