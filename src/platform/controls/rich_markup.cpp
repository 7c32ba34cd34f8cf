// Takes markup apart. Tags close by name, not by nesting; what is no tag stays text.
#include "platform/controls/rich_block.h"
#include <cmath>

namespace {
constexpr size_t LONGEST_TAG = 2000, MOST_OPEN = 50;   // limits, so that any text is read quickly

struct Tag {
    std::string name, value;
    Map values;
    bool closes = false;
};

size_t tag_end(std::string_view code) {   // a value may hold brackets: [lb] and [rb]
    for (size_t at = 1; at < std::min(code.size(), LONGEST_TAG); ++at) {
        if (const auto sign = code.substr(at, 4); sign == "[lb]" || sign == "[rb]") at += 3;
        else if (code[at] == ']') return at;
    }
    return code.npos;
}
std::string with_brackets(std::string_view code) {
    std::string text;
    for (size_t at = 0; at < code.size(); ++at) {
        const auto sign = code.substr(at, 4);
        if (sign == "[lb]" || sign == "[rb]") text += sign == "[lb]" ? '[' : ']', at += 3;
        else text += code[at];
    }
    return text;
}
std::optional<Tag> read_tag(std::string_view inside) {   // without its brackets
    Tag tag;
    if (inside.starts_with('/')) {
        tag.closes = true;
        inside.remove_prefix(1);
    }
    const size_t name_end = std::min(inside.find_first_of(" ="), inside.size());
    tag.name = inside.substr(0, name_end);
    if (tag.name.empty()) return {};
    size_t at = name_end;
    if (at < inside.size() && inside[at] == '=') {   // [color=#fff], [img=a.png width=120], [link=two words]
        size_t end = inside.size();
        for (size_t blank = inside.find(' ', at); blank != inside.npos; blank = inside.find(' ', blank + 1)) {
            const size_t sign = inside.find('=', blank), next = inside.find(' ', blank + 1);
            if (sign == inside.npos || (next != inside.npos && next < sign)) continue;
            end = blank;
            break;
        }
        tag.value = with_brackets(inside.substr(at + 1, tag.name == "link" ? inside.npos : end - at - 1));
        at = tag.name == "link" ? inside.size() : end;
    }
    while (at < inside.size()) {   // name=value ...
        while (at < inside.size() && inside[at] == ' ') ++at;
        const size_t end = std::min(inside.find(' ', at), inside.size()), sign = inside.find('=', at);
        if (sign < end) tag.values.set(inside.substr(at, sign - at), inside.substr(sign + 1, end - sign - 1));
        else if (end > at) tag.values.set(inside.substr(at, end - at), true);
        at = end;
    }
    return tag;
}
float number(std::string_view text, float otherwise = 0) {
    const std::string copy(text);
    char* end = nullptr;
    const float value = std::strtof(copy.c_str(), &end);
    return end != copy.c_str() && std::isfinite(value) ? value : otherwise;
}
constexpr std::string_view STYLE_TAGS[] = {
    "b", "i", "u", "s", "color", "bgcolor", "font", "font_size", "outline", "outline_color", "center", "right", "link"};
bool is_style(std::string_view name) {
    return std::find(std::begin(STYLE_TAGS), std::end(STYLE_TAGS), name) != std::end(STYLE_TAGS);
}
}

class MarkupReader {
public:
    explicit MarkupReader(RichBlock& to) : _to(to) {}
    void read(std::string_view code) {
        for (size_t open; (open = code.find('[')) != code.npos;) {
            _say(code.substr(0, open));
            const size_t length = tag_end(code.substr(open));
            const auto tag = length == code.npos ? std::nullopt : read_tag(code.substr(open + 1, length - 1));
            size_t used = open + length + 1;
            if (!tag || !_apply(*tag, code, used)) {
                _say(code.substr(open, 1));   // no known tag: the bracket is text, and a tag may follow
                used = open + 1;
            }
            code.remove_prefix(used);
        }
        _finish(code);
    }

private:
    bool _apply(const Tag& tag, std::string_view code, size_t& used) {
        const std::string& name = tag.name;
        if (name == "lb" && !tag.closes) return _say("["), true;
        if (name == "rb" && !tag.closes) return _say("]"), true;
        if (is_style(name) || is_letter_effect(name)) {
            if (!tag.closes) return _open(tag), true;
            const auto last =
                std::find_if(_tags.rbegin(), _tags.rend(), [&](const Open& open) { return open.tag.name == name; });
            if (last != _tags.rend()) _tags.erase(std::next(last).base());
            return true;   // a closing tag without an opening one isn't shown
        }
        if (name == "img") return tag.closes || _picture(tag, code, used);
        if (name == "table") return _table(tag), true;
        if (name == "cell") {
            if (_in_table < 0) return false;
            _cut();
            if (!tag.closes) _to._tables[size_t(_in_table)].cells.emplace_back();
            _in_cell = !tag.closes;
            return true;
        }
        return false;
    }
    void _open(const Tag& tag) {
        if (_tags.size() == MOST_OPEN) return;
        int index = -1;
        if (tag.name == "link") {
            index = int(_to._links.size());
            _to._links.push_back(tag.value);
        } else if (is_letter_effect(tag.name)) {
            index = int(_to._effects.size());
            int outer = -1;
            for (const Open& open : _tags)
                if (is_letter_effect(open.tag.name)) outer = open.index;
            _to._effects.push_back({tag.name, tag.values, outer});
        }
        _tags.push_back({tag, index});
    }
    bool _picture(const Tag& tag, std::string_view code, size_t& used) {
        std::string path = tag.value;
        float width = float(tag.values["width"].real());
        if (path.empty() || path.find_first_not_of("0123456789.") == path.npos) {   // [img=120]path[/img]
            const size_t end = code.find("[/img]", used);
            if (end == code.npos) return false;
            if (!path.empty()) width = number(path);
            path = code.substr(used, end - used);
            used = end + 6;
        }
        _cut();
        TextPiece piece;
        piece.from = piece.to = piece.end = _to._text.size();
        piece.style = _style();
        piece.picture = load_picture(path);
        piece.picture_size = {width, float(tag.values["height"].real())};
        if (piece.picture) _content().push_back(std::move(piece));
        return true;
    }
    void _table(const Tag& tag) {
        _cut();
        _in_cell = false;
        if (tag.closes) return void(_in_table = -1);
        _in_table = -1;
        TextPiece piece;
        piece.from = piece.to = piece.end = _to._text.size();
        piece.style = _style();
        piece.table = int(_to._tables.size());
        _to._pieces.push_back(piece);
        _in_table = piece.table;
        _to._tables.push_back({std::clamp(int(number(tag.value, 1)), 1, 100), {}});
    }

    // ---- Text ----
    void _say(std::string_view text) {
        if (text.empty() || (_in_table >= 0 && !_in_cell)) return;   // blanks between cells
        const int style = _style();
        if (!_stretches.empty() && _stretches.back().style == style) _stretches.back().to += text.size();
        else _stretches.push_back({_to._text.size(), _to._text.size() + text.size(), style});
        _to._text += text;
    }
    void _finish(std::string_view rest) {
        _say(rest);
        _cut();
    }
    std::vector<TextPiece>& _content() {
        return _in_table >= 0 && _in_cell ? _to._tables[size_t(_in_table)].cells.back() : _to._pieces;
    }
    void _cut() {   // splits the text since the last cut into words, across changes of style
        if (_stretches.empty()) return;
        const size_t start = _stretches.front().from;
        const std::string_view text = std::string_view(_to._text).substr(start);
        auto breaks = line_breaks(text);
        auto next = breaks.begin();
        std::vector<TextPiece>& into = _content();
        bool fresh = true, new_line = false;
        for (const Stretch& stretch : _stretches) {
            for (size_t at = stretch.from; at < stretch.to;) {
                while (next != breaks.end() && *next + start <= at) ++next;
                size_t end = next == breaks.end() ? stretch.to : std::min(stretch.to, *next + start);
                const size_t line = std::min(_to._text.find('\n', at), end);
                TextPiece piece;
                piece.from = at;
                piece.style = stretch.style;
                piece.starts_line = std::exchange(new_line, line < end);
                piece.breaks_before = fresh || std::binary_search(breaks.begin(), breaks.end(), at - start);
                if (line < end) end = line + 1;
                piece.end = std::min(line, end);
                piece.to = piece.end;
                while (piece.to > at && _to._text[piece.to - 1] == ' ') --piece.to;
                fresh = false;
                at = end;
                into.push_back(piece);
            }
        }
        if (new_line) {   // a text that ends in a line break has an empty last line
            TextPiece last;
            last.from = last.to = last.end = _to._text.size();
            last.style = _stretches.back().style;
            last.starts_line = true;
            into.push_back(last);
        }
        _stretches.clear();
    }
    int _style() {
        Style style;
        for (const Open& open : _tags) {
            const std::string &name = open.tag.name, &value = open.tag.value;
            if (name == "b") style.bold = true;
            else if (name == "i") style.italic = true;
            else if (name == "u") style.underline = true;
            else if (name == "s") style.strike = true;
            else if (name == "color") style.color = from_hex(value, style.color.value_or(Color()));
            else if (name == "bgcolor") style.ground = from_hex(value, CLEAR);
            else if (name == "font") style.font = value;
            else if (name == "font_size") style.size = std::clamp(number(value), 0.f, 400.f);
            else if (name == "outline") style.outline = std::clamp(number(value), 0.f, 100.f);
            else if (name == "outline_color") style.outline_color = from_hex(value, {0, 0, 0});
            else if (name == "center") style.align = Align::center;
            else if (name == "right") style.align = Align::end;
            else if (name == "link") style.link = open.index;
            else style.effect = open.index;
        }
        auto& all = _to._styles;
        for (size_t i = all.size(); i-- > 0;)
            if (all[i] == style) return int(i);
        all.push_back(std::move(style));
        return int(all.size()) - 1;
    }

    struct Open {
        Tag tag;
        int index;
    };
    struct Stretch {
        size_t from, to;
        int style;
    };
    RichBlock& _to;
    std::vector<Open> _tags;
    std::vector<Stretch> _stretches;
    int _in_table = -1;
    bool _in_cell = false;
};

RichBlock::RichBlock(const Markup& markup) {
    MarkupReader(*this).read(markup.code);
    if (_styles.empty()) _styles.emplace_back();
}
