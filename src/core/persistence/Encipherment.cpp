/*
 * Enciphers a text under a pass phrase and seals the result with HMAC-SHA256, so that Decrypt can
 * tell a change before it deciphers anything. KeyAndStart derives the same 32 bytes whenever pass
 * and salt are the same, which is why storing the salt is enough to read the data back. Run serves
 * both directions, and failures leave as exceptions.
 */
#include "core/persistence/Encipherment.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <array>
#include <memory>
#include <stdexcept>

namespace Corvalen::Persistence::Encipherment {

namespace {

constexpr size_t SaltSize = 16, KeySize = 16, SealSize = 32;
constexpr int Iterations = 1000;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* Data(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Data(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

void Check(bool isDone, const char* failure) {
    if (!isDone) throw std::runtime_error(failure);
}

/// The first half is the cipher's key, the second its start.
std::array<unsigned char, 2 * KeySize> KeyAndStart(std::string_view pass, std::string_view salt) {
    if (pass.empty()) throw std::invalid_argument("pass");
    std::array<unsigned char, 2 * KeySize> derived;
    Check(PKCS5_PBKDF2_HMAC_SHA1(pass.data(), static_cast<int>(pass.size()), Data(salt), static_cast<int>(salt.size()), Iterations,
                                 static_cast<int>(derived.size()), derived.data()) == 1,
          "no key can be derived");
    return derived;
}

std::string Seal(std::string_view data, std::string_view pass) {
    std::string seal(SealSize, '\0');
    unsigned int size = 0;
    Check(HMAC(EVP_sha256(), pass.data(), static_cast<int>(pass.size()), Data(data), data.size(), Data(seal), &size) && size == SealSize,
          "no seal can be made");
    return seal;
}

/// Enciphers or deciphers; padding is added or checked and taken off.
std::string Run(bool encipher, std::string_view input, std::string_view pass, std::string_view salt) {
    auto derived = KeyAndStart(pass, salt);
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, so one extra block is room enough: 16 bytes of input fill 32,
    // while 5 bytes fill 16 and the unused end is cut off below.
    std::string output(input.size() + KeySize, '\0');
    int length = 0, rest = 0;
    bool isDone = EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, derived.data(), derived.data() + KeySize, encipher) == 1 &&
                  EVP_CipherUpdate(cipher.get(), Data(output), &length, Data(input), static_cast<int>(input.size())) == 1 &&
                  EVP_CipherFinal_ex(cipher.get(), Data(output) + length, &rest) == 1;
    // Wiped before the check, so that the key doesn't stay behind when that throws.
    OPENSSL_cleanse(derived.data(), derived.size());
    Check(isDone, "the data can't be deciphered");
    output.resize(length + rest);
    return output;
}

}  // namespace

std::string Encrypt(std::string_view dataToEncrypt, std::string_view pass) {
    std::string encrypted(SaltSize, '\0');
    Check(RAND_bytes(Data(encrypted), SaltSize) == 1, "no random numbers for a salt");
    // At this point encrypted holds the salt alone, and Run has finished with it before the
    // ciphertext is appended.
    encrypted += Run(true, dataToEncrypt, pass, encrypted);
    return encrypted + Seal(encrypted, pass);
}

std::string Decrypt(std::string_view encryptedData, std::string_view pass) {
    // Seal uses the pass before KeyAndStart gets to refuse an empty one.
    if (pass.empty()) throw std::invalid_argument("pass");
    // With fewer than 48 bytes, taking off the seal could wrap below zero or leave less than a
    // whole salt.
    Check(encryptedData.size() >= SaltSize + SealSize, "the enciphered data is cut off");
    std::string_view data = encryptedData.substr(0, encryptedData.size() - SealSize);
    std::string seal = Seal(data, pass);
    // Compares in a time that doesn't depend on where the first difference lies.
    Check(CRYPTO_memcmp(seal.data(), encryptedData.data() + data.size(), SealSize) == 0, "the enciphered data was changed");
    return Run(false, data.substr(SaltSize), pass, data.substr(0, SaltSize));
}

}  // namespace Corvalen::Persistence::Encipherment
