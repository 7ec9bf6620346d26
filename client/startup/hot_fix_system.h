// Patches of the running game.
#pragma once
#include "client/core/singleton.h"

namespace VelGame {

// What a patch may be: set in data/MyCfg/HotFixCfg.json.
class HotFixCfg : public engine::Asset {
  ASSET(HotFixCfg)
 public:
  // Whose patches run: an Ed25519 key as 64 hexadecimal digits. Empty: nobody's.
  std::string publicKey;
};

// Keeps the patch file of this version of the client, and hands it to the patch runtime at each start. The
// file is the signature of the patch, 64 bytes, followed by the patch; without a right one it never runs.
class HotFixSystem : public Singleton<HotFixSystem> {
 public:
  engine::Data<HotFixCfg> cfg;

  void Init() override;
  static std::string GetHotFixFileName();
  static std::string CreateMD5(std::string_view bytes);  // 32 hexadecimal digits, in capitals
  void LoadPatch();
  // Notes the digest of the file in the preference "HotFixMd5": the server's is compared with it.
  void SaveMD5();
  // False when it can't be stored.
  bool SavePatch(const std::string& name, const std::string& data);

 private:
  bool IsSigned(std::string_view file) const;
};

}  // namespace VelGame
