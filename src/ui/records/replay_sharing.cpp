#include "ui/records/replay_sharing.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/this_player.h"
#include "core/web_files.h"
#include "game/replay.h"
#include "platform/system/files.h"
#include "platform/system/http.h"
#include "platform/system/system.h"
#include "ui/connect/site_requests.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/records/card_export.h"
#include "ui/records/records.h"

namespace {
std::string no_answer() { return tr("%s did not answer. Try again in a moment.", site_host()); }
bool is_address(const std::string& url) { return url.starts_with("https://") || url.starts_with("http://"); }
}

void ReplaySharing::_tell_good(const std::string& glyph, const std::string& text) const {
    _main.toasts->notice(glyph, text, Palette->NEON_CYAN);
}
void ReplaySharing::_tell_bad(const std::string& text) const {
    _main.toasts->notice("🎞", text, Palette->NEON_MAGENTA);
}
void ReplaySharing::_give(const std::string& url) const {
    set_clipboard(url);
    _tell_good("🔗", tr("Link copied: %s", url));
}

void ReplaySharing::share_link(const std::string& path) {
    const Map document = Replay->read_full(path);
    if (!document.size()) return _tell_bad(tr("That replay could not be read."));
    if (const std::string url = document["web_url"].text(); is_address(url)) return _give(url);
    if (_request.running()) return;
    const Map web = ReplayDeck::to_web(document);
    if (!web.size()) return _tell_bad(tr("This replay has nothing to put on the web."));
    if (site_url("").empty()) return _tell_bad(tr("This copy of the game has no web site to share on."));

    _tell_good("🔗", tr("Putting the replay on %s...", site_host()));
    std::vector<std::string> headers = site_headers();
    headers.push_back("Content-Type: application/json");
    const Request request{.url = site_url("/replays/share.php"),
        .headers = headers,
        .post = to_json(Map{{"nick", this_player().nick}, {"replay", web}}),
        .timeout_ms = 30000};
    _request = fetch(this, request, [this, path](const Answer& answer) {
        _answered(path, answer.outcome == Answer::answered ? answer.status : 0, answer.body);
    });
}

void ReplaySharing::_answered(const std::string& path, int status, const std::string& body) {
    const auto answer = parse_json(body);
    const Map result = answer ? answer->map() : Map();
    const std::string url = result["url"].text(), error = result["error"].text();
    if (status && result["ok"].flag() && is_address(url)) {
        Replay->set_web_url(path, url);
        _give(url);
        return _main.records->changed.emit();
    }
    _tell_bad(!error.empty() ? plain_text(error)
              : !status      ? no_answer()
                             : tr("The replay could not be shared (%d).", status));
}

void ReplaySharing::save_copy(const std::string& path) {
    const std::string copy = Replay->export_replay(path);
    if (copy.empty()) return _tell_bad(tr("The replay could not be saved on this device."));
    if (is_browser()) {
        WebFiles::download(read_file(copy).value_or(""), copy.substr(copy.rfind('/') + 1), "application/json");
        remove_file(copy);
        return _tell_good("🎞", tr("Replay downloaded"));
    }
    if (is_phone()) share(tr("Send this replay"), copy);
    else show_in_folder(copy);
    const std::string place = CardExport::where_shown(copy);
    _tell_good("🎞", tr("Replay saved to %s", place.empty() ? copy : place));
}

void ReplaySharing::open_file() {
    if (is_browser())
        return WebFiles::pick(".json,application/json", {this, [this](const std::string&, const std::string& bytes) {
                                                             constexpr const char* FILE = "imports/replay.json";
                                                             if (write_file(FILE, bytes)) import(FILE);
                                                         }});
    if (!can_choose_file()) return choose_here.emit();
    choose_file(tr("Open a replay"), "json", {this, [this](const std::string& file) {
                                                  if (!file.empty()) import(file);
                                              }});
}
void ReplaySharing::import(const std::string& file) {
    Replay->import_replay(file, {this, [this, file](const std::string& path) {
                                     // The browser gave us a copy of the chosen file
                                     if (is_browser()) remove_file(file);
                                     if (path.empty()) return _tell_bad(tr("That file is not a Zelvarin replay."));
                                     _tell_good("🎞", tr("Replay added - it is starred, so it is kept."));
                                 }});
}
