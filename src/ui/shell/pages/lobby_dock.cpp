#include "core/audio.h"
#include "core/option_table.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/kit.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/auto_ready.h"
#include "ui/people/people.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/settings/options.h"
#include "ui/shell/kit.h"
#include "ui/shell/live.h"
#include "ui/shell/pages/lobby_parts.h"
#include "ui/shell/shell.h"

namespace {

struct State {   // the state of the room and of our seat, which decides about the buttons
    bool idle = false, playing = false, watching = false, seated = false;
    bool asks_ready = false, ready = false, all_ready = false;
    bool host = false, hosted = false;   // hosted: a player starts the games, not the server
    bool fights = false, needs_fighter = false, against_cpu = false;
    bool may_watch = false, auto_ready = false;
    int ready_count = 0, ready_need = 0;
    bool operator==(const State&) const = default;
};
State state_of(const MainScreen& main) {
    const RoomControls& room = *main.room_controls;
    const Table& table = Net->server_table();
    State now{.idle = Net->chan_is_idle(),
        .playing = main.round->in_progress,
        .watching = table.is_spectating || main.round->watch_mode,
        .seated = table.our_slot > 0};
    now.asks_ready =
        Net->ready_available && Net->is_native() && !now.idle && !now.playing && !now.watching && now.seated;
    now.ready = room.is_ready();
    now.all_ready = Net->ready_need > 0 && Net->ready_count() >= Net->ready_need;
    now.host = room.is_moderator();
    now.hosted = !table.versus_mode && !now.idle && table.vs_lobby_kind == 0;
    now.fights = table.versus_mode;
    now.needs_fighter = room.needs_fighter();
    now.against_cpu = now.fights && table.vs_lobby_kind == 2 && !now.watching;
    now.may_watch = Net->is_native() && !Net->is_builtin_server && !now.idle;
    now.auto_ready = main.people->auto_ready->on();
    now.ready_need = Net->ready_need;
    now.ready_count = std::min(Net->ready_count(), Net->ready_need);
    return now;
}

// ---- The main button

enum class Act { none, find_game, take_seat, choose_fighter, be_ready, wait_no_more, start };
// Text and action of the main button, which is hidden without a text
struct Block {
    std::string text{};
    Act act = Act::none;
};

Block block_of(const State& now) {
    if (now.idle) return {tr("FIND A GAME"), Act::find_game};
    if (now.watching) return now.may_watch ? Block{tr("TAKE A SEAT"), Act::take_seat} : Block{tr("WATCHING")};
    if (now.needs_fighter) return {tr("CHOOSE A FIGHTER"), Act::choose_fighter};
    if (now.fights)
        return !now.asks_ready ? Block()
             : now.ready       ? Block{tr("WAITING FOR A MATCH…"), Act::wait_no_more}
                               : Block{tr("READY"), Act::be_ready};
    if (now.playing) return {tr("GAME IN PROGRESS")};
    if (now.asks_ready && now.host && now.all_ready && now.hosted) return {tr("START MATCH"), Act::start};
    if (now.asks_ready && now.ready)
        return {now.host && now.hosted ? tr("WAITING FOR PLAYERS…") : tr("WAITING FOR HOST…"), Act::wait_no_more};
    if (now.asks_ready) return {tr("READY"), Act::be_ready};
    return !now.hosted ? Block() : now.host ? Block{tr("START GAME"), Act::start} : Block{tr("WAITING FOR HOST…")};
}
void act(Shell& shell, Act what) {
    MainScreen& main = shell.main;
    switch (what) {
        case Act::none: return;
        case Act::find_game: return shell.go("rooms");
        case Act::take_seat: return main.room_controls->toggle_seat();
        case Act::choose_fighter: return shell.go("fighter");
        case Act::be_ready: return Net->send_ready(true);
        case Act::wait_no_more: return main.people->auto_ready->set_auto_ready(false), Net->send_ready(false);
        case Act::start: return main.room_controls->toggle_start();
    }
}
using Read = std::function<const State&()>;
void add_block(Control& to, Shell& shell, const Read& now) {
    auto& block = block_button(to, Text(), Palette->NEON_CYAN);
    block.name = "ready";
    block.set_min_size({phone_or(140, 0), phone_or(50, 54)});
    if (is_phone()) {
        block.expand();
        block.set_overflow(Overflow::wrap);
    }
    Wait& pulse = block.attach<Wait>();
    follow(block, shell.changed, now, [&block, &pulse](const State& now) {
        const auto [text, what] = block_of(now);
        const bool waits = what == Act::wait_no_more;
        block.set_visible(!text.empty());
        set_block_text(block, text);
        block.set_disabled(what == Act::none);
        block.set_look(waits               ? glass_look(warn_color())
                       : what == Act::none ? glass_look(quiet_color())
                                           : block_look(what == Act::start ? good_color() : Palette->NEON_CYAN));
        block.set_own_tint({});
        pulse.stop();
        const auto breathe = [&block](float alpha) { block.set_own_tint(Color().alpha(alpha)); };
        if (waits && Settings->ambience > 0)
            pulse = animate(&block, {{900, breathe, Ease::sine, 1, 0.6f}, {900, breathe, Ease::sine, 0.6f, 1}}, 0);
    });
    block.pressed.connect(&shell, [&shell] { act(shell, block_of(state_of(shell.main)).act); });
}

// ---- The small buttons. Phones show signs for the most used ones, and have the others in a menu.

struct Face {
    bool shown = true;
    std::string text{}, hint{};
    bool lit = false;
    bool operator==(const Face&) const = default;
};
struct Tool {
    const char *name, *sign;   // without a sign, phones have the button in the menu "⋯"
    std::function<Face()> face;
    std::function<void(Control& opener)> press;
};

void start_or_stop(MainScreen& main) {
    const int others = main.room_controls->others_still_playing();
    if (others == 0) return main.room_controls->toggle_start();
    const std::string who =
        others == 1 ? tr("One other player is still playing.") : tr("%d other players are still playing.", others);
    // The round may have ended before the player's answer
    main.popups->ask("STOP GAME", who, "STOP GAME", {&main, [&main] {
                                                         if (main.round->in_progress)
                                                             main.room_controls->toggle_start();
                                                     }});
}

std::vector<Tool> tools_of(Shell& shell, RoomView& view, const Read& now) {
    MainScreen& main = shell.main;
    return {
        {"fields", nullptr,
            [now] {
                return Face{
                    !now().idle, tr("SHOW FIELDS"), tr("Watch the boards - the game in progress, or your own well")};
            },
            [&main](Control&) { main.screens->show_game(); }},
        {"winlist", nullptr,
            [now, &main, &view] {
                const int unread = view.winlist ? main.chat->unread() + main.pm_convos->unread() : 0;
                return view.winlist
                         ? Face{!now().idle, unread > 0 ? tr("CHAT (%d)", unread) : tr("CHAT"),
                               tr("Back to the room's chat"), unread > 0}
                         : Face{!now().idle, tr("WINLIST"), tr("Who is winning in this room, in place of the chat")};
            },
            [&shell, &view](Control&) {
                view.winlist = !view.winlist;
                view.chat = true;
                shell.refresh();
            }},
        {"away", nullptr,
            [now] {
                const bool can = Net->away_ok && now().seated && !now().watching;
                return Net->am_away ? Face{can, tr("I'M BACK"), tr("You're marked away - press to come back"), true}
                                    : Face{can, tr("AWAY"),
                                          tr("Mark yourself away: dimmed in the room, and PMs get an automatic reply")};
            },
            [](Control&) { Net->send_pline(Net->am_away ? "/back" : "/away"); }},
        {"channels", "rooms", [] { return Face{true, tr("ROOMS"), tr("This server's rooms: pick one to join")}; },
            [&shell](Control&) { shell.go("rooms"); }},
        {"cpu", nullptr,
            [now] {
                const std::vector<Option> levels = option_row("cpu_level")->kind.options();
                return Face{now().against_cpu,
                    tr("CPU: %s", upper(tr(levels[size_t(std::clamp(Settings->vs_bot_diff, 1, 5) - 1)].name))),
                    tr("Which CPU your next match is against")};
            },
            [&main](Control& opener) {
                std::vector<Item> items;
                for (const Option& level : option_row("cpu_level")->kind.options())
                    items.push_back({.text = tr(level.name) + "  ·  " + tr(level.hint)});
                open_menu(opener, std::move(items),
                    {&main, [&main](int picked) { main.options->set("cpu_level", picked + 1); }},
                    Settings->vs_bot_diff - 1);
            }},
        {"start", nullptr,
            [now] {
                const State& room = now();
                const bool may = room.hosted && room.host && !room.watching;
                return room.playing ? Face{may, tr("STOP GAME"), tr("Stop the match in play")}
                                    : Face{may && room.asks_ready && !room.all_ready, tr("START NOW"),
                                          tr("Start without waiting for everyone to be ready")};
            },
            [&main](Control&) { start_or_stop(main); }},
        {"seat", "eye",
            [now] {
                return now().watching ? Face{now().may_watch, tr("WATCH"), tr("Join the game"), true}
                                      : Face{now().may_watch && now().seated, tr("WATCH"),
                                            tr("Give up your seat and watch this room")};
            },
            [&main](Control&) {
                Audio->play_ui(Net->server_table().is_spectating ? "toggle_off" : "toggle_on");
                main.room_controls->toggle_seat();
            }},
        {"auto_ready", "repeat",
            [now] {
                const bool can = Net->ready_available && Net->is_native() && !now().idle && !now().watching
                              && !now().fights && now().seated;
                return Face{can, tr("AUTO-READY"),
                    tr("Readies you again a few seconds after each game, until you leave the room or press it off"),
                    now().auto_ready};
            },
            [&main](Control&) {
                const bool on = !main.people->auto_ready->on();
                Audio->play_ui(on ? "toggle_on" : "toggle_off");
                main.people->auto_ready->set_auto_ready(on);
            }},
    };
}
void add_tool(Control& to, Shell& shell, const Tool& tool) {
    const bool phone = is_phone();
    auto& button = small_button(to, std::string());
    button.name = tool.name;
    button.set_min_size(phone ? Vec2{46, 50} : Vec2{0, 36});
    if (phone) set_sign(button, tool.sign, 22);
    follow(button, shell.changed, tool.face, [&button, phone](const Face& face) {
        button.set_visible(face.shown);
        if (!phone) button.set_text(face.text);
        button.set_tooltip(phone ? face.text : face.hint);
        Look look = small_look();
        if (face.lit)
            look.normal.box->edge = Palette->NEON_CYAN,
            look.normal.text = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
        button.set_look(look);
    });
    button.pressed.connect(&button, [&button, press = tool.press] { press(button); });
}

}

void add_dock(Control& to, Shell& shell, RoomView& view) {
    auto& state = to.attach<Shared<State>>(&to, shell.changed, [&shell] { return state_of(shell.main); });
    const Read now = [&state]() -> const State& { return state(); };
    const std::vector<Tool> tools = tools_of(shell, view, now);
    if (!is_phone()) {
        auto& small = to.add<Flow>(Vec2{8, 8});
        for (const Tool& tool : tools) add_tool(small, shell, tool);
        add_block(to, shell, now);
    } else {
        auto& line = to.add<Flow>(Vec2{8, 8});
        auto& more = small_button(line, std::string("⋯"));
        more.name = "more";
        more.set_min_size({46, 50});
        more.pressed.connect(&more, [&shell, &more, tools] {
            SmallWindow window = open_beside(more, shell.main);
            for (const Tool& tool : tools)
                if (const Face face = tool.face(); !tool.sign && face.shown)
                    // The page may have closed behind the open menu
                    add_menu_row(window, {.text = face.text, .act = [more = Weak<Button>(&more), press = tool.press] {
                                              if (more) press(*more);
                                          }});
        });
        for (const Tool& tool : tools)
            if (tool.sign) add_tool(line, shell, tool);
        add_block(line, shell, now);
    }
    if (shell.shape().tiny) return;
    auto& count = to.add<Label>(Text(), quiet_ink(13));
    count.set_align(Align::center);
    follow(count, shell.changed, now, [&count](const State& now) {
        count.set_visible(now.asks_ready && now.ready_need > 0);
        count.set_text(tr("%d of %d ready", now.ready_count, now.ready_need));
    });
}
