#include "ui/frame/toasts.h"
#include "ui/frame/main_screen.h"

Toasts::Toasts(MainScreen& main) : _main(main) {}
void Toasts::show_toast(const Markup&, Color, bool) {}
void Toasts::gmsg(const Markup&) {}
void Toasts::hide_gmsg() {}
void Toasts::boss_taunt(const std::string&) {}
void Toasts::pm(const std::string&, const std::string&) {}
void Toasts::hide_pm() {}
void Toasts::raid_result(bool, const std::string&) {}
void Toasts::raid_fallen(const std::string&) {}
void Toasts::ritual_nudge(int) {}
void Toasts::chat(int, const std::string&, bool) {}
void Toasts::inbox_read() {}
void Toasts::clear_inbox() {}
void Toasts::notice(const std::string&, const std::string&, Color, const std::string&, const Map&) {}
void Toasts::achievement(const std::string&, const std::string&, const std::string&, const Map&) {}
