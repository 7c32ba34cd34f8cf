// Web fetches, patch packs and updates, against a server of our own and a key made for the test.
#include "base/encoding.h"
#include "base/format.h"
#include "base/frame_internal.h"
#include "base/frame_loop.h"
#include "core/feed_fetch.h"
#include "core/maker.h"
#include "core/patch_loader.h"
#include "core/settings.h"
#include "core/update_offer.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include "support/web_server.h"
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

class FeedTest : public testing::Test, public FakeTime, public Owner {
protected:
    FeedTest() {
        set_maker_values({{"site", site.url("")}, {"mirror", mirror.url("")}});
        feed.timeout = 2;
        feed.request_completed.connect(this, [this](const Answer& answer) { answers.push_back(answer); });
    }
    ~FeedTest() override {
        set_maker_values({});
        held_time.us += 1'000'000'000;   // the next test starts with both addresses up
    }
    std::string ask(const std::string& path) {   // the body of the answer, "mirror" or "site" first
        answers.clear();
        EXPECT_EQ(feed.request(site_url(path)), FeedFetch::started);
        wait();
        const std::string first = mirror.take_requests().empty() ? "site " : "mirror ";
        site.take_requests();
        return answers.size() == 1 ? first + answers[0].body : fmt("%d answers", answers.size());
    }
    void wait() {
        for (int tries = 0; tries < 500 && feed.is_busy(); ++tries) frame();
    }
    WebServer site, mirror;
    FeedFetch feed;
    std::vector<Answer> answers;
};

TEST_F(FeedTest, MirrorFirstUntilItFails) {
    site.answer("/news.json", {.body = "[1]"});
    mirror.answer("/feed/news.json", {.body = "[2]"});
    EXPECT_EQ(ask("/news.json"), "mirror [2]");
    mirror.answer("/feed/news.json", {.body = "<html>"});
    EXPECT_EQ(ask("/news.json"), "mirror [1]");
    EXPECT_EQ(ask("/news.json"), "site [1]");
    held_time.us += 301'000'000;
    mirror.answer("/feed/news.json", {.body = "[3]"});
    EXPECT_EQ(ask("/news.json"), "mirror [3]");
}

TEST_F(FeedTest, LastFailureIsTheAnswer) {
    site.answer("/version.json", {.status = 503, .body = R"({"error":"busy"})"});
    EXPECT_EQ(ask("/version.json"), R"(mirror {"error":"busy"})");
    EXPECT_TRUE(feed.document.is_null());
    EXPECT_EQ(answers[0].status, 503);
    site.answer("/other.json", {.body = "\"text\""});
    EXPECT_EQ(ask("/other.json"), "site \"text\"");   // no mirror has it
    EXPECT_EQ(feed.request(""), FeedFetch::cannot_connect);
}

// Fault: eight million bytes of empty lists stopped the game for a second.
TEST_F(FeedTest, HugeAnswersAreRefused) {
    std::string lists = "[[]";
    for (int i = 0; i < 400'000; ++i) lists += ",[]";
    site.answer("/news.json", {.body = "{\"news\": 1}"});
    mirror.answer("/feed/news.json", {.body = lists + "]"});
    EXPECT_EQ(ask("/news.json"), "mirror {\"news\": 1}");
    EXPECT_EQ(feed.document["news"].integer(), 1);
}

TEST_F(FeedTest, OneRequestAtATime) {
    site.answer("/a", {.body = "[1]"});
    site.answer("/b", {.body = "[2]"});
    feed.request(site_url("/a"));
    EXPECT_EQ(feed.request(site_url("/b")), FeedFetch::busy);
    wait();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].body, "[1]");
}

class PatchTest : public testing::Test, public FakeTime {
protected:
    PatchTest() {
        ::setenv("ZELVARIN_INSTALLED", "1", 1);
        ::setenv("ZELVARIN_ASSETS", (folder.path + "/game").c_str(), 1);
        write_file(folder.path + "/game/assets/build_info.json", R"({"commit": "old", "release": true})");
        write_file(folder.path + "/game/assets/note.txt", "installed");
        find_assets();
        set_maker_values({{"patch_tag", "tag"}, {"patch_key", _public_key()}});
        pack = make_pack({{"assets/note.txt", "patched"}});
        start();
    }
    ~PatchTest() override {
        PatchLoader.stop();
        EVP_PKEY_free(_key);
        set_maker_values({});
        ::unsetenv("ZELVARIN_INSTALLED");
        ::unsetenv("ZELVARIN_ASSETS");
        find_assets();
    }
    void start() {
        PatchLoader.stop();
        find_assets();
        PatchLoader.start();
    }
    void crash() {   // leaves behind what a proper end of the program would have removed
        const auto booting = read_file("patches/booting");
        PatchLoader.stop();
        if (booting) write_file("patches/booting", *booting);
        find_assets();
        PatchLoader.start();
    }
    Map about(const std::string& bytes, const std::string& commit = "new", const std::string& base = "old") {
        return {{"base", base}, {"commit", commit}, {"version", "1.2.3"}, {"sha256", upper(sha256(bytes))},
            {"sig", to_base64(_sign("tag|" + base + "|" + commit + "|" + sha256(bytes)))}};
    }
    std::string install(const Map& about) {
        write_file("patches/download.tmp", pack);
        return PatchLoader->install("patches/download.tmp", about);
    }
    ScratchFolder folder;
    std::string pack;

private:
    std::string _public_key() {
        BIO* memory = BIO_new(BIO_s_mem());
        PEM_write_bio_PUBKEY(memory, _key);
        char* text = nullptr;
        const long size = BIO_get_mem_data(memory, &text);
        const std::string pem(text, size_t(size));
        BIO_free(memory);
        return pem;
    }
    std::string _sign(const std::string& text) {
        EVP_MD_CTX* context = EVP_MD_CTX_new();
        EVP_DigestSignInit(context, nullptr, EVP_sha256(), nullptr, _key);
        std::string signature(512, 0);
        size_t size = signature.size();
        EVP_DigestSign(context, reinterpret_cast<uint8_t*>(signature.data()), &size,
            reinterpret_cast<const uint8_t*>(text.data()), text.size());
        EVP_MD_CTX_free(context);
        return signature.substr(0, size);
    }
    EVP_PKEY* _key = EVP_RSA_gen(2048);
};

TEST_F(PatchTest, ReplacesFilesAtTheNextStart) {
    EXPECT_EQ(install(about(pack)), "");
    EXPECT_EQ(read_file("assets/note.txt"), "installed");
    start();
    EXPECT_TRUE(PatchLoader->active) << PatchLoader->why_not;
    EXPECT_EQ(PatchLoader->patch_commit, "new");
    EXPECT_EQ(read_file("assets/note.txt"), "patched");

    pack = make_pack({{"assets/note.txt", "patched twice"}});   // staged beside the mounted one
    EXPECT_EQ(install(about(pack, "newer")), "");
    EXPECT_EQ(read_file("assets/note.txt"), "patched");
    start();
    EXPECT_EQ(read_file("assets/note.txt"), "patched twice");
}

TEST_F(PatchTest, RefusesWhatIsNotSignedForThisBuild) {
    const Map good = about(pack);
    Map other = good;
    other.set("commit", "else");
    EXPECT_EQ(install(other), "the signature does not check out");
    other = good;
    other.set("sig", "");
    EXPECT_EQ(install(other), "unsigned");
    EXPECT_EQ(install(about(pack, "new", "foreign")), "this patch is for another build");
    pack.back() ^= 1;
    EXPECT_EQ(install(good), "the file does not match its checksum");
    EXPECT_EQ(install({{"base", "old"}}), "the file does not match its checksum");
    EXPECT_EQ(PatchPacks::verify_file("patches/missing", {{"base", "old"}}), "the file does not match its checksum");
    pack.back() ^= 1;
    set_maker_values({});
    EXPECT_EQ(install(good), "no patch key in this build");
    EXPECT_FALSE(file_exists("patches/patch.pck"));
}

TEST_F(PatchTest, DroppedAfterTwoStartsThatFailed) {
    install(about(pack));
    crash();
    crash();
    EXPECT_TRUE(PatchLoader->active);
    crash();
    EXPECT_EQ(PatchLoader->why_not, "did not start 2 times in a row");
    EXPECT_FALSE(file_exists("patches/patch.pck"));
    EXPECT_EQ(read_file("assets/note.txt"), "installed");
}

// Fault: short, orderly runs counted as crashes, and three of them dropped a good pack.
TEST_F(PatchTest, OrderlyEndIsAGoodStart) {
    install(about(pack));
    for (int runs = 0; runs < 4; ++runs) start();
    EXPECT_TRUE(PatchLoader->active) << PatchLoader->why_not;
}

// Fault: a game that was killed between the two renames had lost the pack, and the announced update with it.
TEST_F(PatchTest, KilledWhileReplacingThePack) {
    install(about(pack));
    start();
    const std::string first = pack;
    pack = make_pack({{"assets/note.txt", "patched twice"}});
    for (int done = 0; done < 3; ++done) {   // steps of the start that was killed: description removed, pack moved
        write_file("patches/patch.pck", done < 2 ? first : pack);
        if (done < 2) write_file("patches/patch.pck.next", pack);
        save_json("patches/patch.json.next", about(pack, "newer"));
        if (done == 0) save_json("patches/patch.json", about(first));
        else remove_file("patches/patch.json");
        start();
        EXPECT_EQ(read_file("assets/note.txt"), "patched twice") << done << PatchLoader->why_not;
        EXPECT_EQ(PatchLoader->patch_commit, "newer");
        EXPECT_FALSE(file_exists("patches/patch.json.next"));
    }
}

TEST_F(PatchTest, DamagedOrForeignPacksAreDropped) {
    install(about(pack));
    write_file("patches/patch.json", "{");
    start();
    EXPECT_EQ(PatchLoader->why_not, "unreadable patch.json");
    install(about(pack));
    write_file(folder.path + "/game/assets/build_info.json", R"({"commit": "third"})");
    start();
    EXPECT_EQ(PatchLoader->why_not, "for base old, running third");
    write_file("patches/patch.pck.next", pack);      // without its description
    write_file("patches/download.tmp.part", pack);   // of a game that was killed long ago
    std::filesystem::last_write_time(folder.path + "/patches/download.tmp.part",
        std::filesystem::file_time_type::clock::now() - std::chrono::years(20));
    start();
    EXPECT_FALSE(file_exists("patches/download.tmp.part"));
    EXPECT_FALSE(file_exists("patches/patch.pck"));
}

class UpdaterTest : public PatchTest {
protected:
    Map document(const Map& entry, const Map& more = {}) {
        Map result{{"version", "2.0"}, {"url", "https://box/full"}, {"patches", Map{{"linux", Map{{"old", entry}}}}}};
        for (const auto& [key, value] : more) result.set(key, value);
        return result;
    }
    std::string download(const Map& entry) {
        updater.plan(document(entry));
        updater.act();
        for (int tries = 0; tries < 500 && updater.busy; ++tries) frame();
        return updater.error;
    }
    Updater updater;
};

TEST_F(UpdaterTest, Plans) {
    const Map entry{{"url", "https://box/pack"}, {"sig", "x"}, {"commit", "new"}, {"size", 5400000}};
    const struct {
        Map document;
        Updater::Plan plan;
        const char* headline;
    } cases[] = {
        {document(entry), Updater::PATCH, "Update to 2.0: 5.1 MB, installs in place."},
        {document(entry, {{"full", true}}), Updater::FULL, "2.0 is out. This release needs the full download."},
        {document({{"url", "https://box/pack"}}), Updater::FULL, "2.0 is out. This release needs the full download."},
        {document({}), Updater::FULL,
            "2.0 is out. This release needs the full download (no patch is made for your installed build)."},
        {document(entry, {{"patches", 5}}), Updater::FULL,
            "2.0 is out. This release needs the full download (no patch is made for your installed build)."},
    };
    for (const auto& [document, plan, headline] : cases) {
        EXPECT_EQ(updater.plan(document), plan) << headline;
        EXPECT_EQ(updater.headline(), headline);
        EXPECT_EQ(updater.full_url, "https://box/full");
    }
    updater.plan(document(entry, {{"version", std::string(100'000, '9')}}));
    EXPECT_EQ(updater.remote_version, std::string(40, '9') + "…") << "fault: the offer had no end";
    updater.itch = true;
    updater.plan(document({}));
    EXPECT_EQ(updater.why_full, "Update it in the itch app.");
    PatchLoader->base_commit.clear();
    updater.itch = false;
    updater.plan(document(entry));
    EXPECT_EQ(updater.why_full, "This build cannot update itself.");
    const struct {
        int bytes;
        const char* text;
    } sizes[] = {{0, "1 KB"}, {1048575, "1023 KB"}, {1048576, "1.0 MB"}};
    for (auto [bytes, text] : sizes) {
        updater.patch = {{"size", bytes}};
        EXPECT_EQ(updater.size_text(), text);
    }
}

TEST_F(UpdaterTest, DownloadsAndInstalls) {
    WebServer server;
    Map entry = about(pack);
    entry.set("url", server.url("/pack"));
    entry.set("size", pack.size());
    EXPECT_EQ(download(entry), "the download failed (HTTP 404)");
    EXPECT_FALSE(updater.installed);
    server.answer("/pack", {.body = "something else"});
    EXPECT_EQ(download(entry), "the file does not match its checksum");
    server.answer("/pack", {.body = pack});
    EXPECT_EQ(download(entry), "");
    EXPECT_TRUE(updater.installed);
    EXPECT_EQ(updater.action_text(), "Restart");
    EXPECT_FALSE(file_exists("patches/download.tmp"));
    start();
    EXPECT_EQ(read_file("assets/note.txt"), "patched");
    EXPECT_EQ(updater.plan(document(entry)), Updater::NONE);   // it runs already
}

class OfferTest : public UpdaterTest {
protected:
    OfferTest() {
        Settings.start();
        offer.player_is_busy = [this] { return playing; };
        offer.show.connect(&offer, [this] { ++shown; });
    }
    ~OfferTest() override { Settings.stop(); }
    Map entry{{"url", "https://box/pack"}, {"sig", "x"}, {"commit", "new"}, {"size", 5400000}};
    UpdateOffer offer{updater};
    bool playing = false;
    int shown = 0;
};

TEST_F(OfferTest, WaitsForTheEndOfTheGameAndComesOnce) {
    offer.offer();
    EXPECT_EQ(shown, 0);   // there is nothing to offer
    playing = true;
    updater.plan(document(entry));
    offer.offer();
    advance_ms(5000);
    EXPECT_EQ(shown, 0);
    playing = false;
    advance_ms(2100);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(offer.message(),
        "Zelvarin 2.0 is ready to install.\n\nIt is a 5.1 MB update: it installs in place and keeps your settings, progress and unlocks.");
    offer.close(false);
    offer.offer();
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(Settings->dismissed_update_ver, "");
    offer.close(true);
    EXPECT_EQ(Settings->dismissed_update_ver, "2.0");
}

TEST_F(OfferTest, TellsWhenItIsInstalled) {
    updater.plan(document(entry));
    offer.offer();
    updater.busy = true;
    EXPECT_EQ(offer.step(), UpdateOffer::Step::busy);
    EXPECT_EQ(offer.action_text(), "");
    offer.close(true);   // the download goes on, so nothing is put off
    EXPECT_EQ(Settings->dismissed_update_ver, "");
    updater.busy = false;
    updater.installed = true;
    updater.changed.emit();
    advance_ms(2100);
    EXPECT_EQ(shown, 2);
    EXPECT_EQ(offer.action_text(), "Restart now");
    offer.close(true);
    updater.changed.emit();
    advance_ms(2100);
    EXPECT_EQ(shown, 2);
}
