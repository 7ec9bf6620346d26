/*
 * Lays out each canvas as a list of quads and keeps it until it goes stale. Prepare finds the
 * stale sheets and has Build walk their object trees; Draw then paints the stored quads, so it
 * belongs after Prepare. Walk hands opacity and the clip box down the tree and sends each graphic
 * to its Add method. Images and texts end in AddCorners, which drops, cuts or stores each quad,
 * while particles and ribbons write to the list through EffectBuilder. The walk's state lives in
 * members, so one canvas is built at a time.
 */
#include "engine/draw/interface.h"

#include "engine/scene/camera.h"

namespace engine {

namespace {

// What drawing has to know of a component.
enum class GraphicKind : uint8_t { none, image, rawImage, text, mask, group, particles, ribbon };

// Tests run from top to bottom and the first match counts.
GraphicKind FindKind(const ClassInfo& type) {
  return type.Is(InfoOf<Image>())         ? GraphicKind::image
         : type.Is(InfoOf<RawImage>())    ? GraphicKind::rawImage
         : type.Is(InfoOf<Text>())        ? GraphicKind::text
         : type.Is(InfoOf<Mask>())        ? GraphicKind::mask
         : type.Is(InfoOf<CanvasGroup>()) ? GraphicKind::group
         : type.Is(InfoOf<Particles>())   ? GraphicKind::particles
         : type.Is(InfoOf<Ribbon>())      ? GraphicKind::ribbon
                                          : GraphicKind::none;
}

// Asked for every component of every object, so the last answers are kept at hand.
GraphicKind KindOf(const ClassInfo& type) {
  struct Answer {
    const ClassInfo* type = nullptr;
    GraphicKind kind{};
  };
  static std::array<Answer, 64> answers;
  // A class has one slot, picked by its address; dividing by the alignment drops low bits that are
  // always zero. Two classes may share a slot, in which case the pointer check below fails and the
  // newer answer replaces the older.
  Answer& answer = answers[reinterpret_cast<uintptr_t>(&type) / alignof(ClassInfo) % answers.size()];
  if (answer.type != &type) answer = {&type, FindKind(type)};
  return answer.kind;
}

uint32_t ColourOf(const Graphic& graphic, float alpha) {
  const Colour &a = *graphic.colour, &b = *graphic.tint;
  return Pack({a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a * alpha});
}

// Rounds to the nearest step, so 0.5 becomes 128. The clamp keeps the cast within a byte.
uint8_t Fraction(float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); }

}  // namespace

InterfacePainter::InterfacePainter(QuadPainter& painter, Glyphs& glyphs,
                                   std::function<GLuint(Ref<Camera>)> pictureOf)
    : painter_(painter), glyphs_(glyphs), pictureOf_(std::move(pictureOf)) {}

InterfacePainter::Sheet& InterfacePainter::SheetOf(const Canvas& canvas) {
  // Sheets of canvases that are gone are dropped here, on whichever call comes next.
  std::erase_if(sheets_, [](auto& sheet) { return !sheet->canvas; });
  for (auto& sheet : sheets_)
    if (sheet->canvas.Get() == &canvas) return *sheet;
  // Sheets are held by pointer, so a reference returned earlier survives the growth of the list.
  sheets_.push_back(std::make_unique<Sheet>());
  sheets_.back()->canvas = &canvas;
  return *sheets_.back();
}

void InterfacePainter::Prepare(const std::vector<Ref<Canvas>>& canvases) {
  for (auto& canvas : canvases) {
    Sheet& sheet = SheetOf(*canvas);
    // A sheet is kept only if nothing moves on it and both counters still match. One
    // interfaceVersion serves all canvases, so raising it makes each of them lay itself out again.
    if (sheet.version == interfaceVersion && !sheet.moves && sheet.glyphs == glyphs_.Generation()) continue;
    Build(sheet);
    if (sheet.glyphs != glyphs_.Generation())
      Build(sheet);  // the pages of the glyphs were full and began anew
  }
}

void InterfacePainter::Build(Sheet& sheet) {
  // Both counters are noted before the walk. If drawing a glyph starts the pages anew midway, the
  // sheet's number lags behind and Prepare notices.
  sheet.version = interfaceVersion;
  sheet.glyphs = glyphs_.Generation();
  // The walk sets this and the cameras afresh, so something removed from the canvas leaves no
  // trace.
  sheet.moves = false;
  sheet.cameras.clear();
  sheet.quads.Clear();
  sheet_ = &sheet;
  quads_ = &sheet.quads;
  Walk(sheet.canvas->object(), {});
}

// Relies on the cameras gathered by the last Build, and ignores canvases that are gone or switched
// off.
bool InterfacePainter::Shows(Ref<Camera> camera) const {
  return std::ranges::any_of(sheets_, [&](auto& sheet) {
    return sheet->canvas && sheet->canvas->IsActiveAndEnabled() && std::ranges::count(sheet->cameras, camera);
  });
}

void InterfacePainter::Draw(const Canvas& canvas, Vec2 size, float time) {
  // The origin is the lower left corner: with a size of 800 by 600, the point (400, 300) lands in
  // the middle.
  Mat4 view = glm::ortho(0.f, size.x, 0.f, size.y);
  for (int column = 0; column < 4; column++)
    view[column][2] = 0;  // however far something turns, it is never cut off
  painter_.Draw(SheetOf(canvas).quads, view, size, time);
}

// The branch comes by value, so what an object changes reaches its children but not its siblings.
// Groups and masks are read in a pass of their own, because they may stand behind a graphic that
// they govern.
void InterfacePainter::Walk(const Object& object, Branch branch) {
  // First what holds for the whole branch, wherever it stands in the list.
  for (auto& component : object.Components()) {
    if (!component->IsEnabled()) continue;
    switch (KindOf(component->Type())) {
      case GraphicKind::group:
        // Nested groups multiply: 0.5 inside 0.5 leaves 0.25.
        branch.alpha *= *static_cast<const CanvasGroup&>(*component).alpha;
        break;
      case GraphicKind::mask: {
        // A mask clips by the upright box around its four corners, even when it is turned. The box
        // starts inside out so that the first corner sets it.
        Vec2 min(1e9f), max(-1e9f);
        for (const Vec3& corner : object.rect()->WorldCorners()) {
          min = glm::min(min, Vec2(corner));
          max = glm::max(max, Vec2(corner));
        }
        // Intersecting with the box from above means that a nested mask can narrow the clip but
        // never widen it.
        branch.clipMin = glm::max(branch.clipMin, min);
        branch.clipMax = glm::min(branch.clipMax, max);
        break;
      }
      default:
        break;
    }
  }
  // Opacity this low is about half a step of an 8-bit alpha. Leaving here skips the children too,
  // since they can only be fainter or more tightly clipped.
  if (branch.alpha <= 0.002f || branch.clipMin.x >= branch.clipMax.x || branch.clipMin.y >= branch.clipMax.y)
    return;

  // These members describe the object at hand and are overwritten by each child's walk. The
  // object's own graphics must therefore be added before the children are visited, which also puts
  // them earlier in the list.
  world_ = &object.WorldMatrix();
  clipMin_ = branch.clipMin;
  clipMax_ = branch.clipMax;
  for (auto& component : object.Components()) {
    if (!component->IsEnabled()) continue;
    switch (KindOf(component->Type())) {
      case GraphicKind::image:
        AddImage(static_cast<const Image&>(*component), branch);
        break;
      case GraphicKind::rawImage:
        AddRawImage(static_cast<const RawImage&>(*component), branch);
        break;
      case GraphicKind::text:
        AddText(static_cast<const Text&>(*component), branch);
        break;
      case GraphicKind::particles:
        // The empty Facing means x to the right, y up and no eye, which suits a flat canvas. The
        // quads bypass AddCorners, so the clip box does not apply to them.
        EffectBuilder::Add(*quads_, static_cast<Particles&>(*component), {}, branch.alpha);
        // Makes Prepare rebuild this sheet each time, even while interfaceVersion stands still.
        sheet_->moves = true;
        break;
      case GraphicKind::ribbon:
        EffectBuilder::Add(*quads_, static_cast<const Ribbon&>(*component), {}, branch.alpha);
        sheet_->moves = true;
        break;
      default:
        break;
    }
  }
  for (auto& child : object.Children())
    if (child->ActiveSelf()) Walk(*child, branch);
}

void InterfacePainter::AddImage(const Image& image, const Branch& branch) {
  const std::string& name = image.ShownSprite();
  const Sprite* sprite = Sprites::Find(name.empty() ? "white" : std::string_view(name));
  if (!sprite) return;
  Part whole;
  whole.min = image.rect().Min();
  whole.max = image.rect().Max();
  // v runs from 1 at the bottom to 0 at the top, because the picture's first row is its upper one.
  whole.uvMin = {0, 1};
  whole.uvMax = {1, 0};
  whole.colour = ColourOf(image, branch.alpha);
  whole.picture = sprite->number;
  whole.strength = *image.grey ? 255 : 0;
  const QuadExtra extra{*image.material, 0};
  // The top byte is the alpha. An invisible image is skipped unless it has a material, which may
  // show something all the same.
  if (whole.colour >> 24 == 0 && !extra.material) return;

  const Vec4& border = sprite->border;
  const Vec2 size = whole.max - whole.min;
  if (!*image.sliced || border == Vec4(0)) {
    AddFilled(image, whole, extra);
    if (*image.shines) AddShine(image, whole, extra);
    return;
  }
  // Nine parts; the border shrinks where the rectangle is smaller than it.
  const Vec2 borders(border.x + border.z, border.y + border.w);
  // With borders of 20 on both sides and a width of 30 the factor is 30 / 40 = 0.75, so each takes
  // 15 and the middle column vanishes. The inner maximum avoids dividing by zero when an axis has
  // no border.
  const Vec2 shrink = glm::min(Vec2(1), size / glm::max(borders, Vec2(1)));
  // The y part is negative because v runs downwards, which lets the lines below treat both axes
  // alike.
  const Vec2 pixel = (whole.uvMax - whole.uvMin) / sprite->size;
  const Vec2 low = Vec2(border.x, border.y), high = Vec2(border.z, border.w);
  const Vec2 places[] = {whole.min, whole.min + low * shrink, whole.max - high * shrink, whole.max};
  // The uv borders are not shrunk: a tight rectangle squeezes the border's picture instead of
  // cutting it.
  const Vec2 uvs[] = {whole.uvMin, whole.uvMin + low * pixel, whole.uvMax - high * pixel, whole.uvMax};
  for (int row = 0; row < 3; row++)
    for (int column = 0; column < 3; column++) {
      Part part = whole;
      part.min = {places[column].x, places[row].y};
      part.max = {places[column + 1].x, places[row + 1].y};
      if (part.max.x - part.min.x < 1e-3f || part.max.y - part.min.y < 1e-3f) continue;
      part.uvMin = {uvs[column].x, uvs[row].y};
      part.uvMax = {uvs[column + 1].x, uvs[row + 1].y};
      AddFilled(image, part, extra);
      if (*image.shines) AddShine(image, part, extra);
    }
}

// Leaves out what the image's fill says is not there.
void InterfacePainter::AddFilled(const Image& image, const Part& whole, const QuadExtra& extra) {
  const float fill = std::clamp(*image.fill, 0.f, 1.f);
  if (fill >= 1) return AddPart(whole, extra);
  if (fill <= 0) return;
  // The fill is measured on the image's whole rectangle, while the part may be just one of nine.
  const Vec2 min = image.rect().Min(), max = image.rect().Max();
  if (*image.fillFrom == Image::FillFrom::clockwise) {
    // A pie of triangles around the middle. Two of them make a quad.
    const Vec2 middle = (min + max) / 2.f, half = (max - min) / 2.f;
    const auto corner = [&](Vec2 place) {
      const Vec2 part = (place - whole.min) / (whole.max - whole.min);
      return QuadVertex{*world_ * Vec4(place, 0, 1),
                        glm::mix(whole.uvMin, whole.uvMax, part),
                        whole.colour,
                        whole.picture,
                        whole.kind,
                        whole.strength,
                        whole.additive};
    };
    const auto edge = [&](float turn) {  // where the pie's hand points to, on the rectangle's edge
      // Turn 0 points straight up and 0.25 to the right. Dividing by the longer side pushes the
      // hand out to a square, which half then stretches to the rectangle: 0.125 hits the upper
      // right corner exactly.
      const Vec2 way(std::sin(turn * 6.28318531f), std::cos(turn * 6.28318531f));
      return middle + way / std::max(std::abs(way.x), std::abs(way.y)) * half;
    };
    // The odd eighths are the rectangle's corners. With a stop at each of them, the rim between
    // two stops is a straight line.
    constexpr float stops[] = {0, 0.125f, 0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 0.875f, 1};
    for (int i = 0; i < 8 && stops[i] < fill; i += 2) {
      // Stops beyond the fill collapse onto it. A fill of 0.3 gives one quad for 0, 0.125 and
      // 0.25, and another for 0.25, 0.3 and 0.3, which is really a triangle.
      const float middleTurn = std::min(stops[i + 1], fill), endTurn = std::min(stops[i + 2], fill);
      AddCorners({corner(middle), corner(edge(stops[i])), corner(edge(middleTurn)), corner(edge(endTurn))},
                 extra);
    }
    return;
  }
  // For an image from 0 to 200 and a fill of 0.25, end is 50 and start is 150: filling from the
  // left keeps what lies below 50, from the right what lies above 150.
  const Vec2 end = glm::mix(min, max, fill), start = glm::mix(max, min, fill);
  Vec2 keepMin = whole.min, keepMax = whole.max;
  switch (*image.fillFrom) {
    case Image::FillFrom::left:
      keepMax.x = std::min(keepMax.x, end.x);
      break;
    case Image::FillFrom::right:
      keepMin.x = std::max(keepMin.x, start.x);
      break;
    case Image::FillFrom::bottom:
      keepMax.y = std::min(keepMax.y, end.y);
      break;
    default:
      keepMin.y = std::max(keepMin.y, start.y);
      break;
  }
  // This part lies wholly beyond the fill.
  if (keepMin.x >= keepMax.x || keepMin.y >= keepMax.y) return;
  const Vec2 size = whole.max - whole.min, uvSize = whole.uvMax - whole.uvMin;
  Part part = whole;
  part.min = keepMin;
  part.max = keepMax;
  // The uv shrinks in step with the rectangle, so the picture is cut off rather than squeezed.
  part.uvMin = whole.uvMin + (keepMin - whole.min) / size * uvSize;
  part.uvMax = whole.uvMin + (keepMax - whole.min) / size * uvSize;
  AddPart(part, extra);
}

// The same picture once more, as light. Each corner says how far across the image it lies.
void InterfacePainter::AddShine(const Image& image, Part part, const QuadExtra& extra) {
  if (extra.material) return;
  // Measured on the whole image, not on the part, so that the nine parts share one continuous
  // sweep.
  const Vec2 min = image.rect().Min(), size = image.rect().Size();
  const auto across = [&](Vec2 place) {
    const Vec2 at = (place - min) / size;
    // The height term slants the sweep, and 1.35 brings the sum back to 0 to 1. The upper left
    // corner gives 0, the lower left 66, the upper right 189 and the lower right 255.
    return Fraction((at.x + (1 - at.y) * 0.35f) / 1.35f);
  };
  const Vec2 places[] = {part.min, {part.min.x, part.max.y}, part.max, {part.max.x, part.min.y}};
  const Vec2 uvs[] = {part.uvMin, {part.uvMin.x, part.uvMax.y}, part.uvMax, {part.uvMax.x, part.uvMin.y}};
  Quad corners;
  for (int i = 0; i < 4; i++)
    corners[i] = {*world_ * Vec4(places[i], 0, 1),
                  uvs[i],
                  part.colour,
                  part.picture,
                  QuadKind::shine,
                  across(places[i]),
                  0};
  AddCorners(corners, extra);
}

void InterfacePainter::AddRawImage(const RawImage& image, const Branch& branch) {
  const Ref<Camera> camera = *image.camera;
  // A camera takes precedence over a named picture. Texture 0 means that there is nothing to show.
  const GLuint texture = camera                   ? pictureOf_(camera)
                         : image.picture->empty() ? 0
                                                  : painter_.RepeatingTexture(*image.picture);
  if (!texture) return;
  // Shows answers from this list.
  if (camera) sheet_->cameras.push_back(camera);
  const Vec4& shown = *image.part;
  Part part;
  part.min = image.rect().Min();
  part.max = image.rect().Max();
  part.uvMin = {shown.x, shown.y};
  part.uvMax = {shown.x + shown.z, shown.y + shown.w};
  if (!camera) {  // files begin with the upper row, what a camera draws with the lower one
    // The part (0, 0, 1, 0.25) becomes v from 1 to 0.75, the lowest quarter of the file's picture.
    part.uvMin.y = 1 - part.uvMin.y;
    part.uvMax.y = 1 - part.uvMax.y;
  }
  part.colour = ColourOf(image, branch.alpha);
  AddPart(part, {*image.material, texture});
}

void InterfacePainter::AddText(const Text& text, const Branch& branch) {
  if (text.text->empty()) return;
  const float size = text.ShownSize(), wrapWidth = text.WrapWidth();
  // The layout is shared by all texts and holds this one only until the next Set.
  layout_.Set(*text.text, size, wrapWidth);
  const Vec2 min = text.rect().Min(), room = text.rect().Size(), needed = layout_.Size();
  const Vec2 place = PartOf(*text.align);
  // The upper edge of the text block. In a room 100 high, a text of 40 aligned to the middle
  // starts at 40 + 60 * 0.5 = 70 above the bottom.
  const float top = min.y + needed.y + (room.y - needed.y) * place.y;
  const Colour& whole = *text.colour;
  const uint32_t plainColour = ColourOf(text, branch.alpha);

  letters_.clear();
  for (size_t line = 0; line < layout_.Lines().size(); line++) {
    const bool last = line + 1 == layout_.Lines().size();
    // A line stores only where it begins; it ends where the next begins, or with the last
    // character.
    const size_t end = last ? layout_.Characters().size() : layout_.Lines()[line + 1].first;
    const float left = min.x + (room.x - layout_.Lines()[line].width) * place.x;
    for (size_t i = layout_.Lines()[line].first; i < end; i++) {
      const PlacedCharacter& character = layout_.Characters()[i];
      // This may start the pages anew and spoil the letters placed so far. Prepare sees the raised
      // generation and builds the sheet again.
      const Glyph& glyph = glyphs_.Find(character.code);
      if (glyph.empty) continue;
      const TextStyle& style = character.style;
      const Vec2 pen = Vec2(left, top) + character.pen;
      Part& letter = letters_.emplace_back();
      letter.min = pen + glyph.min * style.size;
      letter.max = pen + glyph.max * style.size;
      // The glyph's v grows downwards on its page, so the lower corner takes the larger one.
      letter.uvMin = {glyph.uvMin.x, glyph.uvMax.y};
      letter.uvMax = {glyph.uvMax.x, glyph.uvMin.y};
      // A letter with a colour of its own ignores the text's colour and tint, but still fades with
      // the text and its branch.
      letter.colour = style.coloured ? Pack(style.colour.WithAlpha(style.colour.a * whole.a * branch.alpha))
                                     : plainColour;
      letter.picture = uint16_t(glyph.page);
      letter.kind = QuadKind::glyph;
      // For glyphs the strength is the field value at which the letter ends, so a lower number
      // gives a fatter shape.
      letter.strength = style.bold ? 108 : 128;  // bold ends a little further out
    }
  }
  // All shadows, then all outlines, then all letters: else a letter's outline would lie over its neighbour.
  const int outline = int(std::clamp(*text.outline / Glyphs::reach, 0.f, 0.95f) * 128);
  const auto addAll = [&](Colour colour, int widen, uint8_t soft, Vec2 shift) {
    const uint32_t packed = Pack(colour.WithAlpha(colour.a * whole.a * branch.alpha));
    // Works on copies, since the letters themselves are still to be drawn unwidened.
    for (Part letter : letters_) {
      letter.min += shift;
      letter.max += shift;
      letter.colour = packed;
      // A bold letter with the widest outline would reach 108 - 121 = -13, which would wrap around
      // in a byte; the floor makes it 6.
      letter.strength = uint8_t(std::max(6, letter.strength - widen));
      // For glyphs this field carries the softness of the edge.
      letter.additive =
          std::min(soft, uint8_t(letter.strength - 4));  // the field ends in nothing, not in a box
      AddPart(letter);
    }
  };
  // The shadow borrows the outline's colour with its own alpha, is as wide as the outline, and
  // falls 8% of the text size downwards: 4 units at size 50.
  if (*text.shadow > 0) addAll(text.outlineColour->WithAlpha(*text.shadow), outline, 60, {0, -size * 0.08f});
  if (outline > 0) addAll(*text.outlineColour, outline, 0, Vec2(0));
  for (auto& letter : letters_) AddPart(letter);
}

void InterfacePainter::AddPart(const Part& part, const QuadExtra& extra) {
  const Mat4& world = *world_;
  const Vec3 origin(world[3]), x(world[0]), y(world[1]);
  // Builds the corners from the object's axes, which spares four full matrix products; the
  // rectangle lies at z 0 of its object.
  const Vec3 left = origin + x * part.min.x, right = origin + x * part.max.x;
  const Vec3 low = y * part.min.y, high = y * part.max.y;
  const auto corner = [&](Vec3 place, float u, float v) {
    return QuadVertex{place, {u, v}, part.colour, part.picture, part.kind, part.strength, part.additive};
  };
  AddCorners(
      {corner(left + low, part.uvMin.x, part.uvMin.y), corner(left + high, part.uvMin.x, part.uvMax.y),
       corner(right + high, part.uvMax.x, part.uvMax.y), corner(right + low, part.uvMax.x, part.uvMin.y)},
      extra);
}

void InterfacePainter::AddCorners(const Quad& corners, const QuadExtra& extra) {
  // Tests the upright box around the corners, so a turned quad may be sent to AddCut and come back
  // whole or empty.
  Vec2 min = corners[0].place, max = min;
  for (int i = 1; i < 4; i++) {
    min = glm::min(min, Vec2(corners[i].place));
    max = glm::max(max, Vec2(corners[i].place));
  }
  // Merely touching the clip box counts as outside.
  if (min.x >= clipMax_.x || min.y >= clipMax_.y || max.x <= clipMin_.x || max.y <= clipMin_.y) return;
  if (min.x < clipMin_.x || min.y < clipMin_.y || max.x > clipMax_.x || max.y > clipMax_.y)
    return AddCut(corners, extra);
  quads_->Add(corners, extra);
}

// Cuts the quad at each side of the mask in turn. What is
// left has up to eight corners and becomes a fan of quads.
void InterfacePainter::AddCut(const Quad& corners, const QuadExtra& extra) {
  // Both buffers are members so that their memory is reused from quad to quad.
  cut_.assign(corners.begin(), corners.end());
  for (int side = 0; side < 4; side++) {
    // The sides come in the order left, right, bottom, top.
    const int axis = side / 2;
    const bool upper = side % 2;
    const auto inside = [&](const QuadVertex& v) {  // how far, negative: outside
      return upper ? clipMax_[axis] - v.place[axis] : v.place[axis] - clipMin_[axis];
    };
    cutNext_.clear();
    for (size_t i = 0; i < cut_.size(); i++) {
      const QuadVertex &from = cut_[i], &to = cut_[(i + 1) % cut_.size()];
      const float a = inside(from), b = inside(to);
      if (a >= 0) cutNext_.push_back(from);
      // Both ends lie on the same side of the line, so there is no crossing to add.
      if ((a >= 0) == (b >= 0)) continue;
      // One of the two is negative and the other is not, so the difference is never zero. With a =
      // 3 and b = -1 the cut lies at 0.75 of the way.
      const float part = a / (a - b);
      // Starts as a copy, so colour, picture and kind come from the first corner. Strength is
      // blended because a shine stores a different value in each corner.
      QuadVertex& edge = cutNext_.emplace_back(from);
      edge.place = glm::mix(from.place, to.place, part);
      edge.uv = glm::mix(from.uv, to.uv, part);
      edge.strength = uint8_t(std::lerp(float(from.strength), float(to.strength), part) + 0.5f);
    }
    std::swap(cut_, cutNext_);
  }
  // Eight corners give the quads 0123, 0345 and 0567. Five give 0123 and 0344, whose repeated
  // corner makes it a triangle. Fewer than three corners add nothing.
  for (size_t i = 1; i + 1 < cut_.size(); i += 2) {
    quads_->Add({cut_[0], cut_[i], cut_[i + 1], cut_[std::min(i + 2, cut_.size() - 1)]}, extra);
  }
}

}  // namespace engine
