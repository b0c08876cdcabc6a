// A list cell as it stands in a row, and its smallest records. HelperParseString.h reads them.
#pragma once
#include <optional>
#include <string>

namespace DataStruct {

using Cell = std::optional<std::string>;  // none when the row lacks the column

struct TwoIntValueClass {
  int oneValue = 0, twoValue = 0;
};
struct ThreeIntValueClass {
  int oneValue = 0, twoValue = 0, threeValue = 0;
};

}  // namespace DataStruct
