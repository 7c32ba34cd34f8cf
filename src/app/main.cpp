#include "app/services.h"
#include "core/settings.h"
#include "core/url_scheme.h"
#include "platform/system/files.h"
#include "platform/system/second_start.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/frame/boot.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/version_check.h"
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iomanip>
#include <iostream>

static constexpr struct {
    std::string_view name, value;
    const char* what;
} SWITCHES[] = {
    {"--host", "", "hosts a game on this machine"},
    {"--join", "=ADDRESS", "joins a game"},
    {"--fight", "[=LEVEL]", "a fight against the computer"},
    {"--attract", "", "the game plays itself"},
    {"--frames", "=N", "ends after so many frames"},
    {"--perf", "", "tells of slow frames"},
    {"--perfbench", "", "measures frames"},
    {"--tspin", "", "shows how a piece spins into place"},
    {"--srsdebug", "", "the same, by hand"},
    {"--netbot", "=HOST:PORT:NICK:ROOM", "a client that plays by itself"},
    {"--netwatch", "=HOST:PORT:NICK:ROOM", "one that watches"},
    {"--help", "", "this list"},
    {"--version", "", "which one this is"},
};
// Answers --version, --help and wrong switches without opening a window. Returns the exit code; no value: the game
// starts.
static std::optional<int> answer() {
    if (argument("--version")) {
        std::cout << "Zelvarin " << VersionCheck::APP_VERSION << '\n';
        return 0;
    }
    if (const auto frames = argument("--frames"); frames && whole_number(*frames).value_or(-1) < 0) {
        // Else the game would run on, and a script would wait for ever
        std::cout << "--frames needs a number, as in --frames=120.\n";
        return 2;
    }
    const auto known = [](const std::string& word) {
        return !word.starts_with("--") || std::any_of(std::begin(SWITCHES), std::end(SWITCHES), [&](const auto& one) {
            return one.name == word.substr(0, word.find('='));
        });
    };
    const auto stranger = std::find_if_not(arguments.begin(), arguments.end(), known);
    const bool asks = argument("--help") || std::find(arguments.begin(), arguments.end(), "-h") != arguments.end();
    if (stranger == arguments.end() && !asks) return {};
    if (stranger != arguments.end()) std::cout << "There is no " << *stranger << ".\n";
    for (const auto& [name, value, what] : SWITCHES)
        std::cout << "  " << std::setw(32) << std::left << fmt("%s%s", name, value) << what << '\n';
    return stranger == arguments.end() ? 0 : 2;
}

// An empty data folder for clients that play by themselves, so that their games don't count for the player. It is
// removed when the program ends.
class NobodysFolder {
public:
    NobodysFolder() {
        if (has_env("ZELVARIN_DATA") || !(argument("--netbot") || argument("--netwatch") || argument("--perfbench")))
            return;
        std::string name = (std::filesystem::temp_directory_path() / "zelvarin-XXXXXX").string();
        if (!::mkdtemp(name.data())) return;
        _path = name;
        ::setenv("ZELVARIN_DATA", name.c_str(), 1);
    }
    ~NobodysFolder() {
        std::error_code error;
        if (!_path.empty()) std::filesystem::remove_all(_path, error);
    }

private:
    std::string _path;
};

int main(int count, char** words) {
    arguments.assign(words + 1, words + count);
    if (const auto code = answer()) return *code;
    const bool plain =
        std::none_of(arguments.begin(), arguments.end(), [](auto& word) { return word.starts_with("--"); });
    if (plain && !is_browser() && hand_over_start(UrlScheme::find_in_args(arguments))) return 0;
    if (!file_exists("assets/images/logo.png")) {
        tell_problem("Zelvarin", "The game's pictures and sounds are missing. In a checkout, ./play makes them.");
        return 1;
    }
    const NobodysFolder nobodys;
    Settings.start();   // before the window, which needs to know its renderer
    window.compatible = Settings->renderer == "gl";
    // On the heap: in the browser the game goes on after the end of main()
    auto& services = *new std::unique_ptr<Services>;
    const int code = run_program("Zelvarin", {1280, 860}, [&services] {
        open_window_as_left();
        scene.root().add<Boot>(Action<>(&scene.root(), [&services] {
            services = std::make_unique<Services>();
            scene.root().add<MainScreen>().start();
        }));
        // --frames=N ends the program after N frames, to measure its start and for checks without a display
        if (const auto frames = whole_number(argument("--frames").value_or("")))
            after_frames(&scene.root(), int(*frames), [] { quit(); });
    });
    scene.root().clear();   // removes all controls before the services that they use
    services.reset();
    return code;
}
