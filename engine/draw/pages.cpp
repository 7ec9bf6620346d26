/*
 * Brings pictures from pictures.bin to the card when they are needed and records in a table
 * texture where each one lies. Need is the way in: it stamps each picture with the current frame,
 * then packs it into a layer of the shared pages or gives it a texture of its own. Either way Send
 * unpacks the pixels, uploads them and writes the table entry. BeginFrame uses the stamps to drop
 * single textures and surplus pages. Starting the pages anew forgets all that lay on them, and
 * Need sends it again when asked.
 */
#include "engine/draw/pages.h"

#include <stb_rect_pack.h>
#include <zstd.h>

#include "engine/system/log.h"
#include "engine/system/resources.h"

namespace engine {

namespace {

constexpr int pageSize = PackedPicture::pageSize, gap = PackedPicture::gap;
constexpr size_t usualPages = 2;
constexpr int64_t keptFrames = 30;  // what was needed since then counts as shown

// Four bytes a pixel, summed over the levels: 64 by 32 with two levels is 8192 + 2048 = 10240.
// Called with a level's number as the count, it gives the offset at which that level starts.
constexpr size_t BytesOf(int width, int height, int levels) {
  size_t bytes = 0;
  for (int level = 0; level < levels; level++) bytes += size_t(width >> level) * size_t(height >> level) * 4;
  return bytes;
}
size_t BytesOf(const PackedPicture& packed) {
  return BytesOf(packed.FramedWidth(), packed.FramedHeight(), packed.Levels());
}
constexpr size_t pageBytes = BytesOf(pageSize, pageSize, PackedPicture::pageLevels);

// Leaves the new texture bound, which PutAlone relies on when it calls Send. The storage can't be
// resized, so another number of layers means another texture.
GLuint MakeLayers(int width, int height, int levels, size_t layers) {
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, width, height, GLsizei(layers));
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER,
                  levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return texture;
}

}  // namespace

// The packer's context points into the nodes beside it, so a Room must not move in memory; that is
// why rooms_ holds pointers. One node for each pixel of width lets the packer work without
// rounding widths.
struct PicturePages::Room {
  stbrp_context context;
  std::array<stbrp_node, pageSize> nodes;
  Room() { stbrp_init_target(&context, pageSize, pageSize, nodes.data(), pageSize); }
};

PicturePages::PicturePages() : file_(Resources::Find("pictures.bin").value_or(""), std::ios::binary) {
  if (!file_) throw std::runtime_error("There is no pictures.bin: build the target 'pictures'.");
  glGenTextures(1, &table_);
  glBindTexture(GL_TEXTURE_2D, table_);
  // Numbers run from 0 to Count(), one more than there are sprites. With 256 sprites, number 256
  // needs a second row, and 256 / 256 + 1 gives it.
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, tableWidth, GLsizei(Sprites::Count()) / tableWidth + 1);
  // Entries are coordinates, and a mixture of two neighbours would point nowhere.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
  const Vec4 whole(0, 0, 1, 1);  // number 0, for quads with a texture of their own
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_FLOAT, &whole);
  neededAt_.resize(Sprites::Count() + 1);
  BeginPages(usualPages);
}

PicturePages::~PicturePages() {
  for (GLuint* texture : {&pages_, &table_}) glDeleteTextures(1, texture);
  for (auto& [number, texture] : alone_) glDeleteTextures(1, &texture);
}

void PicturePages::BeginFrame() {
  frame_++;
  std::erase_if(alone_, [this](const auto& entry) {
    const bool isOld = frame_ - neededAt_[entry.first] > keptFrames;
    // The map holds only the texture's name, so erasing the entry alone would leave the texture on
    // the card.
    if (isOld) glDeleteTextures(1, &entry.second);
    return isOld;
  });
  if (frame_ % keptFrames != 0) return;
  // Pages that a crowded screen has added go when it has gone.
  size_t neededBytes = 0;
  for (uint16_t number = 1; number < onPage_.size(); number++)
    if (onPage_[number] && frame_ - neededAt_[number] <= keptFrames)
      neededBytes += BytesOf(Sprites::Numbered(number).packed);
  // Asks for a third of the usual space to spare, because rectangles seldom fill a page completely
  // and the pages would soon have to grow again.
  if (rooms_.size() > usualPages && neededBytes < usualPages * pageBytes * 2 / 3) BeginPages(usualPages);
}

// With an unchanged count the texture stays and is written over; only the record of what lies
// there is emptied.
void PicturePages::BeginPages(size_t count) {
  if (count != rooms_.size()) {
    glDeleteTextures(1, &pages_);
    pages_ = MakeLayers(pageSize, pageSize, PackedPicture::pageLevels, count);
  }
  rooms_.resize(count);
  for (auto& room : rooms_) room = std::make_unique<Room>();
  onPage_.assign(Sprites::Count() + 1, false);
}

// The pages grow only when they fill up twice within 30 frames. If they are first full at frame
// 100, they restart with the usual two; if the same list fills them again at once, 0 frames have
// passed and there will be three.
void PicturePages::Need(const std::vector<uint16_t>& pictures) {
  for (const uint16_t number : pictures) {
    neededAt_[number] = frame_;
    if (onPage_[number]) continue;
    const Sprite& sprite = Sprites::Numbered(number);
    if (sprite.packed.IsAlone()) {
      PutAlone(sprite);
    } else if (!PutOnPage(sprite)) {
      // Full again so soon: what is shown needs more pages. Else they were full of what was shown long ago.
      BeginPages(frame_ - std::exchange(fullAt_, frame_) < keptFrames ? rooms_.size() + 1 : usualPages);
      // The whole list starts over, since the restart also forgot the pictures placed earlier in
      // this call. It ends because one more page is added each time, as long as each picture meant
      // for a page fits an empty one.
      return Need(pictures);
    }
  }
}

bool PicturePages::PutOnPage(const Sprite& sprite) {
  for (size_t page = 0; page < rooms_.size(); page++) {
    stbrp_rect place{0, sprite.packed.FramedWidth(), sprite.packed.FramedHeight(), 0, 0, 0};
    // A result of 0 means that this page has no room, and the next is tried.
    if (!stbrp_pack_rects(&rooms_[page]->context, &place, 1)) continue;
    glBindTexture(GL_TEXTURE_2D_ARRAY, pages_);
    Send(sprite, int(page), place.x, place.y, Vec2(pageSize));
    onPage_[sprite.number] = true;
    return true;
  }
  return false;
}

void PicturePages::PutAlone(const Sprite& sprite) {
  if (alone_.contains(sprite.number)) return;
  const int width = sprite.packed.FramedWidth(), height = sprite.packed.FramedHeight();
  // An array of one layer, so it is bound and filled in the same way as the pages.
  alone_[sprite.number] = MakeLayers(width, height, 1, 1);
  Send(sprite, 0, 0, 0, Vec2(width, height));
}

// Into the layers that are bound, and into the table.
void PicturePages::Send(const Sprite& sprite, int page, int x, int y, Vec2 textureSize) {
  const PackedPicture& packed = sprite.packed;
  const std::vector<char> pixels = Unpack(sprite);
  const int width = packed.FramedWidth(), height = packed.FramedHeight();
  // Each level halves both the place and the size, and its pixels follow those of the larger
  // levels.
  for (int level = 0; level < packed.Levels(); level++)
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, x >> level, y >> level, page, width >> level, height >> level,
                    1, GL_RGBA, GL_UNSIGNED_BYTE, &pixels[BytesOf(width, height, level)]);
  // The whole part of x is the page and the fraction its left edge: 1.25 is a quarter across page
  // 1. The gap is left out, so quads show the picture without its frame.
  const Vec4 place(Vec2(page, 0) + Vec2(x + gap, y + gap) / textureSize,
                   Vec2(packed.width, packed.height) / textureSize);
  glBindTexture(GL_TEXTURE_2D, table_);
  // Number 300 goes to column 44 of row 1.
  glTexSubImage2D(GL_TEXTURE_2D, 0, sprite.number % tableWidth, sprite.number / tableWidth, 1, 1, GL_RGBA,
                  GL_FLOAT, &place);
}

// A damaged picture is reported, and comes empty.
std::vector<char> PicturePages::Unpack(const Sprite& sprite) {
  // The pixels start as zeros, so a failed read yields a transparent picture of the right size.
  std::vector<char> bytes(sprite.packed.length), pixels(BytesOf(sprite.packed));
  // One failed read would otherwise leave the stream refusing all later ones.
  file_.clear();
  file_.seekg(std::streamoff(sprite.packed.offset)).read(bytes.data(), std::streamsize(bytes.size()));
  // The library returns errors as very large sizes, so this one comparison catches both an error
  // and a picture of the wrong length.
  if (!file_ || ZSTD_decompress(pixels.data(), pixels.size(), bytes.data(), bytes.size()) != pixels.size())
    Log::Error("The picture '" + sprite.path + "' is damaged in pictures.bin: build the target 'pictures'.");
  return pixels;
}

GLuint PicturePages::Copy(const Sprite& sprite) {
  const PackedPicture& packed = sprite.packed;
  const std::vector<char> pixels = Unpack(sprite);
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  // The row length lets the upload step over the frame at both sides, and the start below skips
  // the one above and to the left. A frame would show as a seam where the texture repeats. It is
  // set back to 0 since other uploads here have no such margins.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, packed.FramedWidth());
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, packed.width, packed.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               &pixels[size_t(gap * packed.FramedWidth() + gap) * 4]);
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
  glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  copiedBytes_ += BytesOf(packed.width, packed.height, PackedPicture::pageLevels);
  return texture;
}

size_t PicturePages::Bytes() const {
  size_t bytes = copiedBytes_ + rooms_.size() * pageBytes;
  for (auto& [number, texture] : alone_) bytes += BytesOf(Sprites::Numbered(number).packed);
  return bytes;
}

}  // namespace engine
