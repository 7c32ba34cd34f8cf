#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "ui/field/board_view.h"
#include "ui/frame/main_screen.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/round_flow.h"

// Emoji are sent as codes, which every client can show.
// clang-format off
static constexpr IngameChat::QuickMessage QC_CATALOG[] = {
    {"gg", "GG", "GG!"}, {"nice", "Nice", "Nice!"}, {"close", "Close!", "So close!"}, {"oops", "Oops", "Oops!"},
    {"rematch", "Rematch?", "Rematch?"}, {"thanks", "Thanks", "Thanks!"}, {"wow", "Wow", "Wow!"}, {"glhf", "GLHF", "GL HF!"},
    {"wp", "WP", "Well played!"}, {"brb", "BRB", "BRB"}, {"hi", "Hi", "Hi!"}, {"lag", "Lag!", "Lag!"},
    {"e_thumb", "👍", ":+1:", "👍 Thumbs up"}, {"e_fire", "🔥", ":fire:", "🔥 Fire"}, {"e_heart", "❤", ":heart:", "❤ Heart"},
    {"e_joy", "😂", ":joy:", "😂 Laughing"}, {"e_tada", "🎉", ":tada:", "🎉 Party"}, {"e_wow", "😮", ":wow:", "😮 Wow"},
    {"e_cry", "😢", ":cry:", "😢 Crying"}, {"e_angry", "😠", ":angry:", "😠 Angry"}, {"e_wave", "👋", ":wave:", "👋 Wave"},
    {"e_smile", "🙂", ":slight_smile:", "🙂 Smile"},
};
// clang-format on
static constexpr std::string_view QC_DEFAULT[] = {"gg", "nice", "close", "oops", "rematch", "thanks", "wow", "glhf"};

std::span<const IngameChat::QuickMessage> IngameChat::catalog() { return QC_CATALOG; }
std::span<const std::string_view> IngameChat::default_slots() { return QC_DEFAULT; }

std::vector<QuickItem> IngameChat::qc_items() {
    std::vector<QuickItem> items;
    const auto add = [&items](std::string_view id) {
        for (const QuickMessage& known : QC_CATALOG)
            if (known.id == id) items.push_back({std::string(known.label), std::string(known.msg)});
    };
    for (const std::string& id : Settings->qc_slots) add(id);
    if (items.empty())
        for (const std::string_view id : QC_DEFAULT) add(id);
    return items;
}

bool IngameChat::wheel_open() const { return _wheel && _wheel->is_open(); }
void IngameChat::open_wheel(bool by_pad) {
    if (!_wheel || wheel_open()) return;
    std::vector<QuickItem> items = qc_items();
    if (by_pad && Net->is_connected_to_server() && _main.round->in_progress) items.push_back({tr("CHAT"), ""});
    _wheel->open(std::move(items));
}
void IngameChat::close_wheel() {
    if (wheel_open()) _wheel->close_and_pick();
}
void IngameChat::force_hide_wheel() {
    if (wheel_open()) _wheel->cancel();
}

void IngameChat::_on_picked(const QuickItem& item) {
    if (item.msg.empty()) return start_typing();
    if (now_ms() - _picked_ms < COOLDOWN_MS) return;
    _picked_ms = now_ms();
    _main.game_view->board_view->emote(item.label);
    if (!Net->is_connected_to_server()) return;
    Net->send_gmsg(item.msg);
    _say(gmsg_markup(Net->our_slot, own_nick(), item.msg), true);
}
