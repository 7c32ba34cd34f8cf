#include "app/play_screen.h"
#include "app/attack_list.h"
#include "app/round_layout.h"
#include "app/side_panel.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"

PlayOptions play_options(const std::vector<std::string>& arguments) {
    PlayOptions options;
    for (const std::string& word : arguments) {
        if (word == "--host") options.host = true;
        if (word.starts_with("--join=")) options.join = word.substr(7);
    }
    options.greeting = !options.host && options.join.empty();
    return options;
}

PlayScreen::PlayScreen(PlayOptions options) : _options(std::move(options)) {
    set_skin(ui_skin());
    _build();
    fallback.connect(this, &PlayScreen::_on_event);
    Game->game_started.connect(this, [this] {
        _seats = int(Game->opp_fields.size());
        _result.clear();
        _next_round.stop();
        Audio->play_music();
        _refresh();
    });
    Game->game_ended.connect(this, &PlayScreen::_on_ended);
    for (Signal<int>* changed : {&Game->opp_added, &Game->opp_removed}) changed->connect(this, &PlayScreen::_refresh);

    scene.resized.connect(this, &PlayScreen::_scale);
    _scale();

    const bool online = _options.host || !_options.join.empty();
    auto& keys = add<KeyCard>(!online);
    if (online) {
        _room = std::make_unique<Room>(_options.host, _options.join, _options.port);
        _room->changed.connect(this, &PlayScreen::_refresh);
        _refresh();
    } else {
        _start_round();
        if (_options.greeting) keys.open();
    }
}

void PlayScreen::_build() {
    auto& backdrop = add<PictureBox>(load_picture(Palette->backdrop), Fit::cover);
    backdrop.set_own_tint(Palette->backdrop_tint);
    _well = &add<BoardView>();
    _numbers = &add<SidePanel>();
    _attacks = &add<AttackList>();
    _opponents = &add<Opponents>();
    _fx = std::make_unique<RoundFx>(*this, *_well, *_opponents);

    auto& card = add<Panel>(dialog_box(Palette->NEON_CYAN));
    auto& lines = card.add<Column>(8);
    _title = &lines.add<Label>("", Ink{.size = 30, .font = I18n->display_font()});
    _line = &lines.add<Label>("", Ink{.size = 16, .color = Palette->TEXT_BRIGHT});
    for (Label* label : {_title, _line}) {
        label->set_align(Align::center);
        label->set_overflow(Overflow::wrap);
    }
    _message = &card;
    card.set_visible(false);
}

void PlayScreen::_scale() {
    const Vec2 pixels = scene.size() * scene.density();
    scene.set_content_scale(RoundLayout::scale_for(pixels));
}

void PlayScreen::arrange() {
    Control::arrange();
    _seats = std::max(_seats, int(Game->opp_fields.size()));
    const RoundLayout layout(size(), _seats, Cosmetics->field_band_k());
    _well->set_rect(layout.well);
    _numbers->set_rect(layout.numbers);
    _attacks->set_rect(layout.attacks);
    _opponents->set_rect(layout.opponents);
    const float width = layout.well.w - 24, height = _message->min_height(width);
    _message->set_rect({layout.well.x + 12, layout.well.y + 0.72f * layout.well.h - height / 2, width, height});
}

void PlayScreen::_start_round() { Game->start_local_game(_options.cpu_players, _options.specials); }

void PlayScreen::_on_ended(bool we_won) {
    const auto [alive, total] = Game->round_standing();
    _result = we_won ? tr("You win") : tr("%s of %d", BoardView::ordinal(std::min(alive + 1, total)), total);
    if (!Game->in_game) Audio->play_ambient();     // else the others play on
    _count_down(Room::PAUSE_MS / 1000);
    round_over.emit();
}

void PlayScreen::_count_down(int seconds) {
    _seconds_left = seconds;
    if (seconds > 0) _next_round = after_ms(this, 1000, [this, seconds] { _count_down(seconds - 1); });
    else if (_room) _result.clear();
    else return _start_round();
    _refresh();
}

void PlayScreen::_refresh() {
    Room::News news = _room ? _room->news() : Room::News{};
    if (_room && _room->lost()) news.line += "\n" + tr("Enter: try again");
    else if (!_result.empty()) {
        if (!Game->in_game) news.title = _result;  // while the others play on, the well tells our place
        news.line = _room ? tr("The next round begins soon.") : tr("Next round in %d  ·  %s: now", _seconds_left, pads.count() > 0 ? "A" : "Enter");
    }
    _title->set_text(news.title);
    _title->set_visible(!news.title.empty());
    _line->set_text(news.line);
    _message->set_visible(!news.line.empty());
    _opponents->set_visible(!Game->opp_fields.empty());
    queue_layout();
}

void PlayScreen::_on_event(Event& event) {
    if (!event.presses("ui_accept")) return;
    if (_room && _room->lost()) _room->try_again();
    else if (!_room && _next_round.running()) _start_round();
    else return;
    event.used = true;
}
