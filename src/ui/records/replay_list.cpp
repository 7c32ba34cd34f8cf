#include "ui/records/replay_list.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/replay.h"
#include "ui/connect/channel_cards.h"

namespace {

constexpr const char* MONTHS[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
constexpr int SURE_MS = 3000;

std::string day_of(const Date& date) {   // "Mar 7", "7. Mär", "3月7日"
    const std::string month = tr(MONTHS[date.month - 1]);
    const bool month_first = Settings->language == "en" || Settings->language == "zh";
    return month_first ? tr("%s %d", month, date.day) : tr("%d %s", date.day, month);
}

class ReplayRow : public Panel {
public:
    ReplayRow(const ReplayRecord& record, Fn watch) : Panel(card_box()), _path(record.path), _fav(record.fav) {
        auto& row = add<Row>(8);
        add_wrapped(row, replay_label(record), {.size = float(Settings->chat_font_size) - phone_or(3, 0)}).expand();
        _star = &_button(row);
        _star->set_tooltip("Favorite (kept when older replays are pruned)");
        _star->pressed.connect(this, [this] {
            if (Replay->set_favorite(_path, !_fav)) _fav = !_fav;
            _show_star();
        });
        _show_star();
        Button& play = _button(row);
        set_sign(play, "resume", 14);
        play.pressed.connect(this, std::move(watch));
        _delete = &_button(row);
        _delete->set_text(std::string("🗑"));
        _delete->pressed.connect(this, [this] { _ask_or_delete(); });
    }

    Signal<> gone;   // the replay was deleted

private:
    static Button& _button(Control& to) {
        Button& button = small_button(to, {});
        button.set_min_size({phone_or(52, 36), phone_or(48, 32)});
        button.place(Align::fill, Align::center);
        return button;
    }
    void _show_star() {
        _star->set_text(std::string(_fav ? "★" : "☆"));
        _star->set_look(flat_look(_fav ? Palette->NEON_YELLOW : Palette->TEXT_DIM, 18));
    }
    void _ask_or_delete() {
        if (!_sure.running()) {
            _delete->set_text("SURE?");
            _sure = after_ms(this, SURE_MS, [this] { _delete->set_text(std::string("🗑")); });
            return;
        }
        Replay->remove(_path);
        gone.emit();
        remove();
    }

    std::string _path;
    bool _fav;
    Button *_star, *_delete;
    Wait _sure;
};

}   // namespace

std::string replay_label(const ReplayRecord& record, bool with_tag) {
    std::string names;
    for (auto& [seat, player] : record.players) names += (names.empty() ? "" : ", ") + plain_text(player.nick);
    const Date date = local_date(double(record.date));
    const int seconds = record.duration_ms / 1000;
    const std::string length = seconds >= 60 ? fmt("%dm%02ds", seconds / 60, seconds % 60) : fmt("%ds", seconds);
    return replay_day(record) + fmt(", %02d:%02d\n", date.hour, date.minute) + (names.empty() ? tr("game") : names)
         + " · " + length + (with_tag && !record.tag.empty() ? " · " + record.tag : "");
}

std::string replay_day(const ReplayRecord& record) {
    const Date date = local_date(double(record.date));
    const std::string day = day_of(date);
    return date.year == local_date(unix_time()).year ? day : day + fmt(", %d", date.year);
}
std::string replay_length(const ReplayRecord& record) {
    const int seconds = (record.duration_ms + 500) / 1000;
    return seconds >= 3600 ? fmt("%dh\u00a0%02dm", seconds / 3600, seconds / 60 % 60)
         : seconds >= 60   ? fmt("%dm\u00a0%02ds", seconds / 60, seconds % 60)
                           : fmt("%ds", seconds);
}

std::string replay_art(const ReplayRecord& record) {
    if (!record.channel.empty()) return ChannelCards::art_key(record.channel);
    return record.tag == "Zarerivor" ? "raid"
         : record.tag == "Pugilox"   ? "arena"
         : record.tag == "Orbit"     ? "orbit"
                                     : "default";
}

Dialog& open_replay_list(Popups& popups, Action<std::string> watch) {
    Dialog& dialog = popups.make_dialog("REPLAYS", Palette->NEON_CYAN);
    const auto records = Replay->list();
    Label& hint = add_wrapped(dialog.content(),
        "No replays yet.\nOnline games are saved automatically — play or watch one, then come back here.", quiet_ink());
    hint.set_align(Align::center);
    hint.set_visible(records.empty());
    for (const ReplayRecord& record : records) {
        auto& row = dialog.content().add<ReplayRow>(record, [&dialog, watch, path = record.path] {
            dialog.remove();
            watch(path);
        });
        row.gone.connect(&hint, [&hint] { hint.set_visible(Replay->list().empty()); });
    }
    dialog.button("CLOSE", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
    return dialog;
}
