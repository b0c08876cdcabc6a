// The cipher of saved progress: AES, whatever the name says. See engine/platform/SaveCipher.h.
#pragma once
#include "engine/platform/SaveCipher.h"

struct RSAEncryption {
  // Empty: the key has not 32 characters.
  static std::string Encrypt(const std::string& content) {
    return EncipherSave(content).value_or("");
  }
  static std::string Encrypt(const std::string& content, const std::string& k) {
    return EncipherSave(content, k).value_or("");
  }
  // None: damaged, or of another key.
  static std::optional<std::string> Decipher(const std::string& content) {
    return DecipherSave(content);
  }
  static std::optional<std::string> Decipher(const std::string& content, const std::string& k) {
    return DecipherSave(content, k);
  }
};
