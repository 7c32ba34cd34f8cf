// The notes around the room's chat: topic and pinned message above it, and below it who is typing. This class also tells
// the server that the player is typing.
#pragma once
#include "platform/controls/controls.h"
#include <map>

class MainScreen;

class RoomNotes : public Owner {
public:
    static constexpr int NOTICE_EVERY_MS = 2200, NOTICE_LASTS_MS = 4500, DOTS_MS = 350;
    explicit RoomNotes(MainScreen&);
    void build_banners(Control& to);
    void build_typing(Control& to);
    void refresh();                        // after another conversation was shown
    void typed(const std::string& text);   // the chat's field holds this text now
    std::string topic() const;             // plain text

private:
    struct Banner {
        Weak<Panel> panel;
        Weak<RichText> words;
    };
    Banner _add_banner(Control& to, Color);
    void _show_typing();
    std::string _typing_words() const;

    MainScreen& _main;
    struct Told {                          // by the server
        std::string topic{}, pinned{};     // raw
        std::map<int, int64_t> typing{};   // by seat: until when
    } _told;
    Banner _topic_banner, _pin_banner;
    Weak<Label> _typing_line;
    int64_t _notice_ms = -NOTICE_EVERY_MS;
    Wait _frames;
};
