/*
 * Reads tab-separated sheets into one protobuf message per table and writes each message out as a
 * binary file. The tables and the places of their rows share the index of the message type in the
 * schema, and ReadSheet adds a place with each row, so Report can turn a row number back into a
 * line of a sheet. Bad cells and names pile up as faults while reading goes on; WriteTables
 * doesn't look at them, so that is up to the caller.
 */
#include "tools/tables/workbook.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>

namespace tables {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Gives one part more than there are separators: "a,,b" gives three, the middle one empty, and an
// empty text gives one empty part.
std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::size_t from = 0;
  for (std::size_t to; (to = text.find(separator, from)) != std::string::npos; from = to + 1)
    parts.push_back(text.substr(from, to - from));
  parts.push_back(text.substr(from));
  return parts;
}

template <class Number>
Number Parse(const std::string& text) {
  Number number{};
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  // from_chars stops at the first character it can't use, so "12a" is caught only by comparing
  // where it stopped with the end.
  if (error != std::errc{} || rest != end)
    throw std::invalid_argument("'" + text + "' is not a number that fits");
  return number;
}

std::string WithLineBreaks(std::string text) {
  for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at) text.replace(at, 2, "\n");
  return text;
}

void SetCell(Message& row, const FieldDescriptor* column, const std::string& text) {
  const auto& fields = *row.GetReflection();
  const bool list = column->is_repeated();
  switch (column->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32: {
      const auto value = Parse<std::int32_t>(text);
      return list ? fields.AddInt32(&row, column, value) : fields.SetInt32(&row, column, value);
    }
    case FieldDescriptor::CPPTYPE_INT64:
      return fields.SetInt64(&row, column, Parse<std::int64_t>(text));
    case FieldDescriptor::CPPTYPE_FLOAT: {
      const auto value = Parse<float>(text);
      return list ? fields.AddFloat(&row, column, value) : fields.SetFloat(&row, column, value);
    }
    case FieldDescriptor::CPPTYPE_STRING:
      return fields.SetString(&row, column, WithLineBreaks(text));
    default:
      // The catch in ReadSheet takes only invalid_argument, a narrower type, so this one ends the
      // reading instead of becoming a fault.
      throw std::logic_error("tables have no columns of this type");
  }
}

// FNV-1a, cut to what reads as a positive number.
std::int64_t Checksum(const std::string& bytes) {
  std::uint32_t sum = 2166136261;
  // The byte must be unsigned: a negative char would flip the upper bits of the sum too.
  for (unsigned char byte : bytes) sum = (sum ^ byte) * 16777619;
  return sum;
}

}  // namespace

Workbook::Workbook() {
  const auto* schema = Config::item::descriptor()->file();
  auto* factory = google::protobuf::MessageFactory::generated_factory();
  for (int i = 0; i < schema->message_type_count(); ++i)
    tables_.emplace_back(factory->GetPrototype(schema->message_type(i))->New());
  places_.resize(tables_.size());
}

void Workbook::ReadSheets(const std::string& folder) {
  for (auto& table : tables_) {
    const std::string path = folder + "/" + table->GetDescriptor()->name();
    // A directory is listed in no fixed order, but the set sorts. Order matters because rows
    // without ids are numbered across all sheets of a table.
    std::set<std::string> sheets;
    if (std::filesystem::exists(path + ".tsv")) sheets.insert(path + ".tsv");
    if (std::filesystem::is_directory(path))
      for (const auto& file : std::filesystem::directory_iterator(path)) sheets.insert(file.path());
    for (const std::string& sheet : sheets) ReadSheet(sheet, *table);
  }
  for (const auto& file : std::filesystem::directory_iterator(folder))
    if (!Config::item::descriptor()->file()->FindMessageTypeByName(file.path().stem()))
      faults_.push_back(file.path().string() + ": no table has this name");
}

void Workbook::ReadSheet(const std::string& path, Message& table) {
  const Descriptor& type = *table.GetDescriptor();
  const FieldDescriptor* records = type.FindFieldByNumber(1);
  std::vector<const FieldDescriptor*> columns;
  std::ifstream file(path);
  std::string line;
  // Skipped lines count as well, so the number matches what an editor shows.
  for (int number = 1; std::getline(file, line); ++number) {
    const std::string place = path + ":" + std::to_string(number);
    if (!line.empty() && line.back() == '\r') line.pop_back();
    if (line.empty() || line[0] == '#') continue;
    const std::vector<std::string> cells = Split(line, '\t');
    if (columns.empty()) {
      for (const std::string& name : cells) {
        // An unknown name still takes its place as a null, or the cells after it would slide into
        // the wrong columns.
        columns.push_back(records->message_type()->FindFieldByName(name));
        if (!columns.back()) faults_.push_back(place + ": the table has no column '" + name + "'");
      }
      continue;
    }
    Message& row = *table.GetReflection()->AddMessage(&table, records);
    places_[type.index()].push_back(place);
    const FieldDescriptor* key = records->message_type()->field(0);
    // The first field of a row is its id. The place was just added, so numbering starts at 1, and
    // a second sheet after ten rows goes on with 11.
    if (std::ranges::find(columns, key) == columns.end())
      SetCell(row, key, std::to_string(places_[type.index()].size()));
    for (std::size_t i = 0; i < cells.size(); ++i) {
      if (cells[i].empty()) continue;
      const FieldDescriptor* column = i < columns.size() ? columns[i] : nullptr;
      if (i >= columns.size())
        faults_.push_back(place + ": '" + cells[i] + "' stands beyond the last column");
      if (!column) continue;
      // Caught for each cell, so the rest of the row is still read. In the list "1,x,3" the 1
      // stays and the 3 is dropped.
      try {
        if (!column->is_repeated())
          SetCell(row, column, cells[i]);
        else
          for (const std::string& part : Split(cells[i], ',')) SetCell(row, column, part);
      } catch (const std::invalid_argument& fault) {
        faults_.push_back(place + ": " + column->name() + ": " + fault.what());
      }
    }
  }
}

void Workbook::WriteTables(const std::string& folder) {
  std::filesystem::create_directories(folder);
  for (auto& table : tables_) {
    const Descriptor& type = *table->GetDescriptor();
    const FieldDescriptor* version = type.FindFieldByNumber(2);
    // Cleared first so that the sum depends on the rows alone; otherwise writing twice would give
    // two versions.
    table->GetReflection()->SetInt64(table.get(), version, 0);
    table->GetReflection()->SetInt64(table.get(), version, Checksum(table->SerializeAsString()));
    std::ofstream file(folder + "/" + type.name(), std::ios::binary);
    // Without the flush, a full disk might show only when the stream closes, where the error would
    // be lost.
    if (!table->SerializeToOstream(&file) || !file.flush())
      throw std::runtime_error("can't write " + folder + "/" + type.name());
  }
}

void Workbook::Report(const Message& table, int row, const std::string& column, const std::string& fault) {
  const Descriptor& type = *table.GetDescriptor();
  const auto& places = places_[type.index()];
  std::string place = "table " + type.name();
  // Rows beyond the places didn't come from a sheet: with 10 places, row 12 is row 3 of the curve.
  // The cast keeps the comparison signed, or -1 would count as a huge row.
  if (row >= int(places.size()))
    place += ", row " + std::to_string(row - places.size() + 1) + " of its curve";
  else if (row >= 0)
    place = places[row];
  faults_.push_back(place + ": " + column + ": " + fault);
}

}  // namespace tables
