#include "game/lesson.h"
#include "game/game.h"
#include "game/special_codes.h"

namespace {

constexpr int ALL = 0, TURNING = -1;   // in place of a type: any piece, any but the square

struct Plan {
    int pieces;       // that come
    int piece, col;   // type and column of the first piece; ALL: a type with four states
    std::vector<std::string> controls;
    std::map<int, const char*> rows;   // of the field, from the top
};
const Plan& plan(Lesson::Id id) {
    static constexpr const char* WELL = "111111111110";
    static const Plan PLANS[Lesson::LESSONS] = {
        {Pieces::SQUARE, Pieces::SQUARE, 6, {"move"}, {}},
        {TURNING, ALL, 6, {"rotate", "move"}, {}},
        {ALL, ALL, 6, {"move", "rotate", "soft", "hard"}, {}},
        {Pieces::SQUARE, Pieces::SQUARE, 6, {"move", "rotate", "soft", "hard"}, {{22, "111110011111"}}},
        {Pieces::STICK, Pieces::STICK, 5, {"move", "rotate", "soft", "hard"},
            {{19, WELL}, {20, WELL}, {21, WELL}, {22, WELL}}},
        {ALL, ALL, 6, {"move", "rotate", "hard", "hold"}, {}},
        {ALL, ALL, 6, {"move", "rotate", "hard", "special"}, {{21, "112233041122"}, {22, "334011223344"}}},
    };
    return PLANS[id];
}
std::array<int, 8> weights(int pieces) {
    std::array<int, 8> all{};
    std::fill(all.begin() + 1, all.end(), pieces <= 0);
    if (pieces == TURNING) all[Pieces::SQUARE] = 0;
    if (pieces > 0) all[size_t(pieces)] = 1;
    return all;
}
int four_state_type() {
    for (int type = 1; type <= Pieces::TYPE_COUNT; ++type)
        if (Pieces::rotation_count(type, Game->srs) >= 4) return type;
    return 1;
}

}

Lesson::Lesson() {
    Game->active_changed.connect(this, &Lesson::_piece_changed);
    Game->piece_locked.connect(this, &Lesson::_locked);
    Game->hard_dropped.connect(this, [this] {
        if (_waits_for(L_DROP)) _complete();
    });
    Game->lines_event.connect(this, [this](int rows) {
        if (_waits_for(L_CLEAR) || (_waits_for(L_TETRIS) && rows >= 4)) _complete();
    });
    Game->hold_used.connect(this, [this] {
        if (_waits_for(L_HOLD)) _complete();
    });
    Game->special_event.connect(this, [this](int, bool incoming) {
        if (!incoming && _waits_for(L_SPECIAL)) _complete();
    });
    Game->player_died.connect(this, [this] {
        fell = true;
        _next_ms = Game->clock_ms() + FELL_MS;
        changed.emit();
    });
    each_frame(this, [this](float) { _tick(); });
    start_again();
}
Lesson::~Lesson() { Game->lesson.hint.emit(false, 0, 0); }

void Lesson::start_again() {
    Game->start_local_game({.specials = false});
    Game->lesson.no_gravity = true;
    _start_step(step);
}

void Lesson::_start_step(Id id) {
    step = id;
    learned = fell = left_wall = right_wall = false;
    turns = _last_rot = 0;
    _next_ms = _retry_ms = 0;
    _began_ms = Game->clock_ms();
    _hint = false;
    show_hint();
    if (step != L_DONE) _set_up();
    _apply_gate();
    began.emit();
}
void Lesson::_apply_gate() {
    Game->lesson.controls = learned || step == L_DONE ? std::vector<std::string>{"none"} : plan(step).controls;
}

void Lesson::_set_up() {
    const Plan& now = plan(step);
    List rows(GameRules::H, Value(""));
    for (const auto& [row, cells] : now.rows) rows[size_t(row - 1)] = cells;
    Game->lay_field(MapRun::field_of(rows));
    Game->piece_weights = weights(now.pieces);
    Game->deal_anew(Game->clock_ms());
    Game->held_type = Game->held_rot = 0;
    Game->held_mut.clear();
    Game->can_hold = true;
    Game->active = {now.piece == ALL ? four_state_type() : now.piece, 0, now.col, 1, {}};
    Game->our_field_changed.emit();
    Game->active_changed.emit();
    Game->preview_changed.emit();
    if (step != L_SPECIAL) return;
    Game->inventory = {Special::CLEAR_LINE};
    Game->inventory_changed.emit();
}

void Lesson::skip() {
    if (!learned && !fell && step != L_DONE) _start_step(Id(step + 1));
}
void Lesson::_complete() {
    learned = true;
    _next_ms = Game->clock_ms() + PRAISE_MS;
    _apply_gate();
    changed.emit();
}

// ---- What happens in the game

void Lesson::_piece_changed() {
    const Piece& piece = Game->active;
    if (piece.type && _waits_for(L_MOVE)) {
        const bool left = left_wall, right = right_wall;
        for (const Cell& cell : Game->active_cells()) {
            left_wall |= piece.col + cell.x <= 1;
            right_wall |= piece.col + cell.x >= GameRules::W;
        }
        if (left_wall && right_wall) _complete();
        else if (left != left_wall || right != right_wall) changed.emit();
    } else if (piece.type && _waits_for(L_ROTATE) && piece.rot != std::exchange(_last_rot, piece.rot)) {
        if (++turns >= TURNS) _complete();
        else changed.emit();
    }
}
void Lesson::_locked() {
    // Too early to know whether this piece clears rows: that happens after the lock
    if (_waits_for(L_CLEAR) || _waits_for(L_TETRIS)) _retry_ms = Game->clock_ms() + RETRY_MS;
}

void Lesson::_tick() {
    const int64_t now = Game->clock_ms();
    if (Game->paused) return;
    if (_next_ms && now >= _next_ms) {
        _next_ms = 0;
        return fell ? start_again() : _start_step(Id(step + 1));
    }
    if (_retry_ms && now >= _retry_ms) {
        _retry_ms = 0;
        if (!learned && !fell) _set_up();
    }
    const bool stuck = _waits_for(L_TETRIS) && now - _began_ms >= STUCK_MS;
    if (stuck == _hint) return;
    _hint = stuck;
    show_hint();
}
void Lesson::show_hint() {
    _hint ? Game->lesson.hint.emit(true, GameRules::W, 4) : Game->lesson.hint.emit(false, 0, 0);
}
