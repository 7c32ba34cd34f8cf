#include "ui/connect/connect_screen.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/input.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/connection.h"
#include "ui/connect/server_dialog.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/kit/chrome.h"
#include "ui/kit/decor.h"
#include "ui/kit/kit.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scenes/floating_pieces.h"
#include "ui/kit/scenes/menu_logo.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/friends.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/records/records.h"
#include "ui/records/replays.h"
#include "ui/solo/solo_start.h"

namespace {

constexpr Color QUICK{0.35f, 0.95f, 0.55f};

// The menu's card, in the middle of the window, but below a logo in the backdrop. It is as high as its content, if
// there is room.
class FrontCard : public Control {
public:
    FrontCard() {
        const bool classic = classic_chrome();
        const Color accent = Palette->NEON_MAGENTA;
        _card = &add<Panel>(classic ? dialog_box(accent)
                                    : Box{.fill = {0.07f, 0.04f, 0.14f, 0.94f},
                                          .edge = accent,
                                          .glow = accent.alpha(0.4f),
                                          .radius = 14,
                                          .border = 2,
                                          .glow_size = 8});
        _card->set_pointer(Pointer::stop);
        auto& spectrum = _card->add<AudioViz>();
        spectrum.set_pointer(Pointer::ignore);
        spectrum.tint = accent;
        if (!classic) {
            add_panel_glow(*_card, accent, 14);
            _card->add<GradientBorder>(accent, 14.f);
        }
        const auto [area, column] = scroll_column(classic ? _window() : *_card, 10);
        attach_scroll_hint(area);
        _column = &column;
    }
    Column& column() { return *_column; }

protected:
    void arrange() override {
        const Vec2 room = size();
        const float width = is_phone() ? std::min(760.f, room.x - 24) : std::min(660.f, room.x - 32);
        const float side = width > 700 ? 96 : 28;
        _column->set_margin({side, 16, side, 16});
        const float most = room.y - phone_or(100, 24);
        const float title = _title ? _title->min_height(width) : 0;
        const float height = std::min(title + _column->min_height(width) + 4, std::max(most, 140.f));
        _card->set_rect({std::floor((room.x - width) / 2), std::floor(_top(height)), width, std::max(height, 140.f)});
    }

private:
    Control& _window() {   // the part below the title bar
        const auto [bar, rest] = add_title_bar(*_card, std::string("Zelvarin"));
        _title = &bar;
        return rest;
    }
    float _top(float height) const {
        const Vec2 room = size();
        const float middle = (room.y - height) / 2;
        if (!live_theme().logo_in_backdrop) return middle;
        const float logo = 0.07f * room.y + std::min(0.6f * room.x, 1172.f) * 418 / 1172;
        return std::clamp(middle + 0.65f * (logo + 8 - middle), 12.f, std::max(12.f, room.y - height - 12));
    }
    Panel *_card, *_title = nullptr;
    Column* _column;
};

void add_logo(Control& to) {
    if (live_theme().logo_in_backdrop) return;
    if (load_picture(Palette->logo)) {
        to.add<MenuLogo>().set_min_size({0, phone_or(140, 130)});
        return;
    }
    auto& title = to.add<Label>(std::string("ZELVARIN"),
        Ink{.size = phone_or(60, 40), .color = Palette->NEON_MAGENTA, .font = I18n->display_font()});
    title.set_align(Align::center);
}

Button& add_entry(Control& to, Text text, Color c) {
    auto& button = neon_button(to, std::move(text), c);
    Look look = glass_look(c);
    look.ink.font = I18n->display_font();
    button.set_look(look);
    button.expand();
    return button;
}

Panel& corner_shim(Control& to) {   // a dark ground for texts that would stand on the bare backdrop
    return to.add<Panel>(Box{.fill = Palette->BG_DEEP.alpha(0.55f), .radius = 4, .inner = {6, 2, 6, 2}});
}

}

ConnectScreen::ConnectScreen(MainScreen& main) : _main(main) {
    _main.connection->status_changed.connect(this, &ConnectScreen::_show_status);
    pads.changed.connect(this, &ConnectScreen::_follow_pads);
}

float ConnectScreen::scale() const { return menu_scale(); }

void ConnectScreen::build(Control& panel) {
    panel.set_skin(dialog_skin());
    panel.add<FloatingPieces>();
    Column& column = panel.add<FrontCard>().column();
    _main.version_check->build_banner(column);
    add_logo(column);
    add_spacer(column, 4);
    _add_entries(column);
    auto& status = add_wrapped(column, {}, {.size = phone_or(18, 15), .color = Palette->NEON_YELLOW});
    status.set_align(Align::center);
    _status = status;
    auto& hint = column.add();
    hint.place(Align::center, Align::center);
    I18n->emoji_row(hint, tr("🎮  D-pad / stick: navigate    A: select"), quiet_ink(phone_or(16, 13)));
    _pad_hint = hint;
    _add_corner(panel);
    auto& friends = panel.add<Row>();
    friends.place(Align::end, Align::start);
    friends.set_margin({0, 16, 16, 0});
    _main.friends->build_button(friends);
    auto& arcade = small_button(panel, std::string("← ARCADE"));
    arcade.place(Align::start, Align::start);
    arcade.set_margin({16, 16, 0, 0});
    arcade.pressed.connect(this, [this] {
        Settings->shell_ui = true;
        Settings->save_settings();
        _main.screens->show_front();
    });
    _show_status();
    _follow_pads();
}

void ConnectScreen::_add_entries(Control& to) {
    auto& quick = block_button(to, _main.people->quick_play->label(), QUICK);
    Look look = block_look(QUICK);
    look.ink = {.size = phone_or(26, 22), .font = I18n->display_font()};
    quick.set_look(look);
    quick.set_min_size({0, phone_or(64, 58)});
    quick.pressed.connect(this, [this] { _main.people->quick_play->quick_play(); });
    _quick = quick;
    _main.people->changed.connect(&quick, [this, &quick] { set_block_text(quick, _main.people->quick_play->label()); });

    add_entry(to, "CONNECT", Palette->NEON_MAGENTA).pressed.connect(this, &ConnectScreen::open_connect_dialog);
    auto& solo =
        is_phone() ? add_entry(to, "PLAY OFFLINE", Palette->NEON_CYAN) : add_entry(to, "PLAY SOLO", Palette->NEON_CYAN);
    solo.pressed.connect(this, [this] { _main.solo->open(); });

    auto& last = to.add<Strip>(Strip::down, 10);
    fit_to_window(last, [&last] {   // on phones held flat, these controls share one line
        last.set_way(phone_lies_flat() ? Strip::across : Strip::down);
    });
    add_entry(last, "REPLAYS", Palette->NEON_PURPLE).pressed.connect(this, [this] {
        _main.records->replays->show_list();
    });
    add_entry(last, "SETTINGS", Palette->TEXT_DIM).pressed.connect(this, [this] { _main.screens->show_settings(); });
    if (!is_browser()) add_entry(last, "EXIT", Palette->NEON_PINK).pressed.connect(this, [] { quit(); });
}

void ConnectScreen::_add_corner(Control& to) {
    auto& corner = to.add<Column>(4);
    corner.place(Align::end, Align::end);
    corner.set_margin({0, 0, 10, 8});
    auto& update = flat_button(corner, {}, Palette->NEON_YELLOW, phone_or(15, 12));
    update.place(Align::end, Align::center);
    update.pressed.connect(this, [this] { _main.version_check->updater.act(); });
    auto& version = corner_shim(corner);
    version.set_pointer(Pointer::ignore);
    version.place(Align::end, Align::center);
    version.add<Label>(version_text(), Ink{.size = phone_or(15, 12), .color = quiet_color()});
    const auto show = [this, &update] {
        const std::string& newer = _main.version_check->available;
        update.set_text(tr("▲ Update available (%s)", newer));
        update.set_tooltip(_main.version_check->summary);
        // Only for a version whose banner the player has dismissed, once he asks for updates by hand
        update.set_visible(
            !newer.empty() && _main.version_check->asked_by_hand && Settings->dismissed_update_ver == newer);
    };
    _main.version_check->changed.connect(&update, show);
    show();
}

void ConnectScreen::opened() {
    // QUICK PLAY gets the focus. Else the banner above would get it, and a key could begin a download
    if (_quick && (!is_phone() || pads.count() > 0)) _quick->take_focus();
}
void ConnectScreen::_follow_pads() {
    if (_pad_hint) _pad_hint->set_visible(pads.count() > 0);
}
void ConnectScreen::_show_status() {
    if (!_status) return;
    _status->set_text(_main.connection->status);
    _status->set_visible(!_main.connection->status.empty());
}
void ConnectScreen::open_connect_dialog() { ServerDialog::open(_main); }
