// net_fuzz SECONDS [SEED]   random lines for the client and the built-in host; built with SANITIZE=ON it finds the most
#include "base/frame.h"
#include "base/frame_loop.h"
#include "base/text.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "support/net_fuzz.h"
#include "support/scratch_folder.h"
#include <chrono>
#include <cstdio>

int main(int count, char** words) {
    const int64_t seconds = count > 1 ? whole_number(words[1]).value_or(10) : 10;
    const uint64_t seed = count > 2 ? uint64_t(whole_number(words[2]).value_or(0)) : Random().next();
    std::printf("seed %llu\n", static_cast<unsigned long long>(seed));
    std::fflush(stdout);
    const ScratchFolder folder;
    const FakeTime time;
    Settings.start();
    Cosmetics.start();
    Random random(seed);
    int64_t inputs = 0;
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        std::chrono::steady_clock::now() < end; ++inputs) {
        const std::string input = random_input(random);
        for (const auto fuzz : {fuzz_client, fuzz_host})
            if (const std::string wrong = fuzz(input); !wrong.empty()) {
                std::printf("input %lld: %s\n%s\n", static_cast<long long>(inputs), wrong.c_str(), input.c_str());
                return 1;
            }
    }
    std::printf("%lld inputs, nothing wrong\n", static_cast<long long>(inputs));
    Cosmetics.stop();
    Settings.stop();
}
