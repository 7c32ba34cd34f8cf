#include "ui/people/challenges.h"
#include "base/clock.h"
#include "core/palette.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/chat_view.h"
#include "ui/shell/shell.h"

static std::string plain(const std::string& raw) { return trim(plain_text(raw)); }

Challenges::Challenges(MainScreen& main) : _main(main) {
    Net->vs_challenge.connect(this, &Challenges::_on_challenge);
    Net->vs_challenge_reply.connect(this, &Challenges::_on_reply);
    Net->disconnected.connect(this, [this] {
        _no_answer.stop();
        const bool open = !from().empty();
        _theirs = {};
        if (open) closed.emit();
    });
    Game->game_started.connect(this, [this] {
        _no_answer.stop();
        answer(false, "busy");
    });
}

bool Challenges::can_challenge(const std::string& nick) const {
    return _main.pugilox->there && Net->is_native() && Net->is_connected_to_server() && Net->vs_challenges_ok
        && !person_key(nick).empty() && !is_own_nick(nick);
}
void Challenges::challenge(const std::string& nick) {
    if (can_challenge(nick)) Net->send_vs_challenge(plain(nick));
}

std::string Challenges::reply_text(const std::string& state, const std::string& nick) {
    struct {
        const char *state, *text;
    } texts[] = {{"sent", "Challenge sent to %s"}, {"accepted", "%s accepted. To the arena!"},
        {"declined", "%s declined your challenge"}, {"busy", "%s is in a game right now"},
        {"timeout", "No answer from %s"}, {"unavailable", "%s can't take Pugilox challenges right now"},
        {"youbusy", "Finish your game before you challenge anyone"},
        {"wait", "Give it a moment before challenging again"}, {"closed", "Pugilox isn't open on this server"},
        {"expired", "%s's challenge has already lapsed"}};
    for (auto& one : texts)
        if (state == one.state) return tr(one.text, nick);
    return "";
}

void Challenges::_on_reply(const std::string& raw, const std::string& state) {
    const std::string nick = plain(raw);
    const auto tell = [this, nick](const std::string& what) {
        const std::string text = reply_text(what, nick);
        const bool good = what == "sent" || what == "accepted";
        if (!text.empty())
            _main.toasts->notice(
                "⚔", text, good ? Palette->NEON_YELLOW : Palette->TEXT_DIM, "challenge", {{"nick", nick}});
    };
    _no_answer.stop();
    if (state == "sent") _no_answer = after_ms(this, (CHAL_ANSWER_S + 3) * 1000, [tell] { tell("timeout"); });
    tell(state);
    if (state == "accepted") _to_room();
}

void Challenges::_on_challenge(const std::string& raw) {
    const std::string nick = plain(raw);
    if (nick.empty() || _main.chat->is_muted(nick)) return;
    if (!_main.pugilox->there) return Net->answer_vs_challenge(nick, false, "unavailable");
    if (Game->in_game || now_ms() < _rest_until_ms) return Net->answer_vs_challenge(nick, false, "busy");
    if (!from().empty()) {
        if (!same_person(nick, from())) Net->answer_vs_challenge(nick, false, "busy");
        return;
    }
    _theirs = {.from = nick,
        .due_ms = now_ms() + CHAL_ANSWER_S * 1000,
        .countdown = after_ms(this, CHAL_ANSWER_S * 1000, [this] { answer(false, "timeout"); })};
    const ActsByItself unasked;   // the question counts as unasked, even right after a command of the player
    asked.emit();
}
int Challenges::seconds_left() const { return from().empty() ? 0 : int((_theirs.due_ms - now_ms() + 999) / 1000); }

void Challenges::answer(bool accept, const std::string& reason) {
    const std::string nick = from();
    if (nick.empty()) return;
    _theirs = {};
    if (!accept) _rest_until_ms = now_ms() + REST_MS;
    closed.emit();
    Net->answer_vs_challenge(nick, accept, reason);
    if (accept) _to_room();
}
void Challenges::_to_room() {
    if (shell_is_front() && _main.shell->showing()) _main.screens->show_room();
}
