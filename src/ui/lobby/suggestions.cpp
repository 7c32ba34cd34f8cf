#include "ui/lobby/suggestions.h"
#include "base/utf8.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/layers.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/slash_commands.h"
#include <algorithm>

static constexpr size_t MOST = 8;

// ---- Finding suggestions

WordAtCaret word_at_caret(const std::string& text, int caret) {
    const std::string before = utf8_first(text, size_t(caret));
    if (caret <= 0) return {};
    if (before[0] == '/' && before.find(' ') == before.npos) return {0, '/', before.substr(1)};
    size_t best = before.npos;
    for (const char sign : {'@', ':', '#'}) {   // the sign nearest to the caret, if a word begins with it
        const size_t at = before.rfind(sign);
        if (at == before.npos || (best != before.npos && at < best)) continue;
        const bool begins = at == 0 || std::string_view(" \t\n").find(before[at - 1]) != std::string_view::npos;
        if (begins && before.find_first_of(" \t:", at + 1) == before.npos) best = at;
    }
    if (best == before.npos) return {};
    return {int(utf8_length(before.substr(0, best))), before[best], before.substr(best + 1)};
}

static std::vector<Suggestion> people() {
    std::vector<std::string> nicks{own_nick()};
    for (const auto& [seat, player] : Net->server_table().players) nicks.push_back(player.nick);
    std::vector<Suggestion> all;
    for (const std::string& nick : nicks) {
        const std::string name = trim(plain_text(nick));
        const bool known =
            std::any_of(all.begin(), all.end(), [&](auto& other) { return lower(other.label) == "@" + lower(name); });
        if (!name.empty() && !known) all.push_back({"@" + name, "@" + name + " ", from_hex(nick_color(nick), {})});
    }
    return all;
}
static std::vector<Suggestion> all_for(char sign) {
    std::vector<Suggestion> all;
    if (sign == '@') return people();
    if (sign == '/')
        for (const SlashCommand& command : SLASH_CMDS)
            all.push_back(
                {trim(command.command) + " — " + tr(command.help), std::string(command.command), {0.62f, 0.84f, 1}});
    if (sign == ':')
        for (size_t i = 0; i < Protocol::REACTIONS.size(); ++i)
            all.push_back({fmt("%s  %s", Protocol::REACTIONS[i], Protocol::REACTION_CODES[i]),
                fmt("%s ", Protocol::REACTION_CODES[i]), {0.92f, 0.92f, 1}});
    if (sign == '#')
        for (const Channel& room : Net->channels)
            if (!room.name.empty()) all.push_back({"#" + room.name, "#" + room.name + " ", {0.55f, 0.9f, 0.72f}});
    return all;
}
std::vector<Suggestion> suggestions_for(const WordAtCaret& word) {
    if (word.start < 0) return {};
    std::vector<Suggestion> all = all_for(word.sign);
    const auto plain = [](const std::string& text) { return lower(without_accents(text)); };   // "@jö" finds Jorg
    std::erase_if(all,
        [plain, part = plain(word.part)](const Suggestion& s) { return !plain(s.insert).substr(1).starts_with(part); });
    std::stable_sort(all.begin(), all.end(), [](const Suggestion& a, const Suggestion& b) {
        const size_t x = utf8_length(a.insert), y = utf8_length(b.insert);
        return x != y ? x < y : lower(a.label) < lower(b.label);
    });
    all.resize(std::min(all.size(), MOST));
    return all;
}

// ---- The list

SuggestionList::SuggestionList(MainScreen& main, TextField& field) : _main(main), _field(field) {
    field.unfocused.connect(this, [this] {
        after_frames(this, 1, [this] {
            if (open() && !_panel->hovered()) hide();
        });
    });
}

void SuggestionList::refresh() {
    const WordAtCaret word = word_at_caret(_field.text(), _field.caret());
    auto found = suggestions_for(word);
    if (found.empty()) return hide();
    _start = word.start;
    _end = _field.caret();
    _show(std::move(found));
}
void SuggestionList::hide() {
    _all.clear();
    if (_overlay) _overlay->remove();
    _overlay = nullptr;
}

void SuggestionList::_show(std::vector<Suggestion> found) {
    if (!_overlay) {
        auto& overlay = _main.add();
        overlay.set_level(Layer::SUGGESTIONS);
        overlay.set_pointer(is_phone() ? Pointer::stop : Pointer::ignore);
        if (is_phone())
            overlay.input.connect(this, [this](Event& e) {
                if (e.kind == Event::press) hide();
            });
        _overlay = overlay;
        Box box = card_box();
        box.fill = Palette->BG_PANEL.alpha(0.98f);
        box.edge = Palette->NEON_CYAN.alpha(0.9f);
        box.inner = {6, 4, 6, 4};
        _panel = &overlay.add<Panel>(box);
        _panel->set_pointer(Pointer::stop);
        _panel->place(Align::start, Align::start);
        _rows = &_panel->add<Column>(2);
    }
    _all = std::move(found);
    _rows->clear();
    _panel->set_min_size({});
    for (int i = 0; i < int(_all.size()); ++i) {
        auto& row = _rows->add<Button>(_all[size_t(i)].label);
        row.set_align(Align::start);
        row.set_focus_mode(Focus::none);
        row.set_min_size({0, phone_or(44, 26)});
        row.entered.connect(this, [this, i] { _mark(i); });
        row.pressed.connect(this, [this, i] { _accept(i); });
    }
    _mark(0);
    later(_panel, [this] { _place(); });
}
void SuggestionList::_mark(int marked) {
    _marked = marked;
    for (int i = 0; i < int(_all.size()); ++i) {
        Look look = row_look(i == marked);
        look.ink.size = float(chat_font_size()) + phone_or(4, 0);
        look.normal.box->inner = {6, 2, 6, 2};
        look.normal.text = legible(_all[size_t(i)].color, Palette->BG_PANEL);
        look.hover = look.normal;
        static_cast<Button&>(_rows->child(i)).set_look(look);
    }
}
void SuggestionList::hang_below(Control& preview) {
    _preview = preview;
    for (Signal<>* signal : {&preview.shown_changed, &preview.resized})
        signal->connect(this, [this] {
            if (open()) _place();
        });
}
// Places the list above the field, or below it if there is no room above.
void SuggestionList::_place() {
    _panel->set_margin({});   // the old margin would count as part of the size
    if (const float room = _main.size().x - 8; _panel->min_width() > room) {
        for (Control* row : _rows->children()) static_cast<Button*>(row)->set_overflow(Overflow::cut);
        _panel->set_min_size({room, 0});
    }
    const bool under_preview = _preview && _preview->shown();
    const Rect field = (under_preview ? *_preview : _field).rect_in(_main);
    const float width = _panel->min_width(), height = _panel->min_height(width);
    const float above = field.y - height - 4, x = std::max(4.f, std::min(field.x, _main.size().x - width - 4));
    _panel->set_margin({x, !under_preview && above >= 4 ? above : field.bottom() + 4, 0, 0});
}

bool SuggestionList::_is_written() const {
    const std::string written =
        utf8_first(_field.text(), size_t(_field.caret())).substr(utf8_first(_field.text(), size_t(_start)).size());
    return lower(written) == lower(trim(_all[size_t(_marked)].insert));
}
bool SuggestionList::handle(const Event& e) {
    if (!open() || e.kind != Event::key_down) return false;
    const int count = int(_all.size());
    const bool enter = e.key == Key::enter || e.key == Key::keypad_enter;
    if (e.key == Key::down || e.key == Key::up) _mark((_marked + (e.key == Key::down ? 1 : count - 1)) % count);
    else if (e.repeat) return false;
    else if (e.key == Key::escape) hide();
    // Enter then sends the line, as there is nothing to complete
    else if (enter && _is_written()) return hide(), false;
    else if (enter || e.key == Key::tab) _accept(_marked);
    else return false;
    return true;
}
void SuggestionList::_accept(int row) {
    const std::string insert = _all[size_t(row)].insert, text = _field.text();
    const int length = int(utf8_length(text)), end = _end >= _start && _end <= length ? _end : _field.caret();
    _field.set_text(utf8_first(text, size_t(_start)) + text.substr(utf8_first(text, size_t(end)).size()));
    _field.set_caret(_start);
    _field.type(insert);
    hide();
    later(&_field, [&field = _field] { field.take_focus(); });
}
