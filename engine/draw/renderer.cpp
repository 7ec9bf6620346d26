/*
 * Draws one frame of the world: first the cameras whose pictures the interface shows, each into a
 * Target of its own, then the cameras of the screen and the canvases, merged by order, into the
 * window's column. For each camera FindModels fills seen_, which DrawCamera reads to draw solid
 * models, ground quads, clear models and effects, in that order. onto_ tells DrawFilter whether a
 * target or the window is being drawn on, so it must match the bound framebuffer. The lists and
 * vectors are shared by all cameras and refilled for each. Everything here needs a current GL
 * context.
 */
#include "engine/draw/renderer.h"

#include "engine/scene/camera.h"
#include "engine/scene/display.h"
#include "engine/scene/material.h"

namespace engine {

namespace {

// Starting again each hour keeps the steps of a float below a thousandth of a second. The shine of
// quads repeats every 2.5 seconds, which fits 1440 times into the hour, so it doesn't jump there.
float Seconds() { return float(std::fmod(Now().time, 3600.0)); }  // what shaders see of the time

Facing FacingOf(const Camera& camera) {
  // The first three columns are the camera's axes; normalizing takes its scale out of them.
  const Mat4& world = camera.object().WorldMatrix();
  Facing facing{
      glm::normalize(Vec3(world[0])), glm::normalize(Vec3(world[1])), glm::normalize(Vec3(world[2])), {}};
  if (!camera.orthographic) facing.eye = Vec3(world[3]);
  return facing;
}

// What lies below a rectangle belongs to the interface, which draws it itself.
bool IsInInterface(const Object& object) {
  // Starts at the object itself, so one with its own rectangle counts too.
  for (Ref<Object> at = const_cast<Object*>(&object); at; at = at->Parent())
    if (at->rect()) return true;
  return false;
}

template <class T>
bool IsSeen(const Camera& camera, const T& component) {
  return camera.Sees(component.object().layer) && !IsInInterface(component.object());
}

// Most of a map is out of sight, and its pictures then stay off the card.
bool IsInView(const ScenePicture& picture, const ViewPoint& from) {
  const Mat4& world = picture.object().WorldMatrix();
  const Vec2 size = picture.Size() * Vec2(glm::length(Vec3(world[0])), glm::length(Vec3(world[1])));
  // Tests a ball around the object's place with half the diagonal as radius, which holds however
  // the picture is turned: 3 by 4 gives 2.5.
  return from.Sees(Vec3(world[3]), glm::length(size) / 2);
}

bool IsSmooth() { return Display::quality == 0; }

// Goes by the driver's name, as these three draw on the processor. Needs the context already.
bool HasGraphicsCard() {
  const std::string driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return std::ranges::none_of(std::array{"llvmpipe", "softpipe", "SwiftShader"},
                              [&](auto* name) { return driver.find(name) != driver.npos; });
}

void Clear(Colour colour, GLbitfield what) {
  // Multiplied by alpha, like all colours that the quads blend with.
  glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
  glClear(what);
}
void ClearFor(const Camera& camera) {
  if (camera.clears == Camera::Clears::everything) Clear(camera.background, GL_COLOR_BUFFER_BIT);
}

}  // namespace

Column Column::In(Vec2 windowSize) {
  const Vec2 fit = windowSize / Display::size;
  // A Display::size of 720 by 1280 in a window of 1000 by 1280 stays as it is, with its corner at
  // (140, 0). At least one pixel remains, so that a division by this size is possible even in a
  // tiny window.
  const Vec2 size = glm::max(glm::round(Display::size * std::min(fit.x, fit.y)), Vec2(1));
  return {glm::floor((windowSize - size) / 2.f), size};
}

Renderer::Renderer()
    : quads_(glyphs_.Texture()),
      interface_(quads_, glyphs_, [this](Ref<Camera> camera) { return TargetOf(camera).texture; }),
      softEdges_(HasGraphicsCard() ? nullptr : std::make_shared<Material>("Camera/SoftEdges")) {}

Renderer::~Renderer() { glDeleteTextures(1, &below_); }

Renderer::Target::~Target() {
  glDeleteTextures(1, &texture);
  for (GLuint* one : {&frame, &smoothFrame}) glDeleteFramebuffers(1, one);
  for (GLuint* one : {&smoothColour, &smoothDepth}) glDeleteRenderbuffers(1, one);
}

// Leaves the smooth frame bound with a fitting viewport, ready to draw on. It clears nothing; that
// is up to the caller.
void Renderer::Target::Begin(Vec2 pixels, bool smooth) {
  const GLsizei width = GLsizei(pixels.x), height = GLsizei(pixels.y);
  if (!texture) {
    glGenTextures(1, &texture);
    glGenFramebuffers(1, &frame);
    glGenFramebuffers(1, &smoothFrame);
    glGenRenderbuffers(1, &smoothColour);
    glGenRenderbuffers(1, &smoothDepth);
  }
  // Storage is renewed only when size or samples change. A new target has size 0, so its first
  // Begin with real pixels always gets here.
  if (const int wanted = smooth ? 4 : 0; size != pixels || samples != wanted) {
    size = pixels;
    samples = wanted;
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // The default filter expects smaller copies of the texture, and without them it could not be
    // sampled.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glBindRenderbuffer(GL_RENDERBUFFER, smoothColour);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, smoothDepth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, smoothColour);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, smoothDepth);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame);
  glViewport(0, 0, width, height);
}

void Renderer::Target::Finish() {
  const GLint width = GLint(size.x), height = GLint(size.y);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  // Copying into a frame with one sample merges the samples of each pixel. Afterwards the frames
  // bound for reading and drawing differ, so whoever draws next has to bind again.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

size_t Renderer::Target::Bytes() const {
  // Four bytes for the texture, and four each of colour and depth for every sample: 36 for a pixel
  // with four samples, 12 without.
  return size_t(size.x) * size_t(size.y) * size_t(4 + 8 * std::max(samples, 1));
}

size_t Renderer::Bytes() const {
  size_t bytes = quads_.Bytes() + models_.Bytes() + Glyphs::Bytes() + layer_.Bytes();
  for (auto& target : targets_) bytes += target->Bytes();
  return bytes;
}

Renderer::Target& Renderer::TargetOf(Ref<Camera> camera) {
  for (auto& target : targets_)
    if (target->camera == camera) return *target;
  // Targets are held by pointer, so a reference handed out earlier survives when the vector grows.
  targets_.push_back(std::make_unique<Target>());
  targets_.back()->camera = camera;
  // Gives the texture storage at once, as the interface may ask for it before the camera is drawn.
  targets_.back()->Begin(PixelsOf(*camera), IsSmooth());
  return *targets_.back();
}

Vec2 Renderer::PixelsOf(const Camera& camera) const {
  // A picture 200 wide gets 400 pixels when the column is twice as large as Display::size.
  return glm::max(glm::round(camera.PixelSize() * column_.size / Display::size), Vec2(1));
}

void Renderer::Draw(Vec2 windowSize) {
  quads_.BeginFrame();
  models_.BeginFrame();
  column_ = Column::In(windowSize);
  const auto& canvases = Canvas::All();
  // Must come before the questions to Shows() below.
  interface_.Prepare(canvases);
  // Drops the targets of cameras that no longer exist.
  std::erase_if(targets_, [](auto& target) { return !target->camera; });
  for (auto& target : targets_)  // a closed dialog keeps its camera, but needs no picture
    if (!interface_.Shows(target->camera) && target->size != Vec2(1)) target->Begin(Vec2(1), false);
  onScreen_.clear();
  for (auto& camera : Camera::All()) {
    // Without a picture size the camera belongs to the screen and waits for its turn among the
    // canvases.
    if (camera->pictureSize == Vec2(0)) {
      onScreen_.push_back({float(camera->order), onScreen_.size(), camera.Get()});
      continue;
    }
    if (!interface_.Shows(camera)) continue;
    onto_ = &TargetOf(camera);
    onto_->Begin(PixelsOf(*camera), IsSmooth());
    ClearFor(*camera);
    FindModels(*camera);
    DrawCamera(*camera);
    if (camera->filter) DrawFilter(*camera);
    onto_->Finish();
  }
  std::ranges::sort(onScreen_);

  BeginWindow();
  // Nothing else would remove the last frame's picture if the lowest camera doesn't clear.
  if (onScreen_.empty() || onScreen_[0].drawn->clears != Camera::Clears::everything)
    Clear({0, 0, 0, 1}, GL_COLOR_BUFFER_BIT);
  size_t next = 0;
  const auto drawCamerasUpTo = [&](float order) {
    // A camera with the same order as a canvas is drawn first, and so lies below it. next only
    // moves forward, so the canvases must come in rising order.
    for (; next < onScreen_.size() && onScreen_[next].order <= order; next++)
      DrawOnWindow(*onScreen_[next].drawn);
  };
  for (auto& canvas : canvases) {
    drawCamerasUpTo(float(canvas->order));
    interface_.Draw(*canvas, Display::size, Seconds());
  }
  drawCamerasUpTo(1e9f);

  // The bands come last because glClear ignores the viewport: a camera's background has filled the
  // whole window.
  if (windowSize == column_.size) return;
  constexpr Colour band{0.165f, 0.106f, 0.271f, 1};
  glEnable(GL_SCISSOR_TEST);
  const Vec2 low = column_.corner, high = low + column_.size;
  // Left, right, below and above the column. One pair is usually empty, as the column fills the
  // window in one direction.
  for (const auto [from, to] : {std::pair(Vec2(0), Vec2(low.x, windowSize.y)),
                                {Vec2(high.x, 0), windowSize},
                                {Vec2(0), Vec2(windowSize.x, low.y)},
                                {Vec2(0, high.y), windowSize}}) {
    glScissor(GLint(from.x), GLint(from.y), GLsizei(to.x - from.x), GLsizei(to.y - from.y));
    Clear(band, GL_COLOR_BUFFER_BIT);
  }
  glDisable(GL_SCISSOR_TEST);
}

void Renderer::BeginWindow() {
  onto_ = nullptr;
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(GLint(column_.corner.x), GLint(column_.corner.y), GLsizei(column_.size.x),
             GLsizei(column_.size.y));
}

void Renderer::FindModels(const Camera& camera) {
  // The result holds for this camera only, until the next call.
  seen_.clear();
  for (auto& model : Shown<Model>::All())
    if (IsSeen(camera, *model)) seen_.push_back(model.Get());
}

// Only models have hard edges. So only a camera that sees some pays for soft ones: it draws on a clear layer,
// which is then laid over the window.
void Renderer::DrawOnWindow(const Camera& camera) {
  ClearFor(camera);
  FindModels(camera);
  if (IsSmooth() && !seen_.empty()) {
    // Several samples if there is a graphics card; otherwise one, and the material softens the
    // edges below.
    layer_.Begin(column_.size, !softEdges_);
    // Fully transparent, so that the window shows through wherever this camera draws nothing.
    Clear({0, 0, 0, 0}, GL_COLOR_BUFFER_BIT);
    DrawCamera(camera);
    layer_.Finish();
    // Finish() left the layer's frames bound.
    BeginWindow();
    quads_.DrawFilter(softEdges_, layer_.texture, Display::size, 0);
  } else {
    DrawCamera(camera);
  }
  if (camera.filter) DrawFilter(camera);
}

void Renderer::DrawCamera(const Camera& camera) {
  // Without models the depth is neither cleared nor tested.
  const bool hasDepth = !seen_.empty();  // flat things are drawn in order, and hide behind models only
  if (hasDepth) glClear(GL_DEPTH_BUFFER_BIT);
  const ViewPoint from{camera.View(), camera.Projection(), camera.object().WorldPosition(), PixelsOf(camera),
                       camera.lean};
  const Mat4 view = from.projection * from.view;
  const Facing facing = FacingOf(camera);

  models_.Gather(seen_, from);
  models_.DrawSolid();

  // What is farther comes first, so that nearer ones may be see-through.
  pictures_.clear();
  for (auto& picture : Shown<ScenePicture>::All())
    if (IsSeen(camera, *picture) && IsInView(*picture, from))
      pictures_.push_back(
          {-(from.view * picture->object().WorldMatrix()[3]).z, pictures_.size(), picture.Get()});
  std::ranges::sort(pictures_);
  // Pictures go in before shadows, and ribbons before particles; within a list the later one is
  // painted over the earlier.
  ground_.Clear();
  for (auto& picture : pictures_) EffectBuilder::Add(ground_, *picture.drawn, facing);
  // The shadow's offset from a model of scale 1, tilted with the camera's lean; at scale 2 it is
  // 0.8 long instead of 0.4.
  const Vec3 feet = from.Lean() * Vec4(0, -0.4f, 0, 1);
  for (const Model* model : seen_)
    if (model->shadow > 0) {
      const Mat4& world = model->object().WorldMatrix();
      const float scale = glm::length(Vec3(world[0]));
      EffectBuilder::AddShadow(ground_, Vec3(world[3]) + feet * scale, model->shadow * scale,
                               model->colour.a);
    }
  effects_.Clear();
  for (auto& ribbon : Shown<Ribbon>::All())
    if (IsSeen(camera, *ribbon)) EffectBuilder::Add(effects_, *ribbon, facing);
  for (auto& particles : Shown<Particles>::All())
    if (IsSeen(camera, *particles)) EffectBuilder::Add(effects_, *particles, facing);

  const auto drawFlat = [&](QuadList& quads) {
    if (hasDepth) glEnable(GL_DEPTH_TEST);
    // Flat things are tested against the models' depth but write none, or their see-through parts
    // would hide what comes later. The mask must be opened again, since it also stops glClear from
    // clearing the depth for the next camera.
    glDepthMask(GL_FALSE);
    quads_.Draw(quads, view, from.size, Seconds());
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);
  };
  drawFlat(ground_);
  // Between the two lists, so clear models cover the ground and effects are painted after both.
  models_.DrawClear();
  drawFlat(effects_);
}

void Renderer::DrawFilter(const Camera& camera) {
  GLuint picture = 0;
  if (onto_) {
    // A shader can't read the picture it is drawing on, so the samples are merged into the texture
    // and the filter paints back onto the smooth frame. Draw() finishes once more to bring the
    // result into the texture.
    onto_->Finish();
    picture = onto_->texture;
    glBindFramebuffer(GL_FRAMEBUFFER, onto_->smoothFrame);
  } else {
    if (!below_) glGenTextures(1, &below_);
    picture = below_;
    glBindTexture(GL_TEXTURE_2D, below_);
    // The window has no texture to read, so its column is copied; this relies on BeginWindow
    // having bound the window for reading too.
    glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB8, GLint(column_.corner.x), GLint(column_.corner.y),
                     GLsizei(column_.size.x), GLsizei(column_.size.y), 0);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  }
  quads_.DrawFilter(camera.filter, picture, camera.PixelSize(), Seconds());
}

}  // namespace engine
