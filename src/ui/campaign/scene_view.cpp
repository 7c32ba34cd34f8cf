#include "ui/campaign/scene_view.h"
#include "game/episode.h"
#include "platform/controls/controls.h"
#include "ui/play/game_view.h"

SceneView::SceneView(const EpisodeScene& scene, const GameView& game) : _s(scene), _game(game) {
    set_pointer(Pointer::ignore);
    _world = &add<Drawing>([this](Canvas& c) { _draw_world(c); });
    _world->set_clip(true);
    _over = &add<Drawing>([this](Canvas& c) { _draw_over(c); });
    for (Control* const part : {_world, _over}) part->set_pointer(Pointer::ignore);
    each_frame(this, [this](float) { _step(); });
    _step();
}

void SceneView::_step() {
    const Rect room{{}, _game.play_area->size()};
    if (_game.stage() != _panel || room != _room) {
        _panel = _game.stage();
        _room = room;
        _lay_out();
        set_rect(_room);
        _over->set_rect(_room);
        _world->set_rect(_stage);
        redraw();
    }
    _rules = _s.runner();
    _t = _s.time;
    _shift = Vec2{std::sin(71 * _t), std::cos(53 * _t)} * (6 * _s.shake);
    _world->redraw();
    _over->redraw();
}

void SceneView::draw(Canvas& c) {
    if (_panel.w > 60 && _panel.h > 60)
        c.box(_panel,
            {.fill = {0.05f, 0.07f, 0.16f, 0.94f}, .edge = Episode::SIGNAL.alpha(0.85f), .radius = 8, .border = 2});
}

void SceneView::_draw_world(Canvas& c) {
    if (_panel.w < 60 || _panel.h < 60) return;
    _bar = {};
    c.set_transform({.shift = _shift - _stage.at()});
    _draw_stage(c);
    _draw_weather_behind(c);
    _lit_by_lamps() ? _draw_lamps(c) : _draw_sonar(c);
    _draw_props_behind(c);
    _draw_cast(c);
    _draw_props_before(c);
    _draw_weather_before(c);
    _draw_shots(c);
    _draw_torpedoes(c);
    _draw_rockets(c);
    _draw_bursts(c);
}

void SceneView::_draw_over(Canvas& c) {
    if (_panel.w < 60 || _panel.h < 60) return;
    _draw_lights(c);
    _draw_header(c);
    _draw_footer(c);
    _draw_banner(c);
    _draw_bolts(c);
    _draw_well_marks(c);
    _draw_trick(c);
    _draw_bubble(c);
    c.set_transform({.shift = _shift});
    _draw_callouts(c);
    c.set_transform({});
}
