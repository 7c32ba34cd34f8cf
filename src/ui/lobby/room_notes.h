// The notes around the room's chat: topic and pinned message above, and who is typing below. Also tells the server when
// the player is typing.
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
    void refresh();                        // to be called after another conversation was opened
    void typed(const std::string& text);   // to be called for each new text in the chat's field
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
    struct Told {                          // as the server has told
        std::string topic{}, pinned{};     // raw
        std::map<int, int64_t> typing{};   // by seat: until when its player counts as typing
    } _told;
    Banner _topic_banner, _pin_banner;
    Weak<Label> _typing_line;
    int64_t _notice_ms = -NOTICE_EVERY_MS;
    Wait _frames;
};
