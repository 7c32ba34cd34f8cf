#include "ui/records/replays.h"
#include "core/audio.h"
#include "core/palette.h"
#include "game/replay.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/field/opponents_field.h"
#include "ui/field/seats.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/play/cell_title.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/records/replay_bar.h"
#include "ui/records/replay_list.h"
#include "ui/shell/shell.h"

Replays::Replays(MainScreen& main) : sharing(main), _main(main) {
    Replay->replay_finished.connect(this, [this] {
        Audio->stop_music();
        if (_bar) _bar->show_end();
        _show_end();
        if (!_result) _main.toasts->status(tr("Replay ended."));
        else if (acts_by_itself()) scene.came_by_itself(*_result);
    });
    Game->game_started.connect(this, [this] {
        if (_result) _result->remove();
    });                                            // a jump back in the replay starts the game anew, too
    main.screens->rebuilt.connect(this, [this] {   // the phone was turned
        if (!_watching) return;
        _show_bar();
        if (!Replay->playing) _show_end();
    });
    sharing.choose_here.connect(this, &Replays::_choose_file);
    Replay->gave_way.connect(this, &Replays::_take_down);   // the room's next round has begun, on this screen
    main.screens->switched.connect(this, [this] {           // the connection broke, or a link led elsewhere
        if (_watching && _main.screens->current() != _main.game_view.get()) Replay->stop(), _take_down();
    });
}

float Replays::bar_height() const { return _bar && _bar->visible() ? _bar->size().y : 0; }
std::string Replays::last_path() {
    const std::string& path = Replay->last_saved_path;
    return file_size(path) > 0 ? path : "";   // the file may not be there yet: it is written in the background
}
void Replays::show_list() { open_replay_list(*_main.popups, {this, &Replays::play}); }
void Replays::watch_last() {
    if (const std::string path = last_path(); !path.empty()) return play(path);
    if (!shell_is_front()) return show_list();
    _main.shell->go("replays");
    _main.screens->show(*_main.shell);
}

void Replays::_choose_file() {
    const std::string downloads = downloads_folder();
    Dialog& dialog = _main.popups->make_dialog("Open a replay", Palette->NEON_CYAN);
    bool any = false;
    for (const std::string& folder : ReplayDeck::copy_folders())
        for (const std::string& name : list_files(folder)) {
            if (!name.ends_with(".json")) continue;
            any = true;
            Button& file = dialog.content().add<Button>(name);
            file.set_look(row_look());
            file.set_align(Align::start);
            file.pressed.connect(this, [this, &dialog, path = folder + "/" + name] {
                dialog.remove();
                sharing.import(path);
            });
        }
    if (!any)
        add_wrapped(dialog.content(),
            downloads.empty() ? tr("No folder for downloads was found.") : tr("There is no replay in %s.", downloads),
            quiet_ink());
    dialog.button("CANCEL", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}

void Replays::play(const std::string& path) {
    if (!Replay->play(path)) return _main.toasts->status(tr("Couldn't open that replay."));
    _main.screens->show_game();
    _watching = _main.round->spectating = _main.round->in_progress = true;
    _main.round->changed.emit();
    _show_bar();
}

// The round leaves room for the bar, also while the bar is hidden, so that nothing jumps.
void Replays::_show_bar() {
    if (_bar) _bar->remove();
    auto& bar = _main.add<ReplayBar>();
    bar.set_level(Layer::REPLAY_BAR);
    bar.leave_asked.connect(this, &Replays::exit);
    bar.resized.connect(&bar, [this, &bar] { _main.game_view->panel()->set_margin({0, bar.size().y, 0, 0}); });
    _bar = bar;
}

// Looks like the card after a round of one's own. Fights show their end themselves.
void Replays::_show_end() {
    const int winner = Replay->winner();
    if (!winner || Net->versus_mode) return;
    std::vector<GameOver::Rank> ranks{{1, winner, seat_name(winner)}};
    std::vector<int> others = Replay->fallen();
    std::erase(others, winner);
    for (auto seat = others.rbegin(); seat != others.rend(); ++seat)
        ranks.push_back({int(ranks.size()) + 1, *seat, seat_name(*seat)});

    const Color accent = Palette->player_accent(winner);
    auto& card = _main.game_view->panel()->add<Panel>(dialog_box(accent));
    card.set_pointer(Pointer::stop);
    card.place(Align::center, Align::center);
    card.set_min_size({std::min(380.f, _main.game_view->panel()->size().x - 16), 0});
    card.set_level(1);
    auto& lines = card.add<Column>(12);
    if (classic_chrome()) lines.set_margin(14);
    lines.add<CellTitle>(tr("%s WINS", upper(ranks[0].name)), accent, true);
    GameOver::add_ranks(lines, ranks);
    auto& again = block_button(lines, upper(tr("From the start")), Palette->NEON_YELLOW);
    again.pressed.connect(&card, [] { Replay->restart(); });
    neon_button(lines, "BACK", Palette->NEON_CYAN).pressed.connect(this, &Replays::exit);
    later(&again, [&again] { again.take_focus(); });
    _result = card;
}

void Replays::_take_down() {
    if (!std::exchange(_watching, false)) return;
    if (_bar) _bar->remove();
    if (_result) _result->remove();
    _main.game_view->panel()->set_margin({});
    _main.round->spectating = _main.round->in_progress = false;
    _main.round->changed.emit();
}
void Replays::exit() {
    if (!_watching) return;
    Replay->stop();
    _take_down();
    _main.screens->show_front();
}
