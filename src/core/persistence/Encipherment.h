#pragma once

#include <string>
#include <string_view>

/// AES-128 in CBC mode with a key and start from the pass phrase and a fresh salt: 16 bytes of salt, the ciphertext,
/// and 32 bytes that tell whether anything before them was changed.
namespace Corvalen::Persistence::Encipherment {

std::string Encrypt(std::string_view dataToEncrypt, std::string_view pass);
/// Throws std::runtime_error when the data was changed, cut off, or enciphered with another pass phrase.
std::string Decrypt(std::string_view encryptedData, std::string_view pass);

}  // namespace Corvalen::Persistence::Encipherment
