#include "ui/trials/pantheon_result.h"
#include "base/clock_text.h"
#include "core/i18n.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>

PantheonResult::PantheonResult(int seconds, int best) : _seconds(seconds), _best(best) {}

void PantheonResult::advance(float seconds) {
    sky.step(seconds, 60);
    _t += seconds;
    if (_t > 4.5f) end();
}
void PantheonResult::draw(Canvas& c) {
    sky.draw(c);
    soft_light(c, c.size() * 0.5f, 0.5f * std::max(c.size().x, c.size().y), STAR_GOLD.alpha(0.2f));
}
void PantheonResult::add_words(Control& to) {
    auto& lines = to.add<Column>(12);
    lines.place(Align::center, Align::center);
    const auto line = [&lines](std::string text, float size, Color color, Font font = {}) {
        lines.add<Label>(std::move(text), Ink{.size = size, .color = color, .font = std::move(font)})
            .set_align(Align::center);
    };
    line(tr("✦ THE PANTHEON ✦"), size_of_words(0.05f, 24, 40), STAR_GOLD, I18n->display_font());
    line(tr("You survived %s", clock_text(_seconds)), size_of_words(0.045f, 22, 34), {});
    line(tr("Best %s", clock_text(std::max(_best, _seconds))), size_of_words(0.03f, 16, 24), {0.8f, 0.8f, 0.9f});
    if (_seconds > _best) line(tr("NEW BEST!"), size_of_words(0.04f, 20, 30), STAR_GOLD, I18n->display_font());
}
