#include "ui/records/replays.h"
#include "core/audio.h"
#include "core/palette.h"
#include "game/replay.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/field/opponents_field.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/records/replay_bar.h"
#include "ui/records/replay_list.h"
#include "ui/shell/shell.h"

Replays::Replays(MainScreen& main) : sharing(main), _main(main) {
    Replay->replay_finished.connect(this, [this] {
        Audio->stop_music();
        if (_bar) _bar->show_end();
        _main.toasts->status(tr("Replay ended."));
    });
    sharing.choose_here.connect(this, &Replays::_choose_file);
    Replay->gave_way.connect(this, &Replays::_take_down);    // the room's next round follows on the same screen
    main.screens->switched.connect(this, [this] {            // the connection broke, or a link led elsewhere
        if (_watching && _main.screens->current() != _main.game_view.get()) Replay->stop(), _take_down();
    });
    each_frame(this, [this](float) { if (_watching) _follow_balls(); });
}

float Replays::bar_height() const { return _bar && _bar->visible() ? _bar->size().y : 0; }
std::string Replays::last_path() {
    const std::string& path = Replay->last_saved_path;
    return file_size(path) > 0 ? path : "";   // it is written in the background
}
void Replays::show_list() { open_replay_list(*_main.popups, {this, &Replays::play}); }
void Replays::watch_last() {
    if (const std::string path = last_path(); !path.empty()) return play(path);
    if (!shell_is_front()) return show_list();
    _main.shell->go("replays");
    _main.screens->show(*_main.shell);
}

void Replays::_choose_file() {
    const std::string folder = downloads_folder();
    Dialog& dialog = _main.popups->make_dialog("Open a replay", Palette->NEON_CYAN);
    bool any = false;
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
    if (!any) add_wrapped(dialog.content(), tr("There is no replay in %s.", folder), quiet_ink());
    dialog.button("CANCEL", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}

void Replays::play(const std::string& path) {
    if (!Replay->play(path)) return _main.toasts->status(tr("Couldn't open that replay."));
    _main.screens->show_game();
    _watching = _main.round->spectating = _main.round->in_progress = true;
    _main.round->changed.emit();
    if (_bar) _bar->remove();
    auto& bar = _main.add<ReplayBar>();
    bar.set_level(Layer::REPLAY_BAR);
    bar.leave_asked.connect(this, &Replays::exit);
    _bar = bar;
}

void Replays::_follow_balls() {
    replayed_round.raid = Replay->playing_raid;
    replayed_round.balls.clear();
    for (auto& [seat, now] : Replay->ball_state)
        replayed_round.balls[seat] = {.balls = now.balls, .bullets = now.bullets, .ptype = now.ptype, .pcells = now.pcells, .caps = now.caps};
}

void Replays::_take_down() {
    if (!std::exchange(_watching, false)) return;
    replayed_round = {};
    if (_bar) _bar->remove();
    _main.round->spectating = _main.round->in_progress = false;
    _main.round->changed.emit();
}
void Replays::exit() {
    if (!_watching) return;
    Replay->stop();
    _take_down();
    _main.screens->show_front();
}
