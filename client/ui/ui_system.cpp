/*
 * Gives screens one place for alerts, dialogs, position conversions and the pictures and names of
 * game data. Init() finds the scene's roots, loads uiCfg and measures the visible part of the
 * dragon map; the conversions and lookups rely on those results. Most picture and name lookups go
 * from an id to a table record, and from a number in that record to a list in uiCfg or straight to
 * a path.
 */
#include "client/ui/ui_system.h"

#include "client/config/cfg_mgr.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/ui/dlg_note.h"
#include "client/ui/panel_alert_controller.h"
#include "client/ui/panel_dialog_controller.h"
#include "engine/objects/scene.h"
#include "engine/scene/camera.h"
#include "engine/ui/plain_text.h"

namespace VelGame {

void UISystem::Init() {
  auto& scenes = engine::Scenes::Get();
  SceneHooks::screens = static_cast<Screens*>(this);
  UICanvas = scenes.FindObject("Canvas");
  UIDragonMapRoot = scenes.FindObject("DragonMapRoot");
  if (!uiCfg) uiCfg = engine::LoadData<UICfg>("MyCfg/UICfg");
  // Subscribes once, however often Init() runs; a second listener would repeat the search after
  // each scene load.
  if (!std::exchange(listens_, true))
    scenes.loaded.Add(engine::Ref<engine::Entity>(*this), [this](const std::string&) { OnSceneLoaded(); });
  const auto camera = engine::Camera::Main();
  // Without a map root or a main camera the corners keep their former values.
  if (!UIDragonMapRoot || !camera) return;
  // The height of the camera above the map serves as the viewing depth, so the two viewport
  // corners are projected onto the map's level. The map lies in x and z, hence low.z and high.z as
  // the second coordinate.
  const float depth = camera->object().WorldPosition().y - UIDragonMapRoot->WorldPosition().y;
  const auto low = camera->ViewportToWorld({0, 0, depth}), high = camera->ViewportToWorld({1, 1, depth});
  DragonMapRootLeftBottom = {low.x, low.z};
  DragonMapRootRightTop = {high.x, high.z};
}
// The canvas is looked up by name again after each load, so that UICanvas refers to the one of the
// present scenes.
void UISystem::OnSceneLoaded() { UICanvas = engine::Scenes::Get().FindObject("Canvas"); }

// --- alerts and dialogs ---

void UISystem::ShowAlterText(const std::string& text) {
  if (panelAlter) panelAlter->ShowAlert(text, 0);
}
void UISystem::ShowGreenText(const std::string& text) {
  if (panelAlter) panelAlter->ShowAlert(text, 1);
}
void UISystem::ShowAlertTableText(std::string_view key) { ShowAlterText(GetText(key)); }
void UISystem::ShowGreenTableText(std::string_view key) { ShowGreenText(GetText(key)); }
std::string UISystem::GetText(std::string_view key) { return TableText(std::string(key)); }

void UISystem::OpenDlgNote(int64_t time, const std::string& text) {
  // Text and time are set before the dialog opens; without a dlgNote nothing happens.
  if (!dlgNote) return;
  dlgNote->noteTime = time;
  dlgNote->textNote->text = engine::PlainText(text);
  panelDlg->OpenDlg(DlgNote::DlgName);
}
bool UISystem::HasDlg(std::string_view name) { return panelDlg && panelDlg->GetDlg(name); }
engine::Ref<engine::Object> UISystem::OpenDlg(std::string_view name) {
  if (!panelDlg) engine::Log::Error("Not Find Dialog name:" + std::string(name));
  // With no dialog panel this yields null after the error is logged, so callers have to test the
  // result.
  const auto dialog = panelDlg ? panelDlg->OpenDlg(name) : nullptr;
  return dialog ? engine::Ref<engine::Object>(dialog->object()) : nullptr;
}
void UISystem::DestoryChild(engine::Object& object, size_t count) {
  // Keeps the first count children and goes from the back: with 5 children and a count of 2 it
  // destroys 4, 3 and 2. Going down keeps the remaining indices valid even if a child leaves the
  // list at once.
  for (size_t i = object.ChildCount(); i-- > count;) engine::Destroy(object.Child(i));
}

// --- places ---

engine::Vec2 UISystem::ConverCfgPos2RootPos(engine::Vec2 pos) const {
  // Turns 0 to 1 into a place around the centre: 0.5 gives 0, 1 gives the right top corner, 0 its
  // mirror image. With a right edge at 4, an x of 0.75 becomes 2. It relies on the map being
  // centred on the origin.
  return (pos - engine::Vec2(0.5f)) * 2.f * DragonMapRootRightTop;
}
engine::Vec2 UISystem::Scene2UIAnchoredPos(engine::Ref<engine::Object> object,
                                           engine::Ref<engine::Object> uiParent) const {
  const auto camera = engine::Camera::Main();
  if (!object || !camera) return engine::Vec2(0);
  // Goes through screen coordinates, the common ground of the scene's camera and the interface's
  // rectangles.
  return ScreenPos2AnchoredPos(engine::Vec2(camera->WorldToScreen(object->WorldPosition())), uiParent);
}
engine::Vec2 UISystem::ScreenPos2AnchoredPos(engine::Vec2 screenPos,
                                             engine::Ref<engine::Object> uiParent) const {
  // Without a parent, the canvas's second child is the frame of reference, so the order of the
  // canvas's children matters.
  if (!uiParent && UICanvas) uiParent = UICanvas->Child(1);
  return uiParent && uiParent->rect() ? uiParent->rect()->ToLocalPoint(screenPos) : engine::Vec2(0);
}
engine::Vec3 UISystem::UIAnchoredPos2Scene(engine::Ref<engine::Object> object, float z) const {
  // The object's world x and y are taken as screen coordinates, and z as the depth at which the
  // scene point is wanted.
  return object && object->rect() ? UIAnchoredPos2Scene(object->WorldPosition(), z) : engine::Vec3(0);
}
engine::Vec3 UISystem::UIAnchoredPos2Scene(engine::Vec3 pos, float z) const {
  const auto camera = engine::Camera::Main();
  return camera ? camera->ScreenToWorld({pos.x, pos.y, z}) : engine::Vec3(0);
}

// --- pictures and names ---

namespace {
// The entry of a list that a table's number picks; a plain T when the number lies outside.
template <class T>
T Pick(const std::vector<T>& list, int32_t index) {
  // The sign is tested before the cast; -1 as size_t would be a huge number.
  return index >= 0 && size_t(index) < list.size() ? list[size_t(index)] : T{};
}
auto DragonRecord(int32_t id) { return CfgMgr::GetRecordById<Config::dragon_map>(id); }
}  // namespace

std::string UISystem::GetDragonSHead(int32_t dragonID) {
  return "SpriteAtlas/s_headSpriteAtlas/" + DragonRecord(dragonID)->s_head_icon();
}
std::string UISystem::GetDragonLHead(int32_t dragonID) {
  return "SpriteAtlas/l_headSpriteAtlas/" + DragonRecord(dragonID)->l_head_icon();
}
std::string UISystem::GetDragonSkillIco(int32_t skillId) {
  return CfgMgr::GetRecordById<Config::dragon_skill_item>(skillId)->skill_img();
}
std::string UISystem::GetDragonCampIco(int32_t dragonID) const {
  const int32_t camp = DragonRecord(dragonID)->camp();
  auto icon = Pick(uiCfg->dragonCampIco, camp);
  // An entry left blank and a camp outside the list both end up here; the caller still gets the
  // empty name.
  if (icon.empty())
    engine::Log::Warning(engine::Format("Get Dragon Camp Ico Error!dragonID:{0}, camp:{1}", dragonID, camp));
  return icon;
}
std::string UISystem::GetDragonCampName(int32_t dragonID) const {
  return TableText(Pick(uiCfg->dragonCampName, DragonRecord(dragonID)->camp()));
}
std::vector<engine::Ref<engine::Object>> UISystem::GetDragonStarIco(int32_t starLevel,
                                                                    engine::Object& parent) const {
  // Caps the level first, which also limits how many objects are made below.
  starLevel = std::min(starLevel, GameCfg::MaxSupDragonStar);
  std::vector<engine::Ref<engine::Object>> stars;
  const auto picture = Pick(uiCfg->dragonStarIco, starLevel > 5 ? 2 : 1);
  // Above five, the second picture stands for the stars beyond the fifth: level 5 makes five stars
  // of picture 1, level 7 two of picture 2. Level 0 makes none. Each call adds new children to
  // parent, so a caller that refreshes has to remove the old ones.
  for (int32_t i = 0; i < (starLevel > 5 ? starLevel - 5 : starLevel); ++i) {
    auto& star = parent.AddChild("star");
    auto& image = star.Add<engine::Image>();
    image.sprite = picture;
    image.takesHits = false;
    image.SetNativeSize();
    stars.push_back(star);
  }
  return stars;
}
std::string UISystem::GetDragonQualityName(int32_t dragonID) const {
  return TableText(Pick(uiCfg->dragonQualityName, DragonRecord(dragonID)->quality()));
}
engine::Colour UISystem::GetDragonQualityColor(int32_t dragonID) const {
  const auto& colours = uiCfg->dragonQualityColor;
  const int32_t quality = DragonRecord(dragonID)->quality();
  // Doesn't use Pick(), because a quality outside the list is to give {0, 0, 0, 1} and not a plain
  // Colour.
  return quality >= 0 && size_t(quality) < colours.size() ? colours[size_t(quality)]
                                                          : engine::Colour{0, 0, 0, 1};
}
std::string UISystem::GetDragonName(int32_t dragonID) { return TableText(DragonRecord(dragonID)->name()); }
std::string UISystem::GetDragonQualityBG(int32_t dragonID) const {
  return Pick(uiCfg->dragonQualityBg1, DragonRecord(dragonID)->quality());
}
int32_t UISystem::GetDragonStep(int32_t dragonID) { return DragonRecord(dragonID)->step(); }
std::string UISystem::GetItemIcon(int32_t itemID) {
  return CfgMgr::GetRecordById<Config::item>(itemID)->icon();
}

std::string UISystem::GetPlayerFlag() { return GetCountryFlag(Player().playerRegion); }
std::string UISystem::GetCountryFlag(const std::string& strCountry) {
  // An unknown region falls back to the record of "CN", so FindRecord() is used first, whose
  // result can be tested.
  auto record = CfgMgr::FindRecord<Config::country>(std::string_view(strCountry));
  if (!record) record = CfgMgr::GetRecordById<Config::country>(std::string_view("CN"));
  return "NationalFlag/" + record->flag();
}
std::string UISystem::GetPlayerResIcon(EPlayerResType resType) {
  switch (resType) {
    case EPlayerResType::Gold:
      return "Item/Ico/1";
    case EPlayerResType::Gem:
      return "Item/Ico/2";
    case EPlayerResType::Exp:
      return "Item/Ico/3";
    case EPlayerResType::GraduateCoin:
      return "Item/Ico/28";
    case EPlayerResType::DragonLvExp:
      return "Item/Ico/38";
    case EPlayerResType::DragonBreakStone:
      return "Item/Ico/39";
    // Both kinds of scroll share one picture; types not listed give an empty name.
    case EPlayerResType::MergeScroll:
    case EPlayerResType::GachaMergeScroll:
      return "Item/Ico/ico_mergescroll";
    default:
      return "";
  }
}
std::string UISystem::GetMapName(int32_t chapterIdx) const {
  return TableText(Pick(uiCfg->mapName, chapterIdx));
}
engine::Vec3 UISystem::Get3DImageScale(int32_t dragonID) const {
  for (auto& entry : uiCfg->scale3DImageList)
    if (entry.id == dragonID) return engine::Vec3(entry.scale);
  return engine::Vec3(1.25f);
}

}  // namespace VelGame
