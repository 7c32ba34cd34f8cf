// What the records ask of the screens around them. Harmless by itself; the main screen connects it, tests listen to it.
#pragma once
#include "base/geometry.h"
#include "base/signals.h"
#include "ui/records/presence.h"
#include <functional>
#include <map>

struct Surroundings {
    template <class... A> using Tell = std::function<void(A...)>;
    template <class R, class... A> using Ask = std::function<R(A...)>;

    // Words for the player; plain texts
    Tell<std::string /*glyph*/, std::string /*text*/, Color, std::string /*kind*/, Map /*data*/> notice = [](auto&&...) {};
    Tell<std::string /*glyph*/, std::string /*title*/, std::string /*kind*/, Map /*data*/> achievement = [](auto&&...) {};
    Tell<int /*days*/> ritual_nudge = [](int) {};  // keep the streak alive
    Tell<std::string> status = [](auto&&) {};      // the line under the classic screens
    Tell<std::string> chat_line = [](auto&&) {};   // a system line in the partyline
    Signal<> changed;                              // pages that show records read them anew

    // Ways to elsewhere
    Tell<std::string /*host*/, int /*port*/, std::string /*mode*/> connect = [](auto&&...) {};   // a name is asked for first, where it is due
    Tell<std::string /*room*/, bool /*watch*/> join_after_login = [](auto&&...) {};
    Tell<std::string /*room*/> join_room = [](auto&&) {};
    Tell<> ask_for_server = [] {};                 // the connect dialog
    Tell<> play_cpu = [] {};                       // a game without a server
    Tell<> show_room = [] {};
    Tell<std::string> show_page = [](auto&&) {};   // of the shell
    Tell<> flash_taskbar = [] {};
    Tell<std::string /*nick*/> open_chat = [](auto&&) {};   // a private one
    Tell<std::string /*nick*/, bool> set_friend = [](auto&&...) {}, set_muted = [](auto&&...) {};

    // How things stand
    bool fights = false;                           // Pugilox is there: without it nobody is challenged
    Ask<bool> in_round = [] { return false; };     // a game is shown as running
    Ask<bool> watch_mode = [] { return false; };   // we came to watch
    Ask<bool> shell_is_front = [] { return false; };   // in place of the classic menus
    Ask<bool> shell_shown = [] { return false; };
    Ask<bool> is_moderator = [] { return false; };
    Ask<bool, int /*seat*/> is_away = [](int) { return false; };
    Ask<std::map<std::string, std::string>> friends = [] { return std::map<std::string, std::string>(); };   // key -> nick
    struct Session { int games = 0, wins = 0, quad_games = 0, lines = 0; double ppm_sum = 0; };   // since the program started
    Ask<Session> session = [] { return Session(); };
    Ask<std::string, std::string /*nick*/> nick_color = [](auto&&) { return "#dcdcec"; };
    std::function<void(class Control& to, const std::string& nick, float side)> add_avatar = [](auto&&...) {};
    Ask<bool, std::string /*nick*/> is_muted = [](auto&&) { return false; };
    Presence presence;                             // the public feed
    struct Friend { std::string nick{}, host{}; int port = 0; std::string kind = "zelvarin", server{}, chan{}; bool watching = false; };
    Ask<std::vector<Friend>> online_friends = [] { return std::vector<Friend>(); };   // as that feed knows them
    Ask<std::string, std::string /*room*/> room_art = [](auto&&) { return "default"; };   // the key of its picture
};
inline Surroundings around;
