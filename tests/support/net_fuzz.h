// Throws lines at the client and at the built-in host, without sockets, and checks what must always hold.
// An input is text: one line a message; a line that begins with "%" goes out as raw bytes, without a frame.
#pragma once
#include "base/frame_loop.h"
#include "base/random.h"
#include "base/service.h"
#include <functional>
#include <string>
#include <string_view>

std::string random_input(Random&);   // known keywords, plausible and absurd arguments

// Each gives what went wrong, or an empty text. FakeTime, Settings and Cosmetics must be there.
std::string fuzz_client(std::string_view input);
std::string fuzz_host(std::string_view input);
