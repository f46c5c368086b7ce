#include "client/ui/freeroom.h"

#include "client/ui/layer.h"
#include "engine/ui/stage.h"

static constexpr float c_margin = 24;

namespace {
struct Taken {
  Widget Piece;
  Edge At;
  Rank Turn;
};
}  // namespace
static std::vector<Taken> s_taken;

static bool IsSeen(const Node* node) {
  for (; node; node = node->Parent)
    if (!node->IsShown || node->Alpha == 0) return false;
  return true;
}

void LeaveRoom(const Widget& piece) {
  std::erase_if(s_taken, [&](const Taken& taken) { return !taken.Piece || taken.Piece == piece; });
}

void TakeRoom(const Widget& piece, Edge edge, Rank rank) {
  LeaveRoom(piece);
  s_taken.push_back({piece, edge, rank});
}

Rect FreeRoom(Rank rank, float width, float side) {
  const vec2 margin{c_margin, c_margin}, screen = Stage::The().Size();
  Rect room{margin, screen - margin};
  const auto forEach = [&](auto act) {
    for (const Taken& taken : s_taken)
      if (taken.Turn < rank && taken.Piece && IsSeen(taken.Piece.Get())) act(taken.At, taken.Piece.GetRect());
  };
  forEach([&](Edge edge, const Rect& piece) {
    if (edge == Edge::Left) room.lo.x = std::max(room.lo.x, piece.hi.x + c_margin);
    if (edge == Edge::Right) room.hi.x = std::min(room.hi.x, piece.lo.x - c_margin);
  });
  width = std::min(width, room.Size().x);
  room.lo.x = std::max(room.lo.x, std::min((screen.x - width) * side, room.hi.x - width));
  room.hi.x = room.lo.x + width;
  forEach([&](Edge edge, const Rect& piece) {
    if (piece.hi.x <= room.lo.x || piece.lo.x >= room.hi.x) return;
    if (edge == Edge::Top) room.hi.y = std::min(room.hi.y, piece.lo.y - c_margin);
    if (edge == Edge::Bottom) room.lo.y = std::max(room.lo.y, piece.hi.y + c_margin);
  });
  return room;
}

float SideOfMiddle(float width) {
  const float beside = IsLandscape() ? SideWidth + c_margin : 0;
  return std::clamp(beside / std::max(Stage::The().Size().x - width, 1.f), 0.5f, 1.f);
}

void StandAtTop(const Widget& piece, Rank rank, float side) {
  const Rect room = FreeRoom(rank, piece.GetRect().Size().x, side);
  const vec2 corner{side, 1}, at{room.lo.x + room.Size().x * side, room.hi.y};
  piece.SetPlace({corner, corner, corner, at - Stage::The().Size() * corner, piece.GetPlace().Size});
  TakeRoom(piece, Edge::Top, rank);
}
