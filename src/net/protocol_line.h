// Lines as they travel: login, scramble, framing, and the words of a line, read without trust.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Protocol {

// Characters that the scramble shifts; the same on both ends
constexpr int SCRAMBLE_LO = 33, SCRAMBLE_HI = 126, SCRAMBLE_SPAN = SCRAMBLE_HI - SCRAMBLE_LO + 1;
constexpr size_t MAX_FRAME = 4096;
std::string tnet_encrypt_login(std::string_view nick, std::string_view ip, bool fast, int rng_byte = -1);
std::string sencrypt(int key, std::string_view);     // scrambles a line; the negated key restores it
int agree_key(int k1, int k2);                       // the scramble's key, made from one number of each side
std::string frame(std::string_view line, int key);   // a native line as it travels

// Takes native frames off a buffer. What is no frame is skipped up to the next byte 255.
class FrameReader {
public:
    void add(std::string_view bytes) {
        _buffer.erase(0, std::exchange(_at, 0));   // removes all frames that were read since the last call
        _buffer += bytes;
    }
    bool next(std::string& body);   // still scrambled; false: wait for more
    size_t waiting() const { return _buffer.size() - _at; }
    bool oversized() const { return _oversized; }   // a frame announced more than MAX_FRAME bytes
    void clear() { _buffer.clear(), _at = 0, _oversized = false; }

private:
    std::string _buffer;
    size_t _at = 0;
    bool _oversized = false;
};

// The same for the TetriNET family, whose lines end with a byte 255. A line that never ends is dropped.
class LineReader {
public:
    static constexpr size_t LONGEST = 1 << 16;
    void add(std::string_view bytes) {
        _buffer.erase(0, std::exchange(_at, 0));
        _buffer += bytes;
    }
    bool next(std::string& line);
    size_t waiting() const { return _buffer.size() - _at; }
    void clear() { _buffer.clear(), _at = 0; }

private:
    std::string _buffer;
    size_t _at = 0;
};
// Text with one byte a character; to_utf8() gives the same text back where that is possible
std::string one_byte_form(std::string_view text);

// The words of a line, read without trust: a missing word is empty, what is no number reads as 0.
class Words {
public:
    explicit Words(std::string_view args);   // split at blanks, empty words dropped
    size_t size() const { return _words.size(); }
    std::string_view operator[](size_t i) const { return i < _words.size() ? _words[i] : std::string_view(); }
    int number(size_t i, int otherwise = 0) const { return i < _words.size() ? to_int(_words[i]) : otherwise; }
    std::vector<std::string> from(size_t i) const;
    static int to_int(std::string_view);                  // lenient
    static std::optional<int> as_int(std::string_view);   // nothing if the text is no whole number

private:
    std::vector<std::string_view> _words;   // parts of the line, which must outlive this object
};
// Text between separators: empty parts are kept, and the last of `most` parts keeps its separators
std::vector<std::string_view> parts(std::string_view text, char separator, size_t most = size_t(-1));
int first_int(std::string_view args);
std::string_view rest_after_int(std::string_view args);   // the text after the first blank

}
