// Texts that are filled in, translated, or have tags.
#pragma once
#include "base/text.h"
#include "base/value.h"
#include <functional>
#include <span>

// Formats know %s, %d (rounds), %02d, %+d, %.1f and %%. A placeholder that doesn't fit its value stays in the text as
// it is, and placeholders within a value are not filled in, so a wrong translation does no harm.
std::string fill_format(std::string_view format, std::span<const Value> values);
template <class... A> std::string fmt(std::string_view format, const A&... values) {
    const Value all[] = {Value(values)..., Value()};
    return fill_format(format, {all, sizeof...(A)});
}

// Returns the player's translation of a whole English text. The language service puts its own function here.
inline std::function<std::string(std::string_view english)> look_up = [](std::string_view english) {
    return std::string(english);
};
template <class... A> std::string tr(std::string_view english, const A&... values) {
    return fmt(look_up(english), values...);
}

// What a control shows: a literal is looked up, a value stays as it is. So a player called "Home" stays "Home".
class Text {
public:
    Text() = default;
    template <size_t N> Text(const char (&literal)[N]) : shown(look_up({literal, N - 1})) {}
    template <size_t N> Text(char (&buffer)[N]) = delete;
    Text(std::string value) : shown(std::move(value)) {}

    std::string shown;
};

// Text with tags such as [b]. A "[" that begins no tag is written "[lb]".
struct Markup {
    std::string code;

    Markup& operator+=(const Markup& more) {
        code += more.code;
        return *this;
    }
    friend Markup operator+(Markup a, const Markup& b) { return a += b; }
};
Value escaped(const Value& plain);
// Values may stand inside a tag, too: [color=%s]
std::string fill_markup(std::string_view format, std::vector<Value> escaped);
inline Value escaped(const Markup& markup) { return markup.code; }

// rich("[b]%s[/b] joined", nick) translates the text, then fills it in. Only a value that is a Markup may bring tags.
template <size_t N, class... A> Markup rich(const char (&english)[N], const A&... values) {
    return {fill_markup(look_up({english, N - 1}), {escaped(values)...})};
}
