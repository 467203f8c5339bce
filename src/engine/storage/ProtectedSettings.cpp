/*
 * Keeps texts encrypted in the ordinary settings, with AES-256-GCM under a 32-byte key from a key
 * file. SetText() seals a value and passes the result to Settings; GetText() fetches it from there
 * and opens it when it bears the marker. The setting's own key serves as the purpose, which binds
 * each sealed value to its place. The player's instance holds a reference to Settings::Player(),
 * so it has to go before those settings do.
 */
#include "engine/storage/ProtectedSettings.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <sys/stat.h>

#include <cstring>
#include <memory>

#include "engine/data/Base64.h"
#include "engine/data/Expect.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"

namespace {

constexpr std::string_view marker = "sealed:1:";
// 12 bytes is the nonce length that OpenSSL's GCM expects by default, so nothing below sets it;
// another length would have to be announced to the cipher.
constexpr size_t nonceSize = 12, tagSize = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

void FillRandomly(unsigned char* bytes, size_t size) {
    Expect(RAND_bytes(bytes, static_cast<int>(size)) == 1, "no random numbers for a key");
}

std::unique_ptr<ProtectedSettings> playerSettings;

}  // namespace

// Tries the stored key first and makes a new one only if there is none to use. A file of the wrong
// length is moved aside, which clears the name for the new key.
SecretBox::SecretBox(const std::string& keyFile) {
    if (ReadKey(keyFile)) return;
    if (const std::optional<std::string> damaged = Files::Read(keyFile); damaged && damaged->size() != key.size()) {
        Log::Error("The key file {} is damaged: what was sealed with it is lost", keyFile);
        Files::Move(keyFile, keyFile + ".broken");
    }
    FillRandomly(key.data(), key.size());
    // A file that is there but can't be read is not overwritten: its key may be readable again
    // another time.
    if (!Files::Exists(keyFile) && Files::WriteNewSecret(keyFile, {reinterpret_cast<const char*>(key.data()), key.size()})) return;
    // This replaces the random key just made, so that both games seal with the same one.
    if (ReadKey(keyFile)) return;  // another game made it at the same moment
    isKept = false;
    Log::Error("Can't use the key file {}: what is sealed now won't outlast this run", keyFile);
}

// Takes over the key only when the file holds exactly as many bytes as the key; otherwise the key
// in memory stays untouched.
bool SecretBox::ReadKey(const std::string& keyFile) {
    std::optional<std::string> stored = Files::Read(keyFile);
    if (!stored || stored->size() != key.size()) return false;
    chmod(keyFile.c_str(), 0600);
    memcpy(key.data(), stored->data(), key.size());
    // Wipes the copy of the key, which would otherwise linger in freed memory.
    OPENSSL_cleanse(stored->data(), stored->size());
    return true;
}

SecretBox::~SecretBox() {
    OPENSSL_cleanse(key.data(), key.size());
}

bool SecretBox::IsSealed(std::string_view text) {
    return text.starts_with(marker);
}

// A sealed text is the marker and, in Base64, the nonce, the ciphertext and the tag.
std::string SecretBox::Seal(std::string_view plain, std::string_view purpose) const {
    // Five bytes of text make 12 + 5 + 16 = 33 bytes, which are 44 characters in Base64 and 53
    // with the marker.
    std::string sealed(nonceSize + plain.size() + tagSize, '\0');
    unsigned char *nonce = Bytes(sealed), *body = nonce + nonceSize, *tag = body + plain.size();
    // A nonce must not come twice under one key. As it is random, sealing the same text again
    // gives another result, and Settings sees a change each time.
    FillRandomly(nonce, nonceSize);

    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    // The purpose goes in without an output buffer: GCM then covers it with the tag but doesn't
    // store it. The final call writes no bytes in this mode, so it can be given the tag's place.
    bool done = EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), nonce) == 1 &&
                EVP_EncryptUpdate(cipher.get(), nullptr, &length, Bytes(purpose), static_cast<int>(purpose.size())) == 1 &&
                EVP_EncryptUpdate(cipher.get(), body, &length, Bytes(plain), static_cast<int>(plain.size())) == 1 &&
                EVP_EncryptFinal_ex(cipher.get(), tag, &length) == 1 &&
                EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag) == 1;
    Expect(done, "a text can't be sealed");
    return std::string(marker) + Base64::Encode(sealed);
}

std::optional<std::string> SecretBox::Open(std::string_view sealed, std::string_view purpose) const {
    if (!IsSealed(sealed)) return std::nullopt;
    std::optional<std::string> bytes = Base64::Decode(sealed.substr(marker.size()));
    // Without this check the subtraction below would wrap around. Exactly 28 bytes are valid and
    // stand for an empty text.
    if (!bytes || bytes->size() < nonceSize + tagSize) return std::nullopt;
    size_t size = bytes->size() - nonceSize - tagSize;
    unsigned char *nonce = Bytes(*bytes), *body = nonce + nonceSize, *tag = body + size;

    std::string plain(size, '\0');
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    // The text is already deciphered before the final call compares the tag, so it must not leave
    // this function unless every step succeeded.
    bool genuine = EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), nonce) == 1 &&
                   EVP_DecryptUpdate(cipher.get(), nullptr, &length, Bytes(purpose), static_cast<int>(purpose.size())) == 1 &&
                   EVP_DecryptUpdate(cipher.get(), Bytes(plain), &length, body, static_cast<int>(size)) == 1 &&
                   EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag) == 1 &&
                   EVP_DecryptFinal_ex(cipher.get(), Bytes(plain) + size, &length) == 1;
    return genuine ? std::optional(std::move(plain)) : std::nullopt;
}

// An HMAC-SHA-256 of the purpose under the key; the buffer is cut to the 32 bytes that it fills.
std::string SecretBox::SecretFor(std::string_view purpose) const {
    std::string secret(EVP_MAX_MD_SIZE, '\0');
    unsigned int size = 0;
    Expect(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Bytes(purpose), purpose.size(), Bytes(secret), &size) != nullptr,
           "no secret can be made");
    return Base64::Encode(std::string_view(secret).substr(0, size));
}

ProtectedSettings& ProtectedSettings::Player() {
    if (!playerSettings) playerSettings = std::make_unique<ProtectedSettings>(Settings::Player(), Files::PlayerFolder() + "/device.key");
    return *playerSettings;
}

void ProtectedSettings::Reopen() {
    playerSettings.reset();
}

std::string ProtectedSettings::GetText(std::string_view key, std::string_view fallback) const {
    std::string stored = settings.GetText(key, fallback);
    if (!SecretBox::IsSealed(stored)) return stored;
    std::optional<std::string> plain = box.Open(stored, key);
    if (!plain) Log::Warning("The protected setting {} can't be opened with this device's key", key);
    return plain ? std::move(*plain) : std::string(fallback);
}

void ProtectedSettings::SetText(std::string_view key, std::string_view value) {
    // A key that lasts only for this run would replace a value that the real key may open again
    // later.
    if (!box.IsKept() && SecretBox::IsSealed(settings.GetText(key)))
        return Log::Warning("The protected setting {} stays as it is: its key can't be read at the moment", key);
    settings.SetText(key, box.Seal(value, key));
}
// True also for a value that can't be opened, where GetText() gives the fallback.
bool ProtectedSettings::Has(std::string_view key) const {
    return settings.Has(key);
}
void ProtectedSettings::Delete(std::string_view key) {
    settings.Delete(key);
}
