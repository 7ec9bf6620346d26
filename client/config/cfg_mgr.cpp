/*
 * Keeps one protobuf message for each message type of the schema, in a vector where a table's
 * place is the index of its type. Names and C++ types both lead to that index through descriptors,
 * so nothing here lists the tables. Load fills a place from a download or the game's resources,
 * SaveTable from the bytes it is given, and both check them with Decode.
 */
#include "client/config/cfg_mgr.h"

#include "client/core/game_cfg.h"
#include "engine/system/files.h"
#include "engine/system/log.h"
#include "engine/system/resources.h"
#include "engine/system/text_format.h"

namespace VelGame {
namespace {

using engine::Files;
using engine::Log;
using google::protobuf::Descriptor;
using google::protobuf::Message;
using TableMessage = std::shared_ptr<const Message>;

// Any message of the schema would do; item only leads to the file that declares them.
const google::protobuf::FileDescriptor& Schema() { return *Config::item::descriptor()->file(); }

const Descriptor& TableType(const std::string& name) {
  const Descriptor* type = Schema().FindMessageTypeByName(name);
  if (!type) throw std::runtime_error("no static config table:" + name);
  return *type;
}

std::shared_ptr<Message> EmptyTable(const Descriptor& type) {
  auto* factory = google::protobuf::MessageFactory::generated_factory();
  return std::shared_ptr<Message>(factory->GetPrototype(&type)->New());
}
TableMessage Decode(const Descriptor& type, const std::string& bytes) {
  const auto table = EmptyTable(type);
  // Protobuf parses zero bytes without complaint into a message of defaults, so emptiness has to
  // be ruled out first.
  return !bytes.empty() && table->ParseFromString(bytes) ? table : nullptr;  // each has at least its version
}

// Downloads belong to one version of the game, whose tables they replace.
std::string DownloadPath(const std::string& table) {
  // With the version 0, 10, 2 the table item lies at cfgdata0_10_2/item in the data folder.
  return engine::Format("{0}/cfgdata{1}_{2}_{3}/{4}", Files::DataFolder(), GameCfg::main_version,
                        GameCfg::minor_version, GameCfg::build_version, table);
}

// A download that can't be read is removed, so that the next sync fetches the table again.
TableMessage Load(const Descriptor& type) {
  const std::string& name = type.name();
  const std::string path = DownloadPath(name);
  if (Files::Exists(path)) {
    if (auto bytes = Files::Read(path))
      if (auto table = Decode(type, *bytes)) return table;
    Log::Warning("The downloaded table " + name + " is damaged; the one that came with the game serves.");
    Files::Delete(path);
  }
  if (auto bytes = engine::Resources::Bytes("Config/" + name))
    if (auto table = Decode(type, *bytes)) return table;
  Log::Error("The game's table " + name + " is missing or damaged. Please install the game again.");
  // Not null, because GetTableVersion and the key lookups read through the pointer unchecked; with
  // no records a search just finds nothing.
  return EmptyTable(type);
}

std::vector<TableMessage>& Tables() {
  static std::vector<TableMessage> tables = [] {
    std::vector<TableMessage> all;
    for (int i = 0; i < Schema().message_type_count(); ++i) all.push_back(Load(*Schema().message_type(i)));
    return all;
  }();
  return tables;
}

}  // namespace

const TableMessage& CfgMgr::At(int index) { return Tables()[index]; }

const std::vector<std::string>& CfgMgr::TableNames() {
  static const std::vector<std::string> names = [] {
    std::vector<std::string> all;
    for (int i = 0; i < Schema().message_type_count(); ++i) all.push_back(Schema().message_type(i)->name());
    return all;
  }();
  return names;
}

std::int64_t CfgMgr::GetTableVersion(const std::string& name) {
  const Descriptor& type = TableType(name);
  const Message& table = *At(type.index());
  // Field number 2 has to be an int64 in every table, or the reflection call aborts.
  return table.GetReflection()->GetInt64(table, type.FindFieldByNumber(2));
}

void CfgMgr::SaveTable(const std::string& name, const std::string& data) {
  const Descriptor& type = TableType(name);
  auto table = Decode(type, data);
  if (!table) throw std::runtime_error("the server sent a damaged table " + name);
  // Decoding came first, so damaged bytes change nothing. The new pointer makes FindIn rebuild its
  // key map at the next lookup. If the write below fails, the new table still stays current for
  // this run.
  Tables()[type.index()] = std::move(table);
  if (!Files::WriteSafely(DownloadPath(name), data))
    throw std::runtime_error("the table " + name + " can't be stored; is the disk full?");
}

void CfgMgr::ReloadTable(const std::string& name) {
  Log::Info("Reload table:" + name);
  const Descriptor& type = TableType(name);
  // Without a usable download this goes back to the table that came with the game.
  Tables()[type.index()] = Load(type);
}

void CfgMgr::ThrowMissing(const std::string& table, int key) { ThrowMissing(table, std::to_string(key)); }

void CfgMgr::ThrowMissing(const std::string& table, std::string_view key) {
  throw std::out_of_range("the table " + table + " has no record " + std::string(key));
}

}  // namespace VelGame
