#include "base/frame_loop.h"
#include "platform/system/http.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include "support/web_server.h"
#include <gtest/gtest.h>
#include <thread>

using namespace std::chrono_literals;

namespace {

struct HttpTest : testing::Test, FakeTime, Owner {
    ScratchFolder folder;
    WebServer server;
    std::vector<Answer> answers;

    Wait ask(Request request) {
        return fetch(this, std::move(request), [this](const Answer& answer) { answers.push_back(answer); });
    }
    Answer get(Request request) {
        answers.clear();
        ask(std::move(request));
        EXPECT_TRUE(answers.empty());   // never inside the call
        wait_for_answer();
        EXPECT_EQ(answers.size(), 1u);
        return answers.empty() ? Answer() : answers[0];
    }
    void wait_for_answer() {   // the threads of an earlier test may do the work, beside the frames
        for (int i = 0; answers.empty() && i < 10'000; ++i) frame(), std::this_thread::sleep_for(1ms);
        for (int i = 0; i < 5; ++i) frame();
    }
};

TEST_F(HttpTest, OutcomesTellWhatWentWrong) {
    server.answer("/good", {.body = "{}", .headers = {"X-Kind: test"}});
    server.answer("/busy", {.status = 502, .body = "<html>"});
    server.answer("/nonsense", {.how = WebServer::Reply::nonsense});
    server.answer("/nothing", {.how = WebServer::Reply::nothing});
    server.answer("/cut", {.body = "12345", .how = WebServer::Reply::cut});
    server.answer("/moved", {.status = 302, .headers = {"Location: /good"}});
    server.answer("/file", {.status = 302, .headers = {"Location: file:///etc/passwd"}});
    server.answer("/round", {.status = 302, .headers = {"Location: /round"}});
    struct {
        std::string url;
        Answer::Outcome outcome;
        int status;
    } cases[] = {
        {server.url("/good"), Answer::answered, 200},
        {server.url("/busy"), Answer::answered, 502},
        {server.url("/missing"), Answer::answered, 404},
        {server.url("/moved"), Answer::answered, 200},
        {server.url("/nothing"), Answer::timed_out, 0},
        {server.url("/cut"), Answer::broken, 200},
        {"http://127.0.0.1:1/", Answer::no_connection, 0},
        {"https://127.0.0.1:" + std::to_string(server.port()), Answer::no_tls, 0},
        {"file:///etc/passwd", Answer::not_started, 0},
        {"", Answer::not_started, 0},
        {"http://", Answer::not_started, 0},
        {server.url("/x\r\nInjected: yes"), Answer::not_started, 0},
    };
    for (const auto& [url, outcome, status] : cases) {
        const Answer answer = get({.url = url, .timeout_ms = outcome == Answer::timed_out ? 300 : 10000});
        EXPECT_EQ(answer.outcome, outcome) << url;
        EXPECT_EQ(answer.status, status) << url;
    }
    for (const char* path : {"/nonsense", "/file", "/round"})
        EXPECT_NE(get({.url = server.url(path)}).outcome, Answer::answered) << path;
    EXPECT_EQ(get({.url = server.url("/good")}).body, "{}");
    EXPECT_EQ(get({.url = server.url("/moved")}).headers, get({.url = server.url("/good")}).headers);
}

TEST_F(HttpTest, SendsHeadersAndText) {
    get({.url = server.url("/submit?day=3"), .headers = {"X-Player: vex"}, .post = "score=7"});
    const auto requests = server.take_requests();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].method, "POST");
    EXPECT_EQ(requests[0].query, "day=3");
    EXPECT_EQ(requests[0].body, "score=7");
    EXPECT_NE(
        std::find(requests[0].headers.begin(), requests[0].headers.end(), "X-Player: vex"), requests[0].headers.end());
}

TEST_F(HttpTest, FilesComeWholeOrNotAtAll) {
    const std::string pack(3 << 20, 'p');
    server.answer("/pack", {.body = pack});
    server.answer("/cut", {.body = pack, .how = WebServer::Reply::cut});
    write_file("patches/download.tmp", "old");
    for (const char* path : {"/cut", "/missing"}) {
        get({.url = server.url(path), .save_as = "patches/download.tmp"});
        EXPECT_EQ(read_file("patches/download.tmp"), "old") << path;
    }
    EXPECT_EQ(get({.url = server.url("/pack"), .most_bytes = 1000, .save_as = "patches/download.tmp"}).outcome,
        Answer::failed);
    const Answer answer = get({.url = server.url("/pack"), .save_as = "patches/download.tmp"});
    EXPECT_TRUE(answer.body.empty());
    EXPECT_TRUE(read_file("patches/download.tmp") == pack);
    answers.clear();
    EXPECT_EQ(list_files("patches"), std::vector<std::string>{"download.tmp"});
}

// Fault: on a slow line no update came in time, however often the player tried.
TEST_F(HttpTest, OnlyFilesThatStandStillAreGivenUp) {
    server.answer("/slow", {.body = std::string(40'000, 'p'), .how = WebServer::Reply::slow});
    server.answer("/nothing", {.how = WebServer::Reply::nothing});
    EXPECT_EQ(get({.url = server.url("/slow"), .timeout_ms = 1000, .save_as = "pack"}).outcome, Answer::answered);
    EXPECT_EQ(get({.url = server.url("/nothing"), .timeout_ms = 1000, .save_as = "pack"}).outcome, Answer::timed_out);
}

// Fault: an answer came after the player had cancelled, or to somebody who had gone.
TEST_F(HttpTest, CancelledRequestsStaySilent) {
    server.answer("/good", {.body = "{}"});
    Wait stopped = ask({.url = server.url("/good")});
    stopped.stop();
    Wait replaced = ask({.url = server.url("/good")});
    replaced = ask({.url = server.url("/good")});
    {
        Owner gone;
        fetch(&gone, {.url = server.url("/good")}, [](const Answer&) { FAIL(); });
    }
    wait_for_answer();
    EXPECT_EQ(answers.size(), 1u);
    EXPECT_FALSE(replaced.running());
}

TEST(HttpInTheGame, FramesGoOnMeanwhile) {
    WebServer server;
    server.answer("/slow", {.how = WebServer::Reply::nothing});
    server.answer("/good", {.body = "{}"});
    Owner owner;
    int outcome = -1, frames = 0;
    Wait slow = fetch(&owner, {.url = server.url("/slow"), .timeout_ms = 60000}, [](const Answer&) { FAIL(); });
    fetch(&owner, {.url = server.url("/good")}, [&](const Answer& answer) { outcome = answer.outcome; });
    for (; frames < 5000 && outcome < 0; ++frames) {
        run_frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(outcome, Answer::answered) << "though the first request never ends";
    slow.stop();   // its worker gives up on its own
    for (int i = 0; i < 5; ++i) run_frame();
}

}
