#include "ui/shell/pages.h"
#include "ui/solo/solo_games.h"

namespace {

class SoloScoresPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    const SoloTable* _shown();
    Shared<std::vector<SoloTable>> _tables{this, changed, solo_tables};
    std::string _mode;   // the mode that the player has chosen
};

const SoloTable* SoloScoresPage::_shown() {
    const std::vector<SoloTable>& all = _tables();
    const auto chosen =
        std::find_if(all.begin(), all.end(), [this](const SoloTable& table) { return table.id == _mode; });
    return chosen != all.end() ? &*chosen : all.empty() ? nullptr : &all.front();
}

Control* SoloScoresPage::build(Control& head, Control& body) {
    Control& first = add_head(head, [] { return scene.size().x < 1000 ? "" : tr("Each mode's top ten"); });
    auto& board = row_button(beside_tabs(head, first), tr("DAILY PUZZLE BOARD") + "  ›");
    board.set_tooltip("Today's Daily Puzzle: everyone's scores");
    board.pressed.connect(this, [this] { shell.go("daily_board"); });
    add_live(
        head, [this] { return std::pair(_tables(), _shown() ? _shown()->id : ""); },
        [this](Control& to, const auto& now) {
            auto& line = to.add<Flow>(Vec2{6, 6});
            for (const SoloTable& table : now.first) {
                auto& chip = add_tab(line, table.label, true);
                chip.name = "scores " + table.id;
                chip.set_min_size({0, press_height()});
                chip.set_on(table.id == now.second);
                chip.pressed.connect(this, [this, id = table.id] {
                    _mode = id;
                    shell.refresh();
                });
            }
        });
    add_live(
        body, [this] { return _shown() ? std::optional(*_shown()) : std::nullopt; },
        [this](Control& to, const std::optional<SoloTable>& table) {
            if (!table) return void(add_note(to, "No scores yet. Play a solo mode and your best runs land here."));
            auto& lines = add_card(to).add<Column>(10);
            lines.add<Label>(table->label, small_ink(12));
            for (size_t i = 0; i < table->runs.size(); ++i) {
                const SoloTable::Run& run = table->runs[i];
                const auto ink = [i](Color first, Color others) {
                    Ink ink = strong_ink(i == 0 ? 18 : 15);
                    ink.color = i == 0 ? legible(first, Palette->BG_PANEL) : others;
                    return ink;
                };
                auto& row = lines.add<Row>(12);
                row.add<Label>(fmt("%d.", int(i) + 1), ink(Palette->NEON_YELLOW, quiet_color())).set_min_size({30, 0});
                auto& name = row.add<Label>(run.name, ink(Palette->TEXT_BRIGHT, Palette->TEXT_BRIGHT));
                name.set_overflow(Overflow::cut);
                shell.shape().narrow ? name.expand() : name.set_min_size({180, 0});
                auto& score = row.add<Label>(run.score, ink(Palette->NEON_CYAN, Palette->TEXT_BRIGHT));
                score.set_align(Align::end);
                score.set_min_size({110, 0});
            }
        });
    return nullptr;
}

}

std::unique_ptr<Page> solo_scores_page(Shell& shell) { return std::make_unique<SoloScoresPage>(shell); }
