// The entry of libFuzzer: new inputs grow from those that reached new code. Built with clang and FUZZ=ON.
#include "base/frame.h"
#include "base/frame_loop.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "support/net_fuzz.h"
#include "support/scratch_folder.h"
#include <cstdint>
#include <cstdio>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    static const ScratchFolder folder;
    static const FakeTime time;
    if (!Settings) {
        Settings.start();
        Cosmetics.start();
    }
    const std::string_view input(reinterpret_cast<const char*>(bytes), size);
    for (const auto fuzz : {fuzz_client, fuzz_host})
        if (const std::string wrong = fuzz(input); !wrong.empty()) {
            std::puts(wrong.c_str());
            __builtin_trap();
        }
    return 0;
}
