#include "engine/draw/pages.h"

#include <zstd.h>

#include <stdexcept>

#include "engine/system/log.h"
#include "engine/system/resources.h"

namespace engine {

static constexpr const char* damaged = "no sound pictures.bin: build the target 'pictures'";

static int ReadNumber(std::ifstream& file) {
  int number = 0;
  if (!file.read(reinterpret_cast<char*>(&number), sizeof number)) throw std::runtime_error(damaged);
  return number;
}

// The file holds the pages' size, their number and the number of their levels; then for each page how long it
// is packed, and all its levels as one packed piece.
PicturePages::PicturePages() : file_(Resources::Find("pictures.bin").value_or(""), std::ios::binary) {
  size_ = ReadNumber(file_);
  const int count = ReadNumber(file_);
  levels_ = ReadNumber(file_);
  for (int page = 0; page < count; page++) {
    const int length = ReadNumber(file_);
    places_.push_back(file_.tellg());
    file_.seekg(length, std::ios::cur);
  }
  places_.push_back(file_.tellg() + std::streamoff(sizeof(int)));
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels_, GL_RGBA8, size_, size_, count);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

PicturePages::~PicturePages() { glDeleteTextures(1, &texture_); }

void PicturePages::Need(const PageSet& pages) {
  const PageSet missing = pages & ~loaded_;
  if (missing.none()) return;
  for (size_t page = 0; page + 1 < places_.size(); page++)
    if (missing[page]) Guarded("pictures.bin", [&] { Load(page); });
  loaded_ |= pages;
}

void PicturePages::Load(size_t page) {
  std::vector<char> packed(size_t(places_[page + 1] - places_[page]) - sizeof(int));
  file_.seekg(places_[page]);
  file_.read(packed.data(), std::streamsize(packed.size()));
  size_t bytes = 0;
  for (int level = 0; level < levels_; level++) bytes += size_t(size_ >> level) * size_t(size_ >> level) * 4;
  const auto whole = std::make_unique_for_overwrite<char[]>(bytes);
  if (!file_ || ZSTD_decompress(whole.get(), bytes, packed.data(), packed.size()) != bytes)
    throw std::runtime_error(damaged);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  const char* from = whole.get();
  for (int level = 0; level < levels_; level++) {
    const GLsizei side = size_ >> level;
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, GLint(page), side, side, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                    from);
    from += size_t(side) * size_t(side) * 4;
  }
}

GLuint PicturePages::Copy(const Sprite& sprite) {
  Need(PageSet().set(size_t(sprite.page)));
  const Vec2 from = glm::round(sprite.uvMin * float(size_)), to = glm::round(sprite.uvMax * float(size_));
  GLuint frame = 0, texture = 0;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture_, 0, sprite.page);
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, GLint(from.x), GLint(from.y), GLsizei(to.x - from.x),
                   GLsizei(to.y - from.y), 0);
  glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glDeleteFramebuffers(1, &frame);
  return texture;
}

}  // namespace engine
