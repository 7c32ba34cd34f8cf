// The search reads a field as bits. These tests compare its answers with plain loops over cells.
#include "game_fixture.h"
#include "game/field_effects.h"

class StackTest : public testing::Test {
protected:
    static constexpr int W = BlockStack::W, H = BlockStack::H;

    static bool filled(const Field& field, int col, int row) {
        return row > H || (row >= 1 && field[size_t(Protocol::idx(col, row))]);
    }

    Field random_board() {   // anything from a clean stack to a heap of holes
        Field field{};
        const int top = random.range(1, H), density = random.range(3, 12);
        for (int row = top; row <= H; ++row)
            for (int col = 1; col <= W; ++col) field[size_t(Protocol::idx(col, row))] = random.range(1, 12) <= density;
        return field;
    }
    static int drop(Field& field, const Cells& cells, int col) {
        const auto free = [&](int row) {
            return std::none_of(
                cells.begin(), cells.end(), [&](const Cell& c) { return filled(field, col + c.x, row + c.y); });
        };
        int row = -4;
        while (free(row + 1)) ++row;
        bool inside = true;
        for (const Cell& cell : cells)
            if (row + cell.y >= 1) field[size_t(Protocol::idx(col + cell.x, row + cell.y))] = 1;
            else inside = false;
        const auto rows = FieldEffects::full_rows(field);
        Field garbage{};
        for (const int full : rows) FieldEffects::remove_row(field, garbage, full);
        return inside ? int(rows.size()) : BlockStack::OVERFLOW;
    }
    static void expect_measures(const Field& field, const BlockStack& stack) {
        int blocks = 0, holes = 0, cover = 0, changes = 0, highest = 0;
        std::array<int, W + 1> missing{};
        BlockStack::Heights heights{};
        for (int col = 1; col <= W; ++col)
            for (int row = 1, above = 0; row <= H; ++row) {
                const bool here = filled(field, col, row);
                if (here && !above) heights[size_t(col) - 1] = H + 1 - row;
                blocks += here;
                above += here;
                holes += !here && above;
                cover += here ? 0 : above;
                changes += here != filled(field, col, row + 1);
            }
        for (int row = 1; row <= H; ++row) {
            int gaps = 0, gap = 0;
            bool before = true;
            for (int col = 1; col <= W; ++col) {
                const bool here = filled(field, col, row);
                changes += here != before;
                before = here;
                if (!here) ++gaps, gap = col;
            }
            changes += !before;
            if (gaps == 1) ++missing[size_t(gap)];
        }
        for (const int height : heights) highest = std::max(highest, height);
        EXPECT_EQ(stack.heights(), heights);
        EXPECT_EQ(stack.height(), highest);
        EXPECT_EQ(stack.blocks(), blocks);
        EXPECT_EQ(stack.holes(), holes);
        EXPECT_EQ(stack.cover(), cover);
        EXPECT_EQ(stack.transitions(), changes);
        EXPECT_EQ(stack.ready_rows(), *std::max_element(missing.begin(), missing.end()));
    }

    Random random{1};
};

TEST_F(StackTest, MeasuresAndDropsAsCellsWould) {
    int overflows = 0, clears = 0;
    for (int i = 0; i < 3000 && !HasFailure(); ++i) {
        Field field = random_board();
        BlockStack stack(field);
        expect_measures(field, stack);

        const Cells& cells = Pieces::cells(random.range(1, 7), random.range(0, 3), i % 2);
        const BlockStack::Shape shape(cells);
        const int col = random.range(1, W + 1 - shape.width) - shape.lo;
        const int rows = drop(field, cells, col);
        EXPECT_EQ(stack.drop(shape, col), rows);
        if (rows != BlockStack::OVERFLOW) expect_measures(field, stack);
        overflows += rows == BlockStack::OVERFLOW;
        clears += rows > 0;
    }
    EXPECT_GT(overflows, 20);
    EXPECT_GT(clears, 20);
}
