// The lessons by what the player does in them: only the skill that each teaches ends it.
#include "game/game_fixture.h"
#include "game/lesson.h"

namespace {

struct LessonTest : GameTest {
    std::optional<Lesson> lesson;
    void open(Lesson::Id id) {
        lesson.emplace();
        while (lesson->step != id) lesson->skip();
    }
    void praise() {   // until the next lesson begins by itself
        const int before = lesson->step;
        EXPECT_TRUE(lesson->learned);
        advance_ms(Lesson::PRAISE_MS + 50);
        EXPECT_EQ(lesson->step, before + 1);
    }
    void push(int dx, int times = GameRules::W) {
        while (times-- > 0) Game->move(dx);
    }
};

}

TEST_F(LessonTest, AllSevenBySkill) {
    open(Lesson::L_MOVE);
    const int row = Game->active.row;
    Game->rotate(1);
    Game->soft_drop();
    EXPECT_FALSE(Game->hard_drop());
    EXPECT_EQ(Game->active.row, row);   // drops come in a later lesson
    push(-1), push(-1);
    EXPECT_TRUE(lesson->left_wall);
    EXPECT_FALSE(lesson->right_wall || lesson->learned);
    push(1);
    lesson->skip();   // not while the player is being praised
    EXPECT_EQ(lesson->step, Lesson::L_MOVE);
    push(-1, 1);
    praise();

    for (const int dir : {1, 1, -1, -1}) {   // any turns count
        EXPECT_FALSE(lesson->learned);
        Game->rotate(dir);
    }
    praise();

    while (Game->active.row < Game->ghost_row()) Game->soft_drop();
    Game->hard_drop();   // the piece lies already, so this drop doesn't count
    EXPECT_FALSE(lesson->learned);
    advance_ms(1500);
    Game->hard_drop();
    praise();

    push(-1, 1);
    Game->hard_drop();
    praise();

    Game->rotate(1);
    push(1);
    Game->hard_drop();
    praise();

    Game->soft_drop();
    EXPECT_EQ(Game->active.row, 1);
    Game->hold();
    praise();

    EXPECT_EQ(Game->inventory, std::vector<int>{7});
    Game->fire_at_target();
    EXPECT_EQ(GameRules::stack_height(Game->field), 1);
    praise();
    EXPECT_EQ(lesson->step, Lesson::L_DONE);
    push(1, 1);
    EXPECT_FALSE(Game->hard_drop());
}

TEST_F(LessonTest, AMissBringsTheLessonBackAndLaterAHint) {
    struct Ear : Owner {
    } ear;
    bool hint = false;
    Game->lesson.hint.connect(&ear, [&hint](bool on, int, int) { hint = on; });
    open(Lesson::L_CLEAR);
    const Board gap = rows_of(Game->field);
    EXPECT_EQ(gap, (Board{"11111..11111"}));
    EXPECT_EQ(Game->active, (Piece{Pieces::SQUARE, 0, 6, 1, {}}));
    EXPECT_EQ(Game->next_types, std::vector<int>(3, Pieces::SQUARE));
    Game->hard_drop();
    EXPECT_NE(rows_of(Game->field), gap);
    advance_ms(Lesson::RETRY_MS + 50);
    EXPECT_EQ(rows_of(Game->field), gap);
    EXPECT_EQ(Game->active.col, 6);

    lesson->skip();
    Game->set_paused(true);
    advance_ms(Lesson::STUCK_MS);   // a break is no trouble with the lesson
    EXPECT_FALSE(hint);
    Game->set_paused(false);
    for (int tries = 0; tries < 4; ++tries) {
        Game->hard_drop();
        advance_ms(Lesson::STUCK_MS / 4 + 100);
    }
    EXPECT_TRUE(hint);
    lesson.reset();
    EXPECT_FALSE(hint);
}

// Fault: who topped out in a lesson was stuck, as the game had ended.
TEST_F(LessonTest, WhoToppedOutBeginsTheLessonAgain) {
    open(Lesson::L_DROP);
    Game->field.fill(GameRules::CONCRETE);
    Game->active = {};
    advance_ms(1000);
    EXPECT_TRUE(lesson->fell);
    advance_ms(Lesson::FELL_MS + 100);
    EXPECT_FALSE(lesson->fell);
    EXPECT_EQ(lesson->step, Lesson::L_DROP);
    EXPECT_TRUE(Game->playing && Game->lesson.no_gravity);
    Game->hard_drop();
    praise();
}
