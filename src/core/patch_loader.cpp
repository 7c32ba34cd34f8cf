#include "core/patch_loader.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "base/log.h"
#include "core/maker.h"
#include "platform/system/crypto.h"
#include "platform/drawing/picture.h"
#include "platform/system/files.h"
#include "platform/system/system.h"

namespace {

// BOOTING counts the starts that aren't yet known to be good
const std::string PCK = "patches/patch.pck", META = "patches/patch.json", BOOTING = "patches/booting";
const std::string NEXT_PCK = PCK + ".next", NEXT_META = META + ".next";   // a pack that waits for the next start

// Replaces the installed pack. If the program ends in the middle of this, the next start finishes it.
bool replace_pack(const std::string& pack) {
    remove_file(BOOTING);
    remove_file(META);   // a pack without a description is never used; this one may still be the old pack
    return rename_file(pack, PCK) && rename_file(NEXT_META, META);
}

void promote() {
    if (!file_exists(NEXT_META)) return;
    if (file_exists(NEXT_PCK)) replace_pack(NEXT_PCK);
    else if (file_exists(PCK) && !file_exists(META)) rename_file(NEXT_META, META);
}

void remove_old_downloads() {   // left by games that were killed; a younger file may belong to another window
    constexpr double HOUR = 3600;
    for (const std::string& name : list_files(PatchPacks::DIR))
        if (const std::string file = fmt("%s/%s", PatchPacks::DIR, name);
            name.starts_with("download.tmp") && file_time(file) < unix_time() - HOUR)
            remove_file(file);
}

}

PatchPacks::PatchPacks() {
    if (!is_installed()) return;
    const Value build = load_json("assets/build_info.json");
    base_commit = build["commit"].text();
    release = build["release"].flag();
    remove_old_downloads();
    promote();
    if (file_exists(PCK) && file_exists(META)) _mount();
}

PatchPacks::~PatchPacks() { mark_ok(); }

void PatchPacks::_mount() {
    const auto stored = parse_json(read_file(META).value_or(""));
    if (!stored || !stored->is_map()) return _drop("unreadable patch.json");
    const Map& about = stored->map();
    if (base_commit.empty() || about["base"].text() != base_commit)
        return _drop(fmt("for base %s, running %s", about["base"].text("?"), base_commit));
    const int64_t starts = whole_number(trim(read_file(BOOTING).value_or(""))).value_or(0);
    if (starts >= CRASH_LIMIT) return _drop(fmt("did not start %d times in a row", starts));
    if (const std::string reason = verify_file(PCK, about); !reason.empty()) return _drop(reason);
    write_file(BOOTING, std::to_string(starts + 1));
    if (!mount_pack(PCK)) return _drop("the engine refused the pack");
    forget_pictures();   // pictures may have been read before the pack was there
    active = true;
    patch_commit = about["commit"].text();
    patch_version = about["version"].text();
    log_info("[patch] %s loaded over base %s", patch_commit, base_commit);
}

void PatchPacks::_drop(const std::string& reason) {
    why_not = reason;
    log_info("[patch] not loaded: %s", reason);
    for (const std::string& file : {PCK, META, BOOTING}) remove_file(file);
}

void PatchPacks::mark_ok() {
    if (active) remove_file(BOOTING);
}

std::string PatchPacks::verify_file(const std::string& path, const Map& about) {
    const std::string digest = sha256_file(path);
    if (digest.empty() || digest != lower(about["sha256"].text())) return "the file does not match its checksum";
    const std::string signature = from_base64(about["sig"].text()), key = maker_value("patch_key");
    if (signature.empty()) return "unsigned";
    if (!is_public_key(key)) return "no patch key in this build";
    const std::string message =
        fmt("%s|%s|%s|%s", maker_value("patch_tag"), about["base"].text(), about["commit"].text(), digest);
    return is_signed(message, signature, key) ? "" : "the signature does not check out";
}

std::string PatchPacks::install(const std::string& downloaded, const Map& about) {
    if (about["base"].text() != base_commit) return "this patch is for another build";
    if (const std::string reason = verify_file(downloaded, about); !reason.empty()) return reason;
    remove_file(NEXT_PCK);   // from an earlier install()
    if (!save_json(NEXT_META, about)) return "could not write the description of the patch";
    if (active && file_exists(PCK))   // the mounted one stays until the next start
        return rename_file(downloaded, NEXT_PCK) ? "" : fmt("could not stage the patch (%d)", file_error());
    return replace_pack(downloaded) ? "" : fmt("could not move the patch into place (%d)", file_error());
}
