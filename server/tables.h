#pragma once

#include <google/protobuf/message.h>

#include <filesystem>
#include <map>
#include <memory>
#include <string>

namespace server {

// The configuration tables, read from the files of one folder when they are first asked for. A missing or
// damaged file counts as an empty table.
class Tables {
 public:
  explicit Tables(std::filesystem::path folder) : folder_(std::move(folder)) {}

  template <class Table>
  const Table& All() {
    return static_cast<const Table&>(*Load(Table::descriptor()->name()));
  }

  // The record of this id, or null.
  template <class Table>
  const typename Table::Record* Find(int64_t id) {
    for (const auto& record : All<Table>().records())
      if (record.id() == id) return &record;
    return nullptr;
  }

  // A value of table game_define: its text, or its number with a stand-in for a missing one.
  std::string Text(const std::string& key);
  double Define(const std::string& key, double otherwise);

  // Version and file content of a table, for the client's table update. A name that is no table's has
  // version 0 and no bytes.
  int64_t Version(const std::string& name);
  std::string Bytes(const std::string& name) const;

 private:
  const google::protobuf::Message* Load(const std::string& name);

  std::filesystem::path folder_;
  std::map<std::string, std::unique_ptr<google::protobuf::Message>> tables_;
};

}  // namespace server
