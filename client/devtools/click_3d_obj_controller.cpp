/*
 * Watches the pointer each frame and acts only in the frame in which a press begins. A press on
 * the interface is logged and goes no further; any other is sent into the world as a ray from the
 * camera.
 */
#include "client/devtools/click_3d_obj_controller.h"

#include "engine/objects/scene.h"
#include "engine/scene/line.h"
#include "engine/ui/pointer.h"

namespace VelGame {

using engine::Log;

void Click3DObjController::OnFrame() {
  const auto& pointer = engine::Pointer::Get();
  if (!pointer.WentDown()) return;
  if (pointer.IsOverInterface())
    return Log::Info("当前点击在UI上" + (pointer.Selected() ? pointer.Selected()->name : ""));

  CustomRay = engine::Ray::Through(*camera, pointer.Position());
  const auto line = engine::Create("devtools/debug_line", object());
  line->Find<engine::Line>()->SetPoints({CustomRay.origin, ObjHit.point});
  engine::Destroy(line, 2);

  // A solid farther away than 100 counts as nothing hit.
  ObjHit = engine::Solid::CastRay(CustomRay, 100);
  Log::Info(ObjHit.solid ? "Click Object:" + ObjHit.solid->Name() : "Click Null");
}

FIELDS(Click3DObjController, camera)

}  // namespace VelGame
