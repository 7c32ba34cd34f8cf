#include "app/play_screen.h"
#include "app/side_panel.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"

PlayOptions play_options(const std::vector<std::string>& arguments) {
    PlayOptions options;
    for (const std::string& word : arguments) {
        if (word == "--host") options.host = true;
        if (word.starts_with("--join=")) options.join = word.substr(7);
    }
    return options;
}

PlayScreen::PlayScreen(PlayOptions options) : _options(std::move(options)) {
    set_skin(ui_skin());
    _build();
    fallback.connect(this, &PlayScreen::_on_event);
    Game->game_started.connect(this, [this] {
        _message->set_visible(false);
        Audio->play_music();
    });
    Game->game_ended.connect(this, &PlayScreen::_on_ended);
    if (_online()) _connect();
    else _start_round();
}

void PlayScreen::_build() {
    auto& backdrop = add<PictureBox>(load_picture(Palette->backdrop), Fit::cover);
    backdrop.set_own_tint(Palette->backdrop_tint);
    auto& row = add<Row>(18);
    row.set_margin(20);
    auto& place = row.add<Control>();
    place.expand();
    auto& well = place.add<BoardView>();
    row.add<SidePanel>();
    auto& opponents = row.add<Opponents>();
    opponents.expand(1.7f);
    _fx = std::make_unique<RoundFx>(*this, well, opponents);

    auto& card = place.add<Panel>(dialog_box(Palette->NEON_CYAN));
    card.place(Align::center, Align::end);
    card.set_margin({0, 0, 0, 70});
    auto& lines = card.add<Column>(8);
    _title = &lines.add<Label>("", Ink{.size = 30, .font = I18n->display_font()});
    _line = &lines.add<Label>("", Ink{.size = 14, .color = quiet_color()});
    for (Label* label : {_title, _line}) label->set_align(Align::center);
    _message = &card;
    card.set_visible(false);
}

void PlayScreen::_say(std::string title, std::string line) {
    _title->set_text(std::move(title));
    _line->set_text(std::move(line));
    _message->set_visible(true);
}

void PlayScreen::_connect() {
    Net->player_joined.connect(this, [this] {
        if (!Game->in_game && !_next_round.running()) _start_round();
    });
    Net->connect_failed.connect(this, [this](const std::string& reason) { _say(tr("No connection"), reason); });
    Net->disconnected.connect(this, [this](const std::string& reason) { _say(tr("The connection ended"), reason); });

    std::string address = "127.0.0.1";
    int port = _options.port;
    if (_options.host) {
        _server = std::make_unique<NetServer>();
        if (!_server->start(port)) return _say(tr("Hosting failed"), tr("Port %d is taken.", port));
        port = _server->port();
    } else {
        const std::vector<std::string> parts = split(_options.join, ':');
        address = parts[0];
        if (parts.size() == 2) port = int(std::clamp<int64_t>(whole_number(parts[1]).value_or(port), 1, 65535));
    }
    _say(tr("Waiting for players"), _options.host ? tr("Others join with  ./play --join=ADDRESS") : tr("The host starts the round."));
    Net->connect_to_server(address, port, Settings->nick, Settings->team, Protocol::MODE_ZELVARIN);
}

void PlayScreen::_start_round() {
    if (!_online()) return Game->start_local_game(_options.cpu_players, _options.specials);
    if (_options.host && Net->players.size() > 1) Net->send_startgame(true);
}

void PlayScreen::_on_ended(bool we_won) {
    _say(we_won ? tr("You win") : tr("Round over"), _online() ? tr("The next round begins soon.") : tr("Enter: next round"));
    Audio->play_ambient();
    _next_round = after_ms(this, PAUSE_MS, [this] { _start_round(); });
    round_over.emit();
}

void PlayScreen::_on_event(Event& event) {
    if (!event.presses("ui_accept") || Game->in_game || _online()) return;
    event.used = true;
    _next_round.stop();
    _start_round();
}
