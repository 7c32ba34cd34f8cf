#include "ui/field/board_view_styles.h"

void draw_sunken_frame(Canvas&, Rect, float) {}
void draw_neon_frame(Canvas&, Rect, Color) {}
void draw_cos_frame(Canvas&, Rect, std::string_view) {}
Vec2 perimeter_point(Rect r, float) { return r.at(); }
void draw_ghost(Canvas&, const FieldGrid&, int, int, int, float, std::string_view) {}
void draw_raycast(Canvas&, const FieldGrid&, const std::vector<RayCell>&, int, int, Color, float) {}
Color ghost_tint(Color piece) { return piece; }
