// The running game, for programs that take pictures of it: PROGRAM FOLDER [WORD…]. All of them know the options
// --size=1280x860 --phone --pad --theme=NAME --language=de --ui=140 (the size of menus in percent), --turn to turn the
// phone before each picture and back after it, and --only=WORD for pictures with that in their name.
#pragma once
#include "app/services.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/controls/controls.h"
#include "support/command_line.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include <ctime>

class Shots : public Headless {
public:
    const CommandLine options;
    const std::string folder;

    Shots(int count, char** words) : options(count, words), folder(options.words.empty() ? "/tmp" : options.words[0]) {
        resize(options.size({1280, 860}));
        set_phone(options.has("phone"));
        set_pad(options.has("pad"));
        I18n->set_language(options.text("language", "en"));
        (is_phone() ? Settings->ui_size_touch : Settings->ui_size) = int(options.number("ui", is_phone() ? 100 : 0));
        Settings->nick = "Nova";
        Settings->nick_chosen = true;
        settle_in();
        frame();
    }
    ~Shots() override {
        scene.root().clear();
        frame();
    }
    MainScreen& open() {   // after what the player has set and reached before
        auto& main = scene.root().add<MainScreen>();
        main.start();
        Palette->apply_theme(options.text("theme", "Synthwave"));   // locked ones too
        advance_ms(500);
        while (main.popups->back()) frame();
        return main;
    }

    // The words behind the folder; without any, those of `otherwise`
    std::vector<std::string> words(const std::string& otherwise) const {
        return options.words.size() > 1 ? std::vector(options.words.begin() + 1, options.words.end())
                                        : split(otherwise, ' ');
    }
    bool wants(const std::string& name) const { return name.find(options.text("only")) != std::string::npos; }
    void shoot(const std::string& name, int after_ms = 600) {
        advance_ms(after_ms);   // without a picture, too, as the next scene begins where this one ends
        if (!wants(name)) return;
        const Vec2 held = options.size({1280, 860});
        if (options.has("turn")) resize({held.y, held.x}), advance_ms(500);
        save(picture(), fmt("%s/%02d_%s.png", folder, ++_count, name));
        if (options.has("turn")) resize(held), advance_ms(500);
    }
    // Saves a picture at each of these seconds, or those of --at=3,8, counted from now
    void shoot_at(const std::string& name, const std::string& seconds) {
        int passed = 0;
        for (const std::string& second : options.list("at", seconds)) {
            const int ms = int(1000 * std::stod(second));
            shoot(name + "_" + second, ms - std::exchange(passed, ms));
        }
    }
    template <class F> bool wait_until(F done) {
        for (int i = 0; i < 400 && !done(); ++i) advance_ms(20);
        return done();
    }
    static void press_button(std::string_view name) {
        if (auto* const button = dynamic_cast<Button*>(scene.root().find(name))) button->press();
    }
    static double worked_ms() {   // by this thread, however busy the machine is
        timespec now{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
    }
    double timed_frame() {
        const double from = worked_ms();
        frame();
        return worked_ms() - from;
    }

private:
    const ScratchFolder _player;
    const Services _services;
    int _count = 0;
};
