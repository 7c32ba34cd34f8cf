#include "base/random.h"
#include "base/utf8.h"
#include "core/nick.h"
#include "net/protocol_chat.h"
#include "net/protocol_field.h"
#include "net/protocol_line.h"
#include <gtest/gtest.h>

using namespace Protocol;

namespace {

Field field_with(std::initializer_list<std::array<int, 3>> cells) {   // column, row, value
    Field field{};
    for (auto [col, row, value] : cells) field[size_t(idx(col, row))] = uint8_t(value);
    return field;
}
std::string tnet_change(const Field& field) {
    Field last{};
    return encode_field_partial_tnet(field, last);
}
std::string native_change(int seat, const Field& field) {
    Field last{};
    return encode_field_partial_zelvarin(seat, field, last);
}

}

TEST(Protocol, SpecialLettersAreTheInverseOfTheirCodes) {
    for (int code = FIRST_SPECIAL; code <= LAST_SPECIAL; ++code) EXPECT_EQ(spec_to_num(num_to_spec(code)), code);
    for (const char* letter : {"x", "ab", "", "A", "\xff"}) EXPECT_EQ(spec_to_num(letter), 0) << letter;
    for (const int code : {-1, 5, 29, 40}) EXPECT_EQ(num_to_spec(code), "") << code;
    EXPECT_STREQ(num_to_name(19), "Concrete");
}

TEST(Protocol, PartialFieldsOnTheWire) {
    const struct {
        const char* what;
        Field field;
        std::string tnet, native;
    } cases[] = {
        {"bottom left", field_with({{1, 22, 3}}), "$3H", "fd 2 31m"},
        {"the order of cells differs", field_with({{1, 2, 2}, {2, 1, 2}}), "#3443", "fd 2 22112"},
        {"concrete", field_with({{12, 22, 40}}), "!>H", "fd 2 mcm"},
        {"nothing", {}, "", ""},
    };
    for (auto& c : cases) {
        EXPECT_EQ(tnet_change(c.field), c.tnet) << c.what;
        EXPECT_EQ(native_change(2, c.field), c.native) << c.what;
    }
    Field last{};
    const Field field = field_with({{1, 22, 3}});
    encode_field_partial_zelvarin(2, field, last);
    EXPECT_EQ(last, field);
    EXPECT_EQ(encode_field_partial_zelvarin(2, field, last), "");
}

TEST(Protocol, FieldsSurviveTheWire) {
    Random random(5);
    for (int round = 0; round < 50; ++round) {
        Field field{}, tnet{}, native{}, full{}, last{}, garbage{};
        for (size_t i = 0; i < field.size(); ++i) {
            field[i] = uint8_t(random.range(0, 17));
            garbage[i] = uint8_t(random.range(0, 16));
        }
        decode_field_tnet(full, encode_field_full_tnet(field));
        EXPECT_EQ(full, field);
        if (const std::string change = encode_field_partial_tnet(field, last); change.size() != 264)
            decode_field_tnet(tnet, change);
        EXPECT_EQ(tnet, field);
        field[size_t(random.range(0, 263))] = CONCRETE;
        decode_field_zelvarin(native, encode_field_full_zelvarin(3, field).substr(5));
        EXPECT_EQ(native, field);
        Field layer = decode_garbage_mask(encode_garbage_mask(garbage));
        apply_garbage_styles(layer, encode_garbage_styles(garbage));
        EXPECT_EQ(layer, garbage);
    }
    EXPECT_EQ(encode_field_full_zelvarin(3, {}).size(), 534u);
}

TEST(Protocol, MalformedFieldsChangeLess) {
    const struct {
        const char *what, *text;
        Field after;
    } native[] = {
        {"outside the field", "5zz", {}},
        {"too short", "5 51", {}},
        {"half a pair", "51m1", field_with({{1, 22, 5}})},
        {"a value that no block has", "z11 n11", {}},
        {"no digit", "?11 5?1 \xff\xff\xff", {}},
    };
    for (auto& c : native) {
        Field field{};
        decode_field_zelvarin(field, c.text);
        EXPECT_EQ(field, c.after) << c.what;
    }
    Field field = field_with({{1, 22, 4}});
    decode_field_tnet(field, "3H");   // no marker yet: empties the cell
    EXPECT_EQ(field, Field{});
    decode_field_tnet(field, "$~~3");
    for (const char no_block : {'?', 'e', 'j', '7'}) decode_field_tnet(field, std::string(264, no_block));
    EXPECT_EQ(field, Field{});
}

TEST(Protocol, GarbageStyles) {
    Field row{};
    for (int col = 1; col <= 12; ++col) row[size_t(idx(col, 22))] = col == 5 ? 0 : 1;
    EXPECT_EQ(encode_garbage_mask(row), std::string(62, '0') + "f0fe");   // the hole is bit 0 of the last byte
    EXPECT_EQ(encode_garbage_styles(row), "");
    for (int col = 2; col <= 12; ++col) row[size_t(idx(col, 22))] = col == 5 ? 0 : 4;
    EXPECT_EQ(encode_garbage_styles(row), "00130a");
    Field all;
    all.fill(3);
    EXPECT_EQ(encode_garbage_styles(all), "2ff209");
    all.fill(101);
    Field arrived = decode_garbage_mask(encode_garbage_mask(all));
    apply_garbage_styles(arrived, encode_garbage_styles(all));
    EXPECT_EQ(arrived[263], 16);
    EXPECT_EQ(decode_garbage_mask("zz"), Field{});
    apply_garbage_styles(arrived, "100100");   // empty runs end
}

TEST(Protocol, NamesAreComparedWithoutCodes) {
    EXPECT_EQ(strip_codes("\x03[x]\t\xc3\xa9").code, "[lb]x]é");
    EXPECT_EQ(name_key("\x14"
                       "BoB "),
        name_key("bob"));
}

TEST(Protocol, TagsSurviveTheWire) {
    const Flair flair{3, 1, 44, 10, 1, 2, 3, 4, 5};
    EXPECT_EQ(flair_chain(flair).substr(0, 5), "\x18`S31");
    EXPECT_EQ(find_flair(flair_chain(flair)), flair);
    EXPECT_EQ(find_flair(look2_tag(2, 3, 1)), Flair{.entrance = 3});
    EXPECT_EQ(find_flair("hello"), std::nullopt);
    EXPECT_EQ(find_flair("\x18`Sab`Axy`P--zz"), Flair{}) << "letters where digits belong";

    const std::string tagged = "x" + react_tag({2, 65535, 0, 8, true});
    EXPECT_EQ(tagged, "x\x18`R02ffff00081");
    const auto reaction = parse_react(find_react_tag(tagged));
    ASSERT_TRUE(reaction);
    EXPECT_EQ(reaction->hash, 65535);
    EXPECT_TRUE(reaction->on);
    EXPECT_FALSE(parse_react(find_react_tag(tagged.substr(0, 14))));

    const Quote quote = parse_quote(find_quote_tag(quote_tag("Ann", "hi 🔥")));
    EXPECT_EQ(quote.author, "Ann");
    EXPECT_EQ(quote.snippet, "hi ?");
    EXPECT_EQ(find_motd_mark("\x18`M1\x18`M0"), 0);
    EXPECT_EQ(find_ident_mark("\x18`I1\x18`I0"), 1);
    EXPECT_EQ(find_sticker_idx(sticker_tag(300)), 44);
    EXPECT_EQ(build_tag("1.2 +3", "abc", "", true), "\x18`B1.23|abc|-|1");

    const auto full = find_rating_val("\x18`g1500|350|1|12|3|40|2>3 more"),
               plain = find_rating_val("\x18`g1500|350|1|12");
    ASSERT_TRUE(full && full->rankup && plain);
    EXPECT_EQ(full->tier, "3");
    EXPECT_EQ(full->rankup->to, 3);
    EXPECT_EQ(plain->pct, -1);
    EXPECT_FALSE(plain->rankup_known);
    EXPECT_FALSE(find_rating_val("\x18`g1500|350|1"));
}

TEST(Protocol, MessageHashIgnoresWhatTheWireChanges) {
    EXPECT_EQ(msg_hash("hi"), msg_hash(" \x03hi "));
    EXPECT_NE(msg_hash("a[b"), msg_hash("ab"));
    EXPECT_EQ(msg_hash("hi 🔥"), msg_hash("hi ?"));
    EXPECT_EQ(msg_hash(""), 0x9dc5);
    EXPECT_EQ(msg_hash("a"), 0x292c);   // of 0xe40c292c, the published value
    for (const char* emoji : REACTIONS) EXPECT_EQ(code_to_emoji(emoji_to_code(emoji)), emoji);
}

TEST(Protocol, OneByteACharacterWhereThatCanBeReadBack) {
    const struct {
        const char *text, *bytes;
    } cases[] = {{"plain", "plain"}, {"hé", "h\xe9"}, {"é🔥", "é🔥"}, {"Ã©", "Ã©"}, {"ÿ", "ÿ"}};
    for (auto& c : cases) {
        EXPECT_EQ(one_byte_form(c.text), c.bytes) << c.text;
        EXPECT_EQ(to_utf8(c.bytes), c.text);
    }
}

TEST(Protocol, NativeLinesSpellWhatTheyCannotCarry) {
    const struct {
        const char *typed, *sent;
    } cases[] = {{"Grüße, Ärger", "Gruesse, Aerger"}, {"José: ça va?", "Jose: ca va?"},
        {"œuvre, Œuvre, Æsir", "oeuvre, Oeuvre, Aesir"},   // fault: capitals were blanks
        {"Привет, ёж! Щука", "Privet, yozh! Shchuka"}, {"don’t… “why”", "don't... \"why\""}, {"你好 ok", "   ok"},
        {"a\x01"
         "b~",
            "a\x01"
            "b~"}};
    for (const auto& [typed, sent] : cases) EXPECT_EQ(latin_form(typed), sent);
    EXPECT_EQ(one_word(" Юрий der Große "), "Yurii_der_Grosse");
    EXPECT_EQ(one_word("Müller"), "Muller") << "as servers have registered him";
}

TEST(Protocol, LoginAndScramble) {
    EXPECT_EQ(tnet_encrypt_login("Ann", "127.0.0.1", false, 0).size(), 2u + 2 * 20);
    EXPECT_EQ(tnet_encrypt_login("Ann", "127.0.0.1", false, 7), tnet_encrypt_login("Ann", "1.2.3", false, 7));
    EXPECT_NE(tnet_encrypt_login("Ann", "127.0.0.1", true, 7), tnet_encrypt_login("Ann", "127.0.0.1", false, 7));
    EXPECT_EQ(tnet_encrypt_login("A", "0.0.0.0", false, 0).substr(0, 6), "004499");
    const std::string line = "fd 2 31m é\xff ~!";
    for (int key = 1; key < SCRAMBLE_SPAN; ++key) EXPECT_EQ(sencrypt(-key, sencrypt(key, line)), line) << key;
    EXPECT_EQ(sencrypt(1, "~"), "!");
    for (const int k : {-2147483647 - 1, -1, 0, 1, 2147483647}) {
        EXPECT_GE(agree_key(k, k), 1);
        EXPECT_LT(agree_key(k, k), SCRAMBLE_SPAN);
    }
}

TEST(Protocol, FramesAreFoundInAnyStream) {
    const struct {
        const char* what;
        std::string bytes;
        std::vector<std::string> bodies;
    } cases[] = {
        {"one", frame("typing", 0), {"typing"}},
        {"garbage around", "abc\xff" + frame("a", 0) + "\xffnum x " + frame("b", 0) + "junk", {"a", "b"}},
        {"without the inner 255", "\xffnum 2 ab" + frame("c", 0), {"ab", "c"}},
        {"empty", "\xffnum 0 " + frame("c", 0), {"", "c"}},
        {"too long", "\xffnum 4097 " + std::string(20, 'x') + frame("c", 0), {"c"}},
        {"a negative length", "\xffnum -999 " + frame("c", 0), {"c"}},
        {"digits without end", "\xffnum 00000000000000000000" + frame("c", 0), {"c"}},
    };
    for (auto& c : cases)
        for (const size_t step : {c.bytes.size(), size_t(1), size_t(3)}) {
            FrameReader reader;
            std::vector<std::string> bodies;
            std::string body;
            for (size_t at = 0; at < c.bytes.size(); at += step) {
                reader.add(std::string_view(c.bytes).substr(at, step));
                while (reader.next(body)) bodies.push_back(body);
            }
            EXPECT_EQ(bodies, c.bodies) << c.what << ", " << step << " at a time";
        }
    EXPECT_EQ(frame("typing", 0), "\xffnum 7 \xfftyping");
}

TEST(Protocol, WordsReadWithoutTrust) {
    const Words words(" 12  x9 -3 99999999999 ");
    EXPECT_EQ(words.size(), 4u);
    EXPECT_EQ(words.number(0), 12);
    EXPECT_EQ(words.number(1), 0);
    EXPECT_EQ(words.number(2), -3);
    EXPECT_EQ(words.number(3), 2147483647);
    EXPECT_EQ(words.number(9, 7), 7);
    EXPECT_EQ(first_int(" 7 hello there"), 7);
    EXPECT_EQ(rest_after_int(" 7 hello there"), "hello there");
    EXPECT_EQ(rest_after_int("7"), "");
}
