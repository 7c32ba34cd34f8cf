// The bar with the tools "react", "reply" and "copy" over a speaker's lines. Each page has one bar, which goes to the
// lines under the pointer or the last tap. It acts on the newest of those lines; in private conversations every line has
// it for itself.
#pragma once
#include "platform/controls/controls.h"

struct ChatBlock;

class ChatTools : public Panel {
public:
    ChatTools();
    // over: what the pointer has to stay on; null: nowhere
    void show(Control* over, ChatBlock* line, bool may_react);
    void hide() { show(nullptr, nullptr, false); }
    void leave(Control* over);   // the pointer left it; it may have gone to the tools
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
