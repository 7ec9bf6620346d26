/*
 * Gathers flat quads in memory and draws them through OpenGL ES with few calls. As quads are
 * added, a QuadList cuts its row into runs that can share one program and one set of textures, and
 * notes which pictures they use. QuadPainter::Draw then asks the pages for those pictures, uploads
 * the row if it has changed and issues one draw for each run, in the order of adding. One index
 * buffer serves every list, and one vertex shader serves every paint. Making a painter, drawing,
 * and destroying lists or painters need a current GL context.
 */
#include "engine/draw/quads.h"

#include "engine/system/log.h"

namespace engine {

namespace {

// The shared index buffer is built for this many quads, so it also bounds what one list can draw.
constexpr size_t mostQuads = 40000;  // in one row

// The table is 256 texels wide: picture 300 is found in column 44 of row 1. The whole part of a
// texel's x is the layer of the page and its fraction the place across it, while zw scales uv to
// the picture's part of the page. A glyph skips the table, as its uv and page are final already.
constexpr const char* quadVertexShader = R"(
layout(location = 0) in vec3 place;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec3 kind;  // kind, strength, additive
layout(location = 4) in uint picture;
uniform mat4 view;
uniform highp sampler2D table;  // where the pictures lie
out vec3 pagePlace;
out vec4 tint;
out vec3 how;
out vec2 screenPlace;

void main() {
  gl_Position = view * vec4(place, 1);
  vec4 at = texelFetch(table, ivec2(picture & 255u, picture >> 8), 0);
  pagePlace = kind.x == 1.0 ? vec3(uv, picture) : vec3(vec2(fract(at.x), at.y) + uv * at.zw, floor(at.x));
  tint = colour;
  how = vec3(kind.x, kind.yz / 255.0);
  screenPlace = place.xy;
}
)";

// What every way to paint a quad can use. Colours come multiplied by their alpha and leave so.
constexpr const char* quadFragmentShader = R"(
uniform sampler2DArray pages, glyphs;
uniform sampler2D picture;  // the quad's own texture, or the finished picture below a filter
uniform vec2 screenSize;    // in pixels
uniform float time;         // in seconds
in vec3 pagePlace;          // of the pixel, on the pages or in its own texture
in vec4 tint;
in vec3 how;
in vec2 screenPlace;  // in pixels, from the lower left corner
out vec4 result;

vec4 Tinted(vec4 colour) { return colour * vec4(tint.rgb, 1) * tint.a; }
)";

// The full paint, which branches by kind. A shine's band moves from -0.8 to 1.8 in 2.5 seconds, so
// it spends part of that time beside the picture, whose corners lie between 0 and 1. It leaves
// with alpha 0, which under the blending set in Draw only adds light. Elsewhere a higher additive
// lowers alpha in the same way, and keeps more of what lies below.
constexpr const char* allPaint = R"(
vec4 Glyph() {
  // The field changes by 1/14 with each of its own pixels; soften it over one pixel of the screen.
  float step = length(dFdx(pagePlace.xy)) * 1024.0 / 14.0;
  float soft = max(step * 0.6, how.z);
  return Tinted(vec4(smoothstep(how.y - soft, how.y + soft, texture(glyphs, pagePlace).r)));
}

vec4 Paint() {
  if (how.x > 0.5 && how.x < 1.5) return Glyph();
  vec4 colour = Tinted(texture(pages, pagePlace));
  if (how.x > 1.5) {
    float band = fract(time * 0.4) * 2.6 - 0.8;
    return vec4(vec3(colour.a * 0.6 * smoothstep(0.16, 0.0, abs(how.y - band))), 0);
  }
  colour.rgb = mix(colour.rgb, vec3(dot(colour.rgb, vec3(0.3, 0.55, 0.15)) * 0.9), how.y);
  return vec4(colour.rgb, colour.a * (1.0 - how.z));
}
)";

// Has no branches for glyphs, shine or grey, so it may only paint runs whose onlyPictures held to
// the end.
constexpr const char* picturePaint = R"(
vec4 Paint() {
  vec4 colour = Tinted(texture(pages, pagePlace));
  return vec4(colour.rgb, colour.a * (1.0 - how.z));
}
)";

constexpr const char* texturePaint = R"(
vec4 Paint() {
  vec4 colour = Tinted(texture(picture, pagePlace.xy));
  return vec4(colour.rgb, colour.a * (1.0 - how.z));
}
)";

constexpr int pageUnit = 0, glyphUnit = 1, pictureUnit = 2, tableUnit = 3;
// The shaders spell these values out as 255u, 8 and 1.0; whoever changes one side must change the
// other.
static_assert(PicturePages::tableWidth == 256 && QuadKind::glyph == QuadKind(1), "as the shaders have them");

// Leaves the unit active, so a later glBindTexture without a unit of its own lands there.
void BindUnit(int unit, GLenum target, GLuint texture) {
  glActiveTexture(GLenum(GL_TEXTURE0 + unit));
  glBindTexture(target, texture);
}

// Whether it covers so many pixels that it is worth a draw of its own.
bool IsLarge(const Quad& quad) {
  constexpr float pixels = 60000;
  // The cross product of two sides that meet in corner 0 gives the area, however the quad is
  // turned: 300 by 200 is just not large, 301 by 200 is.
  const Vec2 side = quad[1].place - quad[0].place, other = quad[3].place - quad[0].place;
  return std::abs(side.x * other.y - side.y * other.x) > pixels;
}

}  // namespace

uint32_t Pack(Colour colour) {
  // Clamping keeps a part from spilling into its neighbour's byte, and the half rounds: 0.5
  // becomes 128.
  const auto byte = [](float part) { return uint32_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
  return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

QuadList::~QuadList() {
  // OpenGL ignores the name 0, so a list that was never drawn needs no check.
  glDeleteBuffers(1, &buffer_);
  glDeleteVertexArrays(1, &layout_);
}

void QuadList::Clear() {
  quads_.clear();
  runs_.clear();
  // Resets only the marks that were set, which is cheaper than wiping the whole table. It has to
  // happen before pictures_ is emptied.
  for (const uint16_t number : pictures_) listed_[number] = false;
  pictures_.clear();
  changed_ = true;
}

void QuadList::Add(const Quad& quad, const QuadExtra& extra) {
  const size_t index = quads_.size();
  // The first corner speaks for the whole quad: kind, strength, picture, alpha and additive are
  // read from it alone.
  const QuadVertex& first = quad[0];
  const bool picture = first.kind == QuadKind::picture && first.strength == 0,
             large = picture && IsLarge(quad);
  uint16_t alone = 0;
  // A glyph's number is a page and 0 means no picture, so neither may be looked up among the
  // sprites.
  if (first.kind != QuadKind::glyph && first.picture) {
    if (listed_.empty()) listed_.resize(Sprites::Count() + 1);
    // The exchange gives back the old mark, so a number enters pictures_ only the first time.
    if (!std::exchange(listed_[first.picture], true)) pictures_.push_back(first.picture);
    if (Sprites::Numbered(first.picture).packed.IsAlone()) alone = first.picture;
  }
  // Small pictures and glyphs may mix, but a large picture must not end up under the slower full
  // paint. Glyph, small picture, large picture, glyph thus become three runs: the first two
  // together, then the large one, then the last glyph.
  if (runs_.empty() || runs_.back().extra != extra || runs_.back().alone != alone ||
      (large && !runs_.back().onlyPictures) || (!picture && runs_.back().large))
    runs_.push_back({.extra = extra, .first = index, .alone = alone});
  Run& run = runs_.back();
  // These flags start out true and a single quad can spoil them for the whole run.
  run.onlyPictures &= picture;
  run.large |= large;
  run.opaque &= alone && picture && !extra.material && first.colour >> 24 == 255 && !first.additive &&
                Sprites::Numbered(alone).packed.opaque;
  // Quads past the limit stay in the list but are not counted, since the index buffer has no
  // corners for them.
  if (index < mostQuads) run.count++;
  quads_.push_back(quad);
  changed_ = true;
}

void QuadList::AddPicture(const Sprite& sprite, const std::array<Vec3, 4>& corners, uint32_t colour,
                          bool additive) {
  const uint8_t light = additive ? glowLight : 0;
  // v counts from the upper edge, so the lower corners get 1.
  const auto corner = [&](int i, float u, float v) {
    return QuadVertex{corners[i], {u, v}, colour, sprite.number, QuadKind::picture, 0, light};
  };
  Add({corner(0, 0, 1), corner(1, 0, 0), corner(2, 1, 0), corner(3, 1, 1)});
}

QuadPainter::Look::Look(const std::string& paint)
    : program(quadVertexShader, quadFragmentShader + paint + "\nvoid main() { result = Paint(); }\n"),
      view(program.Find("view")),
      size(program.Find("screenSize")),
      time(program.Find("time")) {
  program.BindTexture("pages", pageUnit);
  program.BindTexture("glyphs", glyphUnit);
  program.BindTexture("picture", pictureUnit);
  program.BindTexture("table", tableUnit);
}

QuadPainter::QuadPainter(GLuint glyphs) : all_(allPaint), pictures_(picturePaint), glyphs_(glyphs) {
  special_[""] = std::make_unique<Look>(texturePaint);
  std::vector<uint32_t> corners;
  corners.reserve(mostQuads * 6);
  // Two triangles for each quad, which share the diagonal from corner 0 to 2: quad 1 yields 4, 5,
  // 6 and 4, 6, 7.
  for (uint32_t quad = 0; quad < mostQuads; quad++)
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(quad * 4 + corner);
  glGenBuffers(1, &corners_);
  // The index binding is part of the bound vertex array, so without this the next line could
  // change some list's layout.
  glBindVertexArray(0);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners_);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof corners[0]), corners.data(),
               GL_STATIC_DRAW);
}

QuadPainter::~QuadPainter() {
  glDeleteBuffers(1, &corners_);
  for (auto& [path, texture] : repeating_) glDeleteTextures(1, &texture);
}

void QuadPainter::BeginFrame() {
  draws_ = 0;
  pages_.BeginFrame();
}

size_t QuadPainter::Bytes() const { return pages_.Bytes() + mostQuads * 6 * sizeof(uint32_t); }

GLuint QuadPainter::RepeatingTexture(const std::string& path) {
  if (const auto found = repeating_.find(path); found != repeating_.end()) return found->second;
  const Sprite* sprite = Sprites::Find(path);
  // A failed search is stored as 0 too, and so is not repeated.
  return repeating_[path] = sprite ? pages_.Copy(*sprite) : 0;
}

void QuadPainter::Send(QuadList& list) {
  // Made at the first draw. The layout remembers the index buffer and the attributes, so later
  // draws only bind it.
  if (!list.layout_) {
    glGenVertexArrays(1, &list.layout_);
    glGenBuffers(1, &list.buffer_);
    glBindVertexArray(list.layout_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners_);
    glBindBuffer(GL_ARRAY_BUFFER, list.buffer_);
    const auto part = [](GLuint location, int count, GLenum type, bool fraction, size_t offset) {
      glEnableVertexAttribArray(location);
      glVertexAttribPointer(location, count, type, fraction, sizeof(QuadVertex),
                            reinterpret_cast<void*>(offset));
    };
    part(0, 3, GL_FLOAT, false, offsetof(QuadVertex, place));
    part(1, 2, GL_FLOAT, false, offsetof(QuadVertex, uv));
    part(2, 4, GL_UNSIGNED_BYTE, true, offsetof(QuadVertex, colour));
    // Reads kind, strength and additive as three bytes in a row, unscaled, so these fields must
    // stay neighbours in this order.
    part(3, 3, GL_UNSIGNED_BYTE, false, offsetof(QuadVertex, kind));
    glEnableVertexAttribArray(4);
    glVertexAttribIPointer(4, 1, GL_UNSIGNED_SHORT, sizeof(QuadVertex),
                           reinterpret_cast<void*>(offsetof(QuadVertex, picture)));
  }
  glBindVertexArray(list.layout_);
  // The layout stays bound for Draw even when there is nothing to upload.
  if (!list.changed_) return;
  glBindBuffer(GL_ARRAY_BUFFER, list.buffer_);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.quads_.size() * sizeof(Quad)), list.quads_.data(),
               GL_STREAM_DRAW);
  list.changed_ = false;
}

// The program of the material's shader. One that can't be
// compiled is reported once and leaves the quad plain.
QuadPainter::Look& QuadPainter::Use(const std::shared_ptr<Material>& material) {
  const std::string& name = material ? material->Shader() : "";
  auto found = special_.find(name);
  if (found == special_.end()) {
    // The empty entry goes in before compiling, so a shader that fails is not tried again in each
    // frame.
    found = special_.emplace(name, nullptr).first;
    Guarded("shader '" + name + "'", [&] { found->second = std::make_unique<Look>(material->ShaderText()); });
  }
  Look& look = found->second ? *found->second : all_;
  look.program.Use();
  if (material && found->second) look.program.Set(*material);
  return look;
}

void QuadPainter::Draw(QuadList& list, const Mat4& view, Vec2 size, float time) {
  if (list.IsEmpty()) return;
  // Comes before the textures are bound, so that the pages know what this list needs when they are
  // asked for them.
  pages_.Need(list.pictures_);
  Send(list);
  BindUnit(glyphUnit, GL_TEXTURE_2D_ARRAY, glyphs_);
  BindUnit(tableUnit, GL_TEXTURE_2D, pages_.Table());
  // Colours are already multiplied by alpha, so the source counts in full.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  for (auto& run : list.runs_) {
    BindUnit(pageUnit, GL_TEXTURE_2D_ARRAY, run.alone ? pages_.Alone(run.alone) : pages_.Pages());
    (run.opaque ? glDisable : glEnable)(GL_BLEND);
    const bool special = run.extra != QuadExtra();
    Look& look = special ? Use(run.extra.material) : run.onlyPictures ? pictures_ : all_;
    if (!special) look.program.Use();
    if (run.extra.texture) BindUnit(pictureUnit, GL_TEXTURE_2D, run.extra.texture);
    glUniformMatrix4fv(look.view, 1, GL_FALSE, &view[0][0]);
    glUniform2f(look.size, size.x, size.y);
    glUniform1f(look.time, time);
    // The offset is in bytes: a run that starts at quad 10 begins at 10 * 6 * 4 = 240.
    glDrawElements(GL_TRIANGLES, GLsizei(run.count * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(run.first * 6 * sizeof(uint32_t)));
    draws_++;
  }
  glBindVertexArray(0);
  glDisable(GL_BLEND);
}

void QuadPainter::DrawFilter(const std::shared_ptr<Material>& material, GLuint picture, Vec2 size,
                             float time) {
  filter_.Clear();
  // Here v grows upwards, unlike in AddPicture, because a picture drawn by OpenGL has its lowest
  // row first.
  const auto corner = [&](float x, float y) {
    return QuadVertex{{x * size.x, y * size.y, 0}, {x, y}, 0xFFFFFFFF, 0, QuadKind::picture, 0, 0};
  };
  filter_.Add({corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)}, {material, picture});
  glDisable(GL_DEPTH_TEST);
  Draw(filter_, glm::ortho(0.f, size.x, 0.f, size.y), size, time);
}

}  // namespace engine
