#include "ui/lobby/search_bar.h"
#include "core/palette.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/lobby.h"

static constexpr Color LIT{1.25f, 1.18f, 0.62f};

// ---- The query

SearchBar::Query SearchBar::parse(const std::string& typed) {
    Query query;
    for (const std::string& word : split(lower(typed), ' ')) {
        if (word.starts_with("from:")) query.author = word.substr(5);
        else if (!word.empty()) query.text += (query.text.empty() ? "" : " ") + word;
    }
    return query;
}
bool SearchBar::Query::matches(const std::string& said, const std::string& by) const {
    return said.find(text) != said.npos && by.starts_with(author);
}
std::vector<int> SearchBar::find_in_log(const std::string& log, const Query& query) {
    std::vector<int> found;
    const auto lines = split(lower(log), '\n');
    for (int i = 0; i < int(lines.size()); ++i) {
        const std::string& line = lines[size_t(i)];
        const size_t from = line.find('<'), to = from == line.npos ? from : line.find('>', from);
        const bool spoken = to != line.npos;
        if (query.matches(
                spoken ? line.substr(to + 1) : line, spoken ? trim(line.substr(from + 1, to - from - 1)) : ""))
            found.push_back(i);
    }
    return found;
}

// ---- The bar

SearchBar::SearchBar(MainScreen& main) : _main(main) {
    main.first_look.connect(this, [this](Event& e) {
        if (e.kind != Event::key_down || e.repeat || !e.ctrl || e.character != Key('f') || !_main.screens->shows_room()
            || scene.modal())
            return;
        e.used = true;
        open();
    });
}
void SearchBar::build(Control& to) {
    _main.chat->search_wanted.disconnect(this);
    _main.chat->search_wanted.connect(this, &SearchBar::open);
    Box box = card_box();
    box.inner = 5;
    auto& bar = to.add<Panel>(box);
    bar.set_visible(false);
    _bar = bar;
    auto& row = bar.add<Row>(6);
    auto& field = row.add<TextField>();
    field.expand();
    field.set_hint("Search chat   ·   from:nick");
    field.set_clearable(true);
    field.edited.connect(this, [this] { _run(); });
    field.input.connect(this, &SearchBar::_on_key);
    _field = field;
    auto& count = row.add<Label>(std::string(), small_ink(phone_or(15, 12)));
    count.set_min_size({64, 0});
    count.set_align(Align::center);
    _count = count;
    const auto add = [&row](const char* sign, Text tip) -> Button& {
        auto& button = flat_button(row, std::string(sign), quiet_color(), phone_or(20, 14), std::move(tip));
        button.set_min_size({phone_or(44, 30), 0});
        return button;
    };
    add("▲", "Older match (Enter)").pressed.connect(this, [this] { _step(1); });
    add("▼", "Newer match (Shift+Enter)").pressed.connect(this, [this] { _step(-1); });
    add("✕", "Close (Esc)").pressed.connect(this, [this] { close(); });
}
void SearchBar::_on_key(Event& e) {
    if (e.kind != Event::key_down) return;
    if (e.key == Key::escape) close();
    else if (e.key == Key::enter || e.key == Key::keypad_enter) _step(e.shift ? -1 : 1);
    else return;
    e.used = true;
}
void SearchBar::open() {
    if (!_bar) return;
    _main.lobby->show_room_chat();
    _bar->set_visible(true);
    later(_field.get(), [this] {
        _field->take_focus();
        _field->select_all();
        _run();
    });
}
bool SearchBar::close() {
    if (!_bar || !_bar->visible()) return false;
    _unlight();
    _blocks.clear();
    _lines.clear();
    const bool had_focus = _bar->contains(scene.focus());
    if (had_focus) scene.focus()->drop_focus();
    _bar->set_visible(false);
    if (had_focus) _main.chat_composer->write_on();
    return true;
}

// ---- Finding

void SearchBar::_run() {
    _unlight();
    _blocks.clear();
    _lines.clear();
    _at = -1;
    const Query query = parse(_field->text());
    if (query.empty()) return _count->set_text(std::string());
    if (const RichText* log = _main.chat->log()) _lines = find_in_log(log->text(), query);
    for (ChatBlock* block : _main.chat->blocks())
        if (query.matches(lower(shown_form(block->raw)), block->search_from)) _blocks.emplace_back(block);
    _at = int(std::max(_lines.size(), _blocks.size())) - 1;
    if (_at < 0) _count->set_text("none");
    else _show_current();
}
void SearchBar::_step(int older) {
    const int count = int(std::max(_lines.size(), _blocks.size()));
    if (count == 0) return;
    _at = (_at - older + count) % count;
    _show_current();
}
void SearchBar::_show_current() {
    _unlight();
    const int count = int(std::max(_lines.size(), _blocks.size()));
    _count->set_text(fmt("%d / %d", count - _at, count));
    if (RichText* const log = _main.chat->log(); log && !_lines.empty())
        return log->above<ScrollArea>()->set_offset({0, log->paragraph_rect(_lines[size_t(_at)]).y});
    if (ChatBlock* const block = _blocks[size_t(_at)].get()) {
        _lit = block;
        block->set_tint(LIT);
        _main.chat->show(*block);
    }
}
void SearchBar::_unlight() {
    if (_lit) _lit->set_tint({1, 1, 1});
    _lit = nullptr;
}
