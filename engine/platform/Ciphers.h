// Encryption, hashes and signatures of bytes in strings. None: the key, length or padding is wrong.
#pragma once
#include <optional>
#include <string>
#include <string_view>

struct evp_md_ctx_st;  // OpenSSL's

std::string ToBase64(std::string_view bytes);  // with padding, without line breaks
std::optional<std::string> FromBase64(std::string_view text);
std::string ToHex(std::string_view bytes);  // lower case

std::optional<std::string> EncryptAes(std::string_view bytes,
                                      std::string_view key);  // 256 bit, ECB, PKCS#7
std::optional<std::string> DecryptAes(std::string_view bytes, std::string_view key);
std::optional<std::string> EncryptDes(std::string_view bytes, std::string_view key,
                                      std::string_view vector);  // CBC, PKCS#7
std::optional<std::string> DecryptDes(std::string_view bytes, std::string_view key,
                                      std::string_view vector);

std::string Md5(std::string_view bytes);  // digests are raw bytes: see ToHex
std::string Sha256(std::string_view bytes);
std::string HmacSha256(std::string_view bytes, std::string_view key);

// A digest of bytes that come piece by piece.
class Sha256Sum {
 public:
  Sha256Sum();
  ~Sha256Sum();
  Sha256Sum(const Sha256Sum&) = delete;
  void Add(std::string_view bytes);
  std::string Digest();  // once, at the end

 private:
  evp_md_ctx_st* sum_;
};

// Whether the owner of this public key (DER) has signed the digest, with `openssl dgst -sha256
// -sign` for instance.
bool IsSigned(std::string_view sha256, std::string_view signature, std::string_view key);

bool IsUtf8(std::string_view bytes);
