#include "ui/lobby/poll_card.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/composer.h"

static Box poll_box() {
    return {.fill = Palette->BG_PANEL.alpha(0.9f),
        .edge = Palette->NEON_YELLOW.alpha(0.55f),
        .radius = classic_chrome() ? 2.f : 10.f,
        .border = 1,
        .inner = {6, 12, 12, 12}};
}
PollCard::PollCard(const Poll& poll, float font_size) : Panel(poll_box()), _size(font_size) {
    const float small = std::max(12.f, _size - 3);
    const Ink dim{.size = small, .color = quiet_color()};
    auto& whole = add<Row>(9);
    whole.add<Panel>(Box{.fill = Palette->NEON_YELLOW.alpha(0.55f), .radius = 1.5f}).set_min_size({3, 0});
    auto& column = whole.add<Column>(6);
    column.expand();
    auto& head = column.add<Row>(6);
    head.add<Label>(std::string("📊"), Ink{.size = small});
    _by = &head.add<Label>("", dim);
    _by->set_overflow(Overflow::cut);
    _by->expand();
    _question = &add_wrapped(column, "", {.size = _size + 2, .color = Palette->TEXT_BRIGHT});
    _options = &column.add<Column>(6);
    _foot = &add_wrapped(column, "", dim);
    update(poll);
}
void PollCard::update(const Poll& poll) {
    _by->set_text(poll.open ? tr("POLL by %s", plain_text(poll.by)) : tr("FINAL RESULTS"));
    _question->set_text(plain_text(poll.question));
    _foot->set_text(poll.open ? tr("Votes: %d · tap an option to vote, tap another to change it", poll.total)
                              : tr("Votes: %d · this poll is closed", poll.total));
    _options->clear();
    for (int i = 0; i < int(poll.options.size()); ++i) _add_option(poll, i);
}
void PollCard::_add_option(const Poll& poll, int option) {
    const auto& [text, votes] = poll.options[size_t(option)];
    const bool mine = option == poll.mine, won = poll.won(option), leads = mine || won;
    const Color accent = leads ? Palette->NEON_YELLOW : Palette->NEON_CYAN;
    const Box rest{.fill = Palette->BG_DEEP.alpha(0.55f),
        .edge = accent.alpha(mine ? 0.9f : 0.35f),
        .radius = classic_chrome() ? 2.f : 6.f,
        .border = mine ? 2.f : 1.f,
        .inner = {10, 4, 10, 4}};
    Box lit = rest;
    lit.fill.a = 0.85f;
    lit.edge.a = 0.9f;

    auto& column = _options->add<Column>(2);
    auto& row = column.add<Row>(6);
    auto& button = row.add<Button>(fmt("%s%d. %s", mine ? "✓ " : "", option + 1, plain_text(text)));
    button.set_look({.normal = {rest, Palette->TEXT_BRIGHT},
        .hover = {lit, {}},
        .pressed = {lit, {}},
        .disabled = {rest, leads ? Palette->TEXT_BRIGHT : quiet_color()},
        .focus = {lit, {}},
        .ink = {.size = _size}});
    button.set_align(Align::start);
    button.set_overflow(Overflow::cut);
    button.set_disabled(!poll.open);
    button.expand();
    button.pressed.connect(this, [this, option] { voted.emit(option); });
    auto& count = row.add<Label>(fmt("%d · %d%%", votes, poll.percent(option)),
        Ink{.size = std::max(12.f, _size - 2), .color = leads ? accent : quiet_color()});
    count.set_align(Align::end);
    count.set_min_size({70, 0});
    auto& bar = column.add<Progress>(float(poll.percent(option)) / 100);
    bar.set_look({.track = {.fill = accent.alpha(0.12f), .radius = 2}, .fill = {.fill = accent, .radius = 2}});
    bar.set_min_size({0, 5});
}

// ---- Starting a poll ----

void open_poll_dialog(MainScreen& main) {
    static constexpr int MOST_ANSWERS = 6;
    Dialog& dialog = main.popups->make_dialog("START A POLL", Palette->NEON_YELLOW);
    dialog.set_width(460);
    const auto add_field = [](Control& to, const std::string& hint, int most) -> TextField& {
        auto& field = to.add<TextField>();
        field.set_hint(hint);
        field.set_max_length(most);
        field.set_min_size({0, phone_or(46, 34)});
        return field;
    };
    auto& question = add_field(dialog.content(), tr("Question"), 120);
    auto& answers = dialog.content().add<Column>(6);
    const auto add_answer = [&answers, add_field]() -> TextField& {
        return add_field(answers, tr("Answer %d", answers.child_count() + 1), 60);
    };
    add_answer();
    add_answer();
    auto& more = neon_button(dialog.content(), "+ Add an answer", Palette->TEXT_DIM);
    more.pressed.connect(&dialog, [&more, &answers, add_answer] {
        add_answer().take_focus();
        more.set_disabled(answers.child_count() == MOST_ANSWERS);
    });
    auto& problem = add_wrapped(dialog.content(), "", {.size = phone_or(18, 14), .color = Palette->NEON_PINK});
    dialog.button("Start poll", Palette->NEON_YELLOW)
        .pressed.connect(&dialog, [&main, &dialog, &question, &answers, &problem] {
            std::vector<std::string> texts;
            for (const Control* answer : answers.children())
                texts.push_back(static_cast<const TextField*>(answer)->text());
            const std::string command = poll_command(question.text(), texts);
            if (command.empty()) return problem.set_text("Ask a question and give at least two answers.");
            Net->send_pline(command);
            dialog.remove();
            main.chat_composer->write_on();
        });
    Net->disconnected.connect(&dialog, [&dialog] { dialog.remove(); });
    dialog.button("Cancel", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
    later(&dialog, [&question] { question.take_focus(); });
}
