// How the tables of content/Json become rows. A table is {"name": [ {row}, ... ]}; a row's list
// cells are texts such as "1|500;2|10": items divided by ";", their parts by "|", all whole
// numbers.
#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Json.h"
#include "game/foundation/tables/Cell.h"

namespace DataStruct {

// A cell that cannot be read. It ends its table: the rows before it stay.
struct CellError : std::runtime_error {
  CellError(const void* cell, const std::string& message)
      : std::runtime_error(message), cell(cell) {}
  const void* cell;  // it lies in the row, so its place there tells the column
};

List<int> Numbers(const Cell& cell, char divider);       // "3|0|5" and "3;0;5"
List<int> NumbersButZero(const Cell& cell);              // "3|0|5" gives 3, 5
std::vector<List<int>> NumbersByItem(const Cell& cell);  // "1|2;3" gives (1, 2), (3)

// What becomes of an item with another number of parts.
enum class Misfit { Skip, Zero, Longer };  // Longer: only a longer one passes, cut to size

std::vector<std::vector<int>> SplitItems(const Cell& cell, size_t parts, Misfit misfit);

// Items<RewardData, 2>("1|500;2|10") is the records (1, 500) and (2, 10).
template <class Item, size_t parts>
List<Item> Items(const Cell& cell, Misfit misfit) {
  List<Item> list;
  for (const std::vector<int>& numbers : SplitItems(cell, parts, misfit))
    [&]<size_t... i>(std::index_sequence<i...>) { list.Add(Item{numbers[i]...}); }
  (std::make_index_sequence<parts>());
  return list;
}

// Hands the rows of "Json/role" to `settle` one by one. It fills what is derived from the cells and
// keeps the row. A bad row ends the table with one log line: file, line, row and column.
void ReadRows(const std::string& path, Nulls nulls, const TypeInfo& type, void* row,
              const std::function<void()>& settle);

template <class Row, class Settle>
void ReadTable(const std::string& path, Settle settle, Nulls nulls = Nulls::NoNumbers) {
  Row row;
  ReadRows(path, nulls, TypeOf<Row>(), &row, [&] {
    settle(row);
    row = Row();
  });
}

template <class Row>
void AddByID(Map<int, Row>& rows, Row& row) {
  if (rows.Contains(row.ID)) throw CellError(&row.ID, std::to_string(row.ID) + " occurs twice");
  rows[row.ID] = std::move(row);
}

// A row that is not there reads as zeros and empty lists, and is told to the log.
void TellMissingRow(const std::string& table, int id);
template <class Row>
const Row& RowByID(const Map<int, Row>& rows, int id, const char* table) {
  static const Row none;
  if (const Row* row = rows.Find(id)) return *row;
  TellMissingRow(table, id);
  return none;
}

// The first row that fits, or one of zeros.
template <class Row, class Fits>
const Row& FirstRow(const std::vector<Row>& rows, Fits fits) {
  static const Row none;
  for (const Row& row : rows)
    if (fits(row)) return row;
  return none;
}

}  // namespace DataStruct

class HelperParseString {
 public:
  static List<int> StringToListBySemicolon(const DataStruct::Cell& cell) {
    return DataStruct::Numbers(cell, ';');
  }
  static List<DataStruct::TwoIntValueClass> StringToListTwoValueIntBySplit(
      const DataStruct::Cell& cell) {
    return DataStruct::Items<DataStruct::TwoIntValueClass, 2>(cell, DataStruct::Misfit::Longer);
  }
  static List<DataStruct::ThreeIntValueClass> StringToListThreeValueIntBySplit(
      const DataStruct::Cell& cell) {
    return DataStruct::Items<DataStruct::ThreeIntValueClass, 3>(cell, DataStruct::Misfit::Longer);
  }
};
