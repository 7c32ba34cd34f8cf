// The chat's text field with its buttons. It completes commands, names, emoji and rooms, and its arrow keys bring sent
// lines back. All typed lines go through submit(): it carries out commands, sends other lines to the open private
// conversation, or else gives them to ChatView::submit(), which sends them to the room.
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
    bool can_be_sent(const std::string& text) const;   // false: also tells the player why
    // Gives the field the focus and types the key's letter into it; false: the key has no letter
    bool begin(const Event& key);
    // True: begin() was called in this frame. The system sends letters of further keys only from the next frame on
    bool has_begun() const { return _begun; }
    void write_on();                         // gives the field its focus back after a press elsewhere
    void command(const std::string& line);   // a command from another field: carries it out or sends it to the server
    void history_push(const std::string&);
    TextField* field() const { return _field.get(); }   // null: not built yet
    void show_partner(const std::string& nick);         // shows who gets the next line; empty: the room

private:
    bool _run(const std::string& command);   // false: the command is for the server
    void _on_key(Event&);
    void _on_edited(const std::string& text);
    void _recall(bool older);
    std::string& _written();   // the half-written line for the room, or for the open private conversation
    void _set_text(const std::string&), _show_text(const std::string&);
    void _build_preview();
    void _show_preview();
    void _offer_stickers();

    MainScreen& _main;
    Weak<TextField> _field;
    Weak<Button> _stickers;
    bool _begun = false;
    std::string _to_room;        // the half-written line for the room; PmConvos has those for partners
    std::optional<int> _caret;   // the caret's place, if the field had the focus before the screens were built anew
    std::unique_ptr<SuggestionList> _suggestions;
    std::deque<std::string> _sent;   // oldest first
    size_t _recalled = 0;            // which sent line is shown again; 1: the newest; 0: none
    Weak<Control> _preview;   // on phones: a copy of the field's text at the top, where the keyboard doesn't hide it
    Weak<Label> _preview_words;
};
