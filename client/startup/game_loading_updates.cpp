// What the loading scene fetches from the server: the hot patch and the configuration tables. Each may take
// ten replies for one file; whatever goes wrong is logged, and the game starts with what it has.
#include <cctype>

#include "client/config/cfg_mgr.h"
#include "client/core/game_cfg.h"
#include "client/net/requests.h"
#include "client/startup/game_loading_scene.h"
#include "client/startup/hot_fix_system.h"
#include "engine/objects/scene.h"
#include "engine/system/preferences.h"
#include "engine/system/text_format.h"

namespace VelGame {

static constexpr int maxReq = 10;

static std::string UpperCase(std::string text) {
  for (char& letter : text) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  return text;
}

engine::Routine GameLoadingScene::IE_UpdatePatchHotfix() {
  Msg::HotfixPatchVersion mine;
  mine.set_mainversion(GameCfg::main_version);
  mine.set_minorversion(GameCfg::minor_version);
  mine.set_buildversion(GameCfg::build_version);
  const auto newest = co_await Request(mine);
  if (!newest || newest->md5code().empty()) co_return;
  const std::string digest = UpperCase(newest->md5code());
  const std::string held = engine::Preferences::GetText("HotFixMd5");
  engine::Log::Info("MD5 1:" + held);
  engine::Log::Info("MD5 2:" + newest->md5code());
  engine::Log::Info("MD5 CompareTo:" + std::to_string(std::clamp(held.compare(digest), -1, 1)));
  if (digest == held) co_return;

  // Any other name would overwrite some file of the player, and never be loaded.
  std::string data;
  bool isFinish = false;
  const bool isOurs = newest->filename() == HotFixSystem::GetHotFixFileName();
  for (int nowReq = 0; isOurs && !isFinish && nowReq < maxReq; ++nowReq) {
    Msg::UpdateHotfixPatch chunk;
    chunk.set_filename(newest->filename());
    chunk.set_updateoffset(int32_t(data.size()));
    const auto reply = co_await Request(chunk);
    if (!reply) continue;
    data += reply->bytedata();
    isFinish = int64_t(data.size()) >= reply->maxlen();
  }
  auto& hotFix = HotFixSystem::Instance();
  if (!isFinish || HotFixSystem::CreateMD5(data) != digest || !hotFix.SavePatch(newest->filename(), data)) {
    engine::Log::Error(newest->filename() + "Hotfix Update Error!");
    co_return;
  }
  hotFix.SaveMD5();
  engine::Scenes::Get().Load("GameMainScene");   // loads the patch, and logs in anew
  co_await engine::Until([] { return false; });  // until this scene ends
}

engine::Routine GameLoadingScene::IE_UpdateStaticTable(float stepNum, int32_t nowStep) {
  SetStatus("同步静态表");
  Msg::TableVersion held;
  for (auto& name : CfgMgr::TableNames()) {
    auto& table = *held.add_tabledata();
    table.set_tablename(name);
    table.set_tablever(CfgMgr::GetTableVersion(name));
  }
  const auto newer = co_await Request(held);
  if (!newer) co_return;
  const auto count = float(newer->tabledata_size());
  for (int i = 0; i < newer->tabledata_size(); ++i) {
    co_await IE_UpdateStatciTableItem(newer->tabledata(i).tablename());
    co_await IE_ProgressBar((float(nowStep) + float(i) / count) / stepNum, 0);
  }
}

engine::Routine GameLoadingScene::IE_UpdateStatciTableItem(std::string tableName) {
  const auto& known = CfgMgr::TableNames();
  if (std::find(known.begin(), known.end(), tableName) == known.end()) {
    engine::Log::Error("The server wants to update a table that this version doesn't have: " + tableName);
    co_return;
  }
  Msg::Table request;
  request.set_tablename(tableName);
  request.set_oldversion(CfgMgr::GetTableVersion(tableName));
  std::string data;
  for (int nowReq = 0; nowReq < maxReq; ++nowReq) {
    request.set_offset(int32_t(data.size()));
    const auto reply = co_await Request(request);
    if (reply && reply->rlt() == Msg::TableResponse::HasLatest) {
      engine::Log::Info(tableName + "表已经是最新的");
      co_return;
    }
    if (!reply || reply->rlt() != Msg::TableResponse::NeedUpdate) {
      engine::Log::Warning(tableName + "表更新出错了！！");
      continue;
    }
    data += reply->bytedata();
    if (int64_t(data.size()) < reply->total()) continue;
    if (engine::Guarded("table sync", [&] { CfgMgr::SaveTable(tableName, data); })) {
      CfgMgr::ReloadTable(tableName);
      engine::Log::Info(engine::Format("Updated Tabel {0} {1}", tableName, data.size()));
    }
    co_return;
  }
  engine::Log::Error(tableName + " Table Update Error!");
}

}  // namespace VelGame
