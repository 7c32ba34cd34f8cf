// What goes over the wire: the field and its cell codes, specials, field and garbage codecs, chat markup,
// tags inside chat lines, login and scramble. Pure functions; malformed text changes fewer cells or gives
// an empty result, and never fails.
#pragma once
#include "base/text.h"
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using Field = std::array<uint8_t, 264>;            // cells row by row from the top left; the garbage layer too

struct Flair {                                     // a seat's cosmetic choices, as places in the catalogues
    int emblem = 0, style = 0, avatar = 0, banner = 0, garbage = 0, well = 0, finisher = 0, entrance = 0, sting = 0;
    bool shimmer() const { return style == 1; }
    bool operator==(const Flair&) const = default;
};
struct RatingPip { int tier = 0; bool verified = false; };
struct Rating {
    struct RankUp { int from = 0, to = 0; };
    int rating = 0, rd = 0;
    bool verified = false;
    int delta = 0;
    std::string tier{};                            // empty when not sent
    int pct = -1;                                  // -1 when not sent
    std::optional<RankUp> rankup{};
    bool rankup_known = false;
    int games = 0;                                 // from the player's record only
};
struct Reaction { int slot = 0, hash = 0, occ = 0, emoji = 0; bool on = false; };
struct Quote { std::string author{}, snippet{}; };

namespace Protocol {

// ---- field (protocol_field.cpp): 0 empty, 1-5 colours, 6-21 specials, 40 concrete; 22-28 live in inventories only
constexpr int FIELD_WIDTH = 12, FIELD_HEIGHT = 22, FIELD_CELLS = 264;
constexpr int CONCRETE = 40;
constexpr int FIRST_SPECIAL = 6, LAST_SPECIAL = 28;

constexpr int idx(int col, int row) { return (col - 1) + (row - 1) * FIELD_WIDTH; }   // both from 1; row 1 is the top
constexpr Field new_field() { return {}; }

constexpr const char* MODE_TETRINET = "TetriNET";
constexpr const char* MODE_TETRIFAST = "TetriFast";
constexpr const char* MODE_TSPEC = "TSpec";
constexpr const char* MODE_ZELVARIN = "Zelvarin";
constexpr std::array<const char*, 4> MODES = {MODE_TETRINET, MODE_TETRIFAST, MODE_TSPEC, MODE_ZELVARIN};   // as pickers list them
constexpr int PORT_TETRINET = 31457, PORT_TSPEC = 31458, PORT_ZELVARIN = 30777, LAN_DISCOVERY_PORT = 30778;
int default_port(std::string_view mode);

int spec_to_num(std::string_view letter);          // 0 for anything but one of the 23 letters
std::string num_to_spec(int code);                 // empty for anything but 6 to 28
const char* num_to_name(int code);                 // English; look it up before showing

std::string encode_field_full_tnet(const Field&);
std::string encode_field_partial_tnet(const Field&, Field& last_sent);                     // empty when nothing changed; brings last_sent up to date
std::string encode_field_full_zelvarin(int usernum, const Field&);                         // whole "fd" lines
std::string encode_field_partial_zelvarin(int usernum, const Field&, Field& last_sent);
void decode_field_tnet(Field&, std::string_view data);
void decode_field_zelvarin(Field&, std::string_view args);
void decode_field(Field&, std::string_view mode, std::string_view raw);                    // by the connection's mode

std::string encode_garbage_mask(const Field& layer);                                       // 66 hexadecimal digits
std::string encode_garbage_styles(const Field& layer);                                     // empty for plain garbage alone
Field decode_garbage_mask(std::string_view hex);
void apply_garbage_styles(Field& mask, std::string_view runs);

// ---- chat (protocol_chat.cpp)
constexpr char ESCAPE = 24;                        // begins every tag: escape, backquote, letter, body
constexpr std::string_view FLAIR_PREFIX = "`S", AVATAR_PREFIX = "`A", LOOK_PREFIX = "`P", LOOK2_PREFIX = "`X", REACT_PREFIX = "`R",
    QUOTE_PREFIX = "`Q", MOTD_PREFIX = "`M", IDENT_PREFIX = "`I", RATING_VAL_PREFIX = "`g", RATING_PIP_PREFIX = "`t", RATING_ID_PREFIX = "`G",
    BUILD_PREFIX = "`B", RANKUP_ACK_PREFIX = "`K", STICKER_PREFIX = "`K", DEVICE_PREFIX = "`D", TYPING_PREFIX = "`y", PRIVATE_REACT_PREFIX = "`P";
std::string tag(std::string_view prefix, std::string_view body = {});                      // with the escape
size_t find_tag(std::string_view text, std::string_view prefix);                           // of the escape, or npos

Markup strip_codes(std::string_view text);         // without codes, "[" escaped; plain_text() where no markup is wanted
std::string name_key(std::string_view raw);        // names are the same when their keys are

std::string flair_tag(int emblem, int style), avatar_tag(int), look_tag(int banner, int garbage, int well), look2_tag(int finisher, int entrance, int sting);   // without the escape: one stands before the chain
std::string flair_chain(const Flair&);             // what a seat broadcasts
bool parse_flair(std::string_view text, Flair&), parse_look(std::string_view text, Flair&), parse_look2(std::string_view text, Flair&);   // each sets its fields; false: no such tag
int parse_avatar(std::string_view text);
std::optional<Flair> find_flair(std::string_view text);                                    // from all four tags

std::string react_tag(const Reaction&), find_react_tag(std::string_view text);
std::optional<Reaction> parse_react(std::string_view clean);
std::string quote_tag(std::string_view author, std::string_view snippet), find_quote_tag(std::string_view text);
Quote parse_quote(std::string_view clean);
int find_motd_mark(std::string_view text);         // 0 begin, 1 end, -1 none
int find_ident_mark(std::string_view text);        // 1 identify now, 0 identified, -1 none
std::optional<Rating> find_rating_val(std::string_view text);
std::optional<RatingPip> find_rating_pip(std::string_view text);
std::string rating_id_tag(std::string_view install_id), build_tag(std::string_view version, std::string_view base, std::string_view patch, bool release);
std::string rankup_ack_tag(int from_tier, int to_tier), sticker_tag(int idx);
int find_sticker_idx(std::string_view text);       // -1: none

std::string wire_safe(std::string_view);           // "?" for every character above 255
int msg_hash(std::string_view text);               // names a chat message, 0 to 65535

constexpr std::array<const char*, 10> REACTIONS = {"👍", "🔥", "❤", "😂", "🎉", "😮", "😢", "😠", "👋", "🙂"};
constexpr std::array<const char*, 10> REACTION_CODES = {":+1:", ":fire:", ":heart:", ":joy:", ":tada:", ":wow:", ":cry:", ":angry:", ":wave:", ":slight_smile:"};
constexpr std::array<int, 10> REACTION_DISPLAY = {0, 8, 2, 1, 4, 9, 3, 5, 6, 7};
std::vector<int> reaction_display_order();
std::string emoji_to_code(std::string_view), code_to_emoji(std::string_view);

// ---- lines (protocol_line.cpp)
constexpr int SCRAMBLE_LO = 33, SCRAMBLE_HI = 126, SCRAMBLE_SPAN = SCRAMBLE_HI - SCRAMBLE_LO + 1;   // both ends must agree
constexpr size_t MAX_FRAME = 4096;
std::string tnet_encrypt_login(std::string_view nick, std::string_view ip, bool fast, int rng_byte = -1);
std::string sencrypt(int key, std::string_view);   // the negated key undoes it
std::string one_word(std::string_view name);       // as native lines carry nicks and teams: "The_Reds"
int agree_key(int k1, int k2);                     // from both ends' parts
std::string frame(std::string_view line, int key); // a native line as it travels

// Takes native frames off a buffer. What is no frame is skipped up to the next byte 255.
class FrameReader {
public:
    void add(std::string_view bytes) {
        _buffer.erase(0, std::exchange(_at, 0));   // what was read is dropped once, not frame by frame
        _buffer += bytes;
    }
    bool next(std::string& body);                  // still scrambled; false: wait for more
    size_t waiting() const { return _buffer.size() - _at; }
    bool oversized() const { return _oversized; }  // a frame announced more than MAX_FRAME bytes
    void clear() { _buffer.clear(), _at = 0, _oversized = false; }

private:
    std::string _buffer;
    size_t _at = 0;
    bool _oversized = false;
};

// The same for the TetriNET family, whose lines end with a byte 255. A line without end is forgotten.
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
std::string one_byte_form(std::string_view text);  // one byte a character, where to_utf8() gives the same text back

// The words of a line, read without trust: a missing word is empty, what is no number reads as 0.
class Words {
public:
    explicit Words(std::string_view args);         // split at blanks, empty words dropped
    size_t size() const { return _words.size(); }
    std::string_view operator[](size_t i) const { return i < _words.size() ? _words[i] : std::string_view(); }
    int number(size_t i, int otherwise = 0) const { return i < _words.size() ? to_int(_words[i]) : otherwise; }
    std::vector<std::string> from(size_t i) const;
    static int to_int(std::string_view);           // lenient
    static std::optional<int> as_int(std::string_view);   // only when it is one

private:
    std::vector<std::string_view> _words;          // of the line, which must outlive this
};
std::vector<std::string_view> parts(std::string_view text, char separator, size_t most = size_t(-1));   // empty ones kept; the last keeps its separators
int first_int(std::string_view args);
std::string_view rest_after_int(std::string_view args);   // the text after the first blank

}   // namespace Protocol
