// Small pieces of staging: a curtain, effects in turn, and models that don't all move in step. They hold no
// game data.
#pragma once
#include "engine/objects/routine.h"
#include "engine/scene/picture.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class DragonMapController;

// A picture over the whole screen that fades in and out.
class PanelBlockSceneController : public engine::InterfacePart {
  COMPONENT(PanelBlockSceneController)
 public:
  float fadeTime = 2;

  void ShowBlockScene();  // at once
  void HideBlockScene();
  // They answer how long it takes.
  float AnimHideBlockScene();
  float AnimShowBlockScene();
  bool IsPlay() const { return plays_; }  // also when the fade is over, until ClearSeq
  void ClearSeq();

 private:
  engine::Ref<engine::CanvasGroup> Group() { return object().Need<engine::CanvasGroup>(); }
  float FadeTo(float alpha);
  engine::Tween seq_;
  bool plays_ = false;
};

// Shows effects one after another, and hides meanwhile what would disturb them.
class MergeSupDragonEffectController : public engine::Component {
  COMPONENT(MergeSupDragonEffectController)
 public:
  class AniData : public engine::Asset {  // one effect and for how long it is seen
    ASSET(AniData)
   public:
    engine::Ref<engine::Object> ani;
    float time = 0;
  };
  std::vector<AniData> effectObject;
  engine::Ref<engine::ScenePicture> sprBlack;  // once shown, it stays
  std::vector<engine::Ref<engine::Object>> disObjectList;

  void PlayList();
  float allTime = 0;  // how long the list takes, from PlayList on

 private:
  engine::Sequence seq_;
  std::vector<engine::Ref<engine::Object>> hidden_;  // to come back; also those of a list that was cut short
};

// Two places for effects, which buttons or movements fill and clear.
class ImageRandomDragonController : public engine::Component {
  COMPONENT(ImageRandomDragonController)
 public:
  engine::Ref<engine::Object> effectRoot, randomEffect1, randomEffect2;  // the latter two are templates

  void CreateEffect1();
  void ClearEffect1() { engine::Destroy(nowEffect1_); }
  void CreateEffect2();
  void ClearEffect2() { engine::Destroy(nowEffect2_); }

 private:
  engine::Ref<engine::Object> nowEffect1_, nowEffect2_;
};

// Shows a super dragon: it makes its entrance before a point of the screen and then stands on a cell of the
// formation. A trial of its own; the play scene stages its entrances itself.
class SupDragonEnterController : public engine::Component {
  COMPONENT(SupDragonEnterController)
 public:
  engine::Ref<engine::Object> uiPosTransform;

  engine::Ref<DragonMapController> CreateDragonMap(int32_t dragonID);
  engine::Routine IE_CreateDragon(int32_t dragonID, int32_t gridIdx);

 protected:
  void OnStarted() override { Start(IE_CreateDragon(22, 0)); }
};

// Begins a model's movement anywhere in it.
class AnimatorRandomBeginFrame : public engine::Component {
  COMPONENT(AnimatorRandomBeginFrame)
 public:
  std::string actName;

 protected:
  void OnStarted() override;
};

// Plays a movement whenever its object appears.
class AnimtorPlayActionController : public engine::Component {
  COMPONENT(AnimtorPlayActionController)
 public:
  std::string stateName;

 protected:
  void OnEnabled() override;
};

}  // namespace VelGame
