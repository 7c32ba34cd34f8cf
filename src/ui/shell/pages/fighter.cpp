#include "core/audio.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/field/particles.h"
#include "ui/fight/fighter_view.h"
#include "ui/fight/pugilox.h"
#include "ui/settings/options.h"
#include "ui/shell/pages.h"

namespace {

constexpr float PACE = 0.66f;   // speed of a fighter's motions on this page
constexpr float TAUNT_SECONDS = 3;

struct Face {   // a button of the grid; id: the fighter
    std::string id{}, skin{}, tip{};
    bool chosen = false;
    bool operator==(const Face&) const = default;
};
struct Chosen {
    std::string fighter{}, skin{}, arena{};
    bool random = false;
    int games = 0, wins = 0;
    bool operator==(const Chosen&) const = default;
};

class FighterPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    Chosen _chosen() const;
    std::vector<Face> _faces() const;
    float _face_side() const, _stage_height() const;
    static std::string _skin_of(const std::string& fighter);
    // True in a room for fights against the CPU
    static bool _against_cpu() { return Net->versus_mode && Net->vs_lobby_kind == 2; }

    void _add_faces(Control& to);
    Control& _add_face(Control& to, const Face&) const;
    void _add_random(Control& to) const;
    void _fill_preview(Control& to, const Chosen&);
    FighterView& _add_stage(Control& to, const Chosen&) const;
    void _add_voice(Control& to, const Chosen&, FighterView&) const;
    static void _add_super(Control& to, const Chosen&);
    void _add_random_preview(Control& to, Chosen) const;
    void _add_looks(Control& to, const Chosen&);
    void _add_costume(Control& to, const std::string& fighter) const, _add_arena(Control& to) const;
    void _add_cpu(Control& to) const;
    void _lock_in();

    bool _looks_open = false;
};

// ---- The choice

std::string FighterPage::_skin_of(const std::string& fighter) {
    const std::string costume = Settings->costume_for(fighter);
    return costume.empty() ? fighter : costume;
}
Chosen FighterPage::_chosen() const {
    const auto confirmed = Net->vs_chars.find(Net->our_slot);
    Chosen now{.fighter = Net->versus_mode && confirmed != Net->vs_chars.end() ? confirmed->second
                                                                               : Settings->preferred_fighter,
        .random = Settings->fighter_random};
    const std::vector<std::string>&roster = Fighters::roster(), &arenas = Fighters::arenas();
    if (!Fighters::skin(now.fighter)) now.fighter = roster.front();
    now.skin = _skin_of(now.fighter);
    const auto index = size_t(std::find(roster.begin(), roster.end(), now.fighter) - roster.begin());
    if (!arenas.empty())
        now.arena = std::find(arenas.begin(), arenas.end(), Settings->preferred_arena) != arenas.end()
                      ? Settings->preferred_arena
                      : arenas[index % arenas.size()];
    const Map& record = Settings->fighter_record[now.fighter].map();
    now.games = record["games"].integer();
    now.wins = record["wins"].integer();
    return now;
}
std::vector<Face> FighterPage::_faces() const {
    const Chosen now = _chosen();
    std::vector<Face> faces;
    for (const std::string& key : Fighters::roster()) {
        const Map& record = Settings->fighter_record[key].map();
        const int games = record["games"].integer(), wins = record["wins"].integer();
        const std::string title = Fighters::own_mastery(key).title, name = title.empty() ? title_case(key) : title;
        faces.push_back({key, _skin_of(key), games > 0 ? fmt("%s · %dW %dL", name, wins, games - wins) : name,
            key == now.fighter && !now.random});
    }
    return faces;
}

// ---- The page

float FighterPage::_face_side() const {
    const Vec2 screen = scene.size();
    if (!is_phone()) return std::clamp((screen.y - 284) / 4, 56.f, 150.f);
    return shell.shape().stacked ? std::clamp((screen.x - 60) / 4, 48.f, 150.f)
                                 : std::clamp((screen.y - 190) / 2, 48.f, 92.f);
}
float FighterPage::_stage_height() const {
    const float screen = scene.size().y - (_against_cpu() ? 140 : 0);   // leaves room for the card with the CPU's level
    return !is_phone()           ? std::clamp(screen - 440, 160.f, 460.f)
         : shell.shape().stacked ? 170
                                 : std::clamp(screen - 235, 64.f, 220.f);
}

Control* FighterPage::build(Control& head, Control& body) {
    if (Fighters::roster().empty()) {
        add_note(body, "Fighter art is missing from this build.");
        return nullptr;
    }
    Control& line = add_head(head);
    if (is_phone()) _add_arena(line);
    else static_cast<Label&>(line.child(0)).set_text("CHOOSE YOUR FIGHTER");
    add_live(
        body, [] { return _against_cpu(); },
        [this](Control& to, bool on) {
            if (on) _add_cpu(to);
        });

    auto& parts = body.add<Strip>(shell.shape().single ? Strip::down : Strip::across, is_phone() ? 12.f : 16.f);
    Control* faces = is_phone() ? nullptr : &parts.add<Column>(10);
    auto& preview = parts.add<Column>();
    preview.expand();
    if (!faces) faces = &parts.add<Column>(8);
    _add_faces(*faces);
    faces->place(Align::center, is_phone() ? Align::center : Align::start);
    add_live(preview, [this] { return _chosen(); }, [this](Control& to, const Chosen& now) { _fill_preview(to, now); });
    return faces->find(_chosen().random ? "random" : _chosen().fighter);
}

void FighterPage::_add_faces(Control& to) {
    auto& grid = to.add<Grid>(is_phone() ? 4 : 2, Vec2{10, 10});
    grid.place(Align::center, Align::start);
    fill_live(
        grid, [this] { return _faces(); },
        [this](Control& in, const Face& face) -> Control& { return _add_face(in, face); });
    add_live(to, [] { return Settings->fighter_random; }, [this](Control& in, bool) { _add_random(in); });
}
static Look face_look(bool chosen) {
    const Color magenta = Palette->NEON_MAGENTA, quiet = chosen ? magenta : Palette->TEXT_BRIGHT;
    const Box box{.fill = Palette->BG_PANEL.alpha(0.88f),
        .edge = chosen ? magenta : quiet.alpha(0.45f),
        .glow = chosen ? magenta.alpha(0.5f) : CLEAR,
        .radius = 10,
        .border = chosen ? 3.f : 1.f,
        .inner = 6,
        .glow_size = chosen ? 10.f : 0.f};
    Box lit = box;
    lit.edge = quiet.alpha(0.95f);
    lit.border = chosen ? 3 : 2;
    Look look = small_look();
    look.normal.box = box;
    look.hover.box = look.pressed.box = lit;
    return look;
}
Control& FighterPage::_add_face(Control& to, const Face& face) const {
    auto& button = to.add<Button>();
    button.name = face.id;
    button.set_look(face_look(face.chosen));
    button.set_min_size({_face_side(), _face_side()});
    button.set_tooltip(face.tip);
    if (file_exists(Fighters::face(face.skin))) {
        auto& picture = button.add<PictureBox>(load_soon(Fighters::face(face.skin)));
        picture.set_margin(6);
        picture.set_radius(6);
    }
    press_through(button);
    button.pressed.connect(&button, [this, key = face.id] {
        main.pugilox->pick(key);
        shell.refresh();
    });
    return button;
}
void FighterPage::_add_random(Control& to) const {
    const bool on = Settings->fighter_random;
    auto& button = to.add<Button>();
    button.name = "random";
    button.set_look(face_look(on));
    button.set_min_size({0, is_phone() ? 44.f : 56.f});
    auto& row = button.add<Row>(12);
    row.place(Align::center, Align::center);
    Ink sign = title_ink(24);
    sign.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    row.add<Label>(std::string("?"), sign);
    auto& words = row.add<Strip>(is_phone() ? Strip::across : Strip::down, is_phone() ? 10.f : 0.f);
    words.add<Label>("RANDOM", strong_ink(15));
    if (!shell.shape().narrow) words.add<Label>("a different fighter every match", small_ink(12));
    press_through(button);
    button.pressed.connect(&button, [this] {
        main.pugilox->pick("random");
        shell.refresh();
    });
}

// ---- The fighter himself

FighterView& FighterPage::_add_stage(Control& to, const Chosen& now) const {
    auto& frame = to.add<Panel>(Box{.fill = {0.03f, 0.02f, 0.07f},
        .edge = Palette->NEON_MAGENTA.alpha(0.7f),
        .radius = 10,
        .border = 2,
        .inner = 2});
    frame.set_clip(true);
    frame.set_min_size({0, _stage_height()});
    auto& ground =
        frame.add<PictureBox>(now.arena.empty() ? Picture() : load_soon(Fighters::arena(now.arena)), Fit::cover);
    ground.keep_in_view({0.5f, 1});
    ground.set_own_tint({0.72f, 0.72f, 0.78f});
    auto& fighter = frame.add<FighterView>();
    fighter.set_margin({0, 0, 0, 0.02f * _stage_height()});
    fighter.pace = PACE;
    fighter.set_skin(now.skin, false);
    fighter.play(FighterView::ready);
    return fighter;
}
void FighterPage::_add_voice(Control& to, const Chosen& now, FighterView& fighter) const {
    auto& button = row_button(to, "HEAR THEM");
    button.name = "hear";
    button.pressed.connect(&button, [&fighter, skin = now.skin] {
        Audio->play_voice(fmt("assets/audio/sfx/vs_%s_taunt.wav", Fighters::voice(skin)));
        fighter.play(FighterView::taunt);
        fighter.flash(Palette->NEON_CYAN, 0.4f);
        fighter.glow(Palette->NEON_CYAN, 1);
        after_ms(&fighter, int(1000 * TAUNT_SECONDS), [&fighter] {
            fighter.glow({}, 0);
            fighter.play(FighterView::idle);
        });
    });
}
void FighterPage::_add_super(Control& to, const Chosen& now) {
    const FighterSuper& super = Fighters::super_of(now.fighter);
    Ink ink = strong_ink(is_phone() ? 14.f : 17.f);
    ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    add_wrapped(to, tr("SUPER · %s", std::string(super.name)), ink);
    add_wrapped(to, tr(super.to_caster), quiet_ink(is_phone() ? 12.f : 14.f));
}
static std::string record_line(const Chosen& now) {
    return now.games > 0
             ? tr("%d matches · %d wins · %d%%", now.games, now.wins, std::round(100.0 * now.wins / now.games))
             : tr("No matches with this fighter yet");
}

void FighterPage::_fill_preview(Control& to, const Chosen& now) {
    auto& column = to.add<Column>(10);
    column.set_focus_group();   // so that arrow keys also reach small buttons beside large ones
    if (now.random) _add_random_preview(column, now);
    else {
        const Shape shape = shell.shape();
        const bool beside = is_phone() && !shape.narrow;   // the text stands beside the stage
        Control& all = is_phone() ? static_cast<Control&>(add_card(column, 10).add<Column>(8)) : column;
        Control& card = beside ? static_cast<Control&>(all.add<Row>(12)) : all;
        FighterView& fighter = _add_stage(card, now);
        Control& words = beside ? static_cast<Control&>(card.add<Column>(6)) : card;
        if (beside) {
            fighter.parent()->set_min_size({(shape.stacked ? 0.4f : 0.2f) * scene.size().x, _stage_height()});
            words.expand();
        }
        auto& plate = words.add<Row>(10);
        auto& name = plate.add<Panel>(Box{.fill = Palette->BG_DEEP.alpha(0.85f),
            .edge = Palette->NEON_MAGENTA,
            .border = {4, 0, 0, 0},
            .inner = {12, 4, 14, 4}});
        Ink ink = title_ink(is_phone() ? 20.f : 32.f);
        ink.font = I18n->display_font();
        name.add<Label>(Fighters::name(now.skin), ink).set_overflow(Overflow::cut);
        name.expand();
        if (!is_phone()) _add_voice(plate, now, fighter);   // on phones the name needs the whole line
        Control& about = is_phone() ? words : add_card(words).add<Column>(4);
        _add_super(about, now);
        about.add<Label>(record_line(now), small_ink(13)).set_overflow(Overflow::wrap);
        if (is_phone()) {
            auto& foot = all.add<Flow>(Vec2{10, 8});
            _add_costume(foot, now.fighter);
            _add_voice(foot, now, fighter);
        } else if (const auto mastery = Fighters::own_mastery(now.fighter).title; !mastery.empty())
            about.add<Label>(mastery, small_ink(13));
    }
    if (is_phone()) return;   // phones need no further buttons: a press on a picture chooses the fighter
    _add_looks(column, now);
    auto& go = block_button(
        column, now.random ? tr("PLAY AS RANDOM") : tr("PLAY AS %s", upper(now.fighter)), Palette->NEON_MAGENTA);
    go.name = "go";
    go.set_min_size({0, 50});
    go.pressed.connect(this, &FighterPage::_lock_in);
}

void FighterPage::_add_random_preview(Control& to, Chosen now) const {
    constexpr int TURN_MS = 700;
    auto& card = add_card(to).add<Column>(8);
    std::vector<std::string> skins;
    for (const std::string& key : Fighters::roster()) skins.push_back(_skin_of(key));
    now.skin = skins[0];
    FighterView& fighter = _add_stage(card, now);
    // Only a dark shape, because the fighter stays secret until the fight begins
    fighter.set_figure_tint({0.06f, 0.05f, 0.14f});
    every_ms(&fighter, TURN_MS, [&fighter, skins, at = size_t(0)]() mutable {
        fighter.set_skin(skins[++at % skins.size()], false);
        fighter.play(FighterView::ready);
    });
    fighter.parent()
        ->add<Label>(std::string("?"), Ink{.size = is_phone() ? 72.f : 140.f,
                                           .color = Palette->NEON_YELLOW,
                                           .font = I18n->display_font(),
                                           .outline = 8,
                                           .outline_color = {0, 0, 0, 0.85f}})
        .set_align(Align::center);
    Ink ink = title_ink(22);
    ink.color = legible(Palette->NEON_MAGENTA, Palette->BG_PANEL);
    card.add<Label>("RANDOM", ink);
    add_wrapped(card, "A fighter is rolled for every match - you meet them on the VS card. Pick one to choose again.",
        quiet_ink(13));
}

// ---- Looks

void FighterPage::_add_looks(Control& to, const Chosen& now) {
    auto& toggle = small_button(to, tr("CUSTOMIZE LOOK") + (_looks_open ? "  ▲" : "  ▼"));
    toggle.name = "looks";
    toggle.set_min_size({0, press_height()});
    auto& sheet = add_card(to);
    sheet.set_visible(_looks_open);
    auto& row = sheet.add<Row>(20);
    if (!now.random) _add_costume(row, now.fighter);
    _add_arena(row);
    toggle.pressed.connect(&toggle, [this, &toggle, &sheet] {
        _looks_open = !_looks_open;
        sheet.set_visible(_looks_open);
        toggle.set_text(tr("CUSTOMIZE LOOK") + (_looks_open ? "  ▲" : "  ▼"));
    });
}
static Choice& add_choice(Control& to, Text caption, std::vector<Item> items, int picked) {
    auto& row = to.add<Row>(8);
    // Phones have no room for the caption beside the page's title
    if (!is_phone()) row.add<Label>(std::move(caption), small_ink(12));
    auto& choice = row.add<Choice>(std::move(items));
    choice.set_min_size({168, press_height()});
    choice.set_picked(picked);
    choice.set_tooltip(choice.items()[size_t(picked)].tooltip);
    return choice;
}
void FighterPage::_add_costume(Control& to, const std::string& fighter) const {
    const std::vector<std::string> costumes = Fighters::costumes(fighter);
    if (costumes.empty()) return;
    std::vector<Item> items{{.text = "CLASSIC", .tooltip = tr("Wear %s's own look", title_case(fighter))}};
    for (const std::string& key : costumes)
        items.push_back({.text = tr(Fighters::costume_name(key)), .tooltip = tr(Fighters::costume_note(key))});
    const auto worn = std::find(costumes.begin(), costumes.end(), Settings->costume_for(fighter));
    Choice& choice =
        add_choice(to, "COSTUME", std::move(items), worn == costumes.end() ? 0 : int(worn - costumes.begin()) + 1);
    choice.name = "costume";
    choice.chosen.connect(&choice, [this, fighter, costumes](int at) {
        main.options->set("fighter_costume", List{fighter, at > 0 ? costumes[size_t(at - 1)] : ""});
        shell.refresh();
    });
}
void FighterPage::_add_arena(Control& to) const {
    if (Fighters::arenas().empty()) return;
    std::vector<std::string> keys{"", "random"};
    std::vector<Item> items{{.text = "ANY", .tooltip = "No preference: your opponent's choice stands"},
        {.text = "RANDOM", .tooltip = "A random stage from the ones you have, each match"}};
    for (const std::string& key : Fighters::arenas()) {
        keys.push_back(key);
        items.push_back({.text = upper(tr(Fighters::arena_name(key))),
            .tooltip = tr("Your preferred stage. Your opponent has one too - when they differ, it's a coin flip.")});
    }
    const auto preferred = std::find(keys.begin(), keys.end(), Settings->preferred_arena);
    Choice& choice =
        add_choice(to, "ARENA", std::move(items), preferred == keys.end() ? 0 : int(preferred - keys.begin()));
    choice.name = "arena";
    choice.chosen.connect(&choice, [this, keys](int at) {
        main.options->set("preferred_arena", keys[size_t(std::max(0, at))]);
        shell.refresh();
    });
}

void FighterPage::_add_cpu(Control& to) const {
    auto& card = add_card(to).add<Column>(6);
    add_caption(card, "CPU OPPONENT");
    std::vector<Item> levels;
    for (const Option& level : option_row("cpu_level")->kind.options())
        levels.push_back({.text = tr(level.name), .tooltip = tr(level.hint)});
    Choice& choice = add_choice(card, "Difficulty", std::move(levels), std::clamp(Settings->vs_bot_diff, 1, 5) - 1);
    choice.chosen.connect(&choice, [this](int at) { main.options->set("cpu_level", at + 1); });
    add_wrapped(card,
        "Rated from Normal up; Beginner and Easy are practice. To practice Supers on a CPU that never hits back, SOLO has PUGILOX TRAINING.",
        small_ink(12));
}

void FighterPage::_lock_in() {
    const Chosen now = _chosen();
    if (!now.random) main.pugilox->pick(now.fighter);
    Audio->play_ui("toggle_on");
    if (Net->versus_mode && Net->in_room()) shell.go("lobby");
    else shell.play("#Pugilox");
}

}

std::unique_ptr<Page> fighter_page(Shell& shell) { return std::make_unique<FighterPage>(shell); }
