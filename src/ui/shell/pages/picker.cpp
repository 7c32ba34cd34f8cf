// The page that chooses a value for an option, such as "picker/theme", and then goes back to the page before. If the
// values have a look, a live preview, the stage, stands above the list. "picker/theme/Zodiac" opens with this theme in
// view.
#include "core/palette.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/settings/options.h"
#include "ui/settings/settings_widgets.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"

namespace {

class PickerPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    std::string title() const override { return upper(Options::label(_key())); }

private:
    std::string _key() const { return what().substr(0, what().find('/')); }
    std::string _asked_for() const { return what().substr(std::min(what().size(), _key().size() + 1)); }
    void _add_stage(Control& head), _show(const Option&);
    Control &_add_row(Control& to, const Option&), &_add_picture(Control& to, const Option&);
    void _choose(const Option&);
    bool _chosen(const Option& option) const { return option.id == _now && !option.locked; }

    std::string _now;   // the option's present value
    Option _shown;      // the value that the stage shows
    Weak<Control> _stage, _preview;
    Label *_name = nullptr, *_hint = nullptr;   // also on the stage
    Button* _use = nullptr;
};

Control* PickerPage::build(Control& head, Control& body) {
    const std::vector<Option> options = Options::options(_key());
    const bool pictures =
        std::any_of(options.begin(), options.end(), [](const Option& option) { return !option.picture.empty(); });
    const bool staged = !pictures && has_preview(_key());
    // Low windows have no room for a head, so the stage also shows the title
    if (!staged || !shell.shape().tiny) add_head(head);
    if (staged) _add_stage(head);
    _now = main.options->value(_key()).text();
    const std::string asked_for = _asked_for();
    const auto wanted = [&](const Option& option) {
        return asked_for.empty() ? _chosen(option) : option.id == asked_for;
    };
    if (options.empty()) {   // the path names no option
        auto& back = small_button(add_note(body, "There is nothing to choose here."), "Back");
        back.pressed.connect(this, [this] { shell.go_up(); });
        return &back;
    }
    auto& card = add_card(body, {6, 6, 6, 6});
    Control& list = pictures ? static_cast<Control&>(card.add<Flow>(Vec2{8, 8}, Align::center))
                             : card.add<Grid>(shell.shape().stacked ? 1 : 2, Vec2{18, 2});
    Control* first = nullptr;
    for (const Option& option : options) {
        Control& row = pictures ? _add_picture(list, option) : _add_row(list, option);
        if (!first || wanted(option)) first = &row;
    }
    const auto now = std::find_if(options.begin(), options.end(), wanted);
    _show(now == options.end() ? options.front() : *now);
    later(first, [first] { first->above<ScrollArea>()->reveal(*first); });
    return first;
}

Control& PickerPage::_add_row(Control& to, const Option& option) {
    const std::string name = tr(option.name) + (_chosen(option) ? "   ✓" : "");
    auto& row = add_setting(to, name, option.hint.empty() ? "" : tr(option.hint),
        option.locked     ? tr("LOCKED ›")
        : _chosen(option) ? tr("Current")
                          : "");
    row.name = "pick " + option.id;
    if (option.locked) row.set_tint(Color().alpha(0.62f));
    row.pressed.connect(&row, [this, option] {
        // Fingers can't hover, so the first tap only shows the value on the stage. A second tap, or USE, takes it
        if (_stage && is_phone() && !(option.id == _shown.id)) _show(option);
        else _choose(option);
    });
    row.entered.connect(&row, [this, option] { _show(option); });
    // Only for keys and pad, since a finger gives the focus before its press
    row.focused.connect(&row, [this, option] {
        if (scene.steering()) _show(option);
    });
    return row;
}
Control& PickerPage::_add_picture(Control& to, const Option& option) {
    constexpr float TILE = 92, FACE = 70;
    auto& tile = to.add<Toggle>();
    tile.name = "pick " + option.id;
    tile.set_look(padded(chip_look(), {4, 6, 4, 4}, 8));
    tile.set_on(_chosen(option));
    tile.set_min_size({TILE, 0});
    tile.set_tooltip(tr(option.name));
    auto& lines = tile.add<Column>(2);
    auto& face = option.picture.empty() ? static_cast<Control&>(lines.add<ChatAvatar>("?", FACE, 0))
                                        : lines.add<PictureBox>(load_soon(option.picture));
    face.set_min_size({FACE, FACE});
    face.place(Align::center, Align::center);
    auto& name = lines.add<Label>((_chosen(option) ? "✓ " : "") + tr(option.name), small_ink());
    name.set_align(Align::center);
    name.set_overflow(Overflow::cut);
    press_through(tile);
    tile.pressed.connect(&tile, [this, option] { _choose(option); });
    return tile;
}

void PickerPage::_choose(const Option& option) {
    const Option taken = option;   // a copy, as the row goes away with the page
    const std::string key = _key();
    if (taken.locked)
        return void(main.popups->show_info_popup("🔒 " + tr(taken.name) + tr(" — Locked"), tr(taken.hint)));
    shell.go_up();   // first leaves the page: if the option changes the theme, the open page is built anew
    if (taken.id == CUSTOM_COLOR) shell.go("tint/" + key);
    else main.options->set(key, taken.id);
}

// ---- The stage

void PickerPage::_add_stage(Control& head) {
    const bool tiny = shell.shape().tiny;
    auto& card = add_card(head, {10, 10, 10, 10});
    _stage = card;
    auto& line = card.add<Strip>(shell.shape().narrow ? Strip::down : Strip::across, 14.f);
    auto& frame = line.add<Panel>(Box{.fill = {0.03f, 0.02f, 0.07f, 0.92f},
        .edge = Palette->NEON_CYAN.alpha(0.45f),
        .radius = classic_chrome() ? 2.f : 6.f,
        .border = 1,
        .inner = 1});
    frame.set_min_size(tiny ? Vec2{180, 96} : shell.shape().stacked ? Vec2{170, 130} : Vec2{270, 150});
    frame.set_clip(true);
    frame.set_pointer(Pointer::ignore);
    _preview = frame;
    auto& words = text_column(line);
    if (tiny) words.add<Label>(title(), small_ink());
    _name = &words.add<Label>(Text(), title_ink(18));
    _name->set_overflow(Overflow::cut);
    _hint = &add_wrapped(words, {}, quiet_ink(13));
    _use = &row_button(words, "USE");
    _use->place(Align::start, Align::center);
    _use->pressed.connect(this, [this] { _choose(_shown); });
}
void PickerPage::_show(const Option& option) {
    if (!_stage || (_shown.id == option.id && _preview->child_count() > 0)) return;
    _shown = option;
    _preview->clear();
    cos_preview(*_preview, _key(), option.id);
    // The frame around these parts sets their size
    for (Control* part : _preview->children()) part->set_min_size({});
    _name->set_text(tr(option.name));
    _hint->set_text(option.hint.empty() ? "" : tr(option.hint));
    _use->set_text(option.locked ? tr("HOW TO UNLOCK") : _chosen(option) ? tr("CURRENT") : tr("USE"));
    _use->set_disabled(_chosen(option));
}

}

std::unique_ptr<Page> picker_page(Shell& shell) { return std::make_unique<PickerPage>(shell); }
