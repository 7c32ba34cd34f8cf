#include "ui/frame/toasts.h"
#include "base/clock.h"
#include "base/utf8.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "net/net.h"
#include "net/protocol_chat.h"
#include "platform/controls/unseen.h"
#include "platform/system/system.h"
#include "ui/fight/versus_hud.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/play/game_view.h"
#include "ui/play/hud.h"
#include "ui/play/ingame_chat.h"
#include "ui/records/records.h"
#include "ui/records/replays.h"
#include "ui/shell/shell.h"

static constexpr Color GOLD{1, 0.85f, 0.27f}, RED{1, 0.3f, 0.34f}, INK{0.94f, 0.94f, 1};
static constexpr float TOP = 24, GAP = 8;

// Shortens texts of servers and sites, which may have any length
static std::string brief(std::string_view text) { return shortened(trim(plain_text(text)), 300); }

// Toasts stand below each other, the oldest at the top. Their place depends on the screen: at the upper right, in the
// arcade shell at the lower right, in a round beside the next pieces. They don't cover buttons; during play, only the
// button that leaves the round counts. A new toast appears at its place, and the others glide aside.
class ToastStack : public Control {
public:
    explicit ToastStack(MainScreen& main) : _main(main) {
        main.screens->switched.connect(this, [this] { queue_layout(); });
        each_frame(this, [this](float) {   // a screen may place its buttons after the toast has come
            if (child_count() > 0
                && (_taken() != _left || _main.shell->foot() != _foot || _low() != _was_low || _in_the_way()))
                queue_layout();
        });
        set_pointer(Pointer::ignore);
        set_level(Layer::TOASTS);
    }

protected:
    void arrange() override {
        const bool low = _was_low = _low();
        _left = _taken();
        _foot = _main.shell->foot();
        float y = low ? size().y - _foot - _height() : TOP + _main.records->replays->bar_height();
        const std::vector<Rect> kept_clear = _kept_clear();
        for (Control* toast : children()) {
            if (toast->name == "ring") continue;
            const float width = std::min(toast->min_width(), size().x - 32), height = toast->min_height(width);
            const float right = size().x - width - 16, x = _main.game_view->showing()
                                                             ? std::max((size().x - width) / 2, std::min(_left, right))
                                                             : right;
            const Vec2 at = _clear_of(kept_clear, {x, y, width, height});
            y = at.y;
            const Rect now{std::round(at.x), y, width, height}, before = toast->rect();
            if (before.h > 0 && std::abs(before.y - y) > 0.5f) {
                toast->set_shift({0, before.y - y});
                toast->shift_to({}, 160, Ease::quad_out);
            }
            toast->set_rect(now);
            y += height + GAP;
        }
    }

private:
    // True: toasts stand at the lower edge, as over the arcade shell. On a phone that lies flat they don't while a
    // dialog is open, which has its buttons there.
    bool _low() const { return _main.shell->showing() && !(phone_lies_flat() && _main.popups->any_open()); }
    float _height() const {
        float all = GAP;
        for (Control* toast : children())
            if (toast->name != "ring") all += toast->min_height(std::min(toast->min_width(), size().x - 32)) + GAP;
        return all;
    }
    // The width that the next pieces take at the left edge, also after the round. An upright panel must not be covered;
    // a panel that lies flat has the next pieces on its left, so toasts may cover its right end.
    float _taken() const {
        const Hud* const hud = _main.game_view->hud;
        const Rect place = hud && hud->shown() ? hud->rect_in(*this) : Rect();
        return place.h > place.w ? place.right() + GAP : place.w > 0 ? size().x : 0;
    }

    // Places that toasts must not cover. In a round: the button that leaves it. Without a round, or for players who are
    // out: all buttons, captions, and the fighters on their stage, but no large button, of which enough stays free. In
    // the arcade shell: the one button that the page names, since the pages are full of buttons and scroll anyway.
    std::vector<Rect> _kept_clear() const {
        constexpr float LARGE = 72;
        std::vector<Rect> all;
        const GameView& game = *_main.game_view;
        if (_low()) {
            const Control* const button = _main.shell->kept_clear();
            if (button && button->shown()) all.push_back(button->rect_in(*this));
            return all;
        }
        if (Game->in_game && !Game->dead) {   // while playing, the player only needs the button that leaves the round
            if (const Control* out = game.way_out(); out && out->shown()) all.push_back(out->rect_in(*this));
            return all;
        }
        if (game.fight && game.fight->shown()) all.push_back(game.fight->rect_in(*this));
        Control* const open = _main.shell->showing() ? _main.popups->top() : scene.modal();
        (open ? *open : scene.root()).walk([&](Control& control) {
            if (!control.visible() || &control == this) return false;
            const bool covered_whole =
                control.name == "caption" || (dynamic_cast<Button*>(&control) && control.size().y < LARGE);
            if (covered_whole) all.push_back(control.rect_in(*this));
            return !covered_whole;
        });
        return all;
    }
    // Moves a toast until it covers none of these places: downward, or to the left if toasts stand at the lower edge.
    // If there is no room, the toast stays where it is.
    Vec2 _clear_of(const std::vector<Rect>& kept_clear, Rect toast) const {
        const Vec2 before = toast.at();
        const bool aside = _low();
        const auto covered = [&] {
            return std::find_if(
                kept_clear.begin(), kept_clear.end(), [&toast](const Rect& one) { return one.meets(toast); });
        };
        for (auto at = covered(); at != kept_clear.end(); at = covered())
            if (aside) toast.x = at->x - GAP - toast.w;
            else toast.y = at->bottom() + GAP;
        return toast.x >= 0 && toast.bottom() < size().y ? toast.at() : before;
    }
    bool _in_the_way() const {   // true: a button that appeared after a toast now lies under it
        const std::vector<Rect> kept_clear = _kept_clear();
        const auto toasts = children();
        return std::any_of(toasts.begin(), toasts.end(), [&](const Control* toast) {
            return toast->name != "ring" && _clear_of(kept_clear, toast->rect()) != toast->rect().at();
        });
    }

    MainScreen& _main;
    float _left = 0, _foot = 0;
    bool _was_low = false;
};

Toasts::Toasts(MainScreen& main) : _main(main) {
    Net->raid_news.connect(this, &Toasts::raid_result);
    Net->raid_fell.connect(this, [this](const std::string& nick) { raid_fallen(nick); });
    Game->game_started.connect(this, [this] { _hide(ritual); });   // this toast would cover the next pieces
    main.screens->switched.connect(this, [this] {
        if (_main.screens->shows_room()) hide_gmsg();   // the messages belong to the game, which is hidden now
    });
    url_not_opened.connect(this, [this] { status(tr("This page can't be opened.")); });
}

Panel& Toasts::_show(Kind kind, const Style& style, const Markup& text, Action<> pressed) {
    if (!_layer) _layer = _main.add<ToastStack>(_main);
    const bool stood_there = bool(_panels[kind]);
    if (!stood_there) _panels[kind] = _layer->add<Panel>();
    Panel& panel = *_panels[kind];
    panel.clear();
    const bool light = classic_chrome();
    panel.set_box(light ? Box{.fill = {1, 1, 0.94f},
                              .edge = legible(style.edge, Palette->BG_PANEL, 3),
                              .glow = {0, 0, 0, 0.25f},
                              .radius = 4,
                              .border = style.border,
                              .inner = 12,
                              .glow_size = 5}
                        : Box{.fill = style.fill,
                              .edge = style.edge,
                              .glow = style.edge.alpha(0.35f),
                              .radius = 12,
                              .border = style.border,
                              .inner = 12,
                              .glow_size = style.glow});
    auto& body = panel.add<RichText>(LanguageStore::wrap_emoji(on_theme(text)));
    const auto fit = [this, &body, style, light] {   // phones have larger texts, but not over the arcade shell
        const float size = is_phone() && !_main.shell->showing() ? style.phone_size : style.size,
                    part = is_phone() ? size / style.phone_size : 1, room = scene.size().x - 48;
        body.set_ink({.size = size, .color = light ? Palette->TEXT_BRIGHT : INK, .font = I18n->shell_font()});
        body.set_overflow(Overflow::grow);
        body.set_min_size({});
        // The toast has one line if its text fits into it
        body.set_min_size({std::ceil(std::clamp(body.min_width(), std::min(part * style.least, room),
                               std::min(part * style.most, room))),
            0});
        body.set_overflow(Overflow::wrap);
    };
    fit();
    _main.screens->switched.connect(&body, fit);   // a toast of the round may still be open over its result
    panel.set_pointer(Pointer::ignore);
    const auto hear_presses = [this, &panel, kind, pressed] {
        panel.set_pointer(Pointer::stop);
        panel.set_cursor(Cursor::hand);
        auto& catcher = panel.add<Button>();   // takes a press anywhere on the toast
        catcher.set_look({});
        catcher.set_focus_mode(Focus::none);
        catcher.pressed.connect(this, [this, kind, pressed] {
            _hide(kind);
            pressed();
        });
    };
    // The first presses are still meant for the controls under a new toast, so they go through it
    if (pressed && stood_there) hear_presses();
    else if (pressed) after_ms(&body, UNSEEN_MS, hear_presses);
    panel.fade_to(1, 0);
    _ends[kind] = after_ms(this, style.ms, [this, kind] { _fade(kind); });
    return panel;
}
// It still hears presses meanwhile: one that was on its way means the toast, and not what lies beneath.
void Toasts::_fade(Kind kind) {
    constexpr int FADES_MS = 400;
    if (_panels[kind]) _panels[kind]->fade_to(0, FADES_MS);
    _ends[kind] = after_ms(this, FADES_MS, [this, kind] { _hide(kind); });
}
void Toasts::_hide(Kind kind) {
    _ends[kind].stop();
    if (_panels[kind]) _panels[kind]->remove();
}
void Toasts::_pop(Panel& panel, float from, float over) {
    if (effects().ambience == 0) return;
    const auto scale = [&panel](float s) { panel.set_scale({s, s}); };
    scale(from);
    animate(&panel, {{180, scale, Ease::back_out, from, over}, {120, scale, Ease::quad_out, over, 1}});
}
void Toasts::_shockwave(Vec2 center, Color color) {
    auto& ring = _layer->add<Panel>(Box{.edge = color, .radius = 70, .border = 3});
    ring.name = "ring";
    ring.set_pointer(Pointer::ignore);
    ring.set_rect({center.x - 70, center.y - 70, 140, 140});
    ring.scale_to({2.6f, 2.6f}, 500, Ease::quad_out);
    ring.fade_to(0, 500);
    after_ms(&ring, 500, [&ring] { ring.remove(); });
}

// ---- Notices ----

void Toasts::show_toast(const Markup& body, Color accent, bool impact) {
    Panel& panel =
        _show(general, {{0.06f, 0.06f, 0.1f, 0.97f}, accent, 1, 14, 18, 22, 0, is_phone() ? 420.f : 320.f, 4500}, body);
    _pop(panel, 0.62f, 1.08f);
    if (impact && effects().ambience > 0)
        later(&panel, [this, &panel, accent] { _shockwave(panel.rect().center(), accent); });
}
void Toasts::status(const std::string& text) { show_toast(rich("%s", brief(text)), Palette->TEXT_DIM); }
void Toasts::end_status(const std::string& text) {
    const auto* const body = _panels[general] ? dynamic_cast<RichText*>(&_panels[general]->child(0)) : nullptr;
    if (body && body->text() == brief(text)) _hide(general);
}
void Toasts::notice(
    const std::string& glyph, const std::string& text, Color accent, const std::string& kind, const Map& data) {
    const std::string said = brief(text);
    if (said.empty()) return;
    _inbox_add({glyph, said, 0, kind, data});
    show_toast(rich("%s  [b]%s[/b]", glyph, said), accent);
}
void Toasts::achievement(const std::string& glyph, const std::string& title, const std::string& kind, const Map& data) {
    _inbox_add({glyph, kind == "achv" ? tr("Achievement unlocked: %s", title) : title, 0, kind, data});
    show_toast(rich("[b][color=#ffd945]🏆 Achievement unlocked[/color][/b]\n%s  [b]%s[/b]", glyph, title), GOLD, true);
}

void Toasts::_inbox_add(Notice notice) {
    notice.text = brief(notice.text);
    if (notice.text.empty()) return;
    notice.t = unix_time();
    const auto known = std::find_if(
        inbox.begin(), inbox.end(), [&](const Notice& n) { return n.glyph == notice.glyph && n.text == notice.text; });
    if (known != inbox.end()) {
        known->t = notice.t;
        std::rotate(inbox.begin(), known, known + 1);
    } else {
        inbox.insert(inbox.begin(), std::move(notice));
        if (inbox.size() > INBOX_MAX) inbox.pop_back();
        inbox_unread = std::min(inbox_unread + 1, int(INBOX_MAX));
    }
    inbox_changed.emit();
}
void Toasts::inbox_read() {
    inbox_unread = 0;
    inbox_changed.emit();
}
void Toasts::clear_inbox() {
    inbox.clear();
    inbox_read();
}

// ---- Toasts for single occasions ----

void Toasts::gmsg(const Markup& body) {
    _show(game, {{0.05f, 0.09f, 0.14f, 0.82f}, Palette->NEON_CYAN, 1, 10, 16, 20, 0, 616, 5000},
        Markup{"[color=#8fd0ff]»[/color]  "} + IngameChat::biggify_emoji(body, is_phone() ? 34 : 28));
}
void Toasts::boss_taunt(const std::string& raw) {
    Panel& panel = _show(boss, {{0.14f, 0.03f, 0.05f, 0.9f}, RED, 2, 16, 20, 24, 0, 652, 7000},
        rich("[b][color=#ff5577]◎ THE OVERSEER[/color][/b]   ") + tnet_markup(raw, "#ffd0d6"));
    panel.set_scale({0.86f, 0.86f});
    panel.scale_to({1, 1}, 220, Ease::back_out);
}
void Toasts::pm(const std::string& nick, const std::string& preview) {
    const std::string text = shortened(plain_text(Protocol::code_to_emoji(preview)), 60);
    const float least = is_phone() ? 420.f : 320.f;
    _show(private_message, {{0.1f, 0.12f, 0.2f, 0.98f}, Palette->NEON_MAGENTA, 2, 0, 16, 20, least, 640, 5000},
        Markup{"[b][color=#ff79c6]✉ "} + Markup{escaped(plain_text(nick)).text()} + Markup{"[/color][/b]\n"}
            + Markup{escaped(text).text()},
        {this, [this, nick] {
             _main.pm_convos->open(nick);
             if (!_main.screens->shows_room())
                 show_toast(rich("✉  [b]%s[/b]", tr("Opens when you're back in the room.")), Palette->NEON_PINK);
         }});
}
void Toasts::raid_result(bool won, const std::string& text) {
    _inbox_add({"🛡", text, 0, "raid"});
    if (trim(text).empty()) return;
    const Color accent = won ? Color{0.36f, 1, 0.62f} : Color{1, 0.35f, 0.42f},
                fill = won ? Color{0.04f, 0.1f, 0.06f, 0.97f} : Color{0.12f, 0.04f, 0.05f, 0.97f};
    const Markup head = won ? rich("[b][color=#5cff9e]⚔ RAID CLEARED[/color][/b]\n")
                            : rich("[b][color=#ff596b]💀 RAID FAILED[/color][/b]\n");
    _pop(_show(raid, {fill, accent, 1, 14, 18, 22, is_phone() ? 420.f : 320.f, 640, 5000},
             head + Markup{escaped(brief(text)).text()}),
        0.62f, 1.08f);
}
void Toasts::raid_fallen(const std::string& nick) {
    std::string name = trim(plain_text(nick));
    if (name.empty()) name = tr("A squad member");
    Panel& panel = _show(fallen, {{0.14f, 0.03f, 0.04f, 0.97f}, RED, 1, 16, 20, 24, 0, 900, 3200},
        rich("[center][b][color=#ff4d57]☠  %s HAS FALLEN[/color][/b][/center]", upper(name)));
    Audio->play_sfx("hull_breach");
    _pop(panel, 0.68f, 1.06f);
    if (effects().ambience == 0) return;
    const auto shake = [&panel](float x) { panel.set_shift({x, 0}); };
    animate(&panel, {{40, shake, Ease::linear, 0, 7}, {50, shake, Ease::linear, 7, -7},
                        {40, shake, Ease::linear, -7, 4}, {50, shake, Ease::linear, 4, 0}});
}
void Toasts::ritual_nudge(int days) {
    const int done = std::clamp(days, 0, 6);
    Panel& panel = _show(ritual,
        {{0.11f, 0.08f, 0.03f, 0.96f}, Palette->NEON_YELLOW, 2, 10, 16, 20, is_phone() ? 420.f : 340.f, 640, 7000},
        done
            ? rich(
                  "[b][color=#ffd945]🌅 Ritual — %d/7 days[/color][/b]\nPlay a solo game today to keep your streak alive.",
                  done)
            : rich("[b][color=#ffd945]🌅 Ritual[/color][/b]\nPlay one solo game today to start a 7-day streak."),
        {this, [] {}});
    panel.fade_to(0, 0);
    panel.fade_to(1, 250);
    each_frame(&panel, [this](float) {   // this toast goes when the player opens a dialog
        if (_main.popups->any_open()) _hide(ritual);
    });
}
void Toasts::chat(int slot, const std::string& text, bool action) {
    const auto player = Net->players.find(slot);
    std::string nick = player != Net->players.end() ? trim(plain_text(player->second.nick)) : std::string(),
                line = shortened(trim(plain_text(Protocol::code_to_emoji(text))), 137);
    if (action) line = "* " + nick + " " + line;
    const std::string room = Net->current_channel;
    if (!room.empty()) nick += "  ·  #" + room;
    Panel& panel = _show(chat_line,
        {{0.06f, 0.06f, 0.1f, 0.97f}, Palette->NEON_CYAN, 1, 12, 15, 18, 0, is_phone() ? 460.f : 380.f, 4500},
        Markup{
            "[color=#" + Palette->NEON_CYAN.hex() + "]" + escaped(nick).text() + "[/color]\n" + escaped(line).text()},
        {this, [this] {
             if (Net->current_channel.empty()) return;
             _main.screens->show_room();
             _main.lobby->show_room_chat();
             _main.pm_convos->opened.emit();
         }});
    panel.set_tooltip("Open the chat");
}
