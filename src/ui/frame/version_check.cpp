#include "ui/frame/version_check.h"
#include "base/utf8.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/connect/site_requests.h"
#include "ui/connect/update_prompt.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"

Map build_info() { return parse_json(read_file("assets/build_info.json").value_or("")).value_or(Value()).map(); }

std::string version_text() {
    const Map info = build_info();
    const std::string date = info["date"].text(), commit = info["commit"].text();
    std::string text = VersionCheck::APP_VERSION;
    if (!date.empty()) text += "  ·  " + date + (commit.empty() ? "" : " " + commit.substr(0, 9));
    return text;
}

VersionCheck::VersionCheck(MainScreen& main) : _main(main) {
    updater.changed.connect(this, [this] {
        _refresh_banner();
        changed.emit();
    });
}

std::vector<int> VersionCheck::ver_tuple(std::string_view text) {
    for (size_t at = 0; at < text.size(); ++at) {
        if (!isdigit(static_cast<unsigned char>(text[at]))) continue;
        size_t end = at;
        while (end < text.size() && (isdigit(static_cast<unsigned char>(text[end])) || text[end] == '.')) ++end;
        std::vector<int> numbers;
        for (const std::string& part : split(text.substr(at, end - at), '.')) {
            const auto number = whole_number(part);
            if (!number || numbers.size() == 3) break;
            numbers.push_back(int(std::min<int64_t>(*number, 1'000'000)));
        }
        if (numbers.size() == 3) return numbers;
        at = end;
    }
    return {};
}
bool VersionCheck::remote_is_newer(std::string_view version, std::string_view date) {
    const auto theirs = ver_tuple(version), ours = ver_tuple(APP_VERSION);
    if (!theirs.empty()) return theirs > ours;
    const std::string built = build_info()["date"].text();
    return !built.empty() && !date.empty() && date > built;
}

// Asks for the newest release. A test build also asks for the newest test build, which is offered unless the release is
// newer.
void VersionCheck::_fetch(Done done) {
    std::vector<std::string> urls{site_url("/version.json")};
    if (const Map info = build_info(); info.size() > 0 && !info["release"].flag())
        urls.insert(urls.begin(), site_url("/updates/dev/version.json"));
    std::erase(urls, "");
    if (is_browser() || urls.empty()) return done({}, is_browser() ? "web" : "no answer");

    _fetchers.clear();   // answers to an earlier question are dropped
    _reason.clear();
    _open = urls.size();
    const auto finish = [this, done](const std::string& failure) {
        if (_reason.empty()) _reason = failure;
        if (--_open > 0) return;
        Map best;
        for (const auto& fetcher : _fetchers) {
            const Map& found = fetcher->document.map();
            const auto version = ver_tuple(found["version"].text()), chosen = ver_tuple(best["version"].text());
            if (best.size() == 0 || (!version.empty() && !chosen.empty() && version > chosen)) best = found;
        }
        done(best, _reason.empty() ? "no answer" : _reason);
    };
    for (size_t i = 0; i < urls.size(); ++i) {
        auto& fetcher = *_fetchers.emplace_back(std::make_unique<FeedFetch>());
        fetcher.timeout = 8;
        fetcher.request_completed.connect(this, [finish, &fetcher](const Answer& answer) {
            const std::string result = http_result_name(answer);
            // An "ok" without a document means that the page is something else
            finish(fetcher.document.map().size() > 0 ? "" : result == "ok" ? "HTTP 200" : result);
        });
    }
    for (size_t i = 0; i < urls.size(); ++i)
        if (_fetchers[i]->request(urls[i], site_headers()) != FeedFetch::started) finish("could not start");
}

bool VersionCheck::_plan(const Map& document) {
    if (!remote_is_newer(document["version"].text(), document["date"].text())
        || updater.plan(document) == Updater::NONE)
        return false;
    available = updater.remote_version.empty() ? tr("new") : updater.remote_version;
    summary = shortened(
        document["changes_brief"].text(document["notes"].text(tr("A newer Zelvarin build is available."))), 300);
    _refresh_banner();
    changed.emit();
    return true;
}
void VersionCheck::check() {
    _fetch([this](const Map& document, const std::string&) {
        if (_plan(document)) _main.update_prompt->offer();
    });
}
void VersionCheck::check_by_hand(Action<std::string> tell) {
    asked_by_hand = true;
    tell(tr("Checking for updates…"));
    _fetch([this, tell](const Map& document, const std::string& reason) {
        if (document.size() == 0) tell(tr("Couldn't reach the update server (%s).", reason));
        else if (_plan(document)) tell(updater.headline());
        else tell(tr("You're up to date  (%s).", version_text()));
    });
}

// ---- The banner ----

Panel& VersionCheck::build_banner(Control& to) {
    auto& banner = to.add<Panel>(Box{.fill = classic_chrome() ? Color{1, 1, 0.88f} : Color{0.13f, 0.11f, 0.02f, 0.96f},
        .edge = Palette->NEON_YELLOW,
        .radius = 10,
        .border = 1,
        .inner = 10});
    auto& row = banner.add<Row>(8);
    auto& text = add_wrapped(row, {}, Ink{.size = is_phone() ? 16.f : 13.f, .color = Palette->TEXT_BRIGHT});
    text.expand();
    auto& action = small_button(row, "Update ↗");
    action.pressed.connect(this, [this] { updater.act(); });
    auto& close = flat_button(row, std::string("✕"), Palette->TEXT_DIM, 16, "Dismiss until the next release");
    close.pressed.connect(this, [this] {
        Settings->dismissed_update_ver = available;
        Settings->save_settings();
        _refresh_banner();
    });
    for (Control* part : {static_cast<Control*>(&text), static_cast<Control*>(&action), static_cast<Control*>(&close)})
        part->place(Align::fill, Align::center);
    _banner = banner;
    _banner_text = text;
    _banner_button = action;
    _refresh_banner();
    return banner;
}
void VersionCheck::_refresh_banner() {
    if (!_banner) return;
    _banner->set_visible(!available.empty() && Settings->dismissed_update_ver != available);
    _banner_text->set_text(tr("▲  New version %s available\n%s", available, summary) + "\n" + updater.headline());
    _banner_button->set_text(updater.action_text());
    _banner_button->set_disabled(updater.busy);
}
