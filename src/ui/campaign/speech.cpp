#include "ui/campaign/speech.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "game/episode.h"
#include "platform/system/files.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/cast_sheet.h"
#include "ui/campaign/scene_view.h"
#include "ui/campaign/wipe.h"

using namespace CampaignKit;

static constexpr float LETTERS_A_SECOND = 62, BEAT_S = 0.22f;   // beat: after a sentence; half of it after a comma

static void draw_scan_lines(Canvas& c, float alpha) {
    for (float y = 0; y < c.size().y; y += 3) c.fill({0, y, c.size().x, 1}, {0, 0, 0, alpha});
}

Speech::Speech(const std::string& who, Markup line, bool typed) : Row(phone_or(14, 20)) {
    const Color accent = Episode::accent_of(who);
    const float side = phone_or(104, 96);
    auto& speaker = add<Column>(4);
    speaker.place(Align::start, Align::start);
    _face = &speaker.add<Drawing>([this, accent, face = picture_path(who + "_face.png")](Canvas& c) {
        const Vec2 s = c.size();
        c.fill({{}, s}, {0.02f, 0.03f, 0.08f});
        if (file_exists(face))
            c.picture(
                load_soon(face), Rect{3, 3 - (_talk > 0 ? std::abs(std::sin(15 * _talk)) * 4 : 0), s.x - 6, s.y - 6});
        draw_scan_lines(c, 0.16f);
        c.outline(Rect({}, s).grown(-1.5f), accent, 3);
    });
    _face->set_min_size({side, side});
    _face->set_clip(true);
    speaker
        .add<Label>(
            upper(Episode::name_of(who)), Ink{.size = phone_or(15, 13), .color = accent, .font = I18n->title_font(700)})
        .set_align(Align::center);

    auto& bubble = add<Panel>(
        Box{.fill = {0.07f, 0.1f, 0.22f, 0.97f}, .edge = SIGNAL, .radius = 10, .border = 2, .inner = {18, 12, 14, 12}});
    bubble.expand();
    bubble.set_cursor(Cursor::hand);
    bubble.input.connect(this, [this](Event& e) {
        if (e.kind == Event::press) hush();
    });
    auto& tail = bubble.add<Drawing>([](Canvas& c) {   // toward the face
        const Vec2 out[] = {{18, -9}, {2, 3}, {18, 11}};
        c.polygon(out, {0.07f, 0.1f, 0.22f});
        c.line(out, SIGNAL, 2, Edge::smooth);
    });
    tail.set_pointer(Pointer::ignore);
    tail.place(Align::start, Align::start);
    tail.set_shift({-36, phone_or(44, 38)});
    _text = &bubble.add<RichText>(std::move(line), Ink{.size = phone_or(20, 19), .color = Color{1, 1, 1, 0.95f}});
    _text->set_pointer(Pointer::ignore);
    _text->place(Align::fill, Align::center);
    if (!typed) return;

    const std::string plain = _text->text();
    for (size_t at = 0; at < plain.size();) {
        const std::string letter = utf8_first(std::string_view(plain).substr(at), 1);
        _letters.push_back(letter);
        at += letter.size();
    }
    _text->show_characters(0);
    Audio->play_sfx("ep_radio");
    _typing = each_frame(this, [this](float seconds) { _type(std::min(seconds, ANIM_STEP)); });
}

void Speech::hush() {
    _typing.stop();
    _talk = 0;
    _text->show_characters(-1);
    _face->redraw();
}
void Speech::_type(float seconds) {
    _talk += seconds;
    _shown += seconds * LETTERS_A_SECOND;
    _face->redraw();
    const size_t now = size_t(std::max(0.f, _shown));
    if (now >= _letters.size()) return hush();
    if (now <= _typed) return;   // after a pause the count is lower than what can be read already
    _typed = now;
    _text->show_characters(int(now));
    const std::string& letter = _letters[now - 1];
    const std::string_view pauses = letter;
    if (pauses.find_first_of(".!?") == 0 && _letters[now] == " ") _shown -= BEAT_S * LETTERS_A_SECOND;
    else if (pauses.find_first_of(",;:") == 0) _shown -= BEAT_S / 2 * LETTERS_A_SECOND;
    if (_frames++ % 3 == 0 && letter != " ") Audio->play_sfx("ep_type");
}

// ---- The enemy ----

static const CastSheet& sheet_of(const std::string& id) {
    static std::map<std::string, CastSheet> known;
    return known.try_emplace(id, id).first->second;
}
Mugshot::Mugshot(const std::string& id, float side) : _sheet(sheet_of(id)) {
    set_min_size({side, side});
    set_clip(true);
    place(Align::start, Align::start);
    each_frame(this, [this](float seconds) {
        _age += seconds;
        redraw();
    });
}
void Mugshot::draw(Canvas& c) {
    const Vec2 s = size();
    c.fill({{}, s}, {0.02f, 0.02f, 0.05f});
    if (_sheet) {
        const float part = 0.62f * _sheet.height, k = s.x / part, left = _sheet.centre_x - part / 2,
                    top = _sheet.feet_y - 1.02f * _sheet.height;
        mirrored_picture(c, _sheet.cell_at(Pose::idle, _age),
            {(left + part - _sheet.cell.x) * k, -top * k, _sheet.cell.x * k, _sheet.cell.y * k});
    }
    draw_scan_lines(c, 0.22f);
    c.outline(Rect({}, s).grown(-1), {1, 0.3f, 0.38f}, 2);
    c.fill({0, 0, 0.42f * s.x, 16}, {1, 0.3f, 0.38f});
    c.text({6, 12.5f}, "VEIL", {.size = 12, .color = Color{1, 1, 1}, .font = I18n->title_font(700)});
}
