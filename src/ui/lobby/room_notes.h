// What the server tells of the room around its chat: topic and pinned message above it, who is typing below it. It also
// tells the others that we are typing.
#pragma once
#include "platform/controls/controls.h"
#include <map>

class MainScreen;

class RoomNotes : public Owner {
public:
    static constexpr int NOTICE_EVERY_MS = 2200, NOTICE_LASTS_MS = 4500, DOTS_MS = 350;
    explicit RoomNotes(MainScreen&);
    void build_banners(Control& to), build_typing(Control& to);
    void refresh();                        // another conversation is on the screen
    void typed(const std::string& text);   // in the chat's field
    std::string topic() const;             // plain

private:
    struct Banner {
        Weak<Panel> panel;
        Weak<RichText> words;
    };
    Banner _add_banner(Control& to, Color);
    void _show_typing();
    std::string _typing_words() const;

    MainScreen& _main;
    std::string _topic, _pinned;   // raw
    Banner _topic_banner, _pin_banner;
    Weak<Label> _typing_line;
    std::map<int, int64_t> _typing;   // by seat: until when
    int64_t _told_ms = -NOTICE_EVERY_MS;
    Wait _frames;
};
