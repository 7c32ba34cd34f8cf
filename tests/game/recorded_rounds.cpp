#include "base/frame_loop.h"
#include "recorded_rounds.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include <cctype>
#include <cstdio>

void start_recorded(const Map& start) {
    const int seed = start["seed"].integer();
    Game->round_seed = uint32_t(seed);
    if (const Map& local = start["local"].map(); local.size()) {
        const std::string mode = local["mode"].text(), rotation = local["rotation"].text("classic");
        Settings->solo_rotation = rotation;
        Game->challenge.answer(
            {.mode = mode, .seed = seed, .score = 1, .srs = rotation == "srs", .by = "", .map = local["map"].text()});
        return Game->start_local_game(
            {.bots = local["bots"].integer(), .specials = local["specials"].flag(), .mode = mode});
    }
    Net->mode = start["protocol"].text(Protocol::MODE_ZELVARIN);
    Net->our_slot = 1;
    Net->players.clear();
    for (int seat = 1; seat <= 3; ++seat) Net->players[seat] = {.nick = "P" + std::to_string(seat)};
    Game->start_networked_game(start["room"].map());
}

void play_inputs(FakeTime& time, std::string_view inputs) {
    for (size_t i = 0; i < inputs.size(); ++i) {
        const char input = inputs[i];
        if (std::isdigit(uint8_t(input))) {
            int steps = input - '0';
            while (i + 1 < inputs.size() && std::isdigit(uint8_t(inputs[i + 1])))
                steps = steps * 10 + inputs[++i] - '0';
            while (steps-- > 0) time.frame();
            continue;
        }
        switch (input) {
            case 'l': Game->move(-1); break;
            case 'r': Game->move(1); break;
            case 'L': Game->slam(-1); break;
            case 'R': Game->slam(1); break;
            case 'c': Game->rotate(1); break;
            case 'x': Game->rotate(-1); break;
            case 's': Game->soft_drop(); break;
            case 'h': Game->hard_drop(); break;
            case 'o': Game->hold(); break;
            case 'n': Game->rotate_next(1); break;
            case '!': Game->use_special(1); break;
            case '>': Game->fire_at_target(); break;
            case 'd': Game->discard_special(); break;
            case 'g': Game->add_lines(inputs[++i] - 'a' + 1, true, 2); break;
            case 'i': Game->apply_special_local(Protocol::spec_to_num(inputs.substr(++i, 1)), 2); break;
        }
    }
}

std::string checksum() {
    uint64_t sum = 14695981039346656037u;
    const auto add = [&sum](auto values) {
        for (const auto value : values) sum = (sum ^ uint64_t(value)) * 1099511628211u;
    };
    add(Game->field);
    add(Game->garbage);
    add(Game->next_types);
    add(Game->next_rots);
    add(Game->inventory);
    add(std::initializer_list<int>{
        Game->held_type, Game->level, Game->total_lines, Game->score, Game->pieces_dropped, Game->playing, Game->dead});
    add(std::initializer_list<uint32_t>{Game->piece_rng->seed(), Game->rng->seed()});
    for (auto& [slot, board] : Game->opp_fields) add(board);
    char text[17];
    std::snprintf(text, sizeof text, "%08x", uint32_t(sum ^ sum >> 32));
    return text;
}

// How much a player dislikes what a piece leaves: height, holes under blocks, uneven columns.
static int ugliness(const Field& field) {
    int holes = 0, height = 0, steps = 0, before = 0;
    for (int col = 1; col <= GameRules::W; ++col) {
        int top = 0;
        for (int row = 1; row <= GameRules::H; ++row) {
            const bool filled = field[size_t(Protocol::idx(col, row))];
            if (filled && !top) top = GameRules::H + 1 - row;
            holes += top && !filled;
        }
        height += top;
        if (col > 1) steps += std::abs(top - before);
        before = top;
    }
    return 51 * height + 60 * holes + 18 * steps;
}

static bool fits(const Cells& cells, int col, int row) {
    for (auto& cell : cells) {
        const int c = col + cell.x, r = row + cell.y;
        if (c < 1 || c > GameRules::W || r > GameRules::H || (r >= 1 && Game->field[size_t(Protocol::idx(c, r))]))
            return false;
    }
    return true;
}
static Field after_drop(const Cells& cells, int col, int row) {
    while (fits(cells, col, row + 1)) ++row;
    Field after = Game->field;
    for (auto& cell : cells)
        if (row + cell.y >= 1) after[size_t(Protocol::idx(col + cell.x, row + cell.y))] = 1;
    for (auto at = after.begin(); at != after.end(); at += GameRules::W) {
        if (std::count(at, at + GameRules::W, 0)) continue;
        std::copy_backward(after.begin(), at, at + GameRules::W);
        std::fill_n(after.begin(), GameRules::W, 0);
    }
    return after;
}

std::string play_piece(FakeTime& time, uint32_t& chance) {
    const auto draw = [&chance](uint32_t n) { return ((chance = chance * 1664525 + 1013904223) >> 16) % n; };
    std::string played;
    const auto play = [&](const std::string& inputs) {
        play_inputs(time, inputs);
        played += inputs;
    };
    play(std::to_string(1 + draw(20)));
    if (draw(15) == 0) play("o");
    if (draw(9) == 0) play("n");
    if (const auto& specials = Game->inventory; !specials.empty() && draw(4) == 0) {
        const int code = specials.front();
        play(code == 7 || code == 8 || code == 12 || code == 16 || code == 20 || draw(6) == 0 ? "!"
             : draw(2)                                                                        ? ">"
                                                                                              : "d");
    }
    if (draw(25) == 0) play(std::string("g") + char('a' + draw(3)));
    if (draw(25) == 0) play(std::string("i") + "acnrbgqozlpdwhm"[draw(15)]);
    const Piece piece = Game->active;
    if (!piece.type) return played;

    int best = INT32_MAX, best_col = piece.col, best_rot = piece.rot;
    for (int rot = 0; rot < Pieces::rotation_count(piece.type, Game->srs); ++rot)
        for (int col = -2; col <= GameRules::W; ++col) {
            const Cells& cells = Pieces::cells(piece.type, rot, Game->srs);
            if (!fits(cells, col, piece.row)) continue;
            if (const int value = ugliness(after_drop(cells, col, piece.row)); value < best)
                best = value, best_col = col, best_rot = rot;
        }
    for (int turns = 0; turns < 4 && Game->active.rot != best_rot; ++turns) play("c");
    for (int moves = 0; moves < 12 && Game->active.col != best_col; ++moves)
        play(Game->active.col > best_col ? "l" : "r");
    if (draw(12) == 0) play("ssss" + std::to_string(draw(90)));
    play("h");
    return played;
}
