// The 39 tables while they are made, and the faults found in them.
#pragma once
#include <google/protobuf/message.h>

#include <memory>
#include <string>
#include <vector>

#include "client/config/config.pb.h"

namespace tables {

// Every table has a sheet, a text file with a line for each row and a tab between two cells:
//   - The first line holds the names of the columns. A column that is left out keeps its default, and so does
//     an empty cell. Rows without a column of ids are numbered.
//   - The numbers of a list are separated by commas. "\n" in a text starts a new line.
//   - Lines that begin with "#" are notes.
// A folder with the name of a table holds several sheets of it, which are read in alphabetical order.
// A table without a sheet is empty. Rows that follow a curve come from curves.cpp instead.
class Workbook {
 public:
  Workbook();

  template <class T>
  T& Get() {
    return static_cast<T&>(At(T::descriptor()->index()));
  }
  google::protobuf::Message& At(int index) { return *tables_[index]; }  // in the order of the schema

  void ReadSheets(const std::string& folder);
  // A file for each table, with a version that changes whenever its rows do.
  void WriteTables(const std::string& folder);

  // Faults read like "content/tables/shop.tsv:12: item_id: there is
  // no 77 in the table item". Row -1 stands for one that is missing.
  void Report(const google::protobuf::Message& table, int row, const std::string& column,
              const std::string& fault);
  const std::vector<std::string>& Faults() const { return faults_; }

 private:
  void ReadSheet(const std::string& path, google::protobuf::Message& table);

  std::vector<std::unique_ptr<google::protobuf::Message>> tables_;
  std::vector<std::vector<std::string>> places_;  // by table and row: the line of the sheet
  std::vector<std::string> faults_;
};

}  // namespace tables
