// Chat markup and the tags inside chat lines. Malformed text gives an empty result.
#pragma once
#include "base/format.h"
#include <array>

struct Flair {   // a seat's cosmetic choices, as places in the catalogues
    int emblem = 0, style = 0, avatar = 0, banner = 0, garbage = 0, well = 0, finisher = 0, entrance = 0, sting = 0;
    bool operator==(const Flair&) const = default;
};
struct RatingPip {
    int tier = 0;
    bool verified = false;
};
struct Rating {
    struct RankUp {
        int from = 0, to = 0;
    };
    int rating = 0, rd = 0;
    bool verified = false;
    int delta = 0;
    std::string tier{};   // empty when not sent
    int pct = -1;         // -1 when not sent
    std::optional<RankUp> rankup{};
    bool rankup_known = false;
    int games = 0;   // from the player's record only
};
struct Reaction {
    int slot = 0, hash = 0, occ = 0, emoji = 0;
    bool on = false;
};
struct Quote {
    std::string author{}, snippet{};
};

namespace Protocol {

constexpr char ESCAPE = 24;   // begins every tag: escape, backquote, letter, body
constexpr std::string_view FLAIR_PREFIX = "`S", AVATAR_PREFIX = "`A", LOOK_PREFIX = "`P", LOOK2_PREFIX = "`X",
                           REACT_PREFIX = "`R", QUOTE_PREFIX = "`Q", MOTD_PREFIX = "`M", IDENT_PREFIX = "`I",
                           RATING_VAL_PREFIX = "`g", RATING_PIP_PREFIX = "`t", RATING_ID_PREFIX = "`G",
                           BUILD_PREFIX = "`B", RANKUP_ACK_PREFIX = "`K", STICKER_PREFIX = "`K", DEVICE_PREFIX = "`D",
                           TYPING_PREFIX = "`y", PRIVATE_REACT_PREFIX = "`P";
std::string tag(std::string_view prefix, std::string_view body = {});   // with the escape
size_t find_tag(std::string_view text, std::string_view prefix);        // where its escape stands, or npos

Markup strip_codes(std::string_view text);    // as markup without colours; plain_text() gives plain text
std::string name_key(std::string_view raw);   // without colours and case; for people there is person_key()

// Parts of the chat line that tells a seat's looks. They lack the escape character; flair_chain() begins with one.
std::string flair_tag(int emblem, int style);
std::string avatar_tag(int index);
std::string look_tag(int banner, int garbage, int well);
std::string look2_tag(int finisher, int entrance, int sting);
std::string flair_chain(const Flair&);   // all of them
// Each sets the fields that its tag holds; false: the text has no such tag
bool parse_flair(std::string_view text, Flair&);
bool parse_look(std::string_view text, Flair&);
bool parse_look2(std::string_view text, Flair&);
int parse_avatar(std::string_view text);
std::optional<Flair> find_flair(std::string_view text);   // from all four tags

std::string react_tag(const Reaction&);
std::string find_react_tag(std::string_view text);
std::optional<Reaction> parse_react(std::string_view clean);
std::string quote_tag(std::string_view author, std::string_view snippet);
std::string find_quote_tag(std::string_view text);
Quote parse_quote(std::string_view clean);
int find_motd_mark(std::string_view text);    // of the message of the day: 0 begin, 1 end, -1 none
int find_ident_mark(std::string_view text);   // 1: the server wants the nick's password, 0: it has it, -1: no mark
std::optional<Rating> find_rating_val(std::string_view text);
std::optional<RatingPip> find_rating_pip(std::string_view text);
std::string rating_id_tag(std::string_view install_id);
std::string build_tag(std::string_view version, std::string_view base, std::string_view patch, bool release);
std::string rankup_ack_tag(int from_tier, int to_tier);
std::string sticker_tag(int index);
int find_sticker_idx(std::string_view text);   // -1: none

// A command with a password: only servers that keep nicks may get it, and nobody shows or stores it
bool holds_password(std::string_view typed);
std::string wire_safe(std::string_view);   // with "?" for every character above 255
int msg_hash(std::string_view text);       // a number from 0 to 65535 by which reactions name a chat message

constexpr std::array<const char*, 10> REACTIONS = {"👍", "🔥", "❤", "😂", "🎉", "😮", "😢", "😠", "👋", "🙂"};
constexpr std::array<const char*, 10> REACTION_CODES = {
    ":+1:", ":fire:", ":heart:", ":joy:", ":tada:", ":wow:", ":cry:", ":angry:", ":wave:", ":slight_smile:"};
constexpr std::array<int, 10> REACTION_DISPLAY = {0, 8, 2, 1, 4, 9, 3, 5, 6, 7};
std::vector<int> reaction_display_order();
std::string emoji_to_code(std::string_view);
std::string code_to_emoji(std::string_view);

}
