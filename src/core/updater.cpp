#include "core/updater.h"
#include "base/format.h"
#include "base/utf8.h"
#include "core/maker.h"
#include "core/patch_loader.h"
#include "platform/system/files.h"
#include "platform/system/http.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include <filesystem>

namespace {

const std::string TMP = "patches/download.tmp";
constexpr int64_t MB = 1 << 20, LARGEST_PACK = 2048 * MB;

}

std::string Updater::platform_key() {
#if defined(__EMSCRIPTEN__)
    return "";
#elif defined(_WIN32)
    return "windows";
#elif defined(__ANDROID__)
    return "android";
#elif defined(__APPLE__)
    return is_phone() ? "" : "macos";
#else
    return "linux";
#endif
}

bool Updater::can_restart() { return !is_phone() || is_browser(); }

bool Updater::is_itch_install() {   // the itch app leaves a folder beside the game or above it
    if (has_env("ITCHIO_API_KEY")) return true;
    std::filesystem::path folder = std::filesystem::path(program_path()).parent_path();
    for (int levels = 0; levels < 4; ++levels, folder = folder.parent_path())
        if (std::error_code error; std::filesystem::is_directory(folder / ".itch", error)) return true;
    return false;
}

Updater::Plan Updater::plan(const Map& document) {
    const std::string platform = platform_key(), &base = PatchLoader->base_commit;
    const Map entry = document["patches"][platform][base].map();

    remote_version = shortened(trim(plain_text(document["version"].text())), 40);
    full_url = document["platforms"][platform].text(document["url"].text(maker_value("downloads")));
    patch = {};
    why_full.clear();
    plan_kind = FULL;
    if (base.empty()) why_full = tr("This build cannot update itself.");
    else if (document["full"].flag()) why_full = tr("This release needs the full download.");
    else if (entry.size() == 0)
        why_full = PatchLoader->release
                     ? tr("This release needs the full download (no patch is made for your installed build).")
                     : tr("This is a test build, so updates come as a full download.");
    else if (PatchLoader->active && entry["commit"].text() == PatchLoader->patch_commit) plan_kind = NONE;
    else if (entry["url"].text().empty() || entry["sig"].text().empty())
        why_full = tr("This release needs the full download.");
    else {
        plan_kind = PATCH;
        patch = entry;
    }
    if (plan_kind == FULL && itch) {
        full_url = maker_value("itch_page");
        why_full = tr("Update it in the itch app.");
    }
    changed.emit();
    return plan_kind;
}

std::string Updater::size_text() const {
    const int64_t bytes = patch["size"].integer64();
    return bytes >= MB ? tr("%.1f MB", double(bytes) / MB) : tr("%d KB", std::max<int64_t>(1, bytes / 1024));
}

std::string Updater::headline() const {
    if (plan_kind == NONE) return "";
    if (plan_kind == FULL) return tr("%s is out. %s", remote_version, why_full);
    if (installed) return tr("%s is installed. Restart Zelvarin to finish.", remote_version);
    if (busy) return tr("Downloading %s... %d%%", remote_version, int(progress * 100));
    if (!error.empty()) return tr("The update could not be installed: %s", error);
    return tr("Update to %s: %s, installs in place.", remote_version, size_text());
}

std::string Updater::action_text() const {
    if (plan_kind == NONE) return "";
    if (plan_kind == FULL) return itch ? tr("itch.io ↗") : tr("Download ↗");
    if (installed) return can_restart() ? tr("Restart") : tr("Close Zelvarin");
    return busy ? tr("Downloading...") : tr("Update now (%s)", size_text());
}

void Updater::act() {
    if (plan_kind == PATCH) installed ? restart() : download();
    else if (plan_kind == FULL) open_url(full_url);
}

void Updater::download() {
    if (busy || patch.size() == 0) return;
    busy = true;
    installed = false;
    error.clear();
    progress = 0;
    const Request request{
        .url = patch["url"].text(), .timeout_ms = 120'000, .most_bytes = LARGEST_PACK, .save_as = TMP};
    fetch(
        this, request, [this, about = patch](const Answer& answer) { _finish(answer, about); },
        [this](int64_t bytes) {
            const int64_t size = patch["size"].integer64();
            if (size <= 0) return;
            progress = std::clamp(float(double(bytes) / double(size)), 0.f, 1.f);
            _report.ask();
        });
    changed.emit();
}

void Updater::_finish(const Answer& answer, const Map& about) {
    busy = false;
    if (answer.outcome == Answer::not_started) error = tr("the download could not start");
    else if (answer.outcome != Answer::answered) error = tr("the download failed (%s)", int(answer.outcome));
    else if (answer.status != 200) error = tr("the download failed (%s)", fmt("HTTP %d", answer.status));
    else error = tr(PatchLoader->install(TMP, about));
    installed = error.empty();
    if (installed) progress = 1;
    remove_file(TMP);
    changed.emit();
}

void Updater::restart() {
    PatchLoader->mark_ok();   // the new game looks for the mark before this one has ended
    if (can_restart()) restart_program();
    if (shut_down) shut_down();
    else quit();
}
