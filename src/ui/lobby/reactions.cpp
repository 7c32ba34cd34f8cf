#include "ui/lobby/reactions.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "net/protocol_line.h"
#include "platform/system/system.h"
#include "ui/lobby/chat_view.h"
#include <algorithm>

std::string reaction_emoji(int index) {
    // U+FE0F asks for the coloured emoji; the heart would be a plain letter without it
    return index >= 0 && index < int(Protocol::REACTIONS.size())
             ? std::string(Protocol::REACTIONS[size_t(index)]) + "\uFE0F"
             : "?";
}

// ---- Chips ----

static Look reaction_look(bool own) {
    const bool classic = classic_chrome();
    const Sides inner = is_phone() ? Sides(10, 4, 10, 4) : Sides(8, 2, 8, 2);
    const Color plain = classic ? Color{0, 0, 0, 0.05f} : Color{1, 1, 1, 0.05f},
                edge = classic ? Color{0.6f, 0.6f, 0.65f} : Color{0.2f, 0.16f, 0.28f};
    const Color purple = Palette->NEON_PURPLE;
    const Box rest{.fill = own ? purple.alpha(0.22f) : plain,
        .edge = own ? purple.lighter(0.2f).alpha(0.7f) : edge,
        .radius = 10,
        .border = 1,
        .inner = inner};
    Box lit = rest;
    lit.edge = Palette->NEON_CYAN;
    const Color text = classic ? Palette->TEXT_BRIGHT : Color{0.91f, 0.9f, 0.96f};
    return {.normal = {rest, text}, .hover = {lit, text}, .pressed = {rest, text}, .focus = {lit, text}};
}

ReactionBar::ReactionBar() : Flow({4, 4}) { set_visible(false); }
void ReactionBar::show(const std::vector<ReactionChip>& chips, bool moves) {
    clear();
    std::map<int, int> counts;
    const float size = is_phone() ? skin().ink.size + 2 : std::max(11.f, skin().ink.size - 3);
    for (const auto& [emoji, count, own] : chips) {
        auto& chip = add<Button>(fmt("%s %d", reaction_emoji(emoji), count));
        Look look = reaction_look(own);
        look.ink.size = size;
        chip.set_look(look);
        chip.set_focus_mode(Focus::none);
        chip.pressed.connect(this, [this, emoji = emoji] { chosen.emit(emoji); });
        counts[emoji] = count;
        if (!moves || count <= _counts[emoji] || effects().ambience == 0) continue;
        animate(&chip, {{90, [&chip](float k) { chip.set_scale({k, k}); }, Ease::quad_out, 1, 1.3f},
                           {150, [&chip](float k) { chip.set_scale({k, k}); }, Ease::quad_out, 1.3f, 1}});
    }
    _counts = std::move(counts);
    set_visible(!chips.empty());
    if (!moves || chips.empty() || !effects().lively()) return;
    set_pivot({0, 0.5f});
    set_scale({1.28f, 1.28f});
    scale_to({1, 1}, 240, Ease::back_out);
    set_tint({1.9f, 1.9f, 1.9f});
    tint_to({}, 340, Ease::sine_out);
}

// ---- The reactions of a line ----

static bool is_history(const std::string& key) { return key.starts_with("h:"); }
std::string Reactions::own_name(const std::string& key) const {
    return is_history(key) ? Net->nick : std::to_string(Net->server_table().our_slot);
}

Reactions::Reactions(bool of_room) {
    if (of_room) Net->hist_react.connect(this, &Reactions::_on_list);
}
bool Reactions::possible(const std::string& key) const { return knows(key) && ChatView::carries_tags(); }

void Reactions::attach(ReactionBar& bar, const std::string& key) {
    if (_bars.size() > MOST_LINES)   // removes bars whose rows are gone
        std::erase_if(_bars, [](auto& line) {
            return std::none_of(line.second.begin(), line.second.end(), [](auto& bar) { return bool(bar); });
        });
    auto& bars = _bars[key];   // several bars, since equal lines may get the same key
    std::erase_if(bars, [](const Weak<ReactionBar>& bar) { return !bar; });
    bars.emplace_back(bar);
    bar.chosen.connect(this, [this, key](int emoji) { toggle(key, emoji); });
    _show(bar, key, false);
}
void Reactions::toggle(const std::string& key, int emoji) {
    if (!possible(key)) return;
    const std::string me = own_name(key);
    const auto* const chosen = _who(key, emoji, false);
    const bool on = !chosen || std::find(chosen->begin(), chosen->end(), me) == chosen->end();
    send(key, emoji, on);
    set(key, emoji, me, on);
    chosen_by_player.emit(key);
}
void Reactions::send(const std::string& key, int emoji, bool on) const {
    const auto part = Protocol::parts(key, ':');
    const auto number = [&part](size_t i) { return Protocol::Words::to_int(part[i]); };
    if (is_history(key) && part.size() == 2) Net->send_histreact(number(1), emoji, on);
    else if (part.size() == 3) Net->send_react({number(0), number(1), number(2), emoji, on});
}
void Reactions::set(const std::string& key, int emoji, const std::string& who, bool on) {
    auto* const chosen = _who(key, emoji, on);
    if (!chosen) return;
    std::erase(*chosen, who);
    if (on) chosen->push_back(who);
    else if (chosen->empty() && is_history(key))
        std::erase_if(_chosen[key], [emoji](const Emoji& e) { return e.index == emoji; });
    _refresh(key);
}
std::vector<std::string>* Reactions::_who(const std::string& key, int emoji, bool make) {
    auto line = _chosen.find(key);
    if (line == _chosen.end()) {
        if (!make) return nullptr;
        line = _chosen.emplace(key, std::vector<Emoji>()).first;
        _order.push_back(key);
        if (_order.size() > MOST_LINES) {
            _chosen.erase(_order.front());
            _order.pop_front();
        }
    }
    for (Emoji& known : line->second)
        if (known.index == emoji) return &known.who;
    if (!make || line->second.size() == MOST_EMOJI) return nullptr;
    return &line->second.emplace_back(Emoji{emoji, {}}).who;
}
void Reactions::_on_list(int id, int emoji, const std::vector<std::string>& nicks) {
    const std::string key = fmt("h:%d", id);
    auto* const chosen = _who(key, emoji, !nicks.empty());
    if (!chosen) return;
    *chosen = nicks;
    std::erase_if(*chosen, [](const std::string& nick) { return trim(nick).empty(); });
    if (chosen->empty()) std::erase_if(_chosen[key], [emoji](const Emoji& e) { return e.index == emoji; });
    _refresh(key);
}
void Reactions::_refresh(const std::string& key) {
    const auto bars = _bars.find(key);
    if (bars == _bars.end()) return;
    std::erase_if(bars->second, [](const Weak<ReactionBar>& bar) { return !bar; });
    for (const auto& bar : bars->second) _show(*bar, key, !is_history(key));
    if (bars->second.empty()) _bars.erase(bars);
}
void Reactions::_show(ReactionBar& bar, const std::string& key, bool moves) const {
    std::vector<ReactionChip> chips;
    const std::string me = own_name(key);
    if (const auto all = _chosen.find(key); all != _chosen.end())
        for (const auto& [emoji, who] : all->second)
            if (!who.empty())
                chips.push_back({emoji, int(who.size()), std::find(who.begin(), who.end(), me) != who.end()});
    if (!chips.empty() || bar.visible()) bar.show(chips, moves);
}
void Reactions::clear() {
    _chosen.clear();
    _order.clear();
    for (const auto& [key, bars] : _bars)
        for (const auto& bar : bars)
            if (bar) bar->show({}, false);
    _bars.clear();
}
void Reactions::forget_history() {
    std::erase_if(_chosen, [](const auto& line) { return is_history(line.first); });
    std::erase_if(_order, is_history);
}
