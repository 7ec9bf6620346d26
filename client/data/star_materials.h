#pragma once
#include "client/config/config.pb.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

// How many dragons the next star uses up. Those of the two rare camps need one, whatever the rule says.
inline int32_t MaterialsOfAStar(const Config::supdragon_add_star::Record& rule, int32_t camp) {
  return camp == Msg::Dark || camp == Msg::Bright ? 1 : rule.material_num();
}

}  // namespace VelGame
