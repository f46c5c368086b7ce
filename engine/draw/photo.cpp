#include "engine/draw/photo.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include "base/log.h"

static constexpr int c_largest = 4096, c_largestOnPage = 1024;

namespace {
/// Pixels from the top left.
struct Picture {
  int Width, Height;
  std::vector<uint32_t> Pixels;
};
}  // namespace

/// A small file can claim to be a picture that no memory holds, so its size is known first.
static bool IsAllowed(int64_t width, int64_t height) {
  return std::min(width, height) > 0 && std::max(width, height) <= c_largest;
}

static std::optional<Picture> DecodePng(std::string_view file) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
  image.format = PNG_FORMAT_RGBA;
  Picture picture{int(image.width), int(image.height), {}};
  if (IsAllowed(image.width, image.height)) picture.Pixels.resize(size_t(image.width) * image.height);
  const bool isWhole =
      !picture.Pixels.empty() && png_image_finish_read(&image, nullptr, picture.Pixels.data(), 0, nullptr);
  png_image_free(&image);
  return isWhole ? std::optional(std::move(picture)) : std::nullopt;
}

/// The size stands in the segment that begins the frame, behind any number of others.
static bool IsJpegAllowed(std::string_view file) {
  const auto number = [&](size_t at) { return uint8_t(file[at]) << 8 | uint8_t(file[at + 1]); };
  for (size_t at = 2; at + 9 <= file.size() && uint8_t(file[at]) == 0xFF;) {
    const int kind = uint8_t(file[at + 1]);
    if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC)
      return IsAllowed(number(at + 7), number(at + 5));
    at += kind == 0xFF ? 1 : 2 + number(at + 2);
  }
  return false;
}

static std::optional<Picture> DecodeJpeg(std::string_view file) {
  if (!file.starts_with("\xFF\xD8") || !IsJpegAllowed(file)) return {};
  SDL_Surface* const raw = IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, "JPG");
  SDL_Surface* const surface = raw ? SDL_ConvertSurfaceFormat(raw, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
  SDL_FreeSurface(raw);
  if (!surface) return {};
  Picture picture{surface->w, surface->h, {}};
  for (int y = 0; y < surface->h; ++y) {
    const char* const row = static_cast<const char*>(surface->pixels) + size_t(y) * surface->pitch;
    const auto* const pixels = reinterpret_cast<const uint32_t*>(row);
    picture.Pixels.insert(picture.Pixels.end(), pixels, pixels + surface->w);
  }
  SDL_FreeSurface(surface);
  return picture;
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
  std::optional<Picture> picture = DecodePng(file);
  if (!picture) picture = DecodeJpeg(file);
  if (!picture) {
    Warn("no picture, or too large a one, in ", file.size(), " bytes");
    return nullptr;
  }
  std::ranges::transform(picture->Pixels, picture->Pixels.begin(), Premultiply);
  const auto photo = std::make_shared<Photo>();
  for (Level level{picture->Width, picture->Height, std::move(picture->Pixels), {}};;) {
    std::vector<uint32_t> half = Halve(level.Pixels, level.Width, level.Height);
    const int width = level.Width / 2, height = level.Height / 2;
    if (std::max(level.Width, level.Height) <= c_largestOnPage) photo->m_levels.push_back(std::move(level));
    if (half.empty()) return photo;
    level = {width, height, std::move(half), {}};
  }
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
