#include "ui/help/mode_help.h"
#include "core/room_name.h"
#include "game/fighters.h"
#include "net/protocol_field.h"
#include "ui/connect/channel_cards.h"
#include "ui/help/room_help_texts.h"
#include "ui/help/special_texts.h"
#include <algorithm>
#include <span>

namespace {

struct Room {   // what a room's name and description tell
    std::string name, about, kind;
    bool versus, ball, raid, srs, fast, relaxed, sprint, bot, two_oh, specials;

    Room(const std::string& room, const std::string& description, ModeHelp::Now now);
    bool has(std::string_view word) const { return name.find(word) != name.npos; }
    bool says(std::string_view words) const { return about.find(words) != about.npos; }
    bool is(std::initializer_list<std::string_view> kinds) const {
        return std::find(kinds.begin(), kinds.end(), kind) != kinds.end();
    }
};
Room::Room(const std::string& room, const std::string& description, ModeHelp::Now now)
    : name(room_key(room)), about(lower(description)), kind(ChannelCards::art_key(name, about)) {
    versus = now.versus || name.starts_with("pugilox");
    ball = now.ball || kind == "orbit";
    raid = now.raid || kind == "raid";
    srs = name.starts_with("srs-") || says("super rotation");
    fast = says("full speed") || has("fast") || has("overdrive");
    relaxed = says("piece delay") || says("relaxed");
    sprint = has("sprint") || says("clear 40 lines");
    bot = kind == "bot" || says("vs the") || says("practice vs");
    two_oh = kind == "nova" || says("zelvarin 2.0") || says("2.0 specials");
    if (versus || ball || sprint) specials = false;
    else if (raid) specials = true;
    else if (says("no specials") || says("pure stacking") || kind == "pure") specials = false;
    else specials = is({"cookies", "sniper", "chamber", "nova", "clean"}) || says("specials");
}

HelpSection paragraph(std::string_view heading, std::string_view text) {
    return {HelpSection::text, std::string(heading), {{std::string(text)}}};
}
void add_kind(std::vector<HelpSection>& to, std::string_view kind) {
    for (const RoomText& text : ROOM_TEXTS)
        if (text.kind == kind) to.push_back(paragraph(text.heading, text.text));
}
void add_all(std::vector<HelpSection>& to, std::span<const HelpText> texts) {
    for (const HelpText& one : texts) to.push_back(paragraph(one.heading, one.text));
}

void add_fight(std::vector<HelpSection>& to) {
    HelpSection supers{HelpSection::supers, std::string(SUPERS_HEADING)};
    for (const std::string& fighter : Fighters::roster()) {
        const FighterSuper& super = Fighters::super_of(fighter);
        if (!super.name.empty())
            supers.rows.push_back({Fighters::name(fighter), title_case(super.name), std::string(super.to_victim)});
    }
    for (const HelpText& one : FIGHT) {
        to.push_back(paragraph(one.heading, one.text));
        if (one.heading == "Your Super" && !supers.rows.empty()) to.push_back(supers);
    }
}
void add_main_rules(std::vector<HelpSection>& to, const Room& room) {
    if (room.versus) return add_fight(to);
    if (room.raid) {
        add_all(to, RAID);
        if (room.fast) add_kind(to, "overdrive");
        return;
    }
    if (room.ball) return add_all(to, BALL);
    if (room.sprint) return add_kind(to, "sprint");
    if (room.kind == "allaround") return add_kind(to, "allaround");
    if (!room.is({"sniper", "survival"})) add_kind(to, "classic");
    if (room.is({"sniper", "survival", "chamber", "sns", "maps", "nova"})) add_kind(to, room.kind);
    if (room.bot) add_kind(to, "bot");
}
HelpSection this_room(const Room& room) {
    HelpSection lines{HelpSection::list, "This room"};
    const auto say = [&lines](bool so, std::string_view line) {
        if (so) lines.rows.push_back({std::string(line)});
    };
    say(room.srs, SRS_LINE);
    say(room.kind == "clean" || room.says("one column"), CLEAN_LINE);
    say(room.fast, FAST_LINE);
    say(room.relaxed && !room.fast, RELAXED_LINE);
    say(room.says("mobile only") || room.name.starts_with("mobile"), PHONES_LINE);
    return lines;
}
HelpSection all_specials(bool two_oh) {
    HelpSection table{HelpSection::specials, "The specials"};
    for (const SpecialText& one : SPECIAL_TEXTS)
        if (two_oh || one.code < Special::FIRST_OF_TWO_OH)
            table.rows.push_back({Protocol::num_to_name(one.code), std::string(one.effect), std::string(one.use)});
    return table;
}
HelpSection tips(const Room& room) {
    std::span<const std::string_view> all = CLASSIC_TIPS;
    if (room.versus) all = FIGHT_TIPS;
    else if (room.raid) all = RAID_TIPS;
    else if (room.ball) all = BALL_TIPS;
    else if (room.sprint) all = SPRINT_TIPS;
    else if (room.kind == "sniper") all = SNIPER_TIPS;
    else if (!room.specials) all = all.first(all.size() - 1);   // the last tip is about specials
    HelpSection section{HelpSection::tips, "Tips"};
    for (const std::string_view tip : all) section.rows.push_back({std::string(tip)});
    return section;
}

}

ModeHelp ModeHelp::of(const std::string& name, const std::string& description, Now now) {
    ModeHelp help{
        .keys = {"move_left", "move_right", "rotate_cw", "rotate_ccw", "soft_drop", "hard_drop", "hold_piece"}};
    const Room room(name, description, now);
    if (room.kind == "lobby") return help;
    const auto add_keys = [&help](std::initializer_list<const char*> keys) {
        help.keys.insert(help.keys.end(), keys.begin(), keys.end());
    };
    add_main_rules(help.sections, room);
    if (room.versus) add_keys({"vs_super", "vs_taunt"});
    else if (room.ball && !room.raid) add_keys({"fire_shot"});
    if (HelpSection lines = this_room(room); !lines.rows.empty()) help.sections.push_back(std::move(lines));
    if (room.specials) {
        add_kind(help.sections, room.kind == "chamber" ? "chamber specials" : "specials");
        help.sections.push_back(all_specials(room.two_oh));
        add_keys({"discard_special", "revenge"});
    }
    help.sections.push_back(tips(room));
    return help;
}
