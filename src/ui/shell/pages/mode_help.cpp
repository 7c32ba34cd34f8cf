#include "ui/help/mode_help.h"
#include "core/room_name.h"
#include "core/steering.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/help/in_hand.h"
#include "ui/shell/pages.h"

namespace {

constexpr Color GREEN{0.36f, 1, 0.62f};   // colour of numbers, tips, and specials for oneself

// Colours words in capitals and numbers.
Markup highlighted(const std::string& text) {
    const auto is_word = [](char c) { return std::isalnum(uint8_t(c)) || c == '_' || c == '\'' || uint8_t(c) >= 0x80; };
    const std::string yellow = legible(Palette->NEON_YELLOW, Palette->BG_PANEL).hex(),
                      green = legible(GREEN, Palette->BG_PANEL).hex();
    Markup all;
    for (size_t at = 0; at < text.size();) {
        size_t end = at;
        while (end < text.size() && is_word(text[end]) == is_word(text[at])) ++end;
        const std::string run = text.substr(at, end - at);
        const auto only = [&run](auto fits) {
            return std::all_of(run.begin(), run.end(), [fits](char c) { return fits(uint8_t(c)); });
        };
        const bool number = only([](uint8_t c) { return std::isdigit(c); }),
                   capitals = run.size() > 1 && std::isupper(uint8_t(run[0]))
                           && only([](uint8_t c) { return std::isupper(c) || std::isdigit(c) || c == '\''; });
        if (number) all += Markup{"[color=#" + green + "]" + run + "[/color]"};
        else if (capitals) all += Markup{"[b][color=#" + yellow + "]" + run + "[/color][/b]"};
        else all += Markup{escaped(Value(run)).text()};
        at = end;
    }
    return all;
}

struct Shown {
    std::string room{}, kind{};
    ModeHelp help{};
    InHand::Device hand = InHand().device;   // the help names the keys of this device
    bool operator==(const Shown&) const = default;
};

// Explains how a room is played. The path "help" is for the player's room, "help/Sniper" for the room Sniper.
class ModeHelpPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    Shown _read() const;
    void _add_section(Control& to, const HelpSection&, Color accent) const,
        _add_keys(Control& to, const std::vector<std::string>& keys) const;
    Column& _add_part(Control& to, Text heading, Color accent) const;
};

Shown ModeHelpPage::_read() const {
    const bool inside = what().empty() && Net->is_connected_to_server();
    const std::string room = inside ? room_name(Net->current_channel) : what();
    std::string about;
    for (const Channel& one : Net->channels)
        if (same_room(one.name, room)) about = one.desc;
    const ModeHelp::Now now =
        inside ? ModeHelp::Now{Net->versus_mode, !Net->ball_mode.empty(), Net->raid_active} : ModeHelp::Now();
    return {ChannelCards::display_name(room), room.empty() ? "" : tr(ChannelCards::type_label(room, about)),
        ModeHelp::of(room, about, now)};
}

Control* ModeHelpPage::build(Control& head, Control& body) {
    add_head(head, [this] { return _read().room; });
    Control& all = add_live(
        body, [this] { return _read(); },
        [this](Control& to, const Shown& now) {
            auto& column = to.add<Column>(10);
            column.set_max_width(900);
            if (!now.kind.empty()) add_caption(column, now.kind);
            const Color accents[] = {
                Palette->NEON_CYAN, Palette->NEON_MAGENTA, Palette->NEON_YELLOW, GREEN, Palette->NEON_PURPLE};
            for (size_t i = 0; i < now.help.sections.size(); ++i)
                _add_section(column, now.help.sections[i], accents[i % std::size(accents)]);
            _add_keys(column, now.help.keys);
        });
    pads.changed.connect(&all, [this] { shell.refresh(); });
    return nullptr;
}

Column& ModeHelpPage::_add_part(Control& to, Text heading, Color accent) const {
    auto& card = add_card(to, {14, 10, 14, 12});
    Box box = card.box();
    box.edge = accent;
    box.border = {3, 0, 0, 0};
    card.set_box(box);
    card.set_focus_mode(Focus::all);   // so that keys can scroll to every card
    auto& lines = card.add<Column>(6);
    Ink ink = title_ink(16);
    ink.color = legible(accent, Palette->BG_PANEL);
    lines.add<Label>(upper(heading.shown), ink);
    return lines;
}
void ModeHelpPage::_add_section(Control& to, const HelpSection& section, Color accent) const {
    auto& lines = _add_part(to, tr(section.heading), accent);
    const bool stacked = shell.shape().stacked;
    const auto add_text = [](Control& to, const std::string& text, float size = 15) {
        auto& rich = to.add<RichText>(highlighted(tr(text)), Ink{.size = size, .color = Palette->TEXT_BRIGHT});
        rich.set_overflow(Overflow::wrap);
        rich.expand();
    };
    for (const auto& [first, second, third] : section.rows) {
        if (section.style == HelpSection::text) {
            add_text(lines, first);
            continue;
        }
        auto& row = lines.add<Row>(8);
        if (section.style == HelpSection::list || section.style == HelpSection::tips) {
            Ink dot = strong_ink(15);
            dot.color = legible(section.style == HelpSection::tips ? GREEN : accent, Palette->BG_PANEL);
            row.add<Label>(std::string("▸"), dot).place(Align::start, Align::start);
            add_text(row, first);
            continue;
        }
        const bool supers = section.style == HelpSection::supers;
        auto& words = stacked ? static_cast<Control&>(row.add<Column>(1)) : row.add<Row>(10);
        words.expand();
        Ink name = strong_ink(15);
        name.color = legible(supers ? Palette->NEON_MAGENTA : Palette->NEON_YELLOW, Palette->BG_PANEL);
        auto& label = words.add<Label>(supers ? upper(first) : tr(first), name);
        label.set_min_size({stacked ? 0.f : 170.f, 0});
        label.place(Align::start, Align::start);
        if (!supers) {
            add_text(words, second, 14);
            const Color tone = third.find("opponent") != third.npos ? Palette->NEON_MAGENTA
                             : third.find("yourself") != third.npos ? GREEN
                                                                    : Palette->NEON_CYAN;
            // "use on opponents" is too long for the pill, so English only shows the last word
            const std::string use = tr(third);
            add_pill(row, upper(use.starts_with("use on ") ? use.substr(7) : use), tone)
                .place(Align::end, Align::center);
            continue;
        }
        auto& about = words.add<Column>(1);
        about.expand();
        Ink super = strong_ink(14);
        super.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
        about.add<Label>(upper(tr(second)), super);
        add_text(about, third, 14);
    }
}

void ModeHelpPage::_add_keys(Control& to, const std::vector<std::string>& keys) const {
    auto& lines = _add_part(to, "Keys", Palette->NEON_CYAN);
    const auto has = [&keys](const char* key) { return std::find(keys.begin(), keys.end(), key) != keys.end(); };
    if (is_phone()) {
        std::string text = tr("Play with the on-screen controls.") + " ";
        if (has("vs_super")) text += tr("SUPER and TAUNT are beside them.") + " ";
        if (has("fire_shot")) text += tr("The blaster, ✷, is beside them.") + " ";
        add_wrapped(lines, text + tr("Change the layout under Settings > Controls."), strong_ink(15));
        return;
    }
    const InHand hand;
    auto& grid = lines.add<Grid>(2, Vec2{24, 6});
    for (const std::string& key : keys) {
        const auto known = std::find_if(SteeringValues::ACTIONS.begin(), SteeringValues::ACTIONS.end(),
            [&key](const auto& one) { return one.action == key; });
        auto& cell = grid.add<Row>(8);
        cell.expand();
        auto& label = cell.add<Label>(known == SteeringValues::ACTIONS.end() ? key : tr(known->label), strong_ink(14));
        label.set_overflow(Overflow::cut);
        label.expand();
        add_key_caps(cell, hand, key, 13);
    }
    add_wrapped(lines, "Rebind any of them under Settings > Controls.", quiet_ink(13));
}

}

std::unique_ptr<Page> mode_help_page(Shell& shell) { return std::make_unique<ModeHelpPage>(shell); }
