/*
 * Wraps OpenSSL's ciphers, digests and signature check for bytes held in strings, and checks and
 * converts text forms of bytes. AES and DES both go through `Run`, which turns every refusal into
 * an empty optional; they differ in the cipher and in whether there is a start vector. One-shot
 * digests share `Digest`, while `Sha256Sum` holds an OpenSSL context between its pieces.
 */
#include "engine/platform/Ciphers.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/provider.h>
#include <openssl/x509.h>

#include <memory>

#include "engine/platform/Log.h"

namespace {
using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

enum class Way { Decrypt, Encrypt };

std::optional<std::string> Run(const EVP_CIPHER* cipher, Way way, std::string_view bytes,
                               std::string_view key, std::string_view vector = {}) {
  // OpenSSL gets bare pointers and reads as many bytes as the cipher wants, so the sizes must
  // match exactly. ECB has a vector length of 0, which the empty default meets. A null cipher
  // means that DES was not found.
  if (!cipher || static_cast<int>(key.size()) != EVP_CIPHER_get_key_length(cipher) ||
      static_cast<int>(vector.size()) != EVP_CIPHER_get_iv_length(cipher))
    return std::nullopt;
  const Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding may add up to a whole block: 32 bytes become 48 with AES.
  std::string result(bytes.size() + EVP_CIPHER_get_block_size(cipher), '\0');
  int body = 0, tail = 0;
  // The final call writes the last block behind the body. When decrypting it also checks the
  // padding, so a wrong key usually fails there.
  if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key),
                         vector.empty() ? nullptr : Bytes(vector), way == Way::Encrypt) ||
      !EVP_CipherUpdate(context.get(), Bytes(result), &body, Bytes(bytes),
                        static_cast<int>(bytes.size())) ||
      !EVP_CipherFinal_ex(context.get(), Bytes(result) + body, &tail))
    return std::nullopt;
  result.resize(body + tail);
  return result;
}

// DES is old enough to live in a provider of its own, which we keep out of everybody else's way.
const EVP_CIPHER* Des() {
  // Fetched once and kept until the program ends, together with the library context it comes from.
  static const EVP_CIPHER* cipher = [] {
    OSSL_LIB_CTX* library = OSSL_LIB_CTX_new();
    OSSL_PROVIDER_load(library, "legacy");
    EVP_CIPHER* found = EVP_CIPHER_fetch(library, "DES-CBC", nullptr);
    if (!found) Error("Ciphers", "this machine's OpenSSL has no DES");
    return found;
  }();
  return cipher;
}

std::string Digest(const EVP_MD* kind, std::string_view bytes) {
  std::string digest(EVP_MD_get_size(kind), '\0');
  EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, kind, nullptr);
  return digest;
}
}  // namespace

std::string ToBase64(std::string_view bytes) {
  // Each 3 bytes begun make 4 characters: 4 bytes give (4 + 2) / 3 * 4 = 8, and one more for the
  // zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // OpenSSL ends it with a zero
  text.resize(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size())));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return std::nullopt;
  std::string bytes(text.size() / 4 * 3, '\0');
  // OpenSSL counts 3 bytes for every 4 characters, padding included. It skips white space at the
  // ends, which makes the count too small, so such text is refused like a bad character.
  if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) !=
      static_cast<int>(bytes.size()))
    return std::nullopt;
  // "TQ==" comes back as 3 bytes; two of them go and "M" is left.
  for (int padding = 0; padding < 2 && text.ends_with('=');
       ++padding) {  // it came back as zero bytes
    text.remove_suffix(1);
    bytes.pop_back();
  }
  // What is still there was a third one or stood in the middle.
  if (text.find('=') != text.npos) return std::nullopt;
  return bytes;
}

std::string ToHex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) fmt::format_to(std::back_inserter(text), "{:02x}", byte);
  return text;
}

std::optional<std::string> EncryptAes(std::string_view bytes, std::string_view key) {
  return Run(EVP_aes_256_ecb(), Way::Encrypt, bytes, key);
}
std::optional<std::string> DecryptAes(std::string_view bytes, std::string_view key) {
  return Run(EVP_aes_256_ecb(), Way::Decrypt, bytes, key);
}
std::optional<std::string> EncryptDes(std::string_view bytes, std::string_view key,
                                      std::string_view vector) {
  return Run(Des(), Way::Encrypt, bytes, key, vector);
}
std::optional<std::string> DecryptDes(std::string_view bytes, std::string_view key,
                                      std::string_view vector) {
  return Run(Des(), Way::Decrypt, bytes, key, vector);
}

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
std::string Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }
std::string HmacSha256(std::string_view bytes, std::string_view key) {
  std::string digest(32, '\0');
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Bytes(bytes), bytes.size(),
       Bytes(digest), nullptr);
  return digest;
}

Sha256Sum::Sha256Sum() : sum_(EVP_MD_CTX_new()) { EVP_DigestInit(sum_, EVP_sha256()); }
Sha256Sum::~Sha256Sum() { EVP_MD_CTX_free(sum_); }
void Sha256Sum::Add(std::string_view bytes) { EVP_DigestUpdate(sum_, bytes.data(), bytes.size()); }
std::string Sha256Sum::Digest() {
  std::string digest(32, '\0');
  EVP_DigestFinal_ex(sum_, Bytes(digest), nullptr);
  return digest;
}

bool IsSigned(std::string_view sha256, std::string_view signature, std::string_view key) {
  // `d2i_PUBKEY` moves the pointer it is given past what it has read, hence a variable of its own.
  const unsigned char* der = Bytes(key);
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> owner(
      d2i_PUBKEY(nullptr, &der, static_cast<long>(key.size())), EVP_PKEY_free);
  if (!owner) return false;
  const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(
      EVP_PKEY_CTX_new(owner.get(), nullptr), EVP_PKEY_CTX_free);
  // The digest is taken as it is and not hashed again; naming SHA-256 tells OpenSSL what kind it
  // is. A wrong signature gives 0 and an error may give less than 0, so only 1 counts.
  return context && EVP_PKEY_verify_init(context.get()) == 1 &&
         EVP_PKEY_CTX_set_signature_md(context.get(), EVP_sha256()) == 1 &&
         EVP_PKEY_verify(context.get(), Bytes(signature), signature.size(), Bytes(sha256),
                         sha256.size()) == 1;
}

bool IsUtf8(std::string_view bytes) {
  for (size_t i = 0; i < bytes.size();) {
    const unsigned char first = bytes[i++];
    // How many bytes follow the first one. 0x80 to 0xBF can only follow, 0xC0 and 0xC1 would be
    // overlong, and from 0xF5 on the character would lie beyond U+10FFFF.
    const int more = first < 0x80                    ? 0
                     : first >= 0xC2 && first < 0xE0 ? 1
                     : first >= 0xE0 && first < 0xF0 ? 2
                     : first >= 0xF0 && first < 0xF5 ? 3
                                                     : -1;
    if (more < 0 || i + more > bytes.size()) return false;
    const unsigned char second = more ? bytes[i] : 0x80;
    // The second byte alone decides these: E0 80 would be overlong, ED A0 starts a surrogate, and
    // F4 90 is past U+10FFFF.
    if ((first == 0xE0 && second < 0xA0) ||
        (first == 0xED && second > 0x9F) ||  // overlong forms and surrogates
        (first == 0xF0 && second < 0x90) || (first == 0xF4 && second > 0x8F))
      return false;
    for (int n = 0; n < more; ++n)
      if ((static_cast<unsigned char>(bytes[i++]) & 0xC0) != 0x80) return false;
  }
  return true;
}
