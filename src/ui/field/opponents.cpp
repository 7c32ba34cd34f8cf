#include "ui/field/opponents.h"

Opponents::Opponents() = default;
Opponents::~Opponents() = default;

int Opponents::slot_at_global(Vec2) const { return 0; }
Vec2 Opponents::slot_center_global(int) const { return rect_in(scene.root()).center(); }
Rect Opponents::slot_rect_local(int) const { return {}; }
Rect Opponents::slot_area_local(int) const { return {}; }
float Opponents::grid_need_w(float) const { return -1; }
Opponents::Gap Opponents::versus_spectator_band() const { return {}; }
float Opponents::versus_field_left() const { return 0; }
float Opponents::versus_field_outer_left() const { return 0; }
void Opponents::flash_slot(int) {}
void Opponents::play_ko(int, KoFinisher::State) {}
void Opponents::raid_boss_hit(int, const std::string&) {}
void Opponents::raid_boss_shake(float) {}
void Opponents::set_story_god(Picture, Picture, Color) {}
void Opponents::clear_story_god() {}
void Opponents::story_god_react() {}
void Opponents::story_god_rage() {}
void Opponents::draw(Canvas&) {}
