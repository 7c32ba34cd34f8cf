// One message of the server, as its handler reads it.
#pragma once
#include "net/net.h"
#include "net/protocol_line.h"

struct NetClient::Line {
    Line(std::string_view keyword, std::string_view args) : keyword(keyword), args(args) {}

    std::string_view keyword, args;

    int seat() const { return Protocol::first_int(args); }
    std::string rest() const { return std::string(Protocol::rest_after_int(args)); }
    std::string text() const { return trim(args); }
    const Protocol::Words& words() const {   // split only when asked: field lines are long
        if (!_words) _words.emplace(args);
        return *_words;
    }
    std::string word(size_t i) const { return utf8_first(words()[i], LONGEST_NAME); }
    std::string name() const { return utf8_first(rest(), LONGEST_NAME); }   // behind the seat; may hold blanks
    int number(size_t i, int otherwise = 0) const { return words().number(i, otherwise); }

private:
    mutable std::optional<Protocol::Words> _words;
};
