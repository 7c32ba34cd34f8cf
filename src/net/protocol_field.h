// A field and its cell codes, specials, and how fields and garbage travel. Malformed text changes fewer cells and never
// fails. Cells: 0 empty, 1-5 colours, 6-21 specials, 40 concrete; 22-28 live in inventories only.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

using Field = std::array<uint8_t, 264>;   // cells row by row from the top left; the garbage layer too

namespace Protocol {

constexpr int FIELD_WIDTH = 12, FIELD_HEIGHT = 22;
constexpr int CONCRETE = 40;
constexpr int FIRST_SPECIAL = 6, LAST_SPECIAL = 28;

// Both from 1; row 1 is the top
constexpr int idx(int col, int row) { return (col - 1) + (row - 1) * FIELD_WIDTH; }

constexpr const char* MODE_TETRINET = "TetriNET";
constexpr const char* MODE_TETRIFAST = "TetriFast";
constexpr const char* MODE_TSPEC = "TSpec";
constexpr const char* MODE_ZELVARIN = "Zelvarin";
// In the order in which players choose from them
constexpr std::array<const char*, 4> MODES = {MODE_TETRINET, MODE_TETRIFAST, MODE_TSPEC, MODE_ZELVARIN};
constexpr int PORT_TETRINET = 31457, PORT_TSPEC = 31458, PORT_ZELVARIN = 30777, LAN_DISCOVERY_PORT = 30778;
int default_port(std::string_view mode);

int spec_to_num(std::string_view letter);   // 0 for anything but one of the 23 letters
std::string num_to_spec(int code);          // empty for anything but 6 to 28
const char* num_to_name(int code);          // English; look it up before showing

std::string encode_field_full_tnet(const Field&);
// Empty when nothing changed; brings last_sent up to date
std::string encode_field_partial_tnet(const Field&, Field& last_sent);
std::string encode_field_full_zelvarin(int usernum, const Field&);   // whole "fd" lines
std::string encode_field_partial_zelvarin(int usernum, const Field&, Field& last_sent);
void decode_field_tnet(Field&, std::string_view data);
void decode_field_zelvarin(Field&, std::string_view args);
void decode_field(Field&, std::string_view mode, std::string_view raw);   // by the connection's mode

std::string encode_garbage_mask(const Field& layer);     // 66 hexadecimal digits
std::string encode_garbage_styles(const Field& layer);   // empty for plain garbage alone
Field decode_garbage_mask(std::string_view hex);
void apply_garbage_styles(Field& mask, std::string_view runs);

}
