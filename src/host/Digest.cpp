/*
 * Hashes bytes with OpenSSL and spells the digest as two hexadecimal digits a byte, so that 10
 * becomes "0a" and the length is fixed: 40 characters from sha1, 64 from slowDigest.
 */
#include "host/Digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

#include <array>

std::string sha1(std::string_view bytes) {
    std::array<unsigned char, SHA_DIGEST_LENGTH> digest;
    SHA1(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest.data());
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

std::string slowDigest(std::string_view password, std::string_view salt) {
    // Part of the result: with another number, digests kept earlier no longer match.
    constexpr int rounds = 100'000;
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    PKCS5_PBKDF2_HMAC(password.data(), int(password.size()),
                      reinterpret_cast<const unsigned char*>(salt.data()), int(salt.size()), rounds,
                      EVP_sha256(), int(digest.size()), digest.data());
    return fmt::format("{:02x}", fmt::join(digest, ""));
}
