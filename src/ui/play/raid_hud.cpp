#include "ui/play/raid_hud.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "game/special_codes.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/play/attack_log.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"

static constexpr Color RED{1, 0.33f, 0.44f}, EDGE{0.55f, 0.17f, 0.3f};

RaidHud::RaidHud(MainScreen& main) : _main(main) {
    Net->raid_state.connect(this, &RaidHud::_on_state);
    Net->raid_cast.connect(this, &RaidHud::_on_cast);
    Net->raid_over.connect(this, &RaidHud::_on_over);
    // The server sends these figures before or after the card shows
    Net->raid_stats.connect(this, [this](int killer, const std::map<int, RaidStats>& stats) {
        _raid.killer = killer;
        _raid.stats = stats;
        if (_table) _add_table(*_table);
    });
    Game->game_started.connect(this, &RaidHud::clear_outcome);
    Net->disconnected.connect(this, &RaidHud::clear_outcome);
    Net->channel_changed.connect(this, &RaidHud::clear_outcome);
}

std::string RaidHud::special_name(int code) {
    static constexpr const char* NAMES[] = {"ADD LINE", "CLEAR LINE", "NUKE", "RANDOM CLEAR", "SWITCH",
        "CLEAR SPECIALS", "GRAVITY", "QUAKE", "BLOCK BOMB", "ZEBRA", "LEFT GRAVITY", "PIECE CHANGE", "BLACKOUT",
        "CONCRETE", "SHIELD", "MUTATION"};
    return Special::is_block(code) ? NAMES[code - Special::ADD_LINE] : "SPECIAL";
}

// ---- The boss's panel ----

void RaidHud::build(Control& holder) {
    auto& panel = holder.add<Panel>(
        Box{.fill = {0.09f, 0.04f, 0.13f, 0.92f}, .edge = EDGE, .radius = 10, .border = 1, .inner = {12, 7, 12, 7}});
    _panel = panel;
    panel.set_margin({0, 0, 0, 8});
    auto& lines = panel.add<Column>(5);
    auto& head = lines.add<Row>();
    head.add<Label>("◎ RAID BOSS", Ink{.color = RED});
    head.add().expand();
    _parts.phase = &head.add<Label>("PHASE 1", Ink{.color = Palette->NEON_YELLOW});

    const auto add_bar = [&lines](Progress*& bar, Label*& text, Text words, float height, Color fill, Color ground,
                             Color ink) {
        auto& row = lines.add<Row>(8);
        bar = &row.add<Progress>();
        bar->set_look({.track = {.fill = ground, .radius = height / 2}, .fill = {.fill = fill, .radius = height / 2}});
        bar->set_min_size({0, height});
        bar->place(Align::fill, Align::center);
        bar->expand();
        text = &row.add<Label>(std::move(words), Ink{.color = ink});
        text->set_min_size({210, 0});
    };
    add_bar(_parts.hull, _parts.hull_text, "HULL", 14, {1, 0.35f, 0.25f}, {0.16f, 0.07f, 0.19f}, {1, 0.82f, 0.78f});
    add_bar(
        _parts.shield, _parts.shield_text, "SHIELDS", 8, Palette->NEON_CYAN, {0.14f, 0.09f, 0.25f}, Palette->NEON_CYAN);
    _parts.cast = &lines.add<Label>(Text(), Ink{.color = RED});
    _parts.cast->set_overflow(Overflow::cut);
    _parts.cast->set_min_size({0, 22});
    panel.set_visible(Net->raid_active);
    if (Net->raid_active) _on_state();
}

void RaidHud::_on_state() {
    if (!_panel) return;
    _panel->set_visible(Net->raid_active);
    const bool shielded = Net->raid_shields > 0;
    const float hull = float(Net->raid_hull) / float(std::max(1, Net->raid_hull_max));
    _parts.hull->set_part(hull);
    _parts.hull_text->set_text(shielded ? tr("⛨ HULL SHIELDED") : fmt("HULL %d%%", int(std::lround(100 * hull))));
    static constexpr const char* PHASES[] = {"PHASE 1 · ONLINE", "PHASE 2 · OVERCLOCKED", "PHASE 3 · MELTDOWN"};
    _parts.phase->set_text(std::string(PHASES[std::clamp(Net->raid_phase - 1, 0, 2)]));
    _parts.phase->set_ink({.color = Net->raid_phase >= 3 ? RED : Palette->NEON_YELLOW});
    _parts.shield->set_part(shielded ? float(Net->raid_shield_dmg) / float(std::max(1, Net->raid_shield_max)) : 1);
    _parts.shield_text->set_text(
        shielded ? tr("SHIELDS %d · %d/%d", Net->raid_shields, Net->raid_shield_dmg, Net->raid_shield_max)
                 : tr("SHIELDS DOWN — core exposed"));
    _set_glow(!shielded);

    const State now{Net->raid_hull, Net->raid_shields, Net->raid_shield_dmg};
    if (_raid.last.hull >= 0) _show_hit(now);
    _raid.last = now;
    _parts.hull->set_tint(shielded ? Color{0.55f, 0.55f, 0.6f} : Color());
}
void RaidHud::_show_hit(const State& now) {   // shields, or the hull: one change at a time
    Opponents& fields = *_main.game_view->opponents;
    const auto flash = [](Progress& bar) {
        animate(&bar, {350, [&bar](float k) { bar.set_own_tint({k, k, k}); }, Ease::quad_out, 1.6f, 1});
    };
    if (now.shields < _raid.last.shields) {
        fields.raid_boss_hit(0, "break");
        flash(*_parts.shield);
        if (now.shields == 0) Audio->play_sfx("hull_breach");
    } else if (now.shields > 0 && now.shield_damage > _raid.last.shield_damage) {
        fields.raid_boss_hit(now.shield_damage - _raid.last.shield_damage, "absorbed");
        flash(*_parts.shield);
    } else if (now.hull < _raid.last.hull) {
        fields.raid_boss_hit(_raid.last.hull - now.hull, "hull");
        flash(*_parts.hull);
    }
}

void RaidHud::_set_glow(bool on) {   // while the boss's core lies open
    if (!_panel || on == _glow.running()) return;
    const auto show = [panel = _panel](Color edge, float glow) {
        if (!panel) return;
        Box box = panel->box();
        box.edge = edge;
        box.glow = Color{1, 0.42f, 0.3f, 0.5f};
        box.glow_size = glow;
        panel->set_box(box);
    };
    _glow.stop();
    if (!on) return show(EDGE, 0);
    const auto move = [show](float part) { show(Color{1, 0.66f, 0.26f, 0.45f}.mix({1, 0.32f, 0.28f}, part), 12); };
    _glow = animate(this, {{700, move, Ease::sine, 0, 1}, {700, move, Ease::sine, 1, 0}}, 0);
}

void RaidHud::_on_cast(int target, int code, int ms) {
    if (!_panel) return;
    if (target == 0) _main.game_view->opponents->raid_boss_shake(3);
    const std::string who = target == 0                   ? "THE SQUAD"
                          : target == Net->our_slot       ? "you"
                          : Net->players.contains(target) ? seat_name(target)
                                                          : fmt("#%d", target);
    _parts.cast->set_text(tr("⚠ INCOMING: %s → %s", special_name(code), who));
    _raid.cast_over = after_ms(this, std::clamp(ms, 0, 60'000) + 500, [this] {
        if (_panel) _parts.cast->set_text(Text());
    });
}

// ---- Down, while the others fight on ----

void RaidHud::go_down() {
    BoardView* const well = _main.game_view->board_view;
    if (_veil || !well) return;
    auto& veil = well->add<Panel>(Box{.fill = {0.02f, 0.01f, 0.05f, 0.5f}});
    _veil = veil;
    veil.set_pointer(Pointer::ignore);
    auto& text = veil.add<Label>("☠ You're DOWN\nspectating the raid",
        Ink{.size = 20, .color = Color{1, 0.6f, 0.64f}, .outline = 5, .outline_color = {0, 0, 0, 0.9f}});
    text.set_align(Align::center);
    text.set_overflow(Overflow::wrap);
    each_frame(&veil, [&veil, well](float) {
        veil.set_rect(well->board_rect_global().moved(Vec2() - well->rect_in(scene.root()).at()));
    });
    _raid.watch_others = after_ms(this, WATCH_OTHERS_MS, [this] {
        if (_veil && _main.game_view->showing()) _main.game_view->show_only_others(true);
    });
}
void RaidHud::_stand_up() {
    _raid.watch_others.stop();
    if (!_veil) return;
    _veil->remove();
    _main.game_view->show_only_others(false);
}

// ---- The end ----

void RaidHud::_on_over(bool won) {
    last_result = won ? 1 : -1;
    Audio->play_sfx(won ? "raid_win" : "raid_fail");
    _raid.last = {};
    _set_glow(false);
    if (_panel) _panel->set_visible(false);
    if (_main.game_view->showing() && !Game->autopilot.demo) show_outcome();
}

void RaidHud::show_outcome() {
    const bool won = last_result > 0;
    _stand_up();
    _main.game_over->show_overlay(won);
    Control* const notes = _main.game_over->notes();
    if (!notes) return;
    const std::string picture = won ? "assets/raid/raid_won.png" : "assets/raid/raid_failed.png";
    if (file_exists(picture)) {
        _add_overseer(*notes);
        auto& splash = notes->add<PictureBox>(load_soon(picture));
        const float width = std::min(460.f, scene.size().x - 80);
        splash.set_min_size({width, width * 520 / 1080});
        const auto shine = [&splash](float k) { splash.set_tint({k, k, k}); };
        if (effects().ambience > 0)
            animate(&splash, {{1150, shine, Ease::sine, 1.18f, 0.72f}, {1150, shine, Ease::sine, 0.72f, 1.18f}}, 0);
    } else
        add_wrapped(*notes, won ? Text("◎ RAID\nCLEARED") : Text("☠ RAID\nFAILED"),
            {.size = 30, .color = won ? Color{0.34f, 1, 0.63f} : RED})
            .set_align(Align::center);
    _table = notes->add<Column>(6);
    _add_table(*_table);
}
void RaidHud::_add_overseer(Control& notes) {   // a picture behind all that the end shows
    Control* all = &notes;
    while (all->parent() && all->parent() != _main.game_view->panel()) all = all->parent();
    auto& overseer = all->add<PictureBox>(
        load_soon(last_result > 0 ? "assets/raid/overseer_won.png" : "assets/raid/overseer_failed.png"), Fit::cover);
    overseer.set_tint({1, 1, 1, 0.7f});
    overseer.set_level(-1);
}

void RaidHud::_add_table(Control& to) {   // who did most stands first
    to.clear();
    if (_raid.stats.empty()) return;
    std::vector<std::pair<int, RaidStats>> squad(_raid.stats.begin(), _raid.stats.end());
    std::stable_sort(squad.begin(), squad.end(), [](auto& a, auto& b) { return a.second.dmg > b.second.dmg; });

    to.add<Label>("SQUAD DAMAGE", Ink{.size = phone_or(22, 18), .color = Palette->NEON_YELLOW})
        .set_align(Align::center);
    auto& grid = to.add<Grid>(3, Vec2{20, 3});
    const auto add_cell = [&grid](const std::string& text, Color color, Align align, float width) {
        auto& cell = grid.add<Label>(text, Ink{.size = phone_or(20, 16), .color = color});
        cell.set_align(align);
        cell.set_min_size({width, 0});
        if (width > 0) return;
        cell.set_overflow(Overflow::cut);
        cell.expand();
    };
    const auto add_row = [&](const std::string& name, const std::string& damage, const std::string& end, Color first,
                             Color second, Color third) {
        add_cell(name, first, Align::start, 0);
        add_cell(damage, second, Align::end, 78);
        add_cell(end, third, Align::center, 74);
    };
    constexpr Color HEAD{0.62f, 0.69f, 0.75f};
    add_row("PLAYER", "DMG", "", HEAD, HEAD, HEAD);
    int place = 0;
    for (const auto& [seat, stats] : squad) {
        const bool killed = seat > 0 && seat == _raid.killer;
        const std::string name = fmt("%d. %s%s", ++place, seat_name(seat), seat == Net->our_slot ? " (you)" : "");
        add_row(name, std::to_string(stats.dmg),
            killed       ? "☠ KILL"
            : stats.down ? "✖ DOWN"
                         : "",
            place == 1 ? Color{0.36f, 1, 0.62f} : Color(), Palette->NEON_CYAN,
            killed ? Color{1, 0.3f, 0.34f} : Color{0.78f, 0.58f, 0.86f});
    }
}

void RaidHud::clear_outcome() {
    _stand_up();
    last_result = 0;
    _raid = {};
    _set_glow(false);
    if (!_panel) return;
    _parts.cast->set_text(Text());
    _panel->set_visible(Net->raid_active);
}
