// The line in which players write, with its buttons. Commands, names, emoji and rooms are completed while writing, and
// the arrow keys bring sent lines back.
// submit() is the way of everything that is typed: commands are carried out here, a private conversation on the screen
// takes its lines, and the rest goes to the room through ChatView::submit().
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
    bool can_be_sent(const std::string& text) const;   // else it tells the player why
    // With the letter that was pressed while something else had the focus; false: it is none
    bool begin(const Event& key);
    void write_on();                         // after a click on something else, or when what it opens has closed
    void command(const std::string& line);   // one that was written elsewhere: for us, else for the server
    void history_push(const std::string&);
    TextField* field() const { return _field.get(); }   // null: not built yet
    void show_partner(const std::string& nick);         // whom the field writes to; empty: the room

private:
    bool _run(const std::string& command);   // false: it is for the server
    void _on_key(Event&), _on_edited(const std::string& text);
    void _recall(bool older), _set_text(const std::string&);
    void _build_preview(), _show_preview();
    void _offer_stickers();

    MainScreen& _main;
    Weak<TextField> _field;
    Weak<Button> _stickers;
    std::string _typed;          // outlives the field: a phone may be turned meanwhile
    std::optional<int> _caret;   // of one that may go in this frame while somebody writes
    std::unique_ptr<SuggestionList> _suggestions;
    std::deque<std::string> _sent;   // oldest first
    size_t _recalled = 0;            // 0: none; 1: the newest
    std::string _draft;              // what stood there before
    Weak<Control> _preview;          // phones: what is typed, above the keyboard
    Weak<Label> _preview_words;
};
