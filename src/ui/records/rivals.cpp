#include "ui/records/rivals.h"
#include "core/month_log.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include <cctype>

namespace {
constexpr std::string_view SHELL_CPU_NICKS[] = {"pugilox"};
std::string plain(const std::string& raw) { return trim(plain_text(raw)); }
}

Rivals::Rivals() {
    Net->newgame.connect(this, &Rivals::_begin);
    Net->player_won.connect(this, &Rivals::_winner_known);
    Game->game_ended.connect(this, [this](bool we_won) {
        if (!Game->autopilot.demo) _settle(we_won);
    });
    Game->game_started.connect(this, [this] {
        if (Game->local_game) _round = {};
    });
    Net->disconnected.connect(this, [this] { _round = {}; });
}

bool Rivals::cpu_by_name(std::string_view nick) {
    const std::string name = lower(nick);
    const auto is_digit = [](char c) { return std::isdigit(uint8_t(c)) != 0; };
    if (name.starts_with("bot") && std::all_of(name.begin() + 3, name.end(), is_digit)) return true;
    if (nick.size() < 4 || !name.ends_with("bot")) return false;
    const char before = nick[nick.size() - 4];
    if (before == '_' || before == ' ' || before == '-') return true;
    return nick.ends_with("Bot") && (std::islower(uint8_t(before)) || is_digit(before));
}

void Rivals::_begin() {
    if (Net->is_spectating) return;
    _round = {};
    std::vector<std::string> nicks;
    for (auto& [seat, player] : Net->players) {
        const std::string nick = plain(player.nick);
        if (seat == Net->our_slot || nick.empty() || is_own_nick(nick) || Net->is_cpu(seat) || cpu_by_name(nick))
            continue;
        nicks.push_back(nick);
        const bool team_mate = Net->side_of(seat) == Net->side_of(Net->our_slot);
        if (!team_mate && !Net->raid_active) _round.rivals.insert(kept_key(nick));
    }
    if (nicks.empty()) return;
    MonthLog::opponents(nicks);
    Settings->add_recent_opponents(nicks, Net->current_channel);
}

void Rivals::_winner_known(int seat) {
    _round.winner = seat;
    if (_round.lost) _settle(false);
}

void Rivals::_settle(bool we_won) {
    if (_round.rivals.empty()) return;
    if (we_won) {
        for (const std::string& key : _round.rivals) Settings->h2h_add(key, true);
    } else {
        if (_round.winner <= 0 || _round.winner == Net->our_slot) {
            _round.lost = true;
            return;
        }
        const auto winner = Net->players.find(_round.winner);
        const std::string key = winner == Net->players.end() ? "" : kept_key(winner->second.nick);
        if (_round.rivals.contains(key)) Settings->h2h_add(key, false);
    }
    _round = {};
    Settings->save_settings();
}

std::vector<Rivals::Recent> Rivals::recent() {
    std::vector<Recent> rows;
    for (const Value& entry : Settings->recent_opponents) {
        const std::string nick = entry["nick"].text();
        if (nick.empty()
            || std::find(std::begin(SHELL_CPU_NICKS), std::end(SHELL_CPU_NICKS), lower(nick))
                   != std::end(SHELL_CPU_NICKS))
            continue;
        rows.push_back({nick, entry["room"].text(), entry["at"].integer64()});
    }
    return rows;
}
