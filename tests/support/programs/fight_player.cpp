// One side of a fight on a test server: drops every piece where it is, and writes down every word that shows between
// the fighters.
// fight_player FILE PORT NICK ROOM [watch|leave]
// watch: only watches the fight. leave: leaves in the second round.
#include "app/services.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/connect/connection.h"
#include "ui/fight/versus_hud.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/play/game_view.h"
#include <set>
#include <thread>

int main(int count, char** words) {
    if (count < 5) return 2;
    const std::string file = words[1], nick = words[3], room = words[4], way = count > 5 ? words[5] : "";
    const ScratchFolder folder;
    Headless display({640, 430});
    display.set_frame_ms(25);
    std::string seen;
    {
        const Services services;
        Settings->nick = nick;
        Settings->preferred_fighter = nick == "Ann" ? "jolt" : "dread";
        Settings->nick_chosen = Settings->pugilox_intro_seen = true;
        Settings->auto_reconnect = false;
        auto& main = scene.root().add<MainScreen>();
        settle_in();
        main.start();
        while (main.popups->back()) display.frame();
        main.connection->connect("127.0.0.1", int(whole_number(words[2]).value_or(0)), Protocol::MODE_ZELVARIN);
        struct Ear : Owner {
        } ear;
        Net->logged_in.connect_once(&ear, [&] {
            later(&ear, [&] { way == "watch" ? Net->send_pline("/watch " + room) : Net->join_channel(room); });
        });
        int after = 0, ready = 0;
        std::string last;
        for (int frames = 0; frames < 20'000 && after < 240; ++frames) {
            if (Game->playing && frames % 5 == 0) display.press("hard_drop");
            if (Net->current_channel == room && way != "watch" && ++ready == 20) Net->send_ready(true);
            display.frame();
            main.game_view->fight->walk([&](Control& control) {
                const auto* const label = dynamic_cast<Label*>(&control);
                if (label && label->shown() && label->text() != last && label->text().size() > 3
                    && !label->text().starts_with('+'))
                    seen += (last = label->text()) + "\n";
                return true;
            });
            const bool leaves = way == "leave" && Net->vs_round == 2 && Game->playing;
            if (Net->vs_winner > 0 || leaves || (frames > 600 && !Net->is_connected_to_server())) ++after;
            if (leaves) break;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        scene.root().clear();
        display.frame();
    }
    write_file(std::filesystem::absolute(file).string(), seen);
}
