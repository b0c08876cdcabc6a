/*
 * Reads tables row by row and splits their list cells into whole numbers. ReadRows fills one row
 * object again and again and lets the caller's settle turn its cells into lists through the
 * functions here. A cell that does not fit throws a CellError with its own address, from which
 * ReadRows works out the column for the log line.
 */
#include "game/foundation/tables/HelperParseString.h"

#include "engine/content/Blueprint.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/ParseNumber.h"

namespace DataStruct {
namespace {

// Calls back for every piece, empty ones too: "1;" has two.
template <class Take>
void Split(std::string_view text, char divider, Take take) {
  // The last piece is what follows the last divider, so an empty text still gives one empty piece.
  while (true) {
    const size_t end = text.find(divider);
    take(text.substr(0, end));
    if (end == text.npos) return;
    text.remove_prefix(end + 1);
  }
}

// Cells are passed by reference all the way: the address thrown must lie in the row, and that of a
// copy would name no column.
const std::string& TextOf(const Cell& cell) {
  if (!cell) throw CellError(&cell, "is missing");
  return *cell;
}

int NumberOf(const Cell& cell, std::string_view part) {
  const auto number = ParseNumber<int>(part);
  if (!number)
    throw CellError(&cell, "\"" + std::string(part) + "\" in \"" + *cell + "\" is no whole number");
  return *number;
}

std::string ColumnAt(const TypeInfo& row, size_t offset) {
  for (const Field& field : *row.fields())
    if (field.offset == offset) return field.name;
  return "?";
}

// The text is sound JSON: rows are the objects in the list of the outermost object.
size_t LineOfRow(std::string_view text, int row) {
  // A row opens at depth 3, after the outer object and the list; deeper brackets belong to a row
  // and are not counted. For row 2 the third such opening ends the search. Brackets in quotes are
  // skipped, and so is the character after a backslash, so that \" does not end a quote.
  int depth = 0;
  bool isQuoted = false;
  size_t line = 1;
  for (size_t i = 0; i < text.size(); i++) {
    const char c = text[i];
    if (c == '\n') line++;
    if (c == '\\') i++;
    if (c == '"') isQuoted = !isQuoted;
    if (isQuoted) continue;
    if ((c == '{' || c == '[') && ++depth == 3 && row-- == 0) break;
    if (c == '}' || c == ']') depth--;
  }
  return line;
}

std::string WhyNoRows(const std::string& text) {
  std::string error = "this is no list of rows";
  ParseJson(text, &error);  // "... parse error at line 3, column 7: ..."
  // Cuts off a leading "[...] ": the 2 covers the bracket and the space after it.
  return error.substr(error.starts_with('[') ? error.find(']') + 2 : 0);
}

}  // namespace

List<int> Numbers(const Cell& cell, char divider) {
  List<int> numbers;
  Split(TextOf(cell), divider, [&](std::string_view part) { numbers.Add(NumberOf(cell, part)); });
  return numbers;
}

List<int> NumbersButZero(const Cell& cell) {
  List<int> numbers;
  for (int number : Numbers(cell, '|'))
    if (number != 0) numbers.Add(number);
  return numbers;
}

std::vector<List<int>> NumbersByItem(const Cell& cell) {
  std::vector<List<int>> items;
  Split(TextOf(cell), ';', [&](std::string_view item) {
    items.emplace_back();
    Split(item, '|', [&](std::string_view part) { items.back().Add(NumberOf(cell, part)); });
  });
  return items;
}

// For two parts, the item "5" is dropped under Skip, becomes (0, 0) under Zero and throws under
// Longer. "1|500|7" passes under Longer with three numbers, of which Items takes the first two;
// the third must still be a whole number.
std::vector<std::vector<int>> SplitItems(const Cell& cell, size_t parts, Misfit misfit) {
  std::vector<std::vector<int>> items;
  std::vector<std::string_view> pieces;
  Split(TextOf(cell), ';', [&](std::string_view item) {
    pieces.clear();
    Split(item, '|', [&](std::string_view part) { pieces.push_back(part); });
    if (misfit == Misfit::Longer && pieces.size() < parts)
      throw CellError(&cell, "\"" + std::string(item) + "\" has fewer than " +
                                 std::to_string(parts) + " parts");
    if (misfit != Misfit::Longer && pieces.size() != parts) {
      if (misfit == Misfit::Zero) items.emplace_back(parts, 0);
      return;
    }
    std::vector<int>& numbers = items.emplace_back();
    for (std::string_view part : pieces) numbers.push_back(NumberOf(cell, part));
  });
  return items;
}

void ReadRows(const std::string& path, Nulls nulls, const TypeInfo& type, void* row,
              const std::function<void()>& settle) {
  const std::string file = path + ".json";
  const auto text = ReadFile(ContentFolder() + "/" + file);
  if (!text) return Error(file, "there is no such table");
  const JsonNode rows = JsonNode::Parse(*text)[0];
  if (!rows.IsList()) return Error(file, "{}", WhyNoRows(*text));

  for (int i = 0; i < rows.Count(); i++) {
    std::string problem;
    try {
      std::string error;
      if (!rows[i].Read(row, type, nulls, &error)) throw std::runtime_error(error);
      settle();
      continue;
    } catch (const CellError& error) {
      // CellError is caught before the general exception it derives from, or the column would be
      // lost. The cell's distance from the start of the row is compared with the field offsets.
      const auto place = static_cast<const char*>(error.cell) - static_cast<char*>(row);
      problem = ColumnAt(type, place) + ": " + error.what();
    } catch (const std::exception& error) {
      problem = error.what();
    }
    return Error(fmt::format("{}:{}", file, LineOfRow(*text, i)), "row {}, {}", i + 1, problem);
  }
}

void TellMissingRow(const std::string& table, int id) { Error(table, "there is no row {}", id); }

}  // namespace DataStruct
