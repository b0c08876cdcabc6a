#include "game/services/AWSV4Auth.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include "engine/platform/Ciphers.h"

namespace {
constexpr const char *kAlgorithm = "AWS4-HMAC-SHA256", *kScopeEnd = "aws4_request";
}

std::string PercentEncoded(std::string_view text, std::string_view kept) {
  std::string encoded;
  for (const char c : text) {
    const bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    if (isPlain || kept.find(c) != kept.npos)
      encoded += c;
    else
      encoded += fmt::format("%{:02X}", static_cast<unsigned char>(c));
  }
  return encoded;
}

std::string AWSV4Auth::DateOf(int64_t utcSeconds) {
  return fmt::format("{:%Y%m%dT%H%M%SZ}", fmt::gmtime(static_cast<std::time_t>(utcSeconds)));
}

std::string AWSV4Auth::CanonicalQuery() const {
  std::string query;
  for (const auto& [name, value] : queryParametes) {
    std::string encoded = PercentEncoded(value, "-_.!*() ");
    for (char& c : encoded)
      if (c == ' ') c = '+';
    query += (query.empty() ? "" : "&") + name + "=" + encoded;
  }
  return query;
}

std::string AWSV4Auth::SigningKey(const std::string& date) const {
  std::string key = "AWS4" + secretAccessKey;
  for (const std::string& step : {date, regionName, serviceName, std::string(kScopeEnd)})
    key = HmacSha256(step, key);
  return key;
}

std::string AWSV4Auth::GetAwsv4Sign() const {
  std::string headers, signedHeaders;
  Pairs all = awsHeaders;
  all.emplace_back("x-amz-date", xAmzDate);
  for (const auto& [name, value] : all) {
    headers += name + ":" + value + "\n";
    signedHeaders += (signedHeaders.empty() ? "" : ";") + name;
  }
  const std::string request = fmt::format(
      "{}\n{}\n{}\n{}\n{}\n{}", httpMethodName, canonicalURI.empty() ? "/" : canonicalURI,
      CanonicalQuery(), headers, signedHeaders, ToHex(Sha256(payload)));

  const std::string date = xAmzDate.substr(0, 8);
  const std::string scope = fmt::format("{}/{}/{}/{}", date, regionName, serviceName, kScopeEnd);
  const std::string toSign =
      fmt::format("{}\n{}\n{}\n{}", kAlgorithm, xAmzDate, scope, ToHex(Sha256(request)));
  return fmt::format("{} Credential={}/{}, SignedHeaders={}, Signature={}", kAlgorithm, accessKeyID,
                     scope, signedHeaders, ToHex(HmacSha256(toSign, SigningKey(date))));
}
