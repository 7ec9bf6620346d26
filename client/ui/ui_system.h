// The interface's service: the live scene's panels, alerts, pictures and names, and the way between board and
// screen.
#pragma once
#include "client/core/singleton.h"
#include "client/data/records.h"
#include "client/data/scene_hooks.h"
#include "client/ui/ui_cfg.h"
#include "engine/ui/graphic.h"

namespace VelGame {

class DlgLockedScreen;
class DlgNote;
class PanelAlertController;
class PanelDialogController;
class UIPopupWindows;

// Holds the panels of the scene created last (each may be none), which enter themselves. Everything here may
// be asked from any scene: what needs a missing panel or camera does nothing or answers zero.
class UISystem : public Singleton<UISystem>, public Screens {
 public:
  // Also run by each scene that has a board, so that the view's corners are that scene's.
  void Init() override;

  engine::Ref<engine::Object> UICanvas;         // "Canvas" of the live scene
  engine::Ref<engine::Object> UIDragonMapRoot;  // "DragonMapRoot": where the board's dragons hang
  engine::Vec2 DragonMapRootLeftBottom{0},
      DragonMapRootRightTop{0};  // x and z of the main camera's view there
  float dragonCameraHeight = 0;  // of the main camera above the dragons
  engine::Ref<PanelAlertController> panelAlter;
  engine::Ref<PanelDialogController> panelDlg;
  engine::Ref<DlgLockedScreen> dlgLocked;
  engine::Ref<DlgNote> dlgNote;
  engine::Ref<UIPopupWindows> uiPopupWindows;
  engine::Data<UICfg> uiCfg;
  std::vector<std::string> gamePlaySceneAutoOpenDlgList;  // opened by the play scene's start, then emptied

  // --- alerts and dialogs ---
  void ShowAlterText(const std::string& text);
  void ShowGreenText(const std::string& text);
  void ShowAlertTableText(std::string_view key) override;
  void ShowGreenTableText(std::string_view key);
  void OpenDlgNote(int64_t time, const std::string& text);
  void AddPlaySceneAutoOpenDlg(const std::string& name) { gamePlaySceneAutoOpenDlgList.push_back(name); }
  // Destroys all children from that index on.
  static void DestoryChild(engine::Object& object, size_t count = 0);
  static std::string GetText(std::string_view key);
  bool HasDlg(std::string_view name) override;
  engine::Ref<engine::Object> OpenDlg(std::string_view name) override;

  // --- places. "Anchored": inside the rectangle of an interface object. ---
  engine::Vec2 ConverCfgPos2RootPos(engine::Vec2 pos) const;  // 0 to 1 over the view, to the dragons' root
  engine::Vec2 Scene2UIAnchoredPos(engine::Ref<engine::Object> object,
                                   engine::Ref<engine::Object> uiParent = {}) const;
  engine::Vec2 ScreenPos2AnchoredPos(engine::Vec2 screenPos, engine::Ref<engine::Object> uiParent = {}) const;
  engine::Vec3 UIAnchoredPos2Scene(engine::Ref<engine::Object> object, float z) const;
  engine::Vec3 UIAnchoredPos2Scene(engine::Vec3 pos, float z) const;

  // --- pictures (paths of sprites) and names ---
  static std::string GetDragonSHead(int32_t dragonID);
  static std::string GetDragonLHead(int32_t dragonID);
  static std::string GetDragonSkillIco(int32_t skillId);
  std::string GetDragonCampIco(int32_t dragonID) const;
  std::string GetDragonCampName(int32_t dragonID) const;
  // New images of the stars to show; the caller places them.
  std::vector<engine::Ref<engine::Object>> GetDragonStarIco(int32_t starLevel, engine::Object& parent) const;
  std::string GetDragonQualityName(int32_t dragonID) const;
  engine::Colour GetDragonQualityColor(int32_t dragonID) const;
  static std::string GetDragonName(int32_t dragonID);
  std::string GetDragonQualityBG(int32_t dragonID) const;
  static int32_t GetDragonStep(int32_t dragonID);
  static std::string GetItemIcon(int32_t itemID);
  static std::string GetPlayerFlag();
  static std::string GetCountryFlag(const std::string& strCountry);  // of "CN" for an unknown one
  static std::string GetPlayerResIcon(EPlayerResType resType);
  std::string GetMapName(int32_t chapterIdx) const;
  engine::Vec3 Get3DImageScale(int32_t dragonID) const;

 private:
  void OnSceneLoaded();
  bool listens_ = false;
};

}  // namespace VelGame
