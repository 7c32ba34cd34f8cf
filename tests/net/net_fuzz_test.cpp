#include "support/net_fixture.h"
#include "support/net_fuzz.h"

// A fixed number of inputs from a fixed seed. Long runs: the program net_fuzz.
TEST_F(NetTest, NoLineDisturbsTheClient) {
    Random random(20);
    for (int i = 0; i < 30'000; ++i) {
        const std::string input = random_input(random);
        ASSERT_EQ(fuzz_client(input), "") << "input " << i << ":\n" << input;
    }
}
TEST_F(NetTest, NoLineDisturbsTheHost) {
    Random random(21);
    for (int i = 0; i < 30'000; ++i) {
        const std::string input = random_input(random);
        ASSERT_EQ(fuzz_host(input), "") << "input " << i << ":\n" << input;
    }
}
