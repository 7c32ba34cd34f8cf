// One request on its way: http.cpp keeps it, transfer.cpp does it, in the browser web/transfer.cpp.
#pragma once
#include "platform/system/files.h"
#include "platform/system/http.h"
#include <atomic>
#include <cstdio>

// Shared by the main thread and the worker that does the request. The worker alone touches `answer` until `finished`.
struct Transfer : Owner {
    explicit Transfer(Request request) : request(std::move(request)) {}
    ~Transfer() override {
        if (!part.empty()) remove_file(part);
    }
    using Owner::end_life;

    const Request request;
    std::atomic<bool> cancelled = false, finished = false;
    std::atomic<int64_t> bytes = 0;
    int64_t asked_in = 0;   // the frame in which somebody last waited for it
    Answer answer;
    std::string part;   // file with what has come so far, for `save_as`
    std::FILE* file = nullptr;
    void* curl = nullptr;

    bool goes_into_file(int status) const;   // http.cpp
};
void begin(const std::shared_ptr<Transfer>&);   // sets `finished` at the end
