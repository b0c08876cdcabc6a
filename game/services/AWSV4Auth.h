// Signs a web request by AWS Signature Version 4: who has the secret can tell that the request
// comes from somebody who has it too, and that nobody changed it on the way.
#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

struct AWSV4Auth {
  using Pairs = std::vector<std::pair<std::string, std::string>>;

  std::string accessKeyID, secretAccessKey, regionName, serviceName;
  std::string httpMethodName, canonicalURI;
  Pairs queryParametes;   // sorted by name
  Pairs awsHeaders = {};  // signed before x-amz-date; lower-case names, sorted
  std::string payload = {};
  std::string xAmzDate = DateOf(0);

  static std::string DateOf(int64_t utcSeconds);  // as the header x-amz-date has it
  std::string GetAwsv4Sign() const;               // the header Authorization

 private:
  std::string CanonicalQuery() const;
  std::string SigningKey(const std::string& date) const;
};

std::string PercentEncoded(std::string_view text, std::string_view kept = "-_.~");
