#pragma once

#include <cstdint>
#include <string>

class Quick;

// Star systems that this machine makes itself, to look at what the generators do. They show in place of the star that
// is there, and want a client without a server. Nothing happens at a level that the kind of star does not have.

/// Tells whether the bombers leave planets and gates alone.
void ShowGeneratedRedStar(int level);
void ShowGeneratedWhiteStar(uint8_t sizeBucket);
void ShowGeneratedBlueStar(int redStarLevel);

/// Makes a star of any kind and level, at the right edge of the screen.
class StarGeneratorPanel {
 public:
  void Show(Quick& quick);

 private:
  void GenerateStar() const;

  bool m_showProgressionSystemGen = true;
  int m_starLevel = 0;
  std::string m_starName = "Home";
};
