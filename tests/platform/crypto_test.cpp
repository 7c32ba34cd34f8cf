#include "platform/system/crypto.h"
#include "base/encoding.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

namespace {

constexpr auto KEY = R"(-----BEGIN PUBLIC KEY-----
MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAx2HU3gunSq73FMMHmvF+
6Ra9AJDPdwa+aEs92IRTAMZ7DIzFUezzk6JWfZ5RvRWV5kwvr1uGiZA73etDXw0Q
dltGSB6agXrHNvTrq1yEsEpZNZ2qZxOWg092BKTe0vMlK4tM8SgxC7u4FBjwfUY3
5I6R/73pwokAjmk2rBCIQYY3yCh5LhEuOfHK4/MWZDQVLRXk5I1ln8X9JPt6Z/wY
Av0njaChZZ1u0Tj4cMhajHBlIAYMtJEkUGqMeYrwGmzjomj3vIrIOb07Z+zBKifT
SPER98RPnPZIhkBoRwbBbytUGbepStcGdXAYEFXA6hY3K8xnoOOtZ+luwxaZJOuA
0wIDAQAB
-----END PUBLIC KEY-----
)";
constexpr auto SIGNATURE =
    "rWErEOxrv1OErCltXK/CBJtuR9u3w9hQvE4xqF0nBbFEehn62xps+GB9qGUmUbszI+/EECZPcHhiXdCbrCaYeu9ucBzaSo5UbfGCFWBRGl0x1NScmQmP8d0Wjt2gvvyv9kElH2xlx54jCSdKh6P0HsI2b9U4fzFoijx/i6KLZnpuFmYOWmNVtWTKvYWI2ckaEgbdsW0pZVx6yEdMLP0mFzHN/n9S6e94l5gdGC75duStsdJYQorK0r2S6ihpuLfHsysgE+hxAHmX5QqnTRW1jnBKlLmu7PeQanbf41xJHb8IDgl4eaNfc52pq4zCkde7PfUnHSndndGpQXUShp0S4w==";

TEST(Crypto, Hashes) {
    constexpr auto ABC = "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad";
    const ScratchFolder folder;
    write_file("abc", "abc");
    EXPECT_EQ(sha256("abc"), ABC);
    EXPECT_EQ(sha256_file("abc"), ABC);
    EXPECT_EQ(sha256_file("missing"), "");
    EXPECT_NE(random_bytes(24), random_bytes(24));
}

TEST(Crypto, SignaturesHoldForOneText) {
    const std::string signature = from_base64(SIGNATURE);
    EXPECT_TRUE(is_public_key(KEY));
    EXPECT_TRUE(is_signed("zelvarin|base|commit", signature, KEY));
    EXPECT_FALSE(is_signed("zelvarin|base|commis", signature, KEY));
    EXPECT_FALSE(is_signed("zelvarin|base|commit", signature.substr(1), KEY));
    EXPECT_FALSE(is_signed("zelvarin|base|commit", "", KEY));
    EXPECT_FALSE(is_signed("zelvarin|base|commit", signature, "no key"));
}

TEST(Crypto, OnlyThePhraseOpens) {
    const std::string secret("pass\0word", 9), hidden = encrypt(secret, "phrase");
    EXPECT_NE(hidden, encrypt(secret, "phrase"));
    EXPECT_EQ(hidden.find("pass"), hidden.npos);
    EXPECT_EQ(decrypt(hidden, "phrase"), secret);
    EXPECT_FALSE(decrypt(hidden, "phrasf"));
    EXPECT_FALSE(decrypt("", "phrase"));
    EXPECT_FALSE(decrypt(hidden.substr(0, 40), "phrase"));
    // salt, nonce, text, tag
    for (const size_t place : {size_t(5), size_t(25), hidden.size() - 20, hidden.size() - 1}) {
        std::string changed = hidden;
        changed[place] ^= 1;
        EXPECT_FALSE(decrypt(changed, "phrase")) << "byte: " << place;
    }
    EXPECT_EQ(decrypt(encrypt("", ""), ""), "");
}

}
