// The bar with the tools "react", "reply" and "copy" over a speaker's lines. Each page has one bar, which moves to the
// lines under the pointer or the last tap, and acts on the newest of them. In private conversations it acts on single
// lines.
#pragma once
#include "platform/controls/controls.h"

struct ChatBlock;

class ChatTools : public Panel {
public:
    ChatTools();
    // over: the bar stays while the pointer is over this control; null: hides the bar
    void show(Control* over, ChatBlock* line, bool may_react);
    void hide() { show(nullptr, nullptr, false); }
    // To be called when the pointer has left `over`; the bar stays if the pointer is on the bar itself
    void leave(Control* over);
    ChatBlock* at() const { return _at.get(); }
    Control* over() const { return _over.get(); }
    Signal<ChatBlock*> react, reply, copy;

    static Button& add_tool(Control& to, std::string kind, Text tooltip);   // "react", "reply" or "copy"
    static void draw_tool_icon(Canvas&, Rect, std::string_view kind, Color);

private:
    Button* _react;
    Weak<Control> _over;
    Weak<ChatBlock> _at;
};
