#include "ui/lobby/chat_tools.h"
#include "core/looks.h"
#include "ui/lobby/chat_rows.h"

static Box tools_box() {
    if (classic_chrome())
        return {
            .fill = {0.93f, 0.94f, 0.98f, 0.96f}, .edge = {0.55f, 0.55f, 0.6f}, .radius = 8, .border = 1, .inner = 2};
    return {
        .fill = {0.1f, 0.12f, 0.2f, 0.94f}, .edge = {0.4f, 0.5f, 0.72f, 0.6f}, .radius = 8, .border = 1, .inner = 2};
}
ChatTools::ChatTools() : Panel(tools_box()) {
    set_visible(false);
    auto& row = add<Row>();
    const auto tool = [&](const char* kind, Text tip, Signal<ChatBlock*>& chosen) -> Button& {
        auto& button = add_tool(row, kind, std::move(tip));
        button.pressed.connect(this, [this, &chosen] {
            if (_at) chosen.emit(_at.get());
        });
        return button;
    };
    _react = &tool("react", "Add reaction", react);
    tool("reply", "Reply", reply);
    tool("copy", "Copy", copy);
    left.connect(this, [this] { leave(_over.get()); });
    first_look.connect(this, [this](Event& e) {   // a press beside the tools hides them
        if (e.kind == Event::press && e.touch() && visible() && !Rect({}, size()).has(e.at)) hide();
    });
}
void ChatTools::show(Control* over, ChatBlock* line, bool may_react) {
    _over = line ? over : nullptr;
    _at = line;
    set_visible(line);
    if (!line) return;
    _react->set_visible(may_react);
    const Rect at = line->rect_in(*parent());
    const float width = min_width(), height = min_height(width);
    set_rect({at.right() - width - 2, std::max(0.f, at.y - 5), width, height});
}
void ChatTools::leave(Control* over) {
    later(this, [this, over = Weak<Control>(over)] {
        if (_over.get() == over.get() && !hovered() && !(over && over->hovered())) hide();
    });
}

Button& ChatTools::add_tool(Control& to, std::string kind, Text tooltip) {
    auto& button = to.add<Button>();
    const Color ink = classic_chrome() ? Color{0.15f, 0.15f, 0.2f} : Color{0.92f, 0.94f, 1};
    const Vec2 size{phone_or(52, 30), phone_or(50, 26)};
    button.set_look({.normal = {Box(), ink.alpha(0.85f)},
        .hover = {Box{.fill = ink.alpha(0.1f), .radius = 6}, ink},
        .pressed = {Box(), ink}});
    button.set_sign(
        [kind = std::move(kind)](Canvas& c, Rect r, Color color) { draw_tool_icon(c, r, kind, color); }, size);
    button.set_min_size(size);
    button.set_tooltip(std::move(tooltip));
    button.set_focus_mode(Focus::none);
    return button;
}
void ChatTools::draw_tool_icon(Canvas& c, Rect r, std::string_view kind, Color ink) {
    const Vec2 middle = r.center();
    const float s = 0.3f * std::min(r.w, r.h), width = std::max(1.5f, 0.16f * s);
    const auto at = [&](float x, float y) { return middle + Vec2{x, y} * s; };
    const auto stroke = [&](Vec2 from, Vec2 to) { c.line(from, to, ink, width, Edge::smooth); };
    if (kind == "react") {
        c.line(arc(middle, s, 0, TAU, 28), ink, width, Edge::smooth);
        for (const float x : {-0.36f, 0.36f}) c.disc(at(x, -0.18f), std::max(1.f, 0.13f * s), ink);
        c.line(arc(at(0, -0.08f), 0.52f * s, TAU * 25 / 360, TAU * 155 / 360, 14), ink, width, Edge::smooth);
    } else if (kind == "reply") {
        const Vec2 tip{-0.95f, -0.15f};
        stroke(at(tip.x, tip.y), at(tip.x + 0.55f, tip.y - 0.55f));
        stroke(at(tip.x, tip.y), at(tip.x + 0.55f, tip.y + 0.55f));
        stroke(at(tip.x, tip.y), at(tip.x + 1.5f, tip.y));
        stroke(at(tip.x + 1.5f, tip.y), at(tip.x + 1.5f, tip.y + 0.9f));
    } else
        for (const float x : {0.3f, -0.3f})
            c.outline({at(x, -x) - Vec2{0.525f, 0.525f} * s, Vec2{1.05f, 1.05f} * s}, ink, width);
}
