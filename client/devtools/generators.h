#pragma once

#include "logic/missions/gendata.h"

class Quick;

// Star systems that this machine makes itself, to look at what the generators do. They show in place of the star that
// is there, and want a client without a server. Nothing happens at a level that the kind of star does not have.

/// Tells whether the bombers leave planets and gates alone.
void ShowGeneratedRedStar(int level);
void ShowGeneratedWhiteStar(uint8_t sizeBucket);
void ShowGeneratedBlueStar(int redStarLevel);

/// A kind of star of one level that no table holds, to try out its numbers.
struct CustomSystemGenData : LogicSolarSystemGenData {
  CustomSystemGenData();
  /// Hands over all that a file tells of such a row, in its order, as COLUMNS does.
  void List(auto& fields);
  /// As a line of titles and one of values, among the user's documents.
  void SaveParams();
};

/// Makes a star of any kind and level, at the right edge of the screen.
class StarGeneratorPanel {
 public:
  void Show(Quick& quick);

 private:
  void GenerateStar() const;
  void GenerateNewSolarSystem();

  bool m_showProgressionSystemGen = true, m_showCustomSystemGen = false;
  int m_starLevel = 0;
  std::string m_starName = "Home";
  CustomSystemGenData m_params;
};
