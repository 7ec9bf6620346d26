// The store of the configuration tables.
#pragma once
#include <google/protobuf/message.h>

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "client/config/config.pb.h"

namespace VelGame {

// Tables and records are shared: who keeps one may go on reading it after a sync has replaced its table.
template <class T>
using TablePtr = std::shared_ptr<const T>;
template <class T>
using RecordPtr = std::shared_ptr<const typename T::Record>;

// Holds the 39 tables that carry the game's balance. The first use loads them all: a table downloaded earlier
// wins over the one that came with the game. Nobody changes a table or a record. Main thread only.
//
//   for (const auto& offer : CfgMgr::GetTable<Config::shop>()->records()) ...
//   CfgMgr::GetRecordById<Config::item>(id)->icon()
class CfgMgr {
 public:
  template <class T>
  static TablePtr<T> GetTable() {
    return std::static_pointer_cast<const T>(At(T::descriptor()->index()));
  }

  // The record with this key; an exception when there is none.
  template <class T>
  static RecordPtr<T> GetRecordById(int id) {
    return Demand(GetTable<T>(), id);
  }
  template <class T>
  static RecordPtr<T> GetRecordById(std::string_view id) {
    return Demand(GetTable<T>(), id);
  }
  template <class T>
  static RecordPtr<T> GetRecordByLevel(int level) {
    return Demand(GetTable<T>(), level);
  }
  template <class T>
  static RecordPtr<T> GetRecordByGameKey(std::string_view gameKey) {
    return Demand(GetTable<T>(), gameKey);
  }

  // The same in a table that the caller has kept, which a sync may have replaced since.
  template <class T>
  static RecordPtr<T> GetRecordById(const TablePtr<T>& obj, const auto& id) {
    return Demand(obj, id);
  }
  template <class T>
  static RecordPtr<T> GetRecordByLevel(const TablePtr<T>& obj, int level) {
    return Demand(obj, level);
  }
  template <class T>
  static RecordPtr<T> GetRecordByGameKey(const TablePtr<T>& obj, std::string_view gameKey) {
    return Demand(obj, gameKey);
  }

  // For a key that may be missing, such as one that the server sent: none gives null.
  template <class T, class Key>
  static RecordPtr<T> FindRecord(const Key& key) {
    return FindIn(GetTable<T>(), key);
  }

  // In the order of the schema.
  static const std::vector<std::string>& TableNames();
  static std::int64_t GetTableVersion(const std::string& name);

  // Makes a downloaded table current and stores it for the next start. Bytes that are no such table, or that
  // can't be stored, are reported by an exception; the file of the earlier download then stays as it was.
  static void SaveTable(const std::string& name, const std::string& data);
  static void ReloadTable(const std::string& name);

 private:
  // The first column of every table is its key: a number or a text.
  static auto KeyOf(const auto& record) {
    if constexpr (requires { record.game_key(); }) {
      return std::string_view(record.game_key());
    } else if constexpr (requires { record.id(); }) {
      if constexpr (std::is_integral_v<std::decay_t<decltype(record.id())>>)
        return record.id();
      else
        return std::string_view(record.id());
    } else {
      return record.level();
    }
  }

  template <class T>
  struct KeyMap {
    using Record = typename T::Record;
    TablePtr<T> table;
    std::unordered_map<decltype(KeyOf(std::declval<const Record&>())), const Record*> records;

    void Build(TablePtr<T> from) {
      records.clear();
      table = std::move(from);
      records.reserve(table->records_size());
      for (const Record& record : table->records()) records[KeyOf(record)] = &record;
    }
  };
  template <class T>
  static inline KeyMap<T> keyMap;

  template <class T, class Key>
  static RecordPtr<T> FindIn(const TablePtr<T>& table, const Key& key) {
    auto& map = keyMap<T>;
    if (map.table != table) map.Build(table);
    auto found = map.records.find(key);
    return found == map.records.end() ? nullptr : RecordPtr<T>(table, found->second);
  }
  template <class T, class Key>
  static RecordPtr<T> Demand(const TablePtr<T>& table, const Key& key) {
    if (auto record = FindIn(table, key)) return record;
    ThrowMissing(T::descriptor()->name(), key);
  }
  [[noreturn]] static void ThrowMissing(const std::string& table, int key);
  [[noreturn]] static void ThrowMissing(const std::string& table, std::string_view key);

  static const std::shared_ptr<const google::protobuf::Message>& At(int index);
};

}  // namespace VelGame
