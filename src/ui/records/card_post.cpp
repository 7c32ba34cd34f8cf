#include "ui/records/card_post.h"
#include "core/month_log.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/web_files.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"
#include "ui/records/recap_card.h"
#include "ui/records/share_card.h"
#include "ui/shell/shell.h"

CardPost::CardPost(MainScreen& main) : _main(main) {
    main.screens->switched.connect(this, [this] { _offer_month(); });
}
void CardPost::_offer_month() const {
    const std::string month = _main.shell->showing() && !Game->playing ? MonthLog::recap_due() : "";
    if (month.empty()) return;
    Settings->recap_offered = month;
    Settings->save_settings();
    _main.toasts->notice("📅", tr("Your %s on Zelvarin is ready to share", tr(MonthLog::month_name(month))),
        Palette->NEON_YELLOW, "recap", {{"key", month}});
}

void CardPost::post(Button& pressed, const ShareCard& card) {
    _save(pressed, card,
        {"Card not saved", "Card downloaded", "Card saved", "Share your Zelvarin card", "Your card is ready to post:"});
}
void CardPost::post(Button& pressed, const RecapCard& card) {
    _save(pressed, card,
        {"Picture not saved", "Picture downloaded", "Picture saved", "Share your month on Zelvarin",
            "Your picture is ready to post:"});
}

template <class Card> void CardPost::_save(Button& pressed, const Card& card, const Words& words) {
    if (std::exchange(_busy, true)) return;
    pressed.set_disabled(true);
    card.save(this, [this, button = Weak<Button>(pressed), words](const std::string& path) {
        _busy = false;
        if (button) button->set_disabled(false);
        _tell(words, path);
    });
}
void CardPost::_tell(const Words& words, const std::string& path) const {
    const auto tell = [this](const char* title, const std::string& text) {
        _main.popups->show_info_popup("🖼 " + tr(title), text);
    };
    if (path.empty()) return tell(words.failed, tr("The picture could not be written on this device."));
    if (is_browser()) {
        WebFiles::download(read_file(path).value_or(""), path.substr(path.rfind('/') + 1), "image/png");
        remove_file(path);
        return tell(words.downloaded, tr("Your browser saved it with your other downloads."));
    }
    if (!is_phone()) show_in_folder(path);
    const std::string place = CardExport::where_shown(path);
    if (place.empty())
        return tell(words.failed, tr("This device did not let Zelvarin save pictures where you can open them."));
    const bool shared = is_phone() && share(tr(words.share), path);
    tell(words.saved, (shared ? tr("Pick where to post it. A copy is in:") : tr(words.ready)) + "\n" + place);
}
