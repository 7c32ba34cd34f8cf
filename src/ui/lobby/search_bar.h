// Finds lines of the chat by their words and, with "from:ann", by who wrote them; the newest first. Ctrl+F opens it.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;
struct ChatBlock;

class SearchBar : public Owner {
public:
    struct Query {
        std::string text{}, author{};                                         // lower case; author: how the nick begins
        bool matches(const std::string& said, const std::string& by) const;   // lower case as well
        bool empty() const { return text.empty() && author.empty(); }
    };
    static Query parse(const std::string& typed);
    static std::vector<int> find_in_log(const std::string& log, const Query&);   // lines: "<Ann> hi"

    explicit SearchBar(MainScreen&);
    void build(Control& to);
    void open();
    bool close();   // false: it wasn't open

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
