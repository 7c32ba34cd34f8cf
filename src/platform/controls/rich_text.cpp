// The control around paragraphs of rich text: one, or a log in which each has a line of its own, so that one more
// neither lays out nor draws the others again.
#include "base/clock.h"
#include "base/frame_loop.h"
#include "platform/controls/control_data.h"
#include "platform/controls/rich_block.h"
#include "platform/system/system.h"

namespace {
constexpr int LONG_PRESS_MS = 450;
constexpr float TAP = 8;
}

struct RichState {
    struct Place {   // between two letters
        size_t block = 0, at = 0;
        bool operator==(const Place&) const = default;
        bool before(const Place& o) const { return block < o.block || (block == o.block && at < o.at); }
    };
    struct Entry {
        std::unique_ptr<RichBlock> block;
        Control* line = nullptr;   // of a log
    };

    RichText& text;
    std::string code;
    std::vector<Entry> entries;
    bool log = false, selectable = false;
    Ink ink;
    Overflow overflow = Overflow::wrap;
    float line_gap = 0;
    int letters = -1;
    int64_t since_us = now_us();
    Wait motion;

    std::string link;   // under the pointer
    bool pressed = false, selects = false;
    Vec2 pressed_at;
    int64_t pressed_ms = 0;
    std::string pressed_link;
    Place anchor, caret;

    explicit RichState(RichText& text) : text(text) {}
    Ink whole() const { return whole_ink(text, ink); }
    float height(const Entry& entry, float width) const {
        return entry.block->height(text, whole(), width, overflow, line_gap);
    }
    float top(const Entry& entry) const { return entry.line ? entry.line->rect().y : 0; }
    void draw(Canvas&, const RichBlock&) const;
    void content_changed();
    void choose_pointer();
    void redraw_all();
    void move_letters();

    const Entry* entry_at(float y) const;   // laid out, even if its text is new in this frame
    std::string link_at(Vec2) const;
    Place place_at(Vec2) const;
    void follow_pointer(Vec2);
    void select(Place from, Place to);
    std::pair<Place, Place> selection() const {
        return anchor.before(caret) ? std::pair(anchor, caret) : std::pair(caret, anchor);
    }
};

// ---- Content ----

RichText::RichText(Markup markup, Ink ink) : _rich(std::make_unique<RichState>(*this)) {
    _rich->ink = std::move(ink);
    set_markup(std::move(markup));
}
RichText::~RichText() = default;

void RichText::set_markup(Markup markup) {
    RichState& s = *_rich;
    if (!s.log && markup.code == s.code) return;
    s.code = std::move(markup.code);
    for (const auto& entry : s.entries)
        if (entry.line) entry.line->remove();
    s.entries.clear();
    s.log = false;
    if (!s.code.empty()) s.entries.push_back({std::make_unique<RichBlock>(Markup{s.code})});
    s.since_us = now_us();
    s.anchor = s.caret = {};
    s.content_changed();
    // The words under the pointer may be others
    if (hovered()) later(this, [this] { _rich->follow_pointer(pointer_at()); });
}
void RichText::append(Markup paragraph) {
    RichState& s = *_rich;
    const auto add_line = [&](RichState::Entry& entry) {
        entry.line =
            &ControlData::as_part(add<Drawing>([&s, block = entry.block.get()](Canvas& c) { s.draw(c, *block); }));
        entry.line->set_pointer(Pointer::ignore);
    };
    if (!std::exchange(s.log, true)) {
        s.code.clear();
        for (auto& entry : s.entries) add_line(entry);
        redraw();
    }
    s.entries.push_back({std::make_unique<RichBlock>(paragraph)});
    add_line(s.entries.back());
    s.content_changed();
}
void RichText::drop_first(int count) {
    RichState& s = *_rich;
    count = std::clamp(count, 0, paragraphs());
    if (count == 0) return;
    for (int i = 0; i < count; ++i)
        if (Control* line = s.entries[size_t(i)].line) line->remove();
    // A line that is being removed may still be asked to draw: its block goes with it.
    const auto end = s.entries.begin() + count;
    free_last(std::make_shared<std::vector<RichState::Entry>>(
        std::make_move_iterator(s.entries.begin()), std::make_move_iterator(end)));
    s.entries.erase(s.entries.begin(), end);
    for (RichState::Place* place : {&s.anchor, &s.caret}) {
        if (place->block < size_t(count)) place->at = 0;
        place->block -= std::min(place->block, size_t(count));
    }
    if (!s.log) s.code.clear();
    s.content_changed();
}
void RichState::content_changed() {
    choose_pointer();
    const bool effects =
        std::any_of(entries.begin(), entries.end(), [](const Entry& entry) { return entry.block->has_effects(); });
    if (!effects) motion.stop();
    else if (!motion.running()) motion = each_frame(&text, [this](float) { move_letters(); });
    text.queue_layout();
    if (!log) text.redraw();
}
void RichState::choose_pointer() {
    const bool links =
        std::any_of(entries.begin(), entries.end(), [](const Entry& entry) { return entry.block->has_links(); });
    ControlData::of(text).own_pointer = links || selectable ? Pointer::pass : Pointer::ignore;
}
void RichState::redraw_all() {
    text.redraw();
    for (const Entry& entry : entries)
        if (entry.line) entry.line->redraw();
}
void RichState::move_letters() {
    if (!text.shown()) return;
    if (!log) return text.redraw();
    for (const Entry& entry : entries)
        if (entry.line && entry.block->has_effects()) entry.line->redraw();
}
int RichText::paragraphs() const { return int(_rich->entries.size()); }
Rect RichText::paragraph_rect(int index) const {
    const RichState& s = *_rich;
    if (index < 0 || index >= paragraphs()) return {};
    const auto& entry = s.entries[size_t(index)];
    return entry.line ? entry.line->rect() : Rect(0, 0, size().x, s.height(entry, size().x));
}
std::string RichText::text() const {
    std::string all;
    for (const auto& entry : _rich->entries) {
        if (&entry != &_rich->entries.front()) all += '\n';
        all += entry.block->text();
    }
    return all;
}
void RichText::set_ink(Ink ink) {
    if (ink == _rich->ink) return;
    _rich->ink = std::move(ink);
    restyled();
    queue_layout();
}
void RichText::set_overflow(Overflow overflow) {
    if (std::exchange(_rich->overflow, overflow) == overflow) return;
    queue_layout();
    _rich->redraw_all();
}
void RichText::set_line_gap(float gap) {
    if (std::exchange(_rich->line_gap, gap) == gap) return;
    queue_layout();
    _rich->redraw_all();
}
void RichText::show_characters(int count) {
    if (std::exchange(_rich->letters, count) != count) _rich->redraw_all();
}

// ---- Layout and drawing ----

void RichText::restyled() {
    for (auto& entry : _rich->entries) entry.block->forget_sizes();
    _rich->redraw_all();
}
float RichText::measure_width() const { return _rich->overflow == Overflow::grow ? wanted_width() : 0; }
float RichText::wanted_width() const {
    float widest = 0;
    const Ink ink = _rich->whole();
    for (const auto& entry : _rich->entries) widest = std::max(widest, entry.block->natural_width(*this, ink));
    return widest;
}
float RichText::measure_height(float width) const {
    float all = 0;
    for (const auto& entry : _rich->entries)
        all += up_to_pixel(_rich->height(entry, width), scene_data().grid) + (all > 0 ? _rich->line_gap : 0);
    return all;
}
void RichText::arrange() {
    float y = 0;
    for (const auto& entry : _rich->entries) {
        if (!entry.line) continue;
        const float height = up_to_pixel(_rich->height(entry, size().x), scene_data().grid);
        entry.line->set_rect({0, y, size().x, height});
        y += height + _rich->line_gap;
    }
}
void RichText::draw(Canvas& c) {
    if (!_rich->log && !_rich->entries.empty()) _rich->draw(c, *_rich->entries.front().block);
}
void RichState::draw(Canvas& c, const RichBlock& block) const {
    size_t index = 0;
    while (index < entries.size() && entries[index].block.get() != &block) ++index;
    if (index == entries.size()) return;
    height(entries[index], text.size().x);   // lays the paragraph out for this width
    RichBlock::Shown shown{.seconds = float(now_us() - since_us) / 1e6f};
    if (letters >= 0) {
        int left = letters;
        for (size_t i = 0; i < index; ++i) left -= entries[i].block->letter_count();
        shown.letters = std::max(0, left);
    }
    const auto [from, to] = selection();
    if (from != to && index >= from.block && index <= to.block) {
        shown.marked_from = index == from.block ? from.at : 0;
        shown.marked_to = index == to.block ? to.at : block.text().size();
        shown.mark = whole().color->alpha(0.28f);
    }
    block.draw(c, shown);
}

// ---- Links and selection ----

const RichState::Entry* RichState::entry_at(float y) const {
    const Entry* found = nullptr;
    for (const Entry& entry : entries)
        if (!found || top(entry) <= y) found = &entry;
    if (found) height(*found, text.size().x);
    return found;
}
std::string RichState::link_at(Vec2 at) const {
    const Entry* entry = Rect({}, text.size()).has(at) ? entry_at(at.y) : nullptr;
    const Run* run = entry ? entry->block->run_at(at - Vec2{0, top(*entry)}) : nullptr;
    const int link = run ? entry->block->style(*run).link : -1;
    return link < 0 ? std::string() : entry->block->link(link);
}
RichState::Place RichState::place_at(Vec2 at) const {
    const Entry* entry = entry_at(at.y);
    return entry ? Place{size_t(entry - entries.data()), entry->block->place_at(at - Vec2{0, top(*entry)})} : Place();
}
void RichState::follow_pointer(Vec2 at) {
    const std::string now = text.hovered() ? link_at(at) : std::string();
    if (now == link) return;
    link = now;
    text.set_cursor(link.empty() ? Cursor::arrow : Cursor::hand);
    text.link_hovered.emit(link);
}
void RichState::select(Place from, Place to) {
    if (from == anchor && to == caret) return;
    anchor = from;
    caret = to;
    redraw_all();
}
void RichText::set_selectable(bool on) {   // may come while a finger is down
    if (std::exchange(_rich->selectable, on) == on) return;
    set_focus_mode(on ? Focus::click : Focus::none);
    if (!on) _rich->select({}, {});
    _rich->choose_pointer();
}
std::string RichText::selected() const {
    const RichState& s = *_rich;
    const auto [from, to] = s.selection();
    std::string all;
    for (size_t i = from.block; i <= to.block && i < s.entries.size(); ++i) {
        const std::string& text = s.entries[i].block->text();
        const size_t start = i == from.block ? from.at : 0, end = i == to.block ? to.at : text.size();
        if (i > from.block) all += '\n';
        all += text.substr(start, end - start);
    }
    return all;
}
void RichText::state_changed() {
    if (!hovered()) _rich->follow_pointer({-1, -1});
    if (_rich->selectable && scene.focus() != this && !_rich->pressed) _rich->select({}, {});
}
void RichText::handle(Event& e) {
    RichState& s = *_rich;
    switch (e.kind) {
        case Event::press:
            if (e.button != 1) return;
            s.pressed = true;
            s.pressed_at = e.at;
            s.pressed_ms = e.ms;
            s.pressed_link = s.link_at(e.at);
            if (s.selectable && !e.touch()) {
                const auto place = s.place_at(e.at);
                s.select(place, place);
            }
            e.used = !s.pressed_link.empty() || s.selectable;
            return;
        case Event::move:
            if (!e.touch()) s.follow_pointer(e.at);
            if (!s.pressed || !s.selectable || (e.at - s.pressed_at).length() < 3) return;
            // A finger that moves before a long press scrolls the page
            if (e.touch() && !s.selects && e.ms - s.pressed_ms < LONG_PRESS_MS) return void(s.pressed = false);
            s.selects = e.used = true;
            return s.select(s.place_at(s.pressed_at), s.place_at(e.at));
        case Event::release: {
            const bool tap = s.pressed && !s.selects && (e.at - s.pressed_at).length() < TAP;
            s.pressed = s.selects = false;
            const std::string link = s.link_at(e.at);
            if (!tap || link.empty() || link != s.pressed_link) return;
            e.used = true;
            return link_pressed.emit(link);
        }
        case Event::cancel: s.pressed = s.selects = false; return;
        case Event::key_down:
            if (!s.selectable || !e.ctrl) return;
            if (e.character == Key('c') || e.key == Key('c')) {
                if (const std::string words = selected(); !words.empty()) set_clipboard(words);
                e.used = true;
            } else if (e.character == Key('a') && !s.entries.empty()) {
                s.select({}, {s.entries.size() - 1, s.entries.back().block->text().size()});
                e.used = true;
            }
            return;
        default: return;
    }
}
