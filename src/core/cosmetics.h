// What players can choose for looks: the lists of all options, and which of them are in effect now.
// Other players get an entry's position in the lists marked "wire", so new entries are only ever added at the end.
// Never draw a saved pick: ask here, since a theme may force a look and some have to be earned.
#pragma once
#include "base/format.h"
#include "base/service.h"
#include "core/garbage_brand_ids.h"
#include "platform/drawing/canvas.h"
#include <functional>
#include <map>
#include <optional>
#include <span>

struct Cosmetic {
    std::string_view id, name;
};
using CosmeticList = std::span<const Cosmetic>;
int position_of(CosmeticList, std::string_view id);   // -1: not in it
std::string_view id_at(CosmeticList, int position);   // "none" outside the list

class CosmeticStore {
public:
    // Wire; at most 10 emblems and name styles, 16 of the others, 256 avatars, banners and stickers
    static constexpr Cosmetic EMBLEMS[] = {{"none", "None"}, {"sparkle", "Sparkle"}, {"star", "Star"},
        {"crown", "Crown"}, {"crystal", "Crystal"}, {"diamond", "Diamond"}, {"heart", "Heart"}};
    // The sign behind the name, by position in EMBLEMS
    static constexpr std::string_view EMBLEM_GLYPH[] = {"", "✦", "★", "♛", "❖", "◆", "♥"};
    static constexpr Color EMBLEM_COLOR{1, 0.808f, 0.353f};
    static constexpr Cosmetic NAME_STYLES[] = {{"none", "None"}, {"shimmer", "Shimmer"}, {"duochrome", "Duo-chrome"},
        {"glow", "Neon glow"}, {"wave", "Wave"}, {"flip", "Cascade Flip"}};
    static constexpr Cosmetic AVATARS[] = {{"none", "Default"}, {"cat", "Shades"}, {"robot", "Bolt"}, {"fox", "Fennec"},
        {"ghost", "Boo"}, {"dragon", "Ember"}, {"owl", "Professor"}, {"alien", "Zorp"}, {"panda", "Streamer"},
        {"skull", "King Bones"}, {"shark", "Chomp"}, {"bunny", "Hoodie"}, {"octopus", "Inky"}, {"frog", "Ninja"},
        {"knight", "Sir Block"}, {"tiger", "Stripes"}, {"raccoon", "Bandit"}};
    static constexpr Cosmetic BANNERS[] = {{"none", "None"}, {"storm", "Storm Front"}, {"clockwork", "Clockwork"},
        {"hoard", "Dragon's Hoard"}, {"autumn", "Autumn Woods"}, {"desert", "Desert Dusk"}, {"jungle", "Rainforest"},
        {"candy", "Candy Land"}, {"balloons", "Balloon Festival"}};
    static constexpr Cosmetic GARBAGE_STYLES[] = {{GARBAGE_STYLE_IDS[0], "Standard"},
        {GARBAGE_STYLE_IDS[1], "Hazard Caution"}, {GARBAGE_STYLE_IDS[2], "Molten Obsidian"},
        {GARBAGE_STYLE_IDS[3], "Reinforced Plating"}, {GARBAGE_STYLE_IDS[4], "Digital Glitch"}};
    static constexpr Cosmetic WELL_STYLES[] = {{"none", "None"}, {"matrix", "Code Stream"},
        {"synthwave", "Synthwave Horizon"}, {"starfield", "Starfield Warp"}, {"soundwave", "Soundwave"}};
    static constexpr Cosmetic FINISHERS[] = {{"none", "None"}, {"shatter", "Shatter"}, {"meltdown", "Meltdown"},
        {"blackhole", "Black Hole"}, {"pixel", "Pixel Dissolve"}, {"confetti", "Confetti Pop"}};
    static constexpr Cosmetic ENTRANCES[] = {{"none", "None"}, {"crash", "Crashes in"}, {"warp", "Warps in"},
        {"arrive", "Has arrived"}, {"storm", "Rolls in with the storm"}, {"royal", "Make way"},
        {"ghost", "Materializes"}, {"rocket", "Touches down"}, {"dj", "Drops in"}};
    static constexpr std::string_view ENTRANCE_LINES[] = {"", "⚡ %s crashes in", "🌀 %s warps in", "✨ %s has arrived",
        "🌩 %s rolls in with the storm", "👑 Make way for %s", "👻 %s materializes", "🚀 %s touches down",
        "🎧 %s drops in"};
    static constexpr Cosmetic STINGS[] = {{"none", "Standard"}, {"fanfare", "Arcade Fanfare"},
        {"coins", "Coin Cascade"}, {"synth", "Synth Rise"}, {"power", "Power Chord"},
        {"bells", "Victory Bells"}};   // the sound effect is "sting_" and the id
    static constexpr Cosmetic STICKERS[] = {{"gg", "GG"}, {"glhf", "GLHF"}, {"bye", "Bye"}, {"happy_t", "Happy"},
        {"cool_i", "Cool"}, {"sad_z", "Sad"}, {"wink_l", "Nice"}, {"gj_o", "Good job"}, {"sun", "Sun"},
        {"heart", "Heart"}};

    // Only on this device, saved by id
    static constexpr Cosmetic BLOCK_SKINS[] = {{"default", "Default"}, {"rounded", "Rounded"}, {"glass", "Glass / gel"},
        {"wireframe", "Hologram"}, {"circuit", "Circuit"}, {"holofoil", "Holo-foil"}, {"paper", "Paper"},
        {"vector", "Vector Arcade"}, {"chrome", "Chrome"}, {"crystal", "Crystal"}, {"ice", "Ice"}, {"magma", "Magma"},
        {"palisar", "Palisar"}, {"daybreak", "Daybreak"}, {"cosmic", "Cosmic"}};
    static constexpr Cosmetic EARNED_HINTS[] = {{"palisar", "Win a Palisar mission"},
        {"daybreak", "Win the Palisar season finale"}, {"cosmic", "Ascend in the Zodiac Trials"}};   // by skin
    static constexpr Cosmetic ARCS[] = {{"default", "Default beam"}, {"lightning", "Lightning"}, {"comet", "Comet"},
        {"ribbon", "Ribbon"}, {"hearts", "Hearts"}, {"squares", "Prism Blocks"}};
    static constexpr Cosmetic FRAMES[] = {{"none", "None"}, {"neon", "Neon"}, {"gold", "Gold"}, {"ice", "Ice"},
        {"circuit", "Circuit"}, {"chunky", "Chunky"}, {"pixel", "Pixel Vines"}, {"stone", "Carved Stone"},
        {"marquee", "Holo Marquee"}};
    static constexpr Cosmetic CLEAR_FX[] = {{"default", "Neon Flash"}, {"sweep", "Neon Sweep"}, {"ash", "Pixel Ash"},
        {"shatter", "Prism Shatter"}, {"singularity", "Singularity"}, {"ripple", "Shockwave Ripple"},
        {"glitch", "VHS Glitch"}, {"cryo", "Cryo-Crack"}};
    static constexpr Cosmetic DROP_STYLES[] = {{"default", "Streak"}, {"comet", "Comet"}, {"ember", "Ember"},
        {"ice", "Frost"}, {"crystal", "Crystal Stars"}, {"phosphor", "Phosphor Burn"}};
    static constexpr Cosmetic LOCK_STYLES[] = {
        {"default", "Rim pulse"}, {"ripple", "Ripple"}, {"spark", "Spark"}, {"bloom", "Bloom"}};
    static constexpr Cosmetic GHOST_STYLES[] = {{"default", "Outline"}, {"dashed", "Dashed"}, {"glow", "Glow"},
        {"solid", "Solid"}, {"raycast", "Drop Raycast"}};
    static constexpr Cosmetic SPAWN_STYLES[] = {{"default", "Fade"}, {"flash", "Flash"}, {"shimmer", "Shimmer"},
        {"rise", "Rise"}, {"assemble", "Assemble"}, {"materialize", "Materialize"}};
    static constexpr Cosmetic EQ_STYLES[] = {{"dots", "Dots (square)"}, {"orbs", "Dots (round)"}, {"bars", "Neon Bars"},
        {"leds", "LED Segments"}, {"ribbon", "Mirror Ribbon"}, {"skyline", "Skyline Glow"}};

    // cosmetics.cpp: what is in effect
    std::string block_skin() const;   // "default" while the theme has blocks of its own
    std::string picked_block_skin() const;
    bool skin_earned(std::string_view skin) const;
    std::string arc_style() const;
    std::string name_style() const;
    std::string emblem() const;
    std::string avatar() const;
    std::string banner() const;
    std::string garbage_style() const;
    std::string well_style() const;
    std::string finisher() const;
    std::string entrance() const;
    std::string sting() const;
    std::string field_frame() const;
    std::string clear_fx() const;
    std::string eq_style() const;
    std::string drop_style() const;
    std::string lock_style() const;
    std::string ghost_style() const;
    std::string spawn_style() const;
    bool win_flourish() const;
    // Positions as other players get them; 0 is none
    int name_style_idx() const;
    int avatar_idx() const;
    int banner_idx() const;
    int garbage_style_idx() const;
    int well_style_idx() const;
    int finisher_idx() const;
    int entrance_idx() const;
    int sting_idx() const;
    static std::string finisher_of(int position);
    static std::string entrance_of(int position);
    static std::string sting_of(int position);

    static std::string sticker_file(int position);   // empty: no picture
    static std::string avatar_file(int position);    // empty: no picture
    static std::string banner_file(int position);
    static std::string banner_file(std::string_view id);
    // The chat line of an arrival. A negative size leaves ENTRANCE_SIZE for the chat to fill in.
    static constexpr std::string_view ENTRANCE_SIZE = "\u2063ENTSZ\u2063";
    static Markup entrance_markup(std::string_view id, const Markup& nick, std::string_view accent_hex, int font_px);

    // Start-up code connects this to the campaign.
    std::function<std::string()> finale_mission_id = [] { return std::string(); };

    // Frames that go round every field and panel; FieldFrame draws them
    static constexpr std::string_view FRAMES_ALL_FIELDS[] = {"chunky", "pixel", "stone", "marquee", "palisar"};
    bool frame_covers_all() const;   // the player's is one of those

    // Pictures of the skins that look like a material. Each has two: its colours, then its shine
    static constexpr std::string_view MATERIALS[] = {"chrome", "crystal", "ice", "magma"};
    const Picture& material(int image, int px);

    // cosmetics_death.cpp: the picture that fills the field of a player who is out, 264 digits from 0 to 5
    static constexpr int DEATH_W = 12, DEATH_H = 22, DEATH_AREA = DEATH_W * DEATH_H;
    static constexpr Cosmetic DEATH_PRESETS[] = {{"rainbow", "Rainbow Bars"}, {"checker", "Checker"},
        {"diagonal", "Diagonal"}, {"frame", "Frame"}, {"heart", "Heart"}, {"invader", "Invader"}, {"skull", "Skull"},
        {"spidey", "Spidey"}, {"seahorse", "Seahorse"}, {"flower", "Flower"}, {"smiley", "Smiley"}};
    static std::string preset_cells(std::string_view id);
    std::string death_field_cells() const;   // empty: random colours
    static bool valid_cells(std::string_view cells);
    static std::string export_code(std::string_view name, std::string_view cells);
    static constexpr int LONGEST_NAME = 40;          // of a design, in letters
    static Map import_code(std::string_view code);   // name and cells; empty when it is no design

private:
    std::map<int, Pixels> _material_sources;             // by image; missing ones too
    std::map<std::pair<int, int>, Picture> _materials;   // by image and size
};
inline Service<CosmeticStore> Cosmetics;
