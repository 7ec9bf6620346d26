#include "server/tables.h"

#include <cstdlib>
#include <fstream>
#include <iostream>
#include <sstream>

#include "client/config/config.pb.h"

namespace server {

static const google::protobuf::Descriptor* TableNamed(const std::string& name) {
  return Config::item::descriptor()->file()->FindMessageTypeByName(name);
}

std::string Tables::Bytes(const std::string& name) const {
  if (folder_.empty() || !TableNamed(name)) return {};  // also keeps the name from leading out of the folder
  std::ifstream file(folder_ / name, std::ios::binary);
  std::ostringstream bytes;
  bytes << file.rdbuf();
  return bytes.str();
}

const google::protobuf::Message* Tables::Load(const std::string& name) {
  auto& table = tables_[name];
  if (table) return table.get();
  table.reset(google::protobuf::MessageFactory::generated_factory()->GetPrototype(TableNamed(name))->New());
  if (!table->ParseFromString(Bytes(name))) {
    std::cerr << "game server: table " << name << " is damaged and counts as empty\n";
    table->Clear();
  }
  return table.get();
}

int64_t Tables::Version(const std::string& name) {
  if (!TableNamed(name)) return 0;
  const auto* table = Load(name);
  return table->GetReflection()->GetInt64(*table, table->GetDescriptor()->FindFieldByNumber(2));
}

std::string Tables::Text(const std::string& key) {
  for (const auto& record : All<Config::game_define>().records())
    if (record.game_key() == key) return record.game_value();
  return {};
}

double Tables::Define(const std::string& key, double otherwise) {
  const std::string text = Text(key);
  return text.empty() ? otherwise : std::atof(text.c_str());
}

}  // namespace server
