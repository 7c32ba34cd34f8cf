// The chat's field with its buttons. Commands, names, emoji and rooms are completed while the player writes, and the
// arrow keys bring sent lines back.
// Everything that is typed goes through submit(): it carries out commands, sends lines to the private conversation on
// the screen, and hands all others to ChatView::submit(), which sends them to the room.
#pragma once
#include "platform/controls/controls.h"
#include <deque>
#include <memory>

class MainScreen;
class ClientCommands;
class SuggestionList;

class Composer : public Owner {
public:
    static constexpr size_t CHAT_HISTORY_MAX = 100;
    explicit Composer(MainScreen&);
    ~Composer() override;
    const std::unique_ptr<ClientCommands> commands;

    void build(Control& to);
    void submit(const std::string& typed);
    bool can_be_sent(const std::string& text) const;   // if not, tells the player why
    // Puts the focus into the field and types the key's letter there; false: the key has none
    bool begin(const Event& key);
    // Called in this frame already. Only from the next frame on, the system itself sends letters for the keys
    bool has_begun() const { return _begun; }
    void write_on();                         // gives the field its focus back after a press elsewhere
    void command(const std::string& line);   // typed in another field: carries it out or sends it to the server
    void history_push(const std::string&);
    TextField* field() const { return _field.get(); }   // null: not built yet
    void show_partner(const std::string& nick);         // who gets the next line; empty: the room

private:
    bool _run(const std::string& command);   // false: it is for the server
    void _on_key(Event&);
    void _on_edited(const std::string& text);
    void _recall(bool older);
    std::string& _written();   // the half-written line to the room, or to the partner on the screen
    void _set_text(const std::string&), _show_text(const std::string&);
    void _build_preview();
    void _show_preview();
    void _offer_stickers();

    MainScreen& _main;
    Weak<TextField> _field;
    Weak<Button> _stickers;
    bool _begun = false;
    std::string _to_room;        // the half-written line; PmConvos keeps those to partners, so that no room gets them
    std::optional<int> _caret;   // of a field that had the focus before this frame's rebuild
    std::unique_ptr<SuggestionList> _suggestions;
    std::deque<std::string> _sent;   // oldest first
    size_t _recalled = 0;            // 0: none; 1: the newest
    Weak<Control> _preview;          // phones: the text being typed, at the top where the keyboard doesn't hide it
    Weak<Label> _preview_words;
};
