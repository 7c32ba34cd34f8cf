#include "game/replay.h"
#include "base/clock.h"
#include "core/maker.h"
#include "core/room_name.h"
#include "net/protocol_line.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include <algorithm>
#include <cctype>

namespace {

constexpr std::string_view WEB_CELLS = "0123456789abcdefghijklm";
constexpr int WEB_FRAME_MS = 200, WEB_ADD_CODE = 22, FULL_HP = 100, ROUNDS_TO_WIN = 2;
constexpr size_t WEB_MAX_FRAMES = 12000;

std::string stamp_of(const Map& document) {
    const Date date = utc_date(document.has("date") ? document["date"].real() : unix_time());
    return fmt("%04d%02d%02d-%02d%02d%02d", date.year, date.month, date.day, date.hour, date.minute, date.second);
}
std::string file_name(const Map& document) {
    std::string names;
    int count = 0;
    std::map<int, std::string> nicks;
    for (auto& [seat, player] : document["players"].map()) nicks[Value(seat).integer()] = player["nick"].text();
    for (auto& [seat, nick] : nicks) {
        std::string name = nick;
        std::erase_if(name, [](char c) { return !std::isalnum(uint8_t(c)) && c != '_' && c != '-'; });
        if (name.empty() || ++count > 2) continue;
        names += (count == 1 ? "-" : "-vs-") + name.substr(0, 16);
    }
    return fmt("zelvarin-replay-%s%s.json", stamp_of(document), names);
}

// ---- the web viewer's document

std::string web_cells(const Field& board) {
    std::string out;
    for (const uint8_t cell : board) out += cell == Protocol::CONCRETE ? 'm' : WEB_CELLS[cell];
    return out;
}
std::string standing_line(const List& seats, const Value& standing) {
    std::string line = fmt("vs %d", std::max(1, standing["r"].integer()));
    for (const Value& seat : seats)
        line +=
            fmt(" %d %d %d", seat, standing["hp"][seat.text()].integer(FULL_HP), standing["w"][seat.text()].integer());
    return line;
}
std::string one_word(const Value& text) {
    std::string out = lower(text.text());
    std::erase_if(out, [](char c) { return std::isspace(uint8_t(c)); });
    return out;
}
// The line by which the native protocol tells such an event of a fight; empty for any other event.
std::string fight_line(const List& seats, const Map& e) {
    const std::string kind = e["k"].text();
    if (kind == "vs") return standing_line(seats, e);
    if (kind == "ve") return fmt("vsev %s %d %d", one_word(e["n"]), e["s"].integer(), e["a"].integer());
    if (kind == "vm2") return fmt("vsmeter %d %d", e["s"].integer(), e["f"].real() * 100);
    if (kind == "vr") return fmt("vsround %d %d", e["r"].integer(), e["w"].integer());
    if (kind == "vm") return fmt("vsmatch %d", e["w"].integer());
    return "";
}

class WebFrames {   // at most one board of a seat in 200 ms, and the last of each
public:
    void add(int ms, int seat, const Field& board) {
        List frame{ms, seat, web_cells(board)};
        const auto last = _shown.find(seat);
        if (last != _shown.end() && ms < last->second + WEB_FRAME_MS) {
            _waiting[seat] = std::move(frame);
            return;
        }
        _shown[seat] = ms;
        _waiting.erase(seat);
        _frames.push_back(std::move(frame));
    }
    List take() {
        for (auto& [seat, frame] : _waiting) _frames.push_back(frame);
        std::stable_sort(_frames.begin(), _frames.end(),
            [](const Value& a, const Value& b) { return a.list()[0].integer() < b.list()[0].integer(); });
        if (_frames.size() > WEB_MAX_FRAMES) _frames.erase(_frames.begin(), _frames.end() - WEB_MAX_FRAMES);
        return std::move(_frames);
    }

private:
    List _frames;
    std::map<int, int> _shown;
    std::map<int, List> _waiting;
};

}   // namespace

std::vector<std::string> ReplayDeck::copy_folders() {
    std::vector<std::string> folders;
    if (const std::string downloads = downloads_folder(); !downloads.empty())
        folders = {downloads + "/Zelvarin", downloads};
    folders.push_back("exports");
    return folders;
}
std::string ReplayDeck::export_replay(const std::string& path, std::vector<std::string> folders) {
    Map document = ReplayFiles::read(path);
    if (!document.size()) return "";
    document.erase("fav");
    if (folders.empty()) folders = copy_folders();
    for (const std::string& folder : folders) {
        const std::string copy = folder + "/" + file_name(document);
        if (!folder.empty() && ReplayFiles::write(copy, document)) return full_path(copy);
    }
    return "";
}

static std::string take_in(const std::string& file, const std::string& site) {
    Map document = ReplayFiles::checked(ReplayFiles::read(file));
    if (document["date"].integer64() <= 0) return "";
    if (site.empty() || !document["web_url"].text().starts_with(site)) document.erase("web_url");
    // A date in the future would keep this replay at the top of the list
    const int64_t date = ReplayFiles::claim_date(std::min(document["date"].integer64(), int64_t(unix_time())));
    document.set("date", date);
    document.set("fav", true);   // so it is never pruned
    document.set("imported", true);
    const std::string path = ReplayFiles::path_of(date);
    if (!ReplayFiles::write(path, document)) return remove_file(path), "";
    return path;
}
void ReplayDeck::import_replay(const std::string& file, Action<std::string> done) {
    _in_folder([file, site = site_url("/")] { return take_in(file, site); }, done);
}

Map ReplayDeck::to_web(const Map& stored) {
    const Map document = ReplayFiles::checked(stored);
    const List& seats = document["vs_seats"].list();
    const bool versus = document["versus"].flag() && seats.size() == 2;
    WebFrames boards;
    List attacks, log;
    std::set<int> died;
    Map chars = document["vs_chars"].map(), wins;
    if (versus && document["vs_open"].map().size()) log.push_back(List{0, standing_line(seats, document["vs_open"])});
    for (const Value& event : document["events"].list()) {
        const Map& e = event.map();
        const std::string kind = e["k"].text();
        const int ms = e["t"].integer(), seat = e["s"].integer();
        if (kind == "f") {
            if (const auto board = ReplayFiles::board_of(e["b"]); board && seat > 0) boards.add(ms, seat, *board);
        } else if (kind == "sp") {
            const int code = e["c"].integer();
            if (code)
                attacks.push_back(
                    List{ms, e["fr"].integer(), e["to"].integer(), code > 0 ? code : WEB_ADD_CODE, std::max(1, -code)});
        } else if (kind == "d") {
            died.insert(seat);
        } else if (kind == "vc") {
            chars.set(std::to_string(seat), e["key"]);
        } else if (versus) {
            if (kind == "vs") wins = e["w"].map();
            if (const std::string line = fight_line(seats, e); !line.empty()) log.push_back(List{ms, line});
        }
    }
    List frames = boards.take();
    if (frames.empty()) return {};

    std::map<int, Map> players;
    std::string winner;
    for (auto& [at, player] : document["players"].map()) {
        const int seat = Value(at).integer();
        const std::string name = trim(plain_text(player["nick"].text()));
        if (seat <= 0 || name.empty()) continue;
        const bool won = seat == document["winner"].integer(), lost = died.contains(seat);
        if (won) winner = name;
        players[seat] = {{"slot", seat}, {"name", name}, {"died", int(lost)},
            {"outcome", won    ? "w"
                        : lost ? "l"
                               : "s"}};
    }
    List people;
    for (auto& [seat, player] : players) people.push_back(player);
    Map web{{"id", ""}, {"ch", room_name(document["channel"].text())}, {"start", document["date"]},
        {"dur", document["duration_ms"]}, {"winner", winner}, {"players", people}, {"w", Protocol::FIELD_WIDTH},
        {"h", Protocol::FIELD_HEIGHT}, {"frames", std::move(frames)}, {"events", attacks}};
    if (versus)
        web.set("versus", Map{{"seats", seats}, {"chars", chars}, {"costumes", document["vs_costumes"]}, {"wins", wins},
                              {"hp", FULL_HP}, {"rounds", ROUNDS_TO_WIN}, {"log", log}});
    return web;
}
