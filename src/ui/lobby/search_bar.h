// A bar, opened by Ctrl+F, that searches the chat, newest lines first. "from:ann" finds lines by their author.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;
struct ChatBlock;

class SearchBar : public Owner {
public:
    struct Query {
        std::string text{}, author{};   // lower case; author: the beginning of a nick
        bool matches(const std::string& said, const std::string& by) const;   // both in lower case
        bool empty() const { return text.empty() && author.empty(); }
    };
    static Query parse(const std::string& typed);
    static std::vector<int> find_in_log(const std::string& log, const Query&);   // the log's lines look like "<Ann> hi"

    explicit SearchBar(MainScreen&);
    void build(Control& to);
    void open();
    bool close();   // false: the bar wasn't open

private:
    void _run();
    void _step(int older);
    void _show_current();
    void _unlight();
    void _on_key(Event&);

    MainScreen& _main;
    Weak<Control> _bar;
    Weak<TextField> _field;
    Weak<Label> _count;
    std::vector<Weak<ChatBlock>> _blocks;   // rows that match, oldest first
    std::vector<int> _lines;                // paragraphs of the classic log that match, oldest first
    int _at = -1;
    Weak<ChatBlock> _lit;
};
