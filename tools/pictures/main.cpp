// Packs the pictures of content/pictures into one file, and measures the fonts.
//
//   pictures pack LIST MADE BORDERS OUTPUT     LIST: a file with the picture folder, then one picture path a
//                                              line; MADE: a folder of pictures that other programs made
//   pictures advances OUTPUT FONT...      FONT: file, or file:face
//
// Writes pictures.bin (each picture packed by itself), pictures.txt (their sizes, and where they lie in that
// file) and advances.txt (how far each character moves the pen). SVG files are rendered again only when they
// have changed.
#include <SDL_image.h>
#include <SDL_ttf.h>
#include <spawn.h>
#include <sys/wait.h>
#include <zstd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <charconv>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <memory>
#include <sstream>
#include <thread>

#include "engine/objects/json.h"
#include "engine/scene/packed_picture.h"

extern char** environ;

namespace {

namespace fs = std::filesystem;

using engine::PackedPicture;

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error(what); }

// Pixels with their colour already multiplied by alpha, four bytes each.
struct Bitmap {
  int width = 0, height = 0;
  std::vector<uint8_t> bytes;

  Bitmap(int w, int h) : width(w), height(h), bytes(size_t(w) * h * 4) {}
  uint8_t* At(int x, int y) { return &bytes[(size_t(y) * width + x) * 4]; }

  Bitmap Halved() {
    Bitmap half(std::max(1, width / 2), std::max(1, height / 2));
    for (int y = 0; y < half.height; y++)
      for (int x = 0; x < half.width; x++) {
        const int x0 = x * 2, y0 = y * 2, x1 = std::min(x0 + 1, width - 1), y1 = std::min(y0 + 1, height - 1);
        const uint8_t *a = At(x0, y0), *b = At(x1, y0), *c = At(x0, y1), *d = At(x1, y1);
        for (int i = 0; i < 4; i++) half.At(x, y)[i] = uint8_t((a[i] + b[i] + c[i] + d[i] + 2) / 4);
      }
    return half;
  }
  // With its edge repeated around it, to a larger size.
  Bitmap Framed(int w, int h) {
    Bitmap framed(w, h);
    for (int y = 0; y < h; y++)
      for (int x = 0; x < w; x++)
        std::copy_n(At(std::clamp(x - PackedPicture::gap, 0, width - 1),
                       std::clamp(y - PackedPicture::gap, 0, height - 1)),
                    4, framed.At(x, y));
    return framed;
  }
  bool IsOpaque() const {
    for (size_t i = 3; i < bytes.size(); i += 4)
      if (bytes[i] != 255) return false;
    return true;
  }
};

struct Picture {
  std::string path;  // as the game names it: no folder above, no ending
  fs::path png;
  Bitmap bitmap{0, 0};
  int width = 0, height = 0;  // native size; the bitmap is smaller when it would not fit in a texture
  std::array<float, 4> border{};
  PackedPicture packed;
  std::string bytes;
};

void Render(const fs::path& svg, const fs::path& png) {
  fs::create_directories(png.parent_path());
  // Written beside and renamed, so that a broken build leaves no half picture.
  std::string program = "rsvg-convert", option = "--output", to = png.string() + ".new", from = svg;
  char* arguments[] = {program.data(), option.data(), to.data(), from.data(), nullptr};
  pid_t child;
  int status = 0;
  if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0)
    Fail("rsvg-convert does not start: install librsvg2-bin");
  if (waitpid(child, &status, 0) != child || status != 0) {
    fs::remove(to);
    Fail(svg.string() + ": rsvg-convert can't draw this file");
  }
  fs::rename(to, png);
}

Bitmap Load(const fs::path& file) {
  SDL_Surface* loaded = IMG_Load(file.c_str());
  if (!loaded) Fail(file.string() + ": " + IMG_GetError());
  SDL_Surface* surface = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(loaded);
  Bitmap bitmap(surface->w, surface->h);
  for (int y = 0; y < surface->h; y++)
    std::memcpy(bitmap.At(0, y), static_cast<char*>(surface->pixels) + size_t(y) * surface->pitch,
                size_t(surface->w) * 4);
  SDL_FreeSurface(surface);
  for (size_t i = 0; i < bitmap.bytes.size(); i += 4)
    for (size_t c = 0; c < 3; c++)
      bitmap.bytes[i + c] = uint8_t((bitmap.bytes[i + c] * bitmap.bytes[i + 3] + 127) / 255);
  return bitmap;
}

// Runs the work for each picture on all cores; the first error ends it.
template <class F>
void ForEach(std::vector<Picture>& pictures, F work) {
  std::atomic<size_t> next = 0;
  std::exception_ptr error;
  std::atomic<bool> failed = false;
  auto run = [&] {
    for (size_t i; !failed && (i = next++) < pictures.size();) try {
        work(pictures[i]);
      } catch (...) {
        if (!failed.exchange(true)) error = std::current_exception();
      }
  };
  std::vector<std::jthread> threads;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency() / 2); i++)
    threads.emplace_back(run);
  threads.clear();
  if (error) std::rethrow_exception(error);
}

std::vector<Picture> ReadList(const fs::path& list, const fs::path& made, const fs::path& output) {
  std::ifstream file(list);
  std::string folder, path;
  std::getline(file, folder);
  std::vector<Picture> pictures;
  while (std::getline(file, path)) {
    const fs::path source = fs::path(folder) / path;
    Picture picture;
    picture.path = fs::path(path).replace_extension().generic_string();
    picture.png = source.extension() == ".svg" ? output / "rendered" / (picture.path + ".png") : source;
    pictures.push_back(std::move(picture));
  }
  for (auto& entry : fs::recursive_directory_iterator(made)) {
    if (!entry.is_regular_file()) continue;
    Picture picture;
    picture.path = entry.path().lexically_relative(made).replace_extension().generic_string();
    picture.png = entry.path();
    pictures.push_back(std::move(picture));
  }
  ForEach(pictures, [&](Picture& picture) {
    const fs::path svg = fs::path(folder) / (picture.path + ".svg");
    if (fs::exists(svg) &&
        (!fs::exists(picture.png) || fs::last_write_time(picture.png) < fs::last_write_time(svg)))
      Render(svg, picture.png);
    picture.bitmap = Load(picture.png);
    picture.width = picture.bitmap.width;
    picture.height = picture.bitmap.height;
    while (std::max(picture.bitmap.width, picture.bitmap.height) > PackedPicture::longestSide)
      picture.bitmap = picture.bitmap.Halved();
  });
  return pictures;
}

// { "panel/card": 28, "bar": [20, 8, 20, 8] }: one width for all sides, or left, bottom, right, top.
void ReadBorders(const fs::path& file, std::vector<Picture>& pictures) {
  std::ifstream stream(file);
  if (!stream) return;
  std::stringstream text;
  text << stream.rdbuf();
  const engine::Document document(file.filename(), text.str());
  for (auto& entry : document.Root()) {
    const auto complain = [&](const std::string& what) {
      Fail(file.string() + ":" + std::to_string(entry.line) + ": " + what);
    };
    const auto found = std::ranges::find(pictures, entry.key, &Picture::path);
    if (found == pictures.end()) complain("there is no picture '" + std::string(entry.key) + "'");
    const auto read = [&](const engine::Json& json) {
      float value = 0;
      std::from_chars(json.value.data(), json.value.data() + json.value.size(), value);
      return value;
    };
    if (entry.kind == engine::Json::number) {
      found->border.fill(read(entry));
    } else if (entry.kind == engine::Json::list && entry.Count() == 4) {
      size_t side = 0;
      for (auto& width : entry) found->border[side++] = read(width);
    } else {
      complain("a border is one number, or four: left, bottom, right, top");
    }
    const auto& border = found->border;
    if (border[0] + border[2] > float(found->width) || border[1] + border[3] > float(found->height))
      complain("the border is wider than the picture");
  }
}

void Pack(Picture& picture) {
  PackedPicture& packed = picture.packed;
  packed = {
      .width = picture.bitmap.width, .height = picture.bitmap.height, .opaque = picture.bitmap.IsOpaque()};
  Bitmap level = picture.bitmap.Framed(packed.FramedWidth(), packed.FramedHeight());
  std::string whole;
  for (int i = 0; i < packed.Levels(); i++) {
    if (i > 0) level = level.Halved();
    whole.append(reinterpret_cast<const char*>(level.bytes.data()), level.bytes.size());
  }
  picture.bytes.resize(ZSTD_compressBound(whole.size()));
  picture.bytes.resize(
      ZSTD_compress(picture.bytes.data(), picture.bytes.size(), whole.data(), whole.size(), 3));
}

// Written beside and renamed, so that a broken build leaves no half file.
void Write(const fs::path& file, const std::string& bytes) {
  const fs::path beside = file.string() + ".new";
  std::ofstream stream(beside, std::ios::binary);
  stream.write(bytes.data(), std::streamsize(bytes.size()));
  stream.close();
  if (!stream) Fail("can't write " + file.string());
  fs::rename(beside, file);
}

void PackAll(const fs::path& list, const fs::path& made, const fs::path& borders, const fs::path& output) {
  auto pictures = ReadList(list, made, output);
  ReadBorders(borders, pictures);
  Picture white;  // for plain colours
  white.path = "white";
  white.bitmap = Bitmap(8, 8);
  white.bitmap.bytes.assign(white.bitmap.bytes.size(), 255);
  white.width = white.height = 8;
  if (std::ranges::find(pictures, white.path, &Picture::path) == pictures.end()) pictures.push_back(white);

  ForEach(pictures, Pack);
  std::string bytes;
  std::ostringstream index;
  for (auto& picture : pictures) {
    index << bytes.size() << ' ' << picture.bytes.size() << ' ' << picture.packed.width << ' '
          << picture.packed.height << ' ' << picture.packed.opaque << ' ' << picture.width << ' '
          << picture.height;
    for (float side : picture.border) index << ' ' << side;
    index << ' ' << picture.path << '\n';
    bytes += picture.bytes;
  }
  Write(output / "pictures.bin", bytes);
  Write(output / "pictures.txt", index.str());
}

void MeasureFonts(const fs::path& output, const std::vector<std::string>& fonts) {
  constexpr int size = 1000;
  TTF_Init();
  std::vector<std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>> open;
  for (auto& font : fonts) {
    const size_t colon = font.rfind(':');
    const int face = colon == font.npos ? 0 : std::stoi(font.substr(colon + 1));
    open.emplace_back(TTF_OpenFontIndex(font.substr(0, colon).c_str(), size, face), &TTF_CloseFont);
    if (!open.back()) Fail(font + ": " + TTF_GetError());
    TTF_SetFontHinting(open.back().get(), TTF_HINTING_NONE);
  }
  // Runs of characters with the same advance: first, count, advance.
  std::ostringstream runs;
  int runStart = 0, runAdvance = -1;
  for (int code = 0; code <= 0x10000; code++) {
    int advance = size;
    if (code < ' ') advance = 0;
    for (auto& font : open)
      if (code >= ' ' && code < 0x10000 && TTF_GlyphIsProvided32(font.get(), Uint32(code))) {
        TTF_GlyphMetrics32(font.get(), Uint32(code), nullptr, nullptr, nullptr, nullptr, &advance);
        break;
      }
    if (code == ' ')
      advance = std::max(advance, size * 26 / 100);  // outlined words need more air between them
    if (advance != runAdvance || code == 0x10000) {
      if (runAdvance >= 0)
        runs << runStart << ' ' << code - runStart << ' ' << float(runAdvance) / size << '\n';
      runStart = code;
      runAdvance = advance;
    }
  }
  Write(output, runs.str());
  open.clear();
  TTF_Quit();
}

}  // namespace

int main(int count, char** arguments) try {
  const std::vector<std::string> all(arguments + 1, arguments + count);
  if (all.size() == 5 && all[0] == "pack") {
    PackAll(all[1], all[2], all[3], all[4]);
  } else if (all.size() >= 3 && all[0] == "advances") {
    MeasureFonts(all[1], {all.begin() + 2, all.end()});
  } else {
    Fail("usage: pictures pack LIST MADE BORDERS OUTPUT | pictures advances OUTPUT FONT...");
  }
} catch (const std::exception& e) {
  std::cerr << e.what() << '\n';
  return 1;
}
