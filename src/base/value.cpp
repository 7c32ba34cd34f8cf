#include "base/value.h"
#include "base/text.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <nlohmann/json.hpp>

namespace {

constexpr size_t SMALL_MAP = 24;   // in smaller maps, looking through all entries is quicker than an index
constexpr size_t DEEPEST = 100;

std::optional<double> number_in(std::string_view text) {
    const std::string whole = trim(text);
    if (whole.empty()) return {};
    char* end = nullptr;
    const double number = std::strtod(whole.c_str(), &end);
    if (*end != 0 || !std::isfinite(number)) return {};
    return number;
}

int64_t whole_part(double number) {
    if (std::isnan(number)) return 0;
    if (number >= 9.2233720368547758e18) return INT64_MAX;
    if (number <= -9.2233720368547758e18) return INT64_MIN;
    return int64_t(number);
}

std::string spell(double number) {   // the shortest text that reads as the same number
    if (!std::isfinite(number)) return "0";
    if (number == std::floor(number) && std::abs(number) < 1e15) return std::to_string(int64_t(number));
    char text[40];
    for (int digits = 15; digits <= 17; ++digits) {
        std::snprintf(text, sizeof text, "%.*g", digits, number);
        if (std::strtod(text, nullptr) == number) break;
    }
    return text;
}

}

Map::Map(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) set(entry.first, entry.second);
}

size_t Map::_place(std::string_view key) const {
    if (_entries.size() > SMALL_MAP) {
        const auto found = _places.find(std::string(key));
        return found == _places.end() ? _entries.size() : found->second;
    }
    return size_t(std::find_if(_entries.begin(), _entries.end(), [&](auto& entry) { return entry.first == key; })
                  - _entries.begin());
}

const Value* Map::find(std::string_view key) const {
    const size_t place = _place(key);
    return place < _entries.size() ? &_entries[place].second : nullptr;
}

const Value& Map::operator[](std::string_view key) const {
    static const Value null;
    const Value* found = find(key);
    return found ? *found : null;
}

void Map::set(std::string_view key, Value value) {
    const size_t place = _place(key);
    if (place < _entries.size()) {
        _entries[place].second = std::move(value);
        return;
    }
    _entries.emplace_back(key, std::move(value));
    if (_entries.size() == SMALL_MAP + 1)
        for (size_t i = 0; i < _entries.size(); ++i) _places[_entries[i].first] = i;
    else if (_entries.size() > SMALL_MAP) _places[std::string(key)] = _entries.size() - 1;
}

bool Map::erase(std::string_view key) {
    const size_t place = _place(key);
    if (place >= _entries.size()) return false;
    _entries.erase(_entries.begin() + std::ptrdiff_t(place));
    _places.clear();
    if (_entries.size() > SMALL_MAP)
        for (size_t i = 0; i < _entries.size(); ++i) _places[_entries[i].first] = i;
    return true;
}

const Map::Entry* Map::begin() const { return _entries.data(); }
const Map::Entry* Map::end() const { return _entries.data() + _entries.size(); }
size_t Map::size() const { return _entries.size(); }
bool Map::operator==(const Map& other) const { return _entries == other._entries; }

Value::Value(List list) : _data(std::make_shared<const List>(std::move(list))) {}
Value::Value(Map map) : _data(std::make_shared<const Map>(std::move(map))) {}

bool Value::is_null() const { return std::holds_alternative<std::monostate>(_data); }
bool Value::is_number() const {
    return std::holds_alternative<int64_t>(_data) || std::holds_alternative<double>(_data);
}
bool Value::is_text() const { return std::holds_alternative<std::string>(_data); }
bool Value::is_list() const { return std::holds_alternative<std::shared_ptr<const List>>(_data); }
bool Value::is_map() const { return std::holds_alternative<std::shared_ptr<const Map>>(_data); }

bool Value::flag(bool otherwise) const {
    if (const bool* b = std::get_if<bool>(&_data)) return *b;
    if (const int64_t* whole = std::get_if<int64_t>(&_data)) return *whole != 0;
    if (const double* number = std::get_if<double>(&_data)) return *number != 0;
    if (const std::string* text = std::get_if<std::string>(&_data)) {
        const std::string word = lower(trim(*text));
        if (word == "true") return true;
        if (word == "false") return false;
        if (const auto number = number_in(word)) return *number != 0;
    }
    return otherwise;
}

int Value::integer(int otherwise) const { return int(std::clamp<int64_t>(integer64(otherwise), INT32_MIN, INT32_MAX)); }

int64_t Value::integer64(int64_t otherwise) const {
    if (const int64_t* whole = std::get_if<int64_t>(&_data)) return *whole;
    if (const double* number = std::get_if<double>(&_data)) return whole_part(*number);
    if (const bool* b = std::get_if<bool>(&_data)) return *b;
    if (const std::string* text = std::get_if<std::string>(&_data)) {
        if (const auto whole = whole_number(trim(*text))) return *whole;
        if (const auto number = number_in(*text)) return whole_part(*number);
    }
    return otherwise;
}

double Value::real(double otherwise) const {
    if (const double* number = std::get_if<double>(&_data)) return std::isfinite(*number) ? *number : otherwise;
    if (const int64_t* whole = std::get_if<int64_t>(&_data)) return double(*whole);
    if (const bool* b = std::get_if<bool>(&_data)) return *b;
    if (const std::string* text = std::get_if<std::string>(&_data)) return number_in(*text).value_or(otherwise);
    return otherwise;
}

std::string Value::text(std::string_view otherwise) const {
    if (const std::string* text = std::get_if<std::string>(&_data)) return *text;
    if (const int64_t* whole = std::get_if<int64_t>(&_data)) return std::to_string(*whole);
    if (const double* number = std::get_if<double>(&_data)) return spell(*number);
    if (const bool* b = std::get_if<bool>(&_data)) return *b ? "true" : "false";
    return std::string(otherwise);
}

const List& Value::list() const {
    static const List empty;
    const auto* list = std::get_if<std::shared_ptr<const List>>(&_data);
    return list ? **list : empty;
}

const Map& Value::map() const {
    static const Map empty;
    const auto* map = std::get_if<std::shared_ptr<const Map>>(&_data);
    return map ? **map : empty;
}

bool Value::operator==(const Value& other) const {
    // 1.0 is saved as 1, so both are equal
    if (is_number() && other.is_number() && _data.index() != other._data.index()) return real() == other.real();
    if (is_list() && other.is_list()) return list() == other.list();
    if (is_map() && other.is_map()) return map() == other.map();
    return _data == other._data;
}

namespace {

// Builds our values from the parser's events.
class Reader : public nlohmann::json::json_sax_t {
public:
    Value result;

    bool null() override { return _put({}); }
    bool boolean(bool value) override { return _put(value); }
    bool number_integer(number_integer_t value) override { return _put(value); }
    bool number_unsigned(number_unsigned_t value) override {
        return value <= uint64_t(INT64_MAX) ? _put(int64_t(value)) : _put(double(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return _put(value); }
    bool string(string_t& value) override { return _put(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool key(string_t& value) override {
        _open.back().key = std::move(value);
        return true;
    }
    bool start_object(std::size_t) override { return _start(true); }
    bool start_array(std::size_t) override { return _start(false); }
    bool end_object() override { return _end(); }
    bool end_array() override { return _end(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception&) override { return false; }

private:
    struct Part {
        bool is_map;
        Map map;
        List list;
        std::string key;
    };

    bool _start(bool is_map) {
        _open.push_back({is_map, {}, {}, {}});
        return _open.size() <= DEEPEST;
    }
    bool _end() {
        Part part = std::move(_open.back());
        _open.pop_back();
        return part.is_map ? _put(std::move(part.map)) : _put(std::move(part.list));
    }
    bool _put(Value value) {
        if (_open.empty()) result = std::move(value);
        else if (_open.back().is_map) _open.back().map.set(_open.back().key, std::move(value));
        else _open.back().list.push_back(std::move(value));
        return true;
    }

    std::vector<Part> _open;
};

void write_text(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        if (c == '"' || c == '\\') (out += '\\') += c;
        else if (c == '\n') out += "\\n";
        else if (c == '\t') out += "\\t";
        else if (c == '\r') out += "\\r";
        else if (uint8_t(c) < 32) {
            char code[8];
            std::snprintf(code, sizeof code, "\\u%04x", unsigned(c));
            out += code;
        } else out += c;
    }
    out += '"';
}

void write(std::string& out, const Value& value, Order order) {
    if (value.is_text()) return write_text(out, to_utf8(value.text()));
    if (value.is_list()) {
        out += '[';
        for (const Value& item : value.list()) {
            if (&item != value.list().data()) out += ',';
            write(out, item, order);
        }
        out += ']';
        return;
    }
    if (!value.is_map()) {
        out += value.text("null");
        return;
    }
    std::vector<const Map::Entry*> entries;
    for (const Map::Entry& entry : value.map()) entries.push_back(&entry);
    if (order == Order::by_key)
        std::sort(entries.begin(), entries.end(), [](auto* a, auto* b) { return a->first < b->first; });
    out += '{';
    for (const Map::Entry* entry : entries) {
        if (entry != entries.front()) out += ',';
        write_text(out, to_utf8(entry->first));
        out += ':';
        write(out, entry->second, order);
    }
    out += '}';
}

}

std::optional<Value> parse_json(std::string_view text) {
    Reader reader;
    if (!nlohmann::json::sax_parse(text.begin(), text.end(), &reader)) return {};
    return std::move(reader.result);
}

std::string to_json(const Value& value, Order order) {
    std::string out;
    write(out, value, order);
    return out;
}
