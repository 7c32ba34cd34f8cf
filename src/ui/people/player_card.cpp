#include "ui/people/player_card.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/roster.h"
#include "ui/people/challenges.h"
#include "ui/people/people.h"
#include "ui/play/round_flow.h"
#include "ui/records/radar_chart.h"
#include "ui/records/ranks.h"

namespace {
constexpr Color FIGURES{0.608f, 0.561f, 0.78f}, GOLD{1, 0.85f, 0.27f}, GREEN{0.4f, 0.85f, 0.55f},
    PURPLE{0.61f, 0.27f, 1};
constexpr int ANSWER_MS = 3000;   // a server that hasn't answered by then never will
constexpr int LEAVE_MS = 200;     // time for the pointer to get from the button to the card
constexpr float LEAVE_ROOM = 14, EDGE = 4;
constexpr char ENTRY = 29, FIELD = 30;   // control characters that separate hall-of-fame entries, and their fields

float text_size(float phone, float desktop) { return float(Settings->chat_font_size) + phone_or(phone, desktop); }
std::string or_zero(const Value& value) { return value.text().empty() ? "0" : value.text(); }
std::string join(const std::vector<std::string>& parts) {
    std::string out;
    for (const std::string& part : parts) out += (out.empty() ? "" : " · ") + part;
    return out;
}
}

PlayerCard::PlayerCard(MainScreen& main, int slot, const std::string& nick, Place place)
    : Popup({}, !place.hovers()), _main(main), _slot(slot), _nick(nick), _place(place), _own(slot == Net->our_slot),
      _to_game(place.in_game), _since_ms(now_ms()) {
    dark = 0;   // the screen behind the card isn't dimmed
    Box box = panel_box(10);
    box.fill.a = 0.99f;
    box.edge = Palette->NEON_CYAN;
    box.border = {1, 3, 1, 1};
    box.inner = 10;
    box.glow = Color{0, 0, 0, classic_chrome() ? 0.2f : 0.5f};
    box.glow_size = 10;
    _card = &add<Panel>(box);
    _card->set_pointer(Pointer::stop);
    auto& rows = _card->add<Column>(8);
    rows.set_min_size({phone_or(330, 310), 0});
    _add_head(rows);
    _add_pages(rows);
    if (!_own) _add_actions(rows);
    _pick(profile);
    if (_own) _show_session();
    else _say_no_stats(tr("Loading stats…"));
    _unanswered = after_ms(this, ANSWER_MS, [this] {   // built-in hosts know nothing about players
        _show_status({{"away", int(_main.roster->is_away(_slot))}});
        if (!_own) _say_no_stats(tr("This server keeps no statistics."));
    });
    if (place.hovers()) each_frame(this, [this](float) { _leave_with_pointer(); });
}

void PlayerCard::arrange() {   // at the wanted place, but inside the window
    const float w = _card->min_width(), h = _card->min_height(w);
    _card->set_rect({std::clamp(_place.at.x, EDGE, std::max(EDGE, size().x - w - EDGE)),
        std::clamp(_place.at.y, EDGE, std::max(EDGE, size().y - h - EDGE)), w, h});
}
void PlayerCard::_leave_with_pointer() {
    const Vec2 at = pointer_at();
    if (now_ms() - _since_ms > LEAVE_MS && !_card->rect().grown(LEAVE_ROOM).has(at)
        && !_place.over.grown(LEAVE_ROOM).has(at))
        remove();
}
Color PlayerCard::_accent() const { return _slot > 0 ? Palette->player_accent(_slot) : Palette->NEON_CYAN; }

// ---- Shown at once

void PlayerCard::_add_head(Control& to) {
    auto& head = to.add<Row>(10);
    head.add<ChatAvatar>(_nick, phone_or(66, 54)).place(Align::start, Align::center);
    auto& names = head.add<Column>(2);
    names.expand();
    const auto flair = Net->flair.find(_slot);
    const int emblem = flair == Net->flair.end() ? 0 : flair->second.emblem;
    const bool shown = emblem > 0 && size_t(emblem) < std::size(CosmeticStore::EMBLEM_GLYPH);
    auto& line = names.add<Row>(8);
    line.add<Label>(plain_text(_nick),
        Ink{.size = text_size(8, 5),
            .color = legible(from_hex(nick_color(_nick), Palette->TEXT_BRIGHT), Palette->BG_PANEL, 3),
            .font = I18n->title_font(700)});
    if (shown)
        line.add<Label>(std::string(CosmeticStore::EMBLEM_GLYPH[size_t(emblem)]),
            Ink{.size = text_size(8, 5), .color = CosmeticStore::EMBLEM_COLOR});
    _status = &names.add<Label>(
        (_main.roster->is_away(_slot) ? tr("💤 away") : tr("🟢 online")) + " · …", quiet_ink(text_size(1, -2)));
}

void PlayerCard::_add_pages(Control& to) {
    auto& tabs = to.add<Row>(4);
    const Text names[] = {"Profile", "Stats", "This Game"};
    constexpr const char* NAMES[] = {"profile", "stats", "game"};
    Look look = tab_look();
    look.ink.size = text_size(1, -2);
    for (size_t i = 0; i < PAGES; ++i) {
        Toggle& tab = *(_tabs[i] = &tabs.add<Toggle>(names[i]));
        tab.name = NAMES[i];
        tab.set_look(look);
        tab.set_group(&tabs);
        tab.expand();
        tab.toggled.connect(this, [this, i](bool on) {
            if (on) _pick(Page(i));
        });
        _pages[i] = &to.add<Column>(6);
    }
    _tabs[game]->set_visible(false);

    const auto player = Net->players.find(_slot);
    const std::string team = player == Net->players.end() ? "" : trim(plain_text(player->second.team));
    if (!team.empty()) _pages[profile]->add<Label>("🏳 " + team, quiet_ink(text_size(1, -1)));
    _badges = &_pages[profile]->add<Flow>(Vec2{6, 6});
    _badges->set_visible(false);
    _web = &small_button(*_pages[profile], "🔗  " + tr("View full profile") + " ↗");
    _web->set_visible(false);
    _hint = &add_wrapped(*_pages[profile], tr("Register your nick (/register) to claim a shareable profile page."),
        quiet_ink(text_size(0, -2)));
    _hint->set_visible(false);

    _radar = &_pages[stats]->add<RadarChart>();
    _radar->set_min_size({phone_or(236, 210), phone_or(200, 184)});
    _source = &_pages[stats]->add<Label>(Text(), quiet_ink(text_size(0, -3)));
    _source->set_align(Align::center);
    _figures =
        &add_wrapped(*_pages[stats], Text(), {.size = text_size(0, -2), .color = legible(FIGURES, Palette->BG_PANEL)});
    _no_stats = &add_wrapped(*_pages[stats], Text(), quiet_ink(text_size(0, -2)));
    _game = &_pages[game]->add<RichText>(Markup(), Ink{.size = text_size(2, 0)});
}

void PlayerCard::_action(Control& to, const std::string& sign, const std::string& text, Fn run) {
    Button& button = to.add<Button>(text);
    button.set_look(flat_look(Palette->TEXT_BRIGHT, text_size(8, 2)));
    button.set_align(Align::start);
    button.set_min_size({0, phone_or(48, 30)});
    const float side = text_size(10, 4);
    button.set_sign(
        // All signs are equally wide, so that the texts begin below each other
        [sign](Canvas& c, Rect r, Color color) {
            const Font font = I18n->emoji_font();
            const float size = 0.8f * r.h;
            c.text(r.center() - font.ink(sign, size).center(), sign, {.size = size, .color = color, .font = font});
        },
        {side, side});
    button.pressed.connect(this, [this, run = std::move(run)] {
        const Fn act = run;
        remove();
        act();
    });
}
void PlayerCard::_add_actions(Control& to) {
    MainScreen& main = _main;   // actions keep `main`, since the card is gone when they run
    to.add<Panel>(Box{.fill = Palette->TEXT_DIM.alpha(0.3f)}).set_min_size({0, 1});
    const std::string nick = _nick, plain = plain_text(_nick);
    if (!_place.in_game) {
        _action(to, "✉", tr("Message %s", plain), [&main, nick] { main.pm_convos->open(nick); });
        if (main.people->challenges->can_challenge(nick))
            _action(to, "⚔", tr("Challenge to Pugilox"), [&main, nick] { main.people->challenges->challenge(nick); });
    }
    const bool muted = main.chat->is_muted(nick), is_friend = main.friends->has(nick);
    _action(to, muted ? "🔊" : "🔇", muted ? tr("Unmute %s", plain) : tr("Mute %s", plain),
        [&main, nick, muted] { main.chat->set_muted(nick, !muted); });
    _action(to, is_friend ? "💔" : "➕", is_friend ? tr("Remove friend") : tr("Add friend"),
        [&main, nick, is_friend] { main.friends->set(nick, !is_friend); });
}

void PlayerCard::_pick(Page page) {
    for (size_t i = 0; i < PAGES; ++i) {
        _pages[i]->set_visible(i == page);
        _tabs[i]->set_on(i == page);
    }
    queue_layout();
}

// ---- Shown when the server has answered

void PlayerCard::on_whois(const Map& answer) {
    if (!same_person(answer["nick"].text(), _nick)) return;
    _unanswered.stop();
    _show_status(answer);
    _show_badges(answer);
    _show_link(answer);
    _show_stats(answer);
    if (answer.has("tglvl")) _show_game(answer);
    queue_layout();
}

void PlayerCard::_show_status(const Map& answer) {
    std::vector<std::string> parts{answer["bot"].text() == "1"    ? tr("🤖 bot")
                                   : answer["away"].text() == "1" ? tr("💤 away")
                                                                  : tr("🟢 online")};
    const std::string room = room_name(answer["chan"].text());
    if (!room.empty() && room != "?") parts.push_back("#" + room);
    if (const int idle = answer["idle"].integer(); idle >= 60) parts.push_back(tr("idle %dm", idle / 60));
    if (const auto ping = whole_number(answer["ping"].text()))
        parts.push_back(fmt("%s %dms", *ping < 80 ? "🟢" : *ping < 160 ? "🟡" : "🔴", *ping));
    _status->set_text(join(parts));
}

void PlayerCard::_pill(const std::string& text, Color color, const std::string& tooltip) {
    Box box = pill_box(color);
    box.radius = 9;
    auto& pill = _badges->add<Panel>(box);
    pill.add<Label>(
        text, Ink{.size = std::max(11.f, text_size(1, -2)),
                  .color = classic_chrome() ? legible(color.darker(0.35f), Palette->BG_PANEL) : color.lighter(0.3f)});
    pill.set_tooltip(tooltip);
}
void PlayerCard::_show_badges(const Map& answer) {
    _badges->clear();
    if (answer["reg"].text() == "1") _pill(tr("✔ REGISTERED"), GREEN);
    for (const std::string& entry : split(answer["vet"].text(), ENTRY)) {
        if (entry.empty()) continue;
        const auto fields = split(entry, FIELD);
        std::string shown = entry, story = tr("Played here back in the day (%s/halloffame).", site_host());
        if (fields.size() >= 4) {   // nick, list, place, out of how many
            shown = fmt("#%s · %s", fields[2], fields[1]);
            story =
                tr("Played here back in the day: %s was #%s of %s on %s.", fields[0], fields[2], fields[3], fields[1]);
        }
        _pill("🏛 " + shown, GOLD, story);
    }
    if (const auto rating = split(answer["rating"].text(), '|'); rating.size() >= 4) {
        const bool placement = rating[1] == "Placement";
        const std::string sign = rating[3] == "0" ? "◇ " : "◆ ";
        _pill(sign + tr(rating[1]) + (placement ? "" : " " + rating[0]),
            placement                    ? PURPLE
            : tier_index(rating[1]) >= 0 ? tier_name_color(rating[1])
                                         : rating_tier_color(Value(rating[0]).integer()));
    }
    _badges->set_visible(_badges->child_count() > 0);
}

void PlayerCard::_show_link(const Map& answer) {
    const std::string url = answer["purl"].text();
    const bool linked = url.starts_with("https://") || url.starts_with("http://");
    _web->set_visible(linked);
    _hint->set_visible(!linked && _own && answer["reg"].text() != "1");
    _web->pressed.disconnect(this);
    if (linked) _web->pressed.connect(this, [url] { open_url(url); });
}

void PlayerCard::_show_stats(const Map& answer) {
    const int games = answer["games"].integer();
    if (games <= 0) {
        if (_own) return _show_session();
        return _say_no_stats(tr("No recorded stats yet — this player isn't registered."));
    }
    const auto field = [&](const char* key) { return or_zero(answer[key]); };
    _figures->set_text(
        tr("📊 %d games · %s wins (%s%%) · %s ppm · %s apm\n", games, field("wins"), field("winpct"), field("ppm"),
            field("apm"))
        + tr("%s%% 4tris · %s%% yield · %s%% downstack", field("tetpct"), field("yield"), field("down")));
    _radar->set_data(radar_axes_for(answer), _accent(), I18n->ui_font());
    _source->set_text(
        answer["sess"].text() == "1" ? tr("This session · %d games", games) : tr("All-time · %d games", games));
    for (Control* shown : std::initializer_list<Control*>{_figures, _radar, _source}) shown->set_visible(true);
    _no_stats->set_visible(false);
}
void PlayerCard::_show_session() {
    const auto& session = _main.round->session;
    const int games = session.games;
    if (games <= 0) return _say_no_stats(tr("No games this session yet — play a round to build your stat map."));
    const auto number = [](const char* name, double value) { return radar_axis(name, value, 120, fmt("%d", value)); };
    const auto share = [games](const char* name, int part) {
        return radar_axis(name, 100.0 * part / games, 100, fmt("%d%%", 100.0 * part / games));
    };
    _radar->set_data({number("PPM", session.ppm_sum / games), share("Win%", session.wins),
                         share("4-Tris", session.quad_games), number("Lines/gm", double(session.lines) / games)},
        _accent(), I18n->ui_font());
    _source->set_text(tr("This session · %d games", games));
    _radar->set_visible(true);
    _source->set_visible(true);
    _figures->set_visible(false);
    _no_stats->set_visible(false);
}
void PlayerCard::_say_no_stats(const std::string& text) {
    for (Control* hidden : std::initializer_list<Control*>{_figures, _radar, _source}) hidden->set_visible(false);
    _no_stats->set_text(text);
    _no_stats->set_visible(true);
}

void PlayerCard::_show_game(const Map& answer) {
    struct {
        const char *label, *key, *otherwise;
    } rows[] = {{"🎮 Level", "tglvl", "1"}, {"🧩 Pieces dropped", "tgpieces", "0"},
        {"⚡ PPM (pieces/min)", "tgppm", "0"}, {"⬆ Lines sent", "tgsent", "0"}, {"⬇ Lines received", "tgrecv", "0"},
        {"🟦 4Trises (4-line)", "tgtet", "0"}};
    Markup text =
        rich("[color=%s][b]This game so far[/b][/color]\n%s", "#" + legible(_accent(), Palette->BG_PANEL).hex(), "");
    const std::string label = "#" + legible(FIGURES, Palette->BG_PANEL).hex();
    for (auto& row : rows)
        text += rich("[color=%s]%s[/color]  [b]%s[/b]\n", label, tr(row.label), answer[row.key].text(row.otherwise));
    _game->set_markup(text);
    _tabs[game]->set_visible(true);
    if (std::exchange(_to_game, false)) _pick(game);
}
