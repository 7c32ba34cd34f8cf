#include "ui/records/news_feed.h"
#include "base/clock.h"
#include "base/format.h"
#include "base/jobs.h"
#include "base/utf8.h"
#include "core/maker.h"
#include "ui/connect/site_requests.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/records/days.h"
#include "ui/records/feed_cache.h"
#include "ui/records/records.h"

// ---- Dates, always in English

static constexpr std::string_view MONTHS = "JanFebMarAprMayJunJulAugSepOctNovDec";

// In Unix seconds
static double midnight(int64_t year, int64_t month, int64_t day) { return 86400. * day_number(year, month, day); }
double NewsFeed::date_unix(std::string_view date) {   // "Nov 18, 2026", "November 18, 2026", "Nov. 18, 2026"
    const std::string text = trim(date);
    const size_t gap = text.find(' '), comma = text.find(", ");
    if (gap == text.npos || gap < 3 || comma == text.npos || comma < gap) return 0;
    std::string_view word(text.data(), gap);
    if (word.ends_with('.')) word.remove_suffix(1);
    if (word.size() < 3 || !std::all_of(word.begin() + 3, word.end(), [](char c) { return c >= 'a' && c <= 'z'; }))
        return 0;
    const std::string_view day_word(text.data() + gap + 1, comma - gap - 1),
        year_word(text.data() + comma + 2, text.size() - comma - 2);
    const auto day = whole_number(day_word), year = whole_number(year_word);
    const std::string month = upper(word.substr(0, 1)) + lower(word.substr(1, 2));
    const size_t at = MONTHS.find(month);
    if (at == MONTHS.npos || at % 3 != 0 || !day || *day < 1 || *day > 31 || day_word.size() > 2 || !year
        || *year < 1000 || year_word.size() != 4)
        return 0;
    return midnight(*year, int64_t(at / 3) + 1, *day);
}
std::string NewsFeed::date_text(double unix_time) {
    const Date date = utc_date(unix_time);
    return fmt("%s %d, %d", MONTHS.substr(size_t(date.month - 1) * 3, 3), date.day, date.year);
}

// ---- The notes of this release

static std::string without_tags(std::string_view markup) {
    std::string text;
    bool tag = false;
    for (const char c : markup) {
        if (c == '[' || c == ']') tag = c == '[';
        else if (!tag) text += c;
    }
    return text;
}
static std::string first_words(std::string_view notes) {   // the beginning of the first paragraph below the heading
    std::vector<std::string> paragraphs(1);
    for (const std::string& line : split(without_tags(notes), '\n')) {
        if (!trim(line).empty()) paragraphs.back() += (paragraphs.back().empty() ? "" : ": ") + trim(line);
        else if (!paragraphs.back().empty()) paragraphs.emplace_back();
    }
    return shortened(trim(paragraphs[paragraphs.size() > 1 && !paragraphs[1].empty() ? 1 : 0]), 140);
}
static double release_day() {   // WHATS_NEW_ID: "2026-11-18-v2.13.0"
    const auto part = [](size_t from, size_t length) {
        return whole_number(WHATS_NEW_ID.substr(from, length)).value_or(0);
    };
    return WHATS_NEW_ID.size() < 10 ? 0 : midnight(part(0, 4), part(5, 2), part(8, 2));
}
static std::string release_title() {
    const size_t version = WHATS_NEW_ID.find("-v");
    return version == WHATS_NEW_ID.npos ? tr("What's new") : tr("What's new in %s", WHATS_NEW_ID.substr(version + 1));
}
static News release_notes() {
    return {.title = release_title(),
        .text = look_up(first_words(WHATS_NEW_BODY)),
        .date = NewsFeed::date_text(release_day()),
        .url = site_url("/changelog.html"),
        .release = true};
}

// ---- The feed

std::vector<News> NewsFeed::read(const Value& rows, double now) {
    std::vector<News> told, shown;
    for (const Value& row : rows.list()) {
        const auto text = [&row](std::string_view key) { return trim(plain_text(row[key].text())); };
        if (News item{text("title"), text("blurb"), text("date"), text("url"), text("image")};
            !item.title.empty() && told.size() < NEWS_MAX)
            told.push_back(std::move(item));
    }
    if (std::all_of(told.begin(), told.end(), [](const News& item) { return date_unix(item.date) < release_day(); }))
        shown.push_back(release_notes());
    for (News& item : told) {
        const double date = date_unix(item.date);
        const bool stale = date > 0 && now - date > NEWS_STALE_DAYS * 86400.;
        if ((!stale || shown.empty()) && shown.size() < NEWS_MAX) shown.push_back(std::move(item));
    }
    return shown;
}

NewsFeed::NewsFeed(MainScreen& main) : _main(main) {
    _all = read(cached_feed("news"), unix_time());
    _fetch.request_completed.connect(this, &NewsFeed::_on_answer);
    main.screens->rebuilt.connect(this, [this] {   // the language may have changed
        for (News& item : _all)
            if (item.release) item = release_notes();
    });
    _ask();
}
void NewsFeed::_ask() {
    if (const std::string page = site_url("/news.json"); !page.empty()) _fetch.request(page, site_headers());
}
void NewsFeed::_on_answer() {
    const Value& told = _fetch.document;
    const Value rows = told.is_list() ? told : told["news"];
    const auto usable = [](const Value& row) { return !trim(plain_text(row["title"].text())).empty(); };
    if (std::none_of(rows.list().begin(), rows.list().end(), usable)) {   // the news that are known stay
        _load_pictures();
        if (_tries < std::size(NEWS_RETRY_S))
            _again = after_ms(this, NEWS_RETRY_S[_tries++] * 1000, [this] { _ask(); });
        return;
    }
    _tries = 0;
    cache_feed("news", rows);
    _all = read(rows, unix_time());
    _load_pictures();
    _main.records->changed.emit();
}
void NewsFeed::_load_pictures(size_t from) {
    constexpr int TIMEOUT_MS = 20000, MOST_BYTES = 4 << 20;
    while (from < _all.size() && (_all[from].picture || _all[from].image.empty())) ++from;
    if (from == _all.size()) return;
    const std::string image = _all[from].image,
                      url = image.starts_with("http") ? image : site_url((image.starts_with('/') ? "" : "/") + image);
    const auto go_on = [this, from] { _load_pictures(from + 1); };
    _loading = fetch(this, {.url = url, .headers = site_headers(), .timeout_ms = TIMEOUT_MS, .most_bytes = MOST_BYTES},
        [this, image, go_on](const Answer& answer) {
            if (answer.outcome != Answer::answered || answer.status != 200) return go_on();
            _loading = run_job(
                this, [body = answer.body] { return decode_pixels(body); },
                [this, image, go_on](const Pixels& pixels) {
                    for (News& item : _all)
                        if (pixels && item.image == image) item.picture = Picture(pixels);
                    if (pixels) _main.records->changed.emit();
                    go_on();
                });
        });
}
