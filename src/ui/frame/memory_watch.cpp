#include "ui/frame/memory_watch.h"
#include "base/clock.h"
#include "base/jobs.h"
#include "base/log.h"
#include "platform/controls/control.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"

// The program's clock starts at 1,000,000 ms
static int64_t seconds_running() { return (now_ms() - 1'000'000) / 1000; }

MemoryWatch::MemoryWatch(MainScreen& main) : _main(main) {
    later(this, [this] {
        _tell();
        _log();
    });
    every_ms(this, 20'000, [this] { _tell(); });
    every_ms(this, 120'000, [this] { _log(); });
}

void MemoryWatch::_tell() {
    const char* where = _main.game_view->showing() ? "game" : _main.screens->shows_room() ? "lobby" : "menu";
    log_info("MEMWATCH t=%ds nodes=%d orphan=%d vramMB=%d staticMB=%d scene=%s", seconds_running(),
        live_controls.last(), loose_controls.last(), texture_memory.last() / 1024, memory_used() >> 20, where);
}
void MemoryWatch::_log() {
    std::string line = fmt("t=%ds\tstaticKB=%d\ttexKB=%d\tnodes=%d\torphans=%d", seconds_running(), memory_used() >> 10,
        texture_memory.last(), live_controls.last(), loose_controls.last());
    for (const auto& [name, size] : _main.chat->sizes()) line += "\t" + name + "=" + std::to_string(size);
    save_job(this, [line] { append_capped("mem.log", line, MEM_LOG_CAP); }, [] {});
}
void MemoryWatch::append_capped(const std::string& path, const std::string& line, int64_t cap) {
    if (file_size(path) >= cap) rename_file(path, path + ".1");
    append_file(path, line + "\n");
}
