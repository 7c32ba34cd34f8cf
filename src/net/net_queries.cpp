#include "base/clock.h"
#include "base/jobs.h"
#include "core/room_name.h"
#include "net/net_line.h"

using Protocol::parts;
using Protocol::Words;

// Each question has a short connection of its own: one line goes out, and plain text comes back until an end mark.
namespace {

constexpr int TURN_MS = 10000, CONNECT_MS = 3000, READ_MS = 3000;
constexpr size_t MOST_BYTES = 1 << 20, MOST_ENTRIES = 2000;   // how much of an answer is read

std::vector<std::string> lines_of(std::string_view answer) {
    std::vector<std::string> lines;
    for (const auto line : parts(answer, '\n', MOST_ENTRIES))
        if (std::string text = trim(to_utf8(line)); !text.empty() && text != "+OK") lines.push_back(std::move(text));
    return lines;
}
Map record_in(std::string_view answer) {   // finds the JSON object within an answer
    const size_t from = answer.find('{'), to = answer.rfind('}');
    if (from == answer.npos || to == answer.npos || to < from) return {};
    const auto record = parse_json(to_utf8(answer.substr(from, to - from + 1)));
    return record ? record->map() : Map();
}

std::vector<Sitting> sittings_in(std::string_view answer) {   // "players: Ann@#lobby Bob@#duel"
    constexpr std::string_view MARK = "players:";
    std::vector<Sitting> found;
    for (const auto line : parts(answer, '\n')) {
        const size_t at = line.find(MARK);
        if (at == line.npos) continue;
        const Words words(line.substr(at + MARK.size()));
        for (size_t i = 0; i < words.size() && found.size() < MOST_ENTRIES; ++i) {
            const std::string_view word = words[i];
            const size_t sign = word.rfind('@');
            if (sign == word.npos || sign == 0) continue;
            found.push_back(
                {trim(plain_text(to_utf8(word.substr(0, sign)))), room_name(to_utf8(word.substr(sign + 1)))});
        }
    }
    return found;
}

bool is_complete(std::string_view question, std::string_view answer) {
    if (question == "query") {
        const size_t players = answer.find("players:");
        return players != answer.npos && answer.find('\n', players) != answer.npos;
    }
    // "+OK" ends the answer only as a line of its own, since a text may hold it, too
    for (size_t at = 0; (at = answer.find("+OK", at)) != answer.npos; at += 3) {
        const size_t end = answer.find_first_not_of("\r ", at + 3);
        if ((at == 0 || answer[at - 1] == '\n') && (end == answer.npos || answer[end] == '\n')) return true;
    }
    return false;
}

// Removes the frame with which native servers greet every connection, also one that only asks.
void drop_greeting(std::string& answer) {
    const auto header = parts(answer, ' ', 3);
    if (!answer.starts_with('\xff') || header.size() < 3) return;
    const size_t length = size_t(std::clamp(Words::to_int(header[1]), 0, int(Protocol::MAX_FRAME)));
    if (header[2].size() >= length) answer = std::string(header[2].substr(length));
}

}

struct NetClient::Question {
    std::string line, answer{};
    std::function<void(const std::optional<std::string>&)> done;
    std::string address{};
    int port = 0;
    std::unique_ptr<Stream> stream{};
    int64_t until = now_ms() + TURN_MS;
    bool sent = false;

    // Starts the question if it may: the browser has one such connection at a time
    bool has_begun(const NetClient& net) {
        const int most = net.is_connected_to_server() ? 2 : 1;
        if (stream || (web_streams() >= most && now_ms() < until)) return stream != nullptr;
        stream = net.dialer(address, port);
        until = now_ms() + CONNECT_MS;
        return true;
    }
    bool finished() {
        const auto state = stream->poll();
        if (!sent && state == Stream::open) {
            stream->write(line + "\n");
            until = now_ms() + READ_MS;
            sent = true;
        }
        answer += stream->read();
        drop_greeting(answer);
        const bool over =
            now_ms() >= until || (state != Stream::open && state != Stream::connecting) || answer.size() > MOST_BYTES;
        return over || is_complete(line, answer);
    }
};

// `done` gets what came within the time, or nothing when the server can't be reached.
void NetClient::_ask(
    std::string host, int port, const std::string& line, std::function<void(const std::optional<std::string>&)> done) {
    const bool of_present = host.empty();   // the answer counts only while the player stays connected
    if (of_present) host = last_host;
    if (port <= 0) port = last_port;
    const auto question = std::make_shared<Question>(
        Question{.line = line, .done = [this, of_present, run = _run, done = std::move(done)](const auto& answer) {
                     done(of_present && run != _run ? std::nullopt : answer);
                 }});
    if (host.empty()) return question->done({});
    run_job(
        this, [host, resolver = resolver] { return resolver(host); },
        [this, question, port](const std::vector<std::string>& found) {
            if (found.empty()) return question->done({});
            question->address = found[0];
            question->port = port;
            question->has_begun(*this);
            _questions.push_back(question);
            _poll_questions.start();
        });
}
void NetClient::_step_questions() {
    const auto questions = _questions;   // a handler may ask the next one
    for (const auto& question : questions) {
        if (!question->has_begun(*this) || !question->finished()) continue;
        std::erase(_questions, question);
        question->stream.reset();
        question->done(question->sent ? std::optional(question->answer) : std::nullopt);
    }
    if (_questions.empty()) _poll_questions.stop();
}

// ---- channels

void NetClient::request_channels(const std::string& host, int port) {
    const bool rules = is_native() || !host.empty();
    _ask(host, port, "listchan", [this, host, port, rules](const std::optional<std::string>& answer) {
        if (!answer) return host.empty() ? void() : rooms_unknown.emit(host);
        if (rules)
            _ask(host, port, "listrules", [this](const auto& rules) {
                if (rules) _set_rules(*rules);
            });
        _set_channels(*answer);
    });
}
void NetClient::_set_channels(std::string_view answer) {   // "#lobby" "For everybody" 3 6 10 0
    std::vector<Channel> found;
    for (const auto& line : lines_of(answer)) {
        const auto quoted = parts(line, '"', 5);
        if (quoted.size() < 5 || !quoted[0].empty() || room_name(quoted[1]).empty()) continue;
        const Words numbers(quoted[4]);
        if (numbers.size() < 4) continue;
        found.push_back({room_name(quoted[1]), std::string(quoted[3]), numbers.number(0), numbers.number(1),
            numbers.number(2), numbers.number(3)});
    }
    if (found.empty()) return;
    std::stable_sort(found.begin(), found.end(), [](const Channel& a, const Channel& b) {
        return a.pri != b.pri ? a.pri > b.pri : natural_less(lower(a.name), lower(b.name));
    });
    if (is_connected_to_server()) is_multichannel = true;
    channels = std::move(found);
    channel_list.emit(channels);
}
void NetClient::_set_rules(std::string_view answer) {   // "#lobby" classic srs
    std::map<std::string, std::vector<std::string>> rules;
    for (const auto& line : lines_of(answer))
        if (const auto quoted = parts(line, '"', 3); quoted.size() == 3 && quoted[0].empty())
            rules[room_key(quoted[1])] = Words(lower(quoted[2])).from(0);
    bool changed = false;
    for (Channel& channel : channels)
        if (const auto known = rules.find(room_key(channel.name)); known != rules.end()) {
            channel.rules = known->second;
            changed = true;
        }
    if (changed) channel_list.emit(channels);
}
void NetClient::request_featured(const std::string& host, int port) {
    _ask(host, port, "featured", [this](const std::optional<std::string>& answer) {
        if (answer) _set_featured(*answer);
    });
}
void NetClient::_set_featured(std::string_view answer) {
    std::vector<FeaturedRow> rows;
    for (const auto& line : lines_of(answer)) {
        const std::string_view text = line;
        if (text.starts_with("feat ") && rows.size() < MOST_FEATURED)
            if (auto row = _parse_feat(text.substr(5))) rows.push_back(std::move(*row));
        if (text.starts_with("featx ")) _mark_featured(rows, text.substr(6));
    }
    if (rows.empty()) return;
    featured = std::move(rows);
    featured_changed.emit(featured);
}

void NetClient::enter_channel(const std::string& name) {
    const std::string room = utf8_first(room_name(plain_text(name)), LONGEST_NAME);
    if (same_room(room, current_channel)) return;
    current_channel = room;
    channel_changed.emit();
}
bool NetClient::in_room() const {
    const Table& table = server_table();
    return is_connected_to_server() && (!current_channel.empty() || table.our_slot > 0 || table.is_spectating);
}
bool NetClient::is_srs_channel() const {
    return is_connected_to_server() && room_key(current_channel).starts_with("srs-");
}
bool NetClient::chan_is_idle() const {
    return chan_flags_known && std::find(chan_flags.begin(), chan_flags.end(), "idle") != chan_flags.end();
}
std::string NetClient::option_value(std::string_view name) const {   // "speed=fast Pieces:7 mode classic"
    const Words words(options_text);
    const std::string key = lower(name);
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string word = lower(words[i]);
        if (word.starts_with(key + "=") || word.starts_with(key + ":"))
            return std::string(words[i].substr(key.size() + 1));
        if (word == key && i + 1 < words.size()) return std::string(words[i + 1]);
    }
    return {};
}

// ---- players

void NetClient::request_my_profile(const std::string& want_nick, const std::string& host, int port) {
    const std::string who = want_nick.empty() ? registered_nick() : trim(want_nick);
    _ask_record("profile", sent_nick(who), host, port, [this, who](const Map& record) {
        if (record["found"].flag()) my_profile.emit(record);
        else my_profile_missing.emit(who, record.size() == 0);
    });
}
void NetClient::request_profile(const std::string& who, const std::string& host, int port) {
    _ask_record(
        "profile", sent_nick(who), host, port, [this, who](const Map& record) { profile_result.emit(who, record); });
}
void NetClient::request_ladder(const std::string& which, const std::string& host, int port) {
    _ask_record(
        "ladder", trim(which), host, port, [this, which](const Map& record) { ladder_result.emit(which, record); });
}
void NetClient::_ask_record(const std::string& what, const std::string& name, const std::string& host, int port,
    std::function<void(const Map&)> done) {
    if (name.empty() && what == "profile") return done({});
    std::string line = trim(what + " " + name);
    std::erase_if(line, [](char c) { return c == '\n' || c == '\r'; });   // one question a line
    _ask(host, port, line,
        [done](const std::optional<std::string>& answer) { done(answer ? record_in(*answer) : Map()); });
}

void NetClient::request_my_channel(const std::string& want_nick) {
    if (person_key(want_nick).empty() || last_host.empty()) return;
    _ask({}, 0, "query", [this, want_nick](const std::optional<std::string>& answer) {
        for (auto& [who, channel] : sittings_in(answer.value_or("")))
            if (same_person(who, want_nick) && !channel.empty()) return my_channel.emit(channel);
    });
}
void NetClient::request_channel_users() {
    if (last_host.empty()) return;
    _ask({}, 0, "query", [this](const std::optional<std::string>& answer) {
        if (!answer) return;
        channel_users.clear();
        for (auto& [who, channel] : sittings_in(*answer))
            if (!who.empty() && !channel.empty()) channel_users[room_key(channel)].push_back(who);
        channel_users_at = now_ms();
        channel_users_updated.emit();
    });
}
std::vector<Sitting> NetClient::sittings() const {
    std::map<std::string, std::string> written;
    for (const Channel& room : channels) written.emplace(room_key(room.name), room.name);
    std::vector<Sitting> all;
    for (const auto& [key, nicks] : channel_users) {
        const auto known = written.find(key);
        for (const std::string& nick : nicks) all.push_back({nick, known == written.end() ? key : known->second});
    }
    return all;
}
