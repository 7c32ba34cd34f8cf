// Draws a running mission: the stage beside the player's well, with squad and enemies, and whatever flies from there
// to the wells. The view covers the play area and lets every finger through. It only reads the scene and the runner, so
// the same state gives the same picture at any size, and a new view goes on where the old one was.
//
// scene_view.cpp     the order of all layers
// scene_places.cpp   where everybody stands, and where shots leave and land
// scene_stage.cpp    painting, weather, the net that listens
// scene_cast.cpp     figures, their health, vehicles
// scene_props.cpp    boats, mines, charges, ice
// scene_effects.cpp  shots, bursts, callouts
// scene_wells.cpp    what reaches the player's well
// scene_texts.cpp    objectives and clock, the squad's faces, radio and banner
#pragma once
#include "platform/controls/control.h"
#include "ui/campaign/episode_scene.h"

class GameView;

class SceneView : public Control {
public:
    SceneView(const EpisodeScene&, const GameView&);

protected:
    void draw(Canvas&) override;

private:
    void _step();
    void _draw_world(Canvas&), _draw_over(Canvas&);

    const EpisodeScene& _s;
    const GameView& _game;
    Control *_world, *_over;          // the stage, cut off at its edges; texts, and what flies to the wells
    std::shared_ptr<Runner> _rules;   // of the mission in this drawing; null before it and after it
    float _t = 0;                     // the scene's time
    Vec2 _shift;                      // how far the shaken layers are moved

    // ---- scene_places.cpp
    struct Stand {
        Vec2 feet;
        float scale = 1;
    };
    void _lay_out();
    Rect _region() const;   // the part of the painting that the stage shows
    Vec2 _on_painting(Vec2 part) const;
    float _ground() const;
    Stand _stand(const SceneActor&, int key) const, _member_stand(const SceneActor&) const,
        _enemy_stand(const SceneActor&) const;
    Vec2 _front_feet() const;
    Rect _figure(const SceneActor&, const Stand&) const;   // of the sprite's whole cell
    Vec2 _find(const ScenePoint&) const;
    Rect _patrol_boat() const;   // of the squad's boat as painted; empty without its picture
    Vec2 _bow() const, _lamp(int which) const;
    Vec2 _courier() const, _charge_slot(int) const, _mine_place(const EpisodeScene::Mine&) const;
    Vec2 _rocket_place(const EpisodeScene::Rocket&, float ahead = 0) const;   // ahead: by a part of its way
    float _courier_scale() const;
    bool _lit_by_lamps() const { return _s.mission["net"].text() == "searchlight"; }

    Picture _painting;
    Rect _room, _panel, _stage;   // the play area, the mission's panel in it, the picture in that
    float _h = 120;               // height of a character
    float _k = 1;                 // size of texts, 1 in a small window
    bool _tight = false;          // the panel is small: texts lie over the picture
    bool _narrow = false;         // the faces leave little room: what a Quad does stands below them

    // ---- scene_stage.cpp
    void _draw_stage(Canvas&) const, _draw_weather_behind(Canvas&) const, _draw_weather_before(Canvas&) const,
        _draw_sonar(Canvas&) const, _draw_lamps(Canvas&) const;
    void _draw_lightning(Canvas&) const, _draw_heard(Canvas&) const;
    float _flash() const;   // brightness of a lightning, 0 to 1
    bool _pings() const { return _rules && !_rules->done && _rules->pinging(); }
    bool _ping_comes() const { return _rules && !_rules->done && _s.warned > 0; }

    // ---- scene_cast.cpp
    struct Shown {
        const SceneActor* who;
        int key;
        Stand at;
        float alpha = 1;
    };
    std::vector<Shown> _cast() const;   // from the back to the front
    void _draw_cast(Canvas&), _draw_shadow(Canvas&, const Shown&) const, _draw_figure(Canvas&, const Shown&),
        _draw_health(Canvas&, const Shown&) const, _draw_aim(Canvas&, const Shown&) const, _draw_reticle(Canvas&) const,
        _draw_villain_bar(Canvas&, float x, float top), _draw_point_sign(Canvas&) const;
    void _draw_ship(Canvas&);
    bool _rides() const;
    // 0 to 1 from the first sign to the shot; -1 for an enemy who doesn't aim
    float _aimed(const MissionEnemy&) const;
    const SceneActor* _villain() const { return _s.actor(EpisodeScene::ENEMY); }

    void _load_ship();

    Picture _ship_art, _wreck_art;   // a villain's vehicle, whole and hurt
    Rect _ship;                      // where the vehicle was drawn last
    std::array<Vec2, 2> _guns{};     // where its guns were drawn last
    Rect _bar;                       // where the villain's name and health were drawn last; empty without a villain

    // ---- scene_props.cpp
    void _draw_props_behind(Canvas&), _draw_props_before(Canvas&) const;
    void _draw_water(Canvas&) const, _draw_courier(Canvas&) const, _draw_mine(Canvas&, Vec2, float radius) const,
        _draw_boat(Canvas&) const, _draw_charges(Canvas&) const, _draw_ice(Canvas&) const;

    // ---- scene_effects.cpp
    void _draw_shots(Canvas&) const, _draw_bursts(Canvas&) const, _draw_rockets(Canvas&) const,
        _draw_torpedoes(Canvas&) const, _draw_callouts(Canvas&) const;

    // ---- scene_wells.cpp
    Rect _well() const, _piece() const;   // cells of the player's well; the falling piece, empty without one
    void _mark_listening(Canvas&, Rect well) const, _mark_mine(Canvas&, Rect well) const,
        _mark_dark(Canvas&, Rect well) const, _mark_mirror(Canvas&, Rect well) const,
        _mark_wind(Canvas&, Rect well) const, _mark_lock(Canvas&, Rect well) const, _mark_preview(Canvas&) const;
    void _draw_lights(Canvas&) const, _draw_bolts(Canvas&) const, _draw_well_marks(Canvas&) const;

    // ---- scene_texts.cpp
    struct Plate {
        std::string text;
        Color color;
        float size = 14;
        float fill = -1;
        bool cross = false;
        std::string key{};
    };
    static constexpr float FACES_APART = 6;
    float _fs(float base) const { return std::round(base * _k); }
    // Height of the faces below the stage
    float _foot() const { return std::min(_fs(13) * 4.9f, 0.165f * _panel.w); }
    float _face_side() const { return _tight ? _fs(30) : _foot(); }
    bool _shows_faces() const { return !_tight || _panel.w >= 460; }   // else the figures on the stage are enough
    // Width of the squad's faces with the gap behind them
    float _faces_width() const { return _shows_faces() ? float(_s.squad.size()) * (_face_side() + FACES_APART) : 0; }
    float _plate_width(const Plate&) const, _draw_plate(Canvas&, Vec2 baseline, const Plate&) const;
    void _draw_header(Canvas&), _draw_footer(Canvas&) const, _draw_point(Canvas&, Vec2 at) const,
        _draw_face(Canvas&, const std::string& who, Rect) const, _draw_bubble(Canvas&) const,
        _draw_banner(Canvas&) const, _draw_trick(Canvas&) const;
    float _enemies_left() const;
    float _words_end = 0;   // lower edge of the hints over the picture, as last drawn: speeches stand below
    // Draws the shields of a line that is held, and gives their width
    float _draw_line(Canvas&, Vec2 end, float size) const;
    // Lower edge of the numbers in a small panel, where they lie over the picture
    float _numbers_end() const { return _panel.y + _fs(20) + 8; }
    std::vector<std::string> _numbers() const;   // how the mission stands; the objective first
    // brief: the words for a narrow room
    struct Hint {
        std::string text{}, brief{};
        Color color{};
    };
    Hint _warning() const, _advice() const, _team_up() const;
    void _draw_hint(Canvas&, Vec2 baseline, const Hint&, float size, float room) const;
    Plate _kits(float size) const;
    bool _may_swap() const;   // true while another member stands
};

void mirrored_picture(Canvas&, const Picture&, Rect, Color tint = {});
