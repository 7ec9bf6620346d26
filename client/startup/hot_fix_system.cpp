/*
 * Reads the patch file that belongs to the client's version numbers from the data folder, checks
 * the signature at its head and gives the rest to the patch runtime. Init has to load cfg first,
 * because without it IsSigned answers false. SavePatch only writes the file: its signature is
 * looked at when LoadPatch reads it. The stored digest changes only when SaveMD5 is called.
 */
#include "client/startup/hot_fix_system.h"

#include <sodium.h>

#include <chrono>

#include "client/core/game_cfg.h"
#include "engine/system/files.h"
#include "engine/system/md5.h"
#include "engine/system/preferences.h"
#include "engine/system/text_format.h"
#include "platform/services.h"

namespace VelGame {

using engine::Files;
using engine::Log;

static std::string PathOf(const std::string& name) { return Files::DataFolder() + "/" + name; }

void HotFixSystem::Init() { cfg = engine::LoadData<HotFixCfg>("MyCfg/HotFixCfg"); }

// Versions 1, 4 and 27 give hotfix1_4_27.patch.bytes, so a client of another version looks for
// another file.
std::string HotFixSystem::GetHotFixFileName() {
  return engine::Format("hotfix{0}_{1}_{2}.patch.bytes", GameCfg::main_version, GameCfg::minor_version,
                        GameCfg::build_version);
}

std::string HotFixSystem::CreateMD5(std::string_view bytes) { return engine::Md5(bytes); }

bool HotFixSystem::IsSigned(std::string_view file) const {
  unsigned char key[crypto_sign_PUBLICKEYBYTES];
  size_t keySize = 0;
  // A file no longer than a signature holds no patch. sodium_hex2bin also accepts a key text that
  // is too short, so the decoded size is compared as well.
  if (!cfg || file.size() <= crypto_sign_BYTES ||
      sodium_hex2bin(key, sizeof key, cfg->publicKey.data(), cfg->publicKey.size(), nullptr, &keySize,
                     nullptr) != 0 ||
      keySize != sizeof key)
    return false;
  const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
  return crypto_sign_verify_detached(bytes, bytes + crypto_sign_BYTES, file.size() - crypto_sign_BYTES,
                                     key) == 0;
}

void HotFixSystem::LoadPatch() {
  const std::string name = GetHotFixFileName();
  const auto file = Files::Read(PathOf(name));
  if (!file) return;
  Log::Info("load patch:" + PathOf(name));
  // An empty file counts as no patch and isn't reported as unsigned.
  if (file->empty()) return;
  if (!IsSigned(*file))
    return Log::Error("The patch " + name + " is not signed by this game's makers: starting without it.");
  const auto start = std::chrono::steady_clock::now();
  // A patch that fails with a standard exception is logged and the start goes on. The time is
  // logged only after success.
  try {
    platform::OutsideServices::Get().patches->Load(std::string_view(*file).substr(crypto_sign_BYTES),
                                                   &Log::Info);
  } catch (const std::exception& error) {
    return Log::Error("Starting without the patch " + name + ": " + error.what());
  }
  const auto taken = std::chrono::steady_clock::now() - start;
  Log::Info(engine::Format("patch file {0}, using {1} ms", name,
                           std::chrono::duration_cast<std::chrono::milliseconds>(taken).count()));
}

void HotFixSystem::SaveMD5() {
  const auto file = Files::Read(PathOf(GetHotFixFileName()));
  const std::string md5 = file ? CreateMD5(*file) : "";
  engine::Preferences::SetText("HotFixMd5", md5);
  if (file) Log::Info("MD5:" + md5);
}

bool HotFixSystem::SavePatch(const std::string& name, const std::string& data) {
  return Files::WriteSafely(PathOf(name), data);
}

FIELDS(HotFixCfg, publicKey)

}  // namespace VelGame
