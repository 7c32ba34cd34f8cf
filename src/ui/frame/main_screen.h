// The root of all that players see. It creates the screens and their controllers in one visible order (main_screen.cpp)
// and does none of their work.
//
// A controller is a class with its own state. It gets `main` and reaches its neighbours through it:
// main.toasts->notice("★", tr("Saved"), Palette->NEON_CYAN). It connects to the signals of `Net`, `Game` and `Replay`
// in its constructor, so handlers run in the order of the list below. Controllers survive a change of theme or
// language; the controls of the screens are built anew then (Screen, Screens).
#pragma once
#include "platform/controls/control.h"
#include <memory>

// ui/kit
class Backdrop; class Popups;
// ui/frame
class Screens; class InputRouter; class Toasts; class DisplaySettings; class FirstRun;
class TaskbarFlash; class ServerLinks; class VersionCheck; class PerfSpikes; class DevModes; class MemoryWatch;
// ui/connect, ui/solo
class Connection; class Reconnect; class ConnectScreen; class Identify; class ChannelList; class ChannelBrowser; class Carousel;
class HostGame; class SoloStart; class Daily; class UpdatePrompt;
// ui/lobby
class Lobby; class ChatView; class Composer; class PmConvos; class Scrollback; class Roster; class Friends; class Motd;
// ui/play
class GameView; class RoundFlow; class RoomControls; class GameOver; class RaidHud; class IngameChat; class TouchCalibration;
// modes with rules or screens of their own
class Training; class Pugilox; class ZodiacTrials; class Palisar; class Journey; class TwoPlayers; class TutorialPractice;
// ui/help
class Tips; class Nudges;
// ui/records, ui/people
class Records; class People;
// ui/settings, ui/shell
class SettingsUI; class Options; class Shell;

class MainScreen : public Control {
public:
    MainScreen();
    ~MainScreen() override;
    void start();   // shows the front screen and follows the command line

    // For all screens
    std::unique_ptr<Popups> popups;                // dialogs, the modal stack, Back
    std::unique_ptr<Screens> screens;              // switching and rebuilding
    std::unique_ptr<Toasts> toasts;                // notices and their inbox
    std::unique_ptr<InputRouter> input_router;
    std::unique_ptr<Backdrop> backdrop;
    std::unique_ptr<DisplaySettings> display;      // frame-rate cap, vsync, window
    std::unique_ptr<TaskbarFlash> taskbar;   // flashes while the player looks at another window

    // Connections to servers, their rooms and rounds
    std::unique_ptr<Connection> connection;
    std::unique_ptr<Reconnect> reconnect;
    std::unique_ptr<Identify> identify;
    std::unique_ptr<ChannelList> channel_list;
    std::unique_ptr<RoundFlow> round;
    std::unique_ptr<RoomControls> room_controls;

    // The screens and their parts
    std::unique_ptr<GameView> game_view;
    std::unique_ptr<GameOver> game_over;
    std::unique_ptr<RaidHud> raid_hud;
    std::unique_ptr<IngameChat> ingame_chat;
    std::unique_ptr<TouchCalibration> calibration;
    std::unique_ptr<Lobby> lobby;
    std::unique_ptr<ChatView> chat;                // the partyline
    std::unique_ptr<Composer> chat_composer;
    std::unique_ptr<PmConvos> pm_convos;
    std::unique_ptr<Scrollback> scrollback;
    std::unique_ptr<Roster> roster;
    std::unique_ptr<Friends> friends;
    std::unique_ptr<Motd> motd;
    std::unique_ptr<ConnectScreen> connect_screen; // the front menu
    std::unique_ptr<HostGame> host_game;
    std::unique_ptr<ChannelBrowser> channel_browser;
    std::unique_ptr<Carousel> carousel;
    std::unique_ptr<SoloStart> solo;
    std::unique_ptr<Daily> daily;
    std::unique_ptr<Pugilox> pugilox;              // fights on a server
    std::unique_ptr<Training> training;   // fights against the CPU
    std::unique_ptr<ZodiacTrials> trials;
    std::unique_ptr<Palisar> palisar;              // the story campaign
    std::unique_ptr<Journey> journey;
    std::unique_ptr<TwoPlayers> two_players;
    std::unique_ptr<TutorialPractice> lessons;
    std::unique_ptr<Options> options;   // the player's options
    std::unique_ptr<SettingsUI> settings_ui;
    std::unique_ptr<Records> records;   // replays, ranks, achievements
    std::unique_ptr<People> people;   // quick play, friends, challenges
    std::unique_ptr<Shell> shell;   // the arcade front-end; comes last because it listens to all of the above

    // Start-up and tools
    std::unique_ptr<FirstRun> first_run;
    std::unique_ptr<ServerLinks> links;
    std::unique_ptr<VersionCheck> version_check;
    std::unique_ptr<UpdatePrompt> update_prompt;
    std::unique_ptr<PerfSpikes> spikes;
    std::unique_ptr<DevModes> dev;
    std::unique_ptr<MemoryWatch> memory_watch;
    std::unique_ptr<Tips> tips;
    std::unique_ptr<Nudges> nudges;

private:
    void _tell_problem();   // tells the player if the settings can't be read or saved
};
