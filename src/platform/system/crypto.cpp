#include "platform/system/crypto.h"
#include "base/encoding.h"
#include "platform/system/files.h"
#include <climits>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <openssl/bio.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>

namespace {

struct Free {
    void operator()(EVP_MD_CTX* p) const { EVP_MD_CTX_free(p); }
    void operator()(EVP_CIPHER_CTX* p) const { EVP_CIPHER_CTX_free(p); }
    void operator()(EVP_PKEY* p) const { EVP_PKEY_free(p); }
    void operator()(BIO* p) const { BIO_free(p); }
};
template <class T> using Held = std::unique_ptr<T, Free>;

const uint8_t* octets(std::string_view bytes) { return reinterpret_cast<const uint8_t*>(bytes.data()); }
uint8_t* octets(std::string& bytes) { return reinterpret_cast<uint8_t*>(bytes.data()); }

std::string finish_hash(EVP_MD_CTX* hash) {
    std::string digest(32, '\0');
    EVP_DigestFinal_ex(hash, octets(digest), nullptr);
    return to_hex(digest);
}

Held<EVP_PKEY> read_key(std::string_view pem) {
    if (pem.size() > 16384) return nullptr;
    const Held<BIO> text(BIO_new_mem_buf(pem.data(), int(pem.size())));
    Held<EVP_PKEY> key(PEM_read_bio_PUBKEY(text.get(), nullptr, nullptr, nullptr));
    return key && EVP_PKEY_base_id(key.get()) == EVP_PKEY_RSA ? std::move(key) : nullptr;
}

// An encrypted text: mark, salt, nonce, AES-256-GCM of the bytes, its tag.
constexpr std::string_view MARK = "ZVE1";
constexpr size_t SALT = 16, NONCE = 12, TAG = 16, HEAD = MARK.size() + SALT + NONCE;
constexpr int ROUNDS = 100'000;

std::string make_key(std::string_view phrase, std::string_view salt) {
    std::string key(32, '\0');
    PKCS5_PBKDF2_HMAC(phrase.data(), int(phrase.size()), octets(salt), int(salt.size()), ROUNDS, EVP_sha256(),
        int(key.size()), octets(key));
    return key;
}

}

std::string sha256(std::string_view bytes) {
    const Held<EVP_MD_CTX> hash(EVP_MD_CTX_new());
    EVP_DigestInit_ex(hash.get(), EVP_sha256(), nullptr);
    EVP_DigestUpdate(hash.get(), bytes.data(), bytes.size());
    return finish_hash(hash.get());
}

std::string sha256_file(std::string_view path) {
    const std::string name = full_path(path);
    std::ifstream file(name, std::ios::binary);
    if (name.empty() || !file) return {};
    const Held<EVP_MD_CTX> hash(EVP_MD_CTX_new());
    EVP_DigestInit_ex(hash.get(), EVP_sha256(), nullptr);
    std::string block(1 << 18, '\0');
    while (file.read(block.data(), std::streamsize(block.size())) || file.gcount() > 0)
        EVP_DigestUpdate(hash.get(), block.data(), size_t(file.gcount()));
    return file.bad() ? "" : finish_hash(hash.get());
}

std::string random_bytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(octets(bytes), int(count)) != 1) std::abort();   // a secret that can be guessed is worse
    return bytes;
}

bool is_public_key(std::string_view pem) { return read_key(pem) != nullptr; }

bool is_signed(std::string_view bytes, std::string_view signature, std::string_view public_key) {
    const auto key = read_key(public_key);
    const Held<EVP_MD_CTX> check(EVP_MD_CTX_new());
    return key && EVP_DigestVerifyInit(check.get(), nullptr, EVP_sha256(), nullptr, key.get()) == 1
        && EVP_DigestVerify(check.get(), octets(signature), signature.size(), octets(bytes), bytes.size()) == 1;
}

std::string encrypt(std::string_view bytes, std::string_view phrase) {
    const std::string salt = random_bytes(SALT), nonce = random_bytes(NONCE), key = make_key(phrase, salt);
    std::string hidden(bytes.size(), '\0'), tag(TAG, '\0');
    const Held<EVP_CIPHER_CTX> cipher(EVP_CIPHER_CTX_new());
    int length = 0;
    const bool done = bytes.size() < INT_MAX
                   && EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, octets(key), octets(nonce)) == 1
                   && EVP_EncryptUpdate(cipher.get(), octets(hidden), &length, octets(bytes), int(bytes.size())) == 1
                   && EVP_EncryptFinal_ex(cipher.get(), octets(hidden) + length, &length) == 1
                   && EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, int(TAG), tag.data()) == 1;
    return done ? std::string(MARK) + salt + nonce + hidden + tag : "";
}

std::optional<std::string> decrypt(std::string_view bytes, std::string_view phrase) {
    if (!bytes.starts_with(MARK) || bytes.size() < HEAD + TAG || bytes.size() >= INT_MAX) return {};
    const std::string_view salt = bytes.substr(MARK.size(), SALT), nonce = bytes.substr(MARK.size() + SALT, NONCE);
    const std::string_view hidden = bytes.substr(HEAD, bytes.size() - HEAD - TAG);
    std::string tag(bytes.substr(bytes.size() - TAG)), plain(hidden.size(), '\0');
    const std::string key = make_key(phrase, salt);
    const Held<EVP_CIPHER_CTX> cipher(EVP_CIPHER_CTX_new());
    int length = 0;
    const bool done = EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, octets(key), octets(nonce)) == 1
                   && EVP_DecryptUpdate(cipher.get(), octets(plain), &length, octets(hidden), int(hidden.size())) == 1
                   && EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, int(TAG), tag.data()) == 1
                   && EVP_DecryptFinal_ex(cipher.get(), octets(plain) + length, &length) == 1;
    if (!done) return {};
    return plain;
}
