/*
 * Holds the game's settings as text by key and converts them on reading. ResetData has to run
 * before the getters find anything, and it also copies some settings into GameCfg.
 */
#include "client/data/mem_game_define.h"

#include "client/core/game_cfg.h"
#include "client/data/text_values.h"
#include "engine/system/log.h"

namespace VelGame {

void MemGameDefine::ResetData() {
  dicData_.clear();
  for (auto& record : CfgMgr::GetTable<Config::game_define>()->records()) {
    // A downloaded table stays for every later start, so a slip in it must not end one: the later record
    // counts.
    if (dicData_.contains(record.game_key()))
      engine::Log::Error("game_define has the key " + record.game_key() + " twice");
    dicData_[record.game_key()] = record.game_value();
  }
  // Read through the getters, so this must follow the loop that fills dicData_.
  GameCfg::MaxSupDragonLevel = GetValueToInt("MaxSupDragonLevel");
  GameCfg::StageMaxLevel = GetValueToInt("StageMaxLevel");
  GameCfg::ShowAutoMergeCountGuideID = GetValueToInt("AutoMergeGuideID");
  GameCfg::UIQuestTipsLongTimeGuideID = GetValueToInt("UIQuestTipsLongTimeGuideID");
}

std::string MemGameDefine::GetValue(std::string_view key) const {
  const auto found = dicData_.find(key);
  return found == dicData_.end() ? "" : found->second;
}
int32_t MemGameDefine::GetValueToInt(std::string_view key) const {
  // A missing key gives an empty text and thus -1, the same as a stored -1.
  return ToNumber<int32_t>(GetValue(key)).value_or(-1);
}
float MemGameDefine::GetValueToFloat(std::string_view key) const {
  return ToNumber<float>(GetValue(key)).value_or(-1.f);
}

int32_t MemGameDefine::GetSubClickSpeed(int32_t index) const {
  // Callers count from 0, the keys from 1: index 0 reads SubClickSpeed1.
  return GetValueToInt("SubClickSpeed" + std::to_string(index + 1));
}
int32_t MemGameDefine::GetStepClickSpeed(int32_t index) const {
  return GetValueToInt("StepClickSpeed" + std::to_string(index + 1));
}

MemGameDefine::Texts MemGameDefine::GetAdRewardList() const { return Split(GetValue("AdRewardList"), ';'); }
MemGameDefine::Texts MemGameDefine::AdRandomAry(int32_t listType) const {
  // Any type other than 0 and 1 reads the third list.
  return Split(GetValue(listType == 0 ? "AdRandomA" : listType == 1 ? "AdRandomB" : "AdRandomC"), ',');
}

void MemGameDefine::GetShopResetMaxCnt(int32_t shopType, int32_t& maxCount, int32_t& resetPrice) const {
  // Another shop type leaves both outputs as they were, so the caller has to set them beforehand.
  // A known shop without its key yields -1.
  const auto read = [&](std::string_view countKey, std::string_view priceKey) {
    maxCount = GetValueToInt(countKey);
    resetPrice = GetValueToInt(priceKey);
  };
  if (shopType == Msg::BlackShop) read("BlackShopRestMaxCnt", "BlackShopResetPrice");
  if (shopType == Msg::ArenaShop) read("ArenaShopRestMaxCnt", "ArenaShopResetPrice");
  if (shopType == Msg::GuildShop) read("GuildhopRestMaxCnt", "GuildShopResetPrice");
}

FIELDS(MemGameDefine)

}  // namespace VelGame
