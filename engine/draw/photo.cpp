#include "engine/draw/photo.h"

#include <SDL2/SDL_image.h>

#include "base/log.h"

static constexpr int c_largest = 4096, c_largestOnPage = 1024;

static int ReadBigEndian(std::string_view bytes, size_t at, int count) {
  int number = 0;
  for (int i = 0; i < count; ++i) number = number << 8 | uint8_t(bytes[at + i]);
  return number;
}

struct Header {
  const char* Format = nullptr;
  int Width = 0, Height = 0;
};

/// The size stands in the segment that begins the frame, behind any number of others.
static Header ReadJpegHeader(std::string_view file) {
  for (size_t at = 2; at + 9 <= file.size() && uint8_t(file[at]) == 0xFF;) {
    const int kind = uint8_t(file[at + 1]);
    if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC)
      return {"JPG", ReadBigEndian(file, at + 7, 2), ReadBigEndian(file, at + 5, 2)};
    at += kind == 0xFF ? 1 : 2 + size_t(ReadBigEndian(file, at + 2, 2));
  }
  return {};
}

/// A small file can claim to be a picture that no memory holds, so its size is read first.
static Header ReadHeader(std::string_view file) {
  if (file.starts_with("\x89PNG\r\n\x1A\n") && file.size() > 24 && file.substr(12, 4) == "IHDR")
    return {"PNG", ReadBigEndian(file, 16, 4), ReadBigEndian(file, 20, 4)};
  return file.starts_with("\xFF\xD8") ? ReadJpegHeader(file) : Header{};
}

static uint32_t Premultiply(uint32_t pixel) {
  const uint32_t alpha = pixel >> 24;
  const auto channel = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
  return channel(0) | channel(8) | channel(16) | alpha << 24;
}

/// Each pixel becomes the average of four.
static std::vector<uint32_t> Halve(const std::vector<uint32_t>& pixels, int width, int height) {
  std::vector<uint32_t> half;
  for (int y = 0; y + 1 < height; y += 2)
    for (int x = 0; x + 1 < width; x += 2) {
      const uint32_t* const top = &pixels[size_t(y) * width + x];
      uint32_t pixel = 0;
      for (int shift = 0; shift < 32; shift += 8) {
        const auto channel = [&](uint32_t p) { return p >> shift & 255; };
        const uint32_t sum = channel(top[0]) + channel(top[1]) + channel(top[width]) + channel(top[width + 1]);
        pixel |= (sum + 2) / 4 << shift;
      }
      half.push_back(pixel);
    }
  return half;
}

std::shared_ptr<Photo> Photo::Decode(std::string_view file) {
  const Header header = ReadHeader(file);
  if (!header.Format || std::min(header.Width, header.Height) < 1 ||
      std::max(header.Width, header.Height) > c_largest) {
    Warn("no picture: ", file.size(), " bytes, ", header.Width, " x ", header.Height);
    return nullptr;
  }
  SDL_RWops* const source = SDL_RWFromConstMem(file.data(), int(file.size()));
  SDL_Surface* const raw = IMG_LoadTyped_RW(source, 1, header.Format);
  SDL_Surface* const surface = raw ? SDL_ConvertSurfaceFormat(raw, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
  SDL_FreeSurface(raw);
  if (!surface) {
    Warn("broken picture: ", SDL_GetError());
    return nullptr;
  }
  const auto photo = std::make_shared<Photo>();
  Level level{surface->w, surface->h, {}, {}, 0};
  for (int y = 0; y < surface->h; ++y) {
    const auto* const row =
        reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
    std::transform(row, row + surface->w, std::back_inserter(level.Pixels), Premultiply);
  }
  SDL_FreeSurface(surface);
  for (;; level = {level.Width / 2, level.Height / 2, Halve(level.Pixels, level.Width, level.Height), {}, 0}) {
    if (std::max(level.Width, level.Height) <= c_largestOnPage) photo->m_levels.push_back(level);
    if (std::min(level.Width, level.Height) < 2) break;
  }
  return photo;
}

void Photo::Draw(Canvas& canvas, Pen pen, const Xf& place, vec2 room, Colour tint) {
  if (m_levels.empty()) return;
  const vec2 largest(m_levels[0].Width, m_levels[0].Height);
  const vec2 size = largest * std::min(room.x / largest.x, room.y / largest.y);
  const float pixels = size.x * place.Scale();
  size_t wanted = 0;
  while (wanted + 1 < m_levels.size() && m_levels[wanted + 1].Width >= pixels) ++wanted;

  Level& level = m_levels[wanted];
  if (level.PageAge != Page::The().Age()) {
    const std::optional<Patch> patch = Page::The().Store(level.Width, level.Height, level.Pixels.data());
    if (!patch) return;  // the page is full: it comes with the next frame
    level.Piece = *patch;
    level.PageAge = Page::The().Age();
  }
  canvas.Quad(pen, place * Xf{{size.x / 2, 0}, {0, size.y / 2}, {}}, level.Piece, tint);
}
