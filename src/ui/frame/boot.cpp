#include "ui/frame/boot.h"
#include "base/clock.h"
#include "base/jobs.h"
#include "base/log.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include "ui/frame/version_check.h"

// The marker file's text. Another build of the game, another driver or adapter changes it, and the card counts as new.
static std::string marker() {
    const Map build = build_info(), graphics = graphics_facts();
    return "[gfx]\n\nkey=\"" + build["commit"].text() + "|" + (window.compatible ? "gl_compatibility" : "gl") + "|"
         + graphics["version"].text() + "|" + graphics["adapter"].text() + "\"\n";
}

Boot::Boot(Action<> make_main_screen) {
    set_level(1000);
    const std::string key = marker();
    const bool drawn = graphics_facts().size() > 0, cold = drawn && read_file(WARM_FILE).value_or("") != key,
               tells = argument("--perf").has_value();
    const int64_t began = now_ms();
    _build_splash(cold);
    after_frames(this, 2, [this, make_main_screen, key, cold, tells, began] {
        const int64_t splash = now_ms();
        if (tells)
            log_info("[boot] cold=%s key=%s splash up after %d ms", cold ? "true" : "false",
                key.substr(key.find('"') + 1, key.rfind('"') - key.find('"') - 1), splash - began);
        make_main_screen();
        move_to(scene.root());   // the last child hears events first, so no press reaches the controls behind the logo
        first_look.connect(this, [](Event& e) { e.used = true; });
        after_frames(this, 2, [this, key, cold, tells, splash, loaded = now_ms()] {
            if (tells)
                log_info(
                    "[boot] main loaded in %d ms, first draw done %d ms later", loaded - splash, now_ms() - loaded);
            if (cold) save_job(&scene.root(), [key] { write_file(WARM_FILE, key); }, [] {});
            remove();
            // The logo has hidden the screen, so the first presses are not meant for it
            if (!Game->playing) scene.came_by_itself(scene.root());
        });
    });
}

void Boot::_build_splash(bool cold) {
    add<Panel>(Box{.fill = {0.043f, 0.024f, 0.094f}});
    auto& column = add<Column>(22);
    column.place(Align::center, Align::center);
    const float width = std::clamp(scene.size().x * 0.5f, 240.f, 760.f);
    auto& logo = column.add<PictureBox>(load_soon("assets/images/logo.png"));
    logo.set_min_size({width, width * 200 / 760});
    if (!cold) return;
    const LanguageStore language;   // the service `I18n` starts only after this has been drawn
    for (Text line :
        {Text("Preparing graphics for this device…"), Text("First launch only. This can take a minute.")}) {
        auto& label = column.add<Label>(std::move(line),
            Ink{.size = std::clamp(scene.size().y * 0.026f, 15.f, 26.f), .color = Color{0.72f, 0.66f, 0.9f}});
        label.place(Align::center, Align::center);
    }
}
