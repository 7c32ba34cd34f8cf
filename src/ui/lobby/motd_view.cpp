#include "ui/lobby/motd_view.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_text.h"
#include "ui/shell/shell.h"
#include <algorithm>

// ---- Reading ----

namespace {

constexpr std::string_view FRAME = "=-~", RULE = "=-~_*";

std::string words_of(const std::string& raw) { return trim(plain_text(raw)); }
size_t indent_of(const std::string& raw) { return std::min(plain_text(raw).find_first_not_of(' '), raw.size()); }
bool is_rule(const std::string& words) { return words.size() >= 4 && words.find_first_not_of(RULE) == words.npos; }

char color_of(const std::string& raw) {   // the colour code of the line's first letter
    constexpr char BOLD = 2, USUAL = 4, ITALIC = 22, UNDERLINE = 31;
    char color = USUAL;
    for (const char c : raw) {
        if (uint8_t(c) > ' ') break;
        if (c != ' ' && c != '\t' && c != BOLD && c != ITALIC && c != UNDERLINE) color = c;
    }
    return color;
}
std::string framed(const std::string& words) {   // "Rules" from "-- Rules --"
    const size_t from = words.find_first_not_of(FRAME), last = words.find_last_not_of(FRAME);
    return from == words.npos || from < 2 || words.size() - last < 3 ? "" : trim(words.substr(from, last + 1 - from));
}
MotdBlock room_of(const std::string& words) {   // "/join #duel - one against one"
    constexpr std::string_view COMMAND = "/join ";
    const std::string rest = words.starts_with(COMMAND) ? trim(words.substr(COMMAND.size())) : "";
    const size_t end = std::min(rest.find_first_of(" :"), rest.size());
    const std::string about = trim(rest.substr(end));
    for (const std::string_view mark : {"-", "–", "—", ":"})
        if (rest.starts_with('#') && end > 1 && about.starts_with(mark) && about.size() > mark.size())
            return {MotdBlock::join, {trim(about.substr(mark.size()))}, rest.substr(0, end)};
    return {};
}
// Commands from a line like "/help  /rules". They need two blanks between them, or the line is a sentence
std::vector<std::string> commands_of(const std::string& words) {
    constexpr size_t MOST = 20;   // a server may send thousands, which would slow the game down
    std::vector<std::string> all;
    for (size_t at = 0; at < words.size();) {
        const size_t end = std::min(words.find("  ", at), words.size());
        all.push_back(words.substr(at, end - at));
        if (!all.back().starts_with('/') || all.size() > MOST) return {};
        at = std::min(words.find_first_not_of(' ', end), words.size());
    }
    return all;
}
bool goes_on(const MotdBlock& block, const std::string& raw) {
    if (block.kind != MotdBlock::text) return false;
    const size_t indent = indent_of(raw);
    if (indent >= 2 && indent > indent_of(block.words.front())) return true;
    const std::string last = words_of(block.words.back());
    const bool ends = std::string_view(".!?:)]").find(last.back()) != std::string_view::npos
                   || last.substr(last.rfind(' ') + 1).starts_with("http");
    return !ends && color_of(raw) == color_of(block.words.front());
}

}

std::vector<MotdBlock> read_motd(const std::vector<std::string>& raw) {
    std::vector<MotdBlock> blocks;
    const auto at = [&raw](size_t line) { return line < raw.size() ? words_of(raw[line]) : ""; };
    for (size_t line = 0; line < raw.size(); ++line) {
        const std::string words = at(line);
        if (words.empty()) {
            if (!blocks.empty() && blocks.back().kind != MotdBlock::gap) blocks.emplace_back();
        } else if (is_rule(words)) {
            if (at(line + 1).empty() || is_rule(at(line + 1)) || !is_rule(at(line + 2))) continue;
            blocks.push_back({MotdBlock::title, {at(line + 1)}});
            line += 2;
        } else if (const std::string heading = framed(words); !heading.empty())
            blocks.push_back({words[0] == '=' ? MotdBlock::title : MotdBlock::section, {heading}});
        else if (MotdBlock room = room_of(words); room.kind == MotdBlock::join) blocks.push_back(std::move(room));
        else if (std::vector<std::string> commands = commands_of(words); commands.size() > 1)
            blocks.push_back({MotdBlock::commands, std::move(commands)});
        else if (!blocks.empty() && goes_on(blocks.back(), raw[line])) blocks.back().words.push_back(raw[line]);
        else blocks.push_back({MotdBlock::text, {raw[line]}});
    }
    while (!blocks.empty() && blocks.back().kind == MotdBlock::gap) blocks.pop_back();
    return blocks;
}

// ---- Showing ----

static Markup paragraph(const std::vector<std::string>& lines) {
    Markup all;
    for (std::string line : lines) {
        const auto letter = std::find_if(line.begin(), line.end(), [](char c) { return uint8_t(c) > ' '; });
        // Removes the blanks before the first letter, but not its colour code
        line.erase(std::remove(line.begin(), letter, ' '), letter);
        all += Markup{all.code.empty() ? "" : " "} + with_links(line, ChatContext::now());
    }
    return all;
}
static void add_paragraph(Control& to, Dialog& dialog, MainScreen& main, const MotdBlock& block, float size) {
    auto& text = to.add<ChatText>(main, paragraph(block.words));
    text.set_ink({.size = size});
    text.link_pressed.connect(&dialog, [&dialog, &main](const std::string& link) {
        if (!link.starts_with("chan:")) return;
        dialog.remove();   // the link leads the player to another room
        main.shell->go("lobby");
    });
}
static Column& add_part(Control& to, Color accent) {
    auto& card = to.add<Panel>(Box{
        .fill = accent.alpha(0.06f), .edge = accent, .radius = 8, .border = {3, 0, 0, 0}, .inner = {14, 10, 14, 12}});
    return card.add<Column>(6);
}

static void add_room(Control& to, Dialog& dialog, MainScreen& main, const MotdBlock& room, float size) {
    auto& row = to.add<Row>(10);
    auto& button = neon_button(row, room.room, Palette->NEON_CYAN);
    button.set_min_size({phone_or(150, 118), 0});
    button.set_tooltip(tr("Join %s", room.room));
    button.pressed.connect(&dialog, [&dialog, &main, to = room.room.substr(1)] {
        dialog.remove();
        main.shell->play(to);
    });
    auto& about = add_wrapped(row, room.words[0], strong_ink(size));
    about.expand();
    about.place(Align::fill, Align::center);
}

void fill_with_motd(Dialog& dialog, MainScreen& main, const std::vector<std::string>& raw) {
    const float size = phone_or(18, 15);
    dialog.set_width(phone_or(820, std::clamp(0.56f * scene.size().x, 340.f, 820.f)));
    auto& all = dialog.content().add<Column>(10);
    all.add<Label>(Net->last_host, small_ink(size - 2)).set_align(Align::center);
    const auto heading = [](float size, Color color) {
        Ink ink = title_ink(size);
        ink.color = legible(color, Palette->BG_PANEL);
        return ink;
    };
    const Color accents[] = {
        Palette->NEON_CYAN, Palette->NEON_MAGENTA, Palette->NEON_YELLOW, good_color(), Palette->NEON_PURPLE};
    size_t parts = 0;
    Column* part = nullptr;   // the present card, which ends at a blank line or the next heading
    for (const MotdBlock& block : read_motd(raw)) {
        if (block.kind == MotdBlock::gap || block.kind == MotdBlock::title) part = nullptr;
        if (block.kind == MotdBlock::title)
            add_wrapped(all, upper(block.words[0]), heading(size + 11, Palette->NEON_CYAN)).set_align(Align::center);
        if (block.kind == MotdBlock::gap || block.kind == MotdBlock::title) continue;
        const Color accent =
            accents[(block.kind == MotdBlock::section || !part ? parts++ : parts - 1) % std::size(accents)];
        if (!part || block.kind == MotdBlock::section) part = &add_part(all, accent);
        if (block.kind == MotdBlock::section) add_wrapped(*part, upper(block.words[0]), heading(size + 1, accent));
        if (block.kind == MotdBlock::join) add_room(*part, dialog, main, block, size);
        if (block.kind == MotdBlock::text) add_paragraph(*part, dialog, main, block, size);
        if (block.kind != MotdBlock::commands) continue;
        auto& row = part->add<Flow>(Vec2{8, 6});
        for (const std::string& command : block.words) {
            Panel& pill = add_pill(row, command, Palette->NEON_MAGENTA);
            // Lets the pill show its tooltip, while a finger on it still scrolls the page
            pill.set_pointer(Pointer::pass);
            pill.set_tooltip("Type it in the chat");
        }
    }
}
