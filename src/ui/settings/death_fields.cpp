#include "ui/settings/death_fields.h"
#include "core/cosmetics.h"
#include "core/option_lists.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/settings/look_preview.h"
#include "ui/settings/options.h"

using C = CosmeticStore;
static constexpr std::string_view OWN = "user:", PRESET = "preset:";

// ---- Designs in the settings

static List without(const std::string& name) {
    List all = Settings->death_fields;
    std::erase_if(all, [&name](const Value& design) { return design["name"].text() == name; });
    return all;
}
static bool is_taken(const std::string& name) { return without(name).size() < Settings->death_fields.size(); }

std::string DeathFields::cells_of(const std::string& token) {
    if (token.starts_with(PRESET)) return C::preset_cells(token.substr(PRESET.size()));
    for (const Value& own : Settings->death_fields)
        if (token.starts_with(OWN) && own["name"].text() == token.substr(OWN.size())) return own["cells"].text();
    return {};
}
std::string DeathFields::name_of(const std::string& token) {
    if (token.starts_with(OWN)) return token.substr(OWN.size());
    for (const Cosmetic& preset : C::DEATH_PRESETS)
        if (token == std::string(PRESET) + std::string(preset.id)) return tr(preset.name);
    return token.starts_with(PRESET) ? tr("Preset") : tr("Random");
}
void DeathFields::keep(const std::string& name, const std::string& cells, const std::string& instead_of) {
    if (!instead_of.empty()) Settings->death_fields = without(instead_of);
    Settings->death_fields = without(name);
    Settings->death_fields.push_back(Map{{"name", name}, {"cells", cells}});
    Settings->save_settings();
}

// ---- The dialog

namespace {

class Designer {   // lives as long as its dialog
public:
    Designer(MainScreen& main, Dialog& dialog) : _main(main), _dialog(dialog) {
        Column& to = dialog.content();
        add_wrapped(to, "The board that fills in when you top out. Pick one below, or paint your own.", quiet_ink());
        _options = death_fields();
        std::vector<Item> items;
        for (const Option& option : _options)
            items.push_back({.text = option.id == "random"      ? tr("Random (classic)")
                                   : option.id.starts_with(OWN) ? option.name + "  " + tr("(yours)")
                                                                : tr(option.name)});
        _list = &to.add<Choice>(std::move(items));
        _list->set_min_size({0, phone_or(48, 34)});
        _list->set_picked(std::max(0, _place_of(Settings->cos_death_field)));
        _list->chosen.connect(&dialog, [this](int) { _choose(); });
        _preview = &preview_frame(to);
        _preview->set_min_size({0, 250});
        _add_design_buttons(to);
        _add_codes(to);
        dialog.button("Done", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
        _show();
    }

private:
    int _place_of(const std::string& token) const {
        const auto at = std::find_if(
            _options.begin(), _options.end(), [&token](const Option& option) { return option.id == token; });
        return at == _options.end() ? -1 : int(at - _options.begin());
    }
    const std::string& _token() const { return _options[size_t(std::max(0, _list->picked()))].id; }
    std::string _own() const { return _token().starts_with(OWN) ? _token().substr(OWN.size()) : ""; }
    void _choose() {
        _main.options->set("cos_death_field", _token());
        _show();
    }
    void _reopen() {
        MainScreen& main = _main;
        _dialog.remove();
        DeathFields::show_designer(main);
    }
    void _show() {
        _preview->clear();
        if (const std::string cells = DeathFields::cells_of(_token()); !cells.empty())
            _preview->add<LookPreview>("cos_death_field", _token()).set_min_size({0, 240});
        else _preview->add<Label>("Random blocks, fresh each time.", quiet_ink()).set_align(Align::center);
        for (Button* button : {_edit, _delete}) button->set_disabled(_own().empty());
    }
    void _add_design_buttons(Control& to);
    void _add_codes(Control& to);
    void _export(), _import();

    MainScreen& _main;
    Dialog& _dialog;
    std::vector<Option> _options;
    Choice* _list;
    Panel* _preview;
    Button *_edit = nullptr, *_delete = nullptr;
    TextField *_code = nullptr, *_name = nullptr;
    Label* _status = nullptr;
};

void Designer::_add_design_buttons(Control& to) {
    auto& row = to.add<ButtonRow>();
    const Action<> anew(&_dialog, [this] { _reopen(); });
    row.button("New", Palette->NEON_CYAN).pressed.connect(&_dialog, [this, anew] {
        DeathFields::show_editor(_main, "", anew);
    });
    _edit = &row.button("Edit", Palette->NEON_CYAN);
    _edit->pressed.connect(&_dialog, [this, anew] { DeathFields::show_editor(_main, _own(), anew); });
    _delete = &row.button("Delete", Palette->NEON_MAGENTA);
    _delete->pressed.connect(&_dialog, [this] {
        const std::string name = _own();
        _main.options->set("cos_death_field", "random");
        Settings->death_fields = without(name);
        Settings->save_settings();
        _reopen();
    });
}
void Designer::_add_codes(Control& to) {
    _code = &to.add<TextField>();
    _code->set_hint("Paste a design code to import…");
    _name = &to.add<TextField>();
    _name->set_hint("Name for the imported design");
    _status = &add_wrapped(to, {}, {.size = 14, .color = Palette->NEON_CYAN});
    _code->edited.connect(&_dialog, [this](const std::string& code) {
        if (trim(_name->text()).empty()) _name->set_text(C::import_code(code)["name"].text());
    });
    auto& row = to.add<ButtonRow>();
    row.button("Export selected", Palette->NEON_CYAN).pressed.connect(&_dialog, [this] { _export(); });
    row.button("Import", Palette->NEON_MAGENTA).pressed.connect(&_dialog, [this] { _import(); });
}
void Designer::_export() {
    const std::string code = C::export_code(DeathFields::name_of(_token()), DeathFields::cells_of(_token()));
    if (code.empty()) return _status->set_text("Pick a design to export (not Random).");
    _code->set_text(code);
    set_clipboard(code);
    _status->set_text("Code copied to clipboard.");
}
void Designer::_import() {
    const Map design = C::import_code(_code->text());
    if (design.size() == 0) return _status->set_text("That's not a valid design code.");
    const std::string typed = trim(_name->text()), name = typed.empty() ? design["name"].text() : typed;
    if (is_taken(name))
        return _status->set_text(tr("You already have a design named \"%s\" — pick another name.", name));
    DeathFields::keep(name, design["cells"].text());
    _main.options->set("cos_death_field", std::string(OWN) + name);
    _reopen();
}

}

void DeathFields::show_designer(MainScreen& main) {
    Dialog& dialog = main.popups->make_dialog("DEATH FIELDS", Palette->NEON_CYAN);
    dialog.attach<Designer>(main, dialog);
}
