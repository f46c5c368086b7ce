#pragma once

#include <SDL2/SDL_image.h>

#include <string>

/// A PNG or JPEG file of one colour.
inline std::string MakePictureFile(bool isPng, int width, int height) {
  std::string file(1 << 20, 0);
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
  SDL_FillRect(surface, nullptr, SDL_MapRGBA(surface->format, 200, 100, 50, 255));
  SDL_RWops* const out = SDL_RWFromMem(file.data(), int(file.size()));
  isPng ? IMG_SavePNG_RW(surface, out, 0) : IMG_SaveJPG_RW(surface, out, 0, 95);
  file.resize(size_t(SDL_RWtell(out)));
  SDL_RWclose(out);
  SDL_FreeSurface(surface);
  return file;
}
