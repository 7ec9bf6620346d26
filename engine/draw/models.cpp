/*
 * Turns a list of models into as few draw calls as their meshes, pose blocks and kinds allow.
 * Gather does the work on the processor: it poses each model, tests whether the camera sees it,
 * files it as an instance in a group, and sends the poses and instances to the card in two
 * buffers. DrawSolid and DrawClear then draw the groups of the latest Gather, so a second camera's
 * Gather must wait until the first one's draws are done. Meshes are sent when first needed and
 * stay in a cache that BeginFrame thins out. BeginFrame also starts the count of draws anew.
 */
#include "engine/draw/models.h"

#include <cstddef>

#include "engine/draw/quads.h"
#include "engine/scene/display.h"

namespace engine {

namespace {

// Poses go to the card in blocks of 16 KB, which every device takes. A pose never lies across two of them.
constexpr size_t blockRows = 1024;
constexpr float outlineWidth = 3;  // in pixels of a screen 1080 wide

// Each vertex blends the matrix rows of four bones, found at the pose's first row plus three per
// bone. What the seven colour shares leave of 1 is white: shares of 0.5 and 0.25 leave 0.25. An
// instance colour of 1.5 counts as 1 and flashes by 0.5, so the paint is multiplied by 1.06 and
// 0.025 is added. The small 1e-5 keeps normalize from dividing by zero where a normal points
// straight along the view.
constexpr const char* modelVertexShader = R"(
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 normal;
layout(location = 2) in uvec4 bone;
layout(location = 3) in vec4 weight;
layout(location = 4) in vec4 shares0;  // of the skin's colours
layout(location = 5) in vec4 shares1;  // the last one is the sky's light
layout(location = 6) in vec4 row0;
layout(location = 7) in vec4 row1;
layout(location = 8) in vec4 row2;
layout(location = 9) in vec4 colour;
layout(location = 10) in uvec4 skin0;
layout(location = 11) in uvec4 skin1;  // the last one is the pose's first row
layout(std140) uniform Poses { vec4 rows[1024]; };
uniform mat4 viewProjection;
uniform vec2 outline;  // its width across and up, in the picture's own measure
out vec3 worldNormal;
out vec3 worldPlace;
out vec4 surface;
out float sky;

vec3 Unpack(uint c) { return vec3(c & 255u, c >> 8 & 255u, c >> 16 & 255u) / 255.0; }

void main() {
  vec4 x = vec4(0), y = vec4(0), z = vec4(0);
  for (int i = 0; i < 4; i++) {
    uint row = skin1.w + bone[i] * 3u;
    x += weight[i] * rows[row];
    y += weight[i] * rows[row + 1u];
    z += weight[i] * rows[row + 2u];
  }
  vec4 posed = vec4(dot(x, vec4(place, 1)), dot(y, vec4(place, 1)), dot(z, vec4(place, 1)), 1);
  vec3 turned = vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal));
  worldPlace = vec3(dot(row0, posed), dot(row1, posed), dot(row2, posed));
  worldNormal = normalize(vec3(dot(row0.xyz, turned), dot(row1.xyz, turned), dot(row2.xyz, turned)));

  vec3 paint = shares0.x * Unpack(skin0.x) + shares0.y * Unpack(skin0.y) + shares0.z * Unpack(skin0.z) +
               shares0.w * Unpack(skin0.w) + shares1.x * Unpack(skin1.x) + shares1.y * Unpack(skin1.y) +
               shares1.z * Unpack(skin1.z);
  float white = 1.0 - dot(shares0, vec4(1)) - dot(shares1.xyz, vec3(1));
  // Above 1 it flashes. Something under fire does so all the time, and must keep its colours.
  vec3 flash = min(max(colour.rgb - 1.0, 0.0), 1.5);
  surface = vec4((paint + max(white, 0.0)) * (min(colour.rgb, 1.0) + 0.12 * flash) + 0.05 * flash, colour.a);
  sky = shares1.w;

  gl_Position = viewProjection * vec4(worldPlace, 1);
  if (outline.x > 0.0) {
    vec2 away = (mat3(viewProjection) * worldNormal).xy;
    gl_Position.xy += normalize(away + 1e-5) * outline * gl_Position.w;
    gl_Position.z += 0.0005 * gl_Position.w;  // behind the model, also where that is as thin as a wing
  }
}
)";

// What every way to paint a model can use.
constexpr const char* modelFragmentShader = R"(
in vec3 worldNormal;
in vec3 worldPlace;
in vec4 surface;  // the skin's colour here, not multiplied by its alpha
in float sky;     // how much of the sky reaches this place: 0 in the deepest fold
uniform vec3 eye, sun;  // where the viewer is; the way to the light
uniform vec3 ambient;
uniform vec3 fogColour;
uniform vec2 fogRange;  // where it begins, and one over its length; 0: none
out vec4 result;
)";
// Paint comes from the text that Look puts before this, and returns a colour already multiplied by
// its alpha. The fog colour is multiplied by the same alpha, or thin models would glow in fog.
// With fog from 10 to 30, a place 15 away gets (15 - 10) / 20, a quarter.
constexpr const char* modelFragmentEnd = R"(
void main() {
  vec4 colour = Paint();
  float fog = clamp((distance(eye, worldPlace) - fogRange.x) * fogRange.y, 0.0, 1.0);
  result = vec4(mix(colour.rgb, fogColour * colour.a, fog), colour.a);
}
)";
// Squaring darkens the skin's colour but keeps its hue recognisable: a red of 0.5 becomes 0.5 *
// 0.5 * 0.2 + 0.12 = 0.17.
constexpr const char* outlinePaint =
    "vec4 Paint() { return vec4(surface.rgb * surface.rgb * 0.2 + vec3(0.12, 0.07, 0.2), 1) * surface.a; }";

// How far a model may reach from its place, wings spread and all.
float ReachOf(const MeshShape& shape) {
  float reach = 0;
  for (auto& vertex : shape.vertices) reach = std::max(reach, glm::length(vertex.position));
  // The vertices are measured unposed, so the factor leaves room for limbs that a movement
  // stretches out: 2 units count as 2.6. A shape without vertices reaches 0.
  return reach * 1.3f;
}

// Whether a model is so large in the picture that its finer shape is worth drawing.
bool IsLarge(Vec4 place, float scale, const ViewPoint& from) {
  constexpr float pixels = 110;  // for one unit of the model
  // The pixels for one unit are scale * projection[1][1] * height / 2 / w. Both sides are
  // multiplied by w instead, so a place level with the eye divides nothing by zero. With a
  // projection value of 2, a height of 1080 and scale 1, a model is large while w is below about
  // 9.8.
  const Vec4 clip = from.projection * (from.view * place);
  return scale * from.projection[1][1] * from.size.y / 2 > pixels * std::abs(clip.w);
}

}  // namespace

// Tests a sphere against the left, right, lower and upper sides of the picture, whose planes are
// sums and differences of the matrix's rows. The near and far ends are not tested.
bool ViewPoint::Sees(Vec3 place, float reach) const {
  const Mat4 rows = glm::transpose(projection * view);
  // These planes are not of unit length, so the reach is multiplied by the length of the plane's
  // normal rather than dividing each plane by it.
  for (const Vec4& side : {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1]})
    if (glm::dot(side, Vec4(place, 1)) < -reach * glm::length(Vec3(side))) return false;
  return true;
}

// The program must stay the first member of Look: members are set up in the order of their
// declaration, and all the others ask the finished program for their locations.
ModelPainter::Look::Look(const std::string& paint)
    : program(modelVertexShader, modelFragmentShader + paint + modelFragmentEnd),
      viewProjection(program.Find("viewProjection")),
      eye(program.Find("eye")),
      sun(program.Find("sun")),
      outline(program.Find("outline")),
      ambient(program.Find("ambient")),
      fogColour(program.Find("fogColour")),
      fogRange(program.Find("fogRange")) {
  // Point 0 is where DrawGroup binds the block of poses that a group needs.
  program.BindBlock("Poses", 0);
}

ModelPainter::ModelPainter() : outline_(outlinePaint) {
  glGenBuffers(1, &poses_);
  glGenBuffers(1, &instances_);
}

ModelPainter::~ModelPainter() {
  glDeleteBuffers(1, &poses_);
  glDeleteBuffers(1, &instances_);
}

// Runs when BeginFrame erases an entry or the painter goes, so the card must still be reachable
// then. Names that are still 0 are ignored by the deletes.
ModelPainter::Shape::~Shape() {
  glDeleteVertexArrays(1, &layout);
  for (GLuint* buffer : {&vertices, &triangles}) glDeleteBuffers(1, buffer);
}

void ModelPainter::BeginFrame() {
  constexpr int64_t keptFrames = 150;
  draws_ = 0;
  frame_++;
  // A shape last needed at frame 100 is still there at frame 250 and goes at frame 251.
  std::erase_if(shapes_, [this](const auto& entry) { return frame_ - entry.second.neededAt > keptFrames; });
}

size_t ModelPainter::Bytes() const {
  size_t bytes = 0;
  // The key may be followed because the entry's shared pointer keeps its mesh alive. Indices count
  // two bytes each, as Send stores them on the card.
  for (auto& [mesh, shape] : shapes_)
    bytes += mesh->vertices.size() * sizeof(MeshVertex) + mesh->indices.size() * sizeof(uint16_t);
  return bytes;
}

// The near and the far form of a mesh are cached apart, each under its own address, and sent only
// when first asked for.
const ModelPainter::Shape& ModelPainter::Send(const std::shared_ptr<const Mesh>& whole, bool near) {
  const MeshShape& mesh = near ? whole->near : whole->far;
  // An unordered_map never moves its entries when it grows, so the pointers that groups hold to
  // earlier shapes survive this insertion. A layout of 0 marks an entry that is new.
  Shape& shape = shapes_[&mesh];
  shape.neededAt = frame_;
  if (shape.layout) return shape;
  shape.mesh = whole;
  shape.count = GLsizei(mesh.indices.size());
  shape.reach = ReachOf(mesh);
  glGenVertexArrays(1, &shape.layout);
  glGenBuffers(1, &shape.vertices);
  glGenBuffers(1, &shape.triangles);
  // The layout has to be bound before the index buffer, since it remembers which index buffer is
  // bound to it. The vertex buffer is remembered by each attribute pointer instead, so it must be
  // bound before those are set.
  glBindVertexArray(shape.layout);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shape.triangles);
  const std::vector<uint16_t> triangles(mesh.indices.begin(),
                                        mesh.indices.end());  // files hold no larger ones
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size() * sizeof triangles[0]), triangles.data(),
               GL_STATIC_DRAW);
  glBindBuffer(GL_ARRAY_BUFFER, shape.vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(mesh.vertices.size() * sizeof(MeshVertex)), mesh.vertices.data(),
               GL_STATIC_DRAW);
  // Where fraction is true, a byte from 0 to 255 reaches the shader as 0 to 1.
  const auto part = [](GLuint location, int count, GLenum type, bool fraction, size_t offset) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, count, type, fraction, sizeof(MeshVertex),
                          reinterpret_cast<void*>(offset));
  };
  part(0, 3, GL_FLOAT, false, offsetof(MeshVertex, position));
  part(1, 3, GL_FLOAT, false, offsetof(MeshVertex, normal));
  glEnableVertexAttribArray(2);
  glVertexAttribIPointer(2, 4, GL_UNSIGNED_BYTE, sizeof(MeshVertex),
                         reinterpret_cast<void*>(offsetof(MeshVertex, bones)));
  part(3, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, weights));
  part(4, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, colours));
  part(5, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, colours) + 4);
  // These six advance once per instance instead of once per vertex. Their pointers are left to
  // DrawGroup, because they depend on where a group's instances begin.
  for (GLuint location = 6; location < 12; location++) {
    glEnableVertexAttribArray(location);
    glVertexAttribDivisor(location, 1);
  }
  return shape;
}

// Finds the group of this Gather that matches in all four respects, or opens one. The reference
// holds only until the next call, which may make the vector grow.
ModelPainter::Group& ModelPainter::GroupFor(const Shape& shape, size_t block, bool clear, bool outlined) {
  for (size_t i = 0; i < groupCount_; i++) {
    Group& group = groups_[i];
    if (group.shape == &shape && group.block == block && group.clear == clear && group.outlined == outlined)
      return group;
  }
  if (groupCount_ == groups_.size()) groups_.emplace_back();
  Group& group = groups_[groupCount_++];
  group.shape = &shape;
  group.block = block;
  group.clear = clear;
  group.outlined = outlined;
  // A reused group still has the instances of an earlier Gather; clearing drops them and keeps the
  // memory.
  group.instances.clear();
  return group;
}

// Appends three rows per bone to rows_ and leaves the matrices in bones_, where Gather reads the
// first one. One block has room for 341 bones, which take 1023 rows.
void ModelPainter::AddPose(const Mesh& mesh, const Model& model) {
  const size_t needed = mesh.bones.size() * 3;
  // With 1000 rows filled, a pose of 10 bones would end at 1030, so it starts at row 1024 instead.
  // The shader sees just one block and could not read the rest.
  if (rows_.size() % blockRows + needed > blockRows) rows_.resize((rows_.size() / blockRows + 1) * blockRows);
  const Model::Pose pose = model.Current();
  // Without a clip the identity leaves the mesh in the shape it was stored in.
  if (pose.now.clip)
    mesh.Pose(*pose.now.clip, pose.now.time, bones_);
  else
    bones_.assign(mesh.bones.size(), Mat4(1));
  // The blend is the share of the earlier movement: at 0.25, a quarter comes from it and three
  // quarters from the present one.
  if (pose.blend > 0 && pose.before.clip) {
    mesh.Pose(*pose.before.clip, pose.before.time, bonesBefore_);
    for (size_t i = 0; i < bones_.size(); i++)
      bones_[i] = bones_[i] * (1 - pose.blend) + bonesBefore_[i] * pose.blend;
  }
  // The matrices are stored by columns, so a row gathers one element from each. The fourth row is
  // 0, 0, 0, 1 for such transforms and is not sent.
  for (auto& bone : bones_)
    for (int row = 0; row < 3; row++)
      rows_.emplace_back(bone[0][row], bone[1][row], bone[2][row], bone[3][row]);
}

void ModelPainter::Gather(const std::vector<Model*>& models, const ViewPoint& from) {
  // Kept because the draw calls come later and set the shaders from the same camera.
  from_ = from;
  rows_.clear();
  groupCount_ = 0;
  const Mat4 lean = from.Lean();
  for (const Model* model : models) {
    const auto& mesh = model->Shape();
    if (!mesh || model->colour.a <= 0) continue;
    Mat4 world = model->object().WorldMatrix();
    // The pose comes before the test of visibility because the scale below needs its first bone.
    // The mesh must therefore have at least one.
    AddPose(*mesh, *model);
    const float scale =
        glm::length(Vec3(world[0])) * glm::length(Vec3(bones_[0][0]));  // a movement may grow it
    // Sending comes before the test too, since that needs the shape's reach. It also marks the
    // mesh as needed, so one just outside the picture stays on the card.
    const Shape& shape = Send(mesh, IsLarge(world[3], scale, from));
    if (!from.Sees(Vec3(world[3]), shape.reach * scale)) continue;
    const size_t firstRow = rows_.size() - mesh->bones.size() * 3;

    Instance instance;
    if (from.lean != 0) {  // about its own place, whichever way it looks
      const Vec4 place = world[3];
      // Without its translation the matrix turns about the model's own origin; otherwise the lean
      // would swing the model around the origin of the world.
      world[3] = Vec4(0, 0, 0, 1);
      world = lean * world;
      world[3] = place;
    }
    for (int row = 0; row < 3; row++)
      instance.rows[row] = Vec4(world[0][row], world[1][row], world[2][row], world[3][row]);
    const Colour& colour = model->colour;
    instance.colour = {colour.r, colour.g, colour.b, colour.a};
    const Skin* skin = Skin::Find(model->skin.empty() ? model->MeshName() : model->skin);
    for (int slot = 0; slot < colourSlotCount; slot++) {
      Vec3 paint = skin ? skin->colours[slot] : Vec3(0.8f);
      // The three weights add up to 1, so white stays white, while pure red becomes a grey of 0.3.
      if (model->grey) paint = Vec3(glm::dot(paint, Vec3(0.3f, 0.55f, 0.15f)));
      instance.skin[slot] = Pack({paint.r, paint.g, paint.b, 1});
    }
    // A pose that starts at row 2078 lies in block 2, at row 30 of it.
    instance.firstRow = uint32_t(firstRow % blockRows);
    const bool clear = colour.a < 1, outlined = model->outline && Display::quality == 0;
    GroupFor(shape, firstRow / blockRows, clear, outlined).instances.push_back(instance);
  }
  if (rows_.empty()) return;
  // DrawGroup binds whole blocks, so the last one is filled up: 30 rows become 1024. Exactly 1024
  // become 2048, which costs a spare block but no special case.
  rows_.resize((rows_.size() / blockRows + 1) * blockRows);
  glBindBuffer(GL_UNIFORM_BUFFER, poses_);
  glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(rows_.size() * sizeof rows_[0]), rows_.data(), GL_STREAM_DRAW);
  // All groups share one buffer; each remembers the index of its first instance there.
  all_.clear();
  for (size_t i = 0; i < groupCount_; i++) {
    groups_[i].first = all_.size();
    all_.insert(all_.end(), groups_[i].instances.begin(), groups_[i].instances.end());
  }
  glBindBuffer(GL_ARRAY_BUFFER, instances_);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(all_.size() * sizeof(Instance)), all_.data(), GL_STREAM_DRAW);
}

void ModelPainter::DrawSolid() { DrawGroups(false); }

// A see-through model would show its own inside. So its depth
// alone comes first, then the colour of what is nearest.
void ModelPainter::DrawClear() {
  glEnable(GL_BLEND);
  // The shader's colours are already multiplied by alpha, so they are added as they are.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // The colour pass meets exactly the depth that the pass before it wrote, which GL_LESS would
  // reject.
  glDepthFunc(GL_LEQUAL);
  DrawGroups(true);
  glDepthFunc(GL_LESS);
  glDisable(GL_BLEND);
}

// The way that the shared material "model" paints them. A shader that can't be compiled is reported once.
void ModelPainter::Use() {
  const auto material = Material::Find("model");
  const std::string& name = material ? material->Shader() : "";
  // Looks are kept by the shader's name, so materials with the same shader share one program. A
  // failed shader leaves the slot empty, and the plain look put there below keeps it from being
  // compiled again each frame.
  auto& look = looks_[name];
  if (!look && material)
    Guarded("shader '" + name + "'", [&] { look = std::make_unique<Look>(material->ShaderText()); });
  if (!look) look = std::make_unique<Look>("vec4 Paint() { return vec4(surface.rgb, 1) * surface.a; }");
  Prepare(*look);
  // Comes after Prepare, because values go to the program in use.
  if (material) look->program.Set(*material);
}

// Tells a program what this camera sees.
void ModelPainter::Prepare(const Look& look) {
  look.program.Use();
  const Mat4 viewProjection = from_.projection * from_.view;
  glUniformMatrix4fv(look.viewProjection, 1, GL_FALSE, &viewProjection[0][0]);
  glUniform3fv(look.eye, 1, &from_.eye.x);
  // The light comes over the viewer's left shoulder, wherever
  // he stands. Where models lean, it follows their faces.
  const Vec3 light =
      glm::rotate(Mat4(1), glm::radians(-from_.lean), Vec3(1, 0, 0)) * Vec4(-0.4f, 0.6f, -0.7f, 0);
  // The light is given as the viewer sees it. The transpose of the view's rotation is its inverse
  // and turns the direction into the world's, provided that the view doesn't scale.
  const Vec3 sun = glm::transpose(glm::mat3(from_.view)) * glm::normalize(light);
  glUniform3fv(look.sun, 1, &sun.x);
  glUniform3f(look.ambient, Lighting::ambient.r, Lighting::ambient.g, Lighting::ambient.b);
  glUniform3f(look.fogColour, Lighting::fogColour.r, Lighting::fogColour.g, Lighting::fogColour.b);
  // The lower limit keeps the division finite when fog starts and ends at the same distance.
  // Without fog the factor is 0, which gives no fog at any distance.
  const float fogLength = std::max(0.01f, Lighting::fogEnd - Lighting::fogStart);
  glUniform2f(look.fogRange, Lighting::fogStart, Lighting::fog ? 1 / fogLength : 0);
  // The outline is the same model, a little fatter, dark and inside out.
  const float width = &look == &outline_ ? std::max(1.f, outlineWidth * from_.size.x / 1080) : 0;
  // The picture is 2 wide in the shader's measure, hence the 2. At 540 pixels across the outline
  // is 1.5 pixels wide, and below 360 it stays at 1. Other looks get 0, which skips the shader's
  // outline branch.
  glUniform2f(look.outline, 2 * width / from_.size.x, 2 * width / from_.size.y);
}

void ModelPainter::DrawGroups(bool clear) {
  const auto each = [&](auto draw) {
    for (size_t i = 0; i < groupCount_; i++)
      if (groups_[i].clear == clear) draw(groups_[i]);
  };
  // A first round finds out whether there is anything to draw, so an empty one returns before it
  // touches the card's state or looks up the material.
  bool outlined = false, any = false;
  each([&](const Group& group) {
    any = true;
    outlined |= group.outlined;
  });
  if (!any) return;
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glFrontFace(GL_CW);  // the world is left-handed, so what the file calls counter-clockwise arrives mirrored
  glCullFace(GL_BACK);
  Use();
  each([&](const Group& group) {
    // With colours masked, the first draw fills in depth alone; the second then paints only the
    // nearest surface.
    if (clear) {
      glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
      DrawGroup(group);
      glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    DrawGroup(group);
  });
  if (outlined && !clear) {  // last: most of them is hidden by then, and costs nothing
    Prepare(outline_);
    // Only the far sides of the fattened model are drawn, so it shows as a rim around the model
    // and not over it.
    glCullFace(GL_FRONT);
    each([&](const Group& group) {
      if (group.outlined) DrawGroup(group);
    });
  }
  // Unbinding keeps later code that binds an index buffer from changing this layout.
  glBindVertexArray(0);
  glDisable(GL_CULL_FACE);
  glDisable(GL_DEPTH_TEST);
}

void ModelPainter::DrawGroup(const Group& group) {
  glBindVertexArray(group.shape->layout);
  glBindBuffer(GL_ARRAY_BUFFER, instances_);
  const size_t first = group.first * sizeof(Instance);
  // Attributes 6 to 8 are the rows of the world matrix and 9 is the colour, 16 bytes each. They
  // are set anew for each draw, as this version of OpenGL ES can't start at a later instance.
  for (GLuint row = 0; row < 4; row++)
    glVertexAttribPointer(6 + row, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                          reinterpret_cast<void*>(first + 16 * size_t(row)));
  // Eight integers in two attributes: the shader expects seven skin colours and then firstRow, so
  // Instance must keep that order and number.
  for (GLuint part = 0; part < 2; part++)
    glVertexAttribIPointer(10 + part, 4, GL_UNSIGNED_INT, sizeof(Instance),
                           reinterpret_cast<void*>(first + offsetof(Instance, skin) + 16 * size_t(part)));
  constexpr GLsizeiptr blockBytes = blockRows * sizeof(Vec4);
  // Block 2 begins at byte 32768, as a block is 1024 rows of 16 bytes.
  glBindBufferRange(GL_UNIFORM_BUFFER, 0, poses_, GLintptr(group.block) * blockBytes, blockBytes);
  glDrawElementsInstanced(GL_TRIANGLES, group.shape->count, GL_UNSIGNED_SHORT, nullptr,
                          GLsizei(group.instances.size()));
  draws_++;
}

}  // namespace engine
