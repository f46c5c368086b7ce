#include "client/view/shiplimits.h"

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"

void DrawShipLimit(Canvas& canvas, Pen pen, const Look& ship, const Label& number, vec2 pixel, float unit) {
  if (number.IsEmpty()) return;
  ship.Draw(canvas, pen, Xf::At(pixel + vec2{-20 * unit, -18 * unit}, 44 * unit), LookArgs());
  number.Draw(canvas, pen, pixel + vec2{18 * unit, 0}, 32 * unit, FindColour("snow"));
}

void WhiteStarShipLimitsIndicator::Update() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicPlayerWhiteStarInfo* const info = player && player->WhiteStarInfo ? &*player->WhiteStarInfo : nullptr;
  if (!info || info->ParticipationStatus != 0 || info->StarID == 0) {
    m_battleships = m_others = {};
    return;
  }
  m_battleships.Set(info->GetNumBattleshipsWanted(), info->NextBsAllowedTimestamp);
  m_others.Set(info->GetNumOtherShipsWanted(), info->NextOtherAllowedTimestamp);
}

void WhiteStarShipLimitsIndicator::Limit::Set(int number, int nextAllowedTimestamp) {
  const int wait = LogicTime::GetSecondsUntilFutureTimestamp(nextAllowedTimestamp);
  Number.SetText(std::to_string(number));
  Cooldown.SetText(wait < 1 ? "" : Duration(wait));
}

void WhiteStarShipLimitsIndicator::Draw(Canvas& canvas, Pen pen, vec2 pixel, float unit) const {
  static const Look *const battleship = NeedLook("ships/Battleship_lv1"), *const other =
                                                                              NeedLook("ships/Transport_lv1");
  if (m_battleships.Number.IsEmpty()) return;
  const auto draw = [&](const Look& picture, const Limit& limit, float side) {
    const vec2 at = pixel + vec2{side * 70 * unit, 0};
    DrawShipLimit(canvas, pen, picture, limit.Number, at, unit);
    limit.Cooldown.Draw(canvas, pen, at + vec2{0, 46 * unit}, 24 * unit, FindColour("RedPreset_Light"));
  };
  draw(*battleship, m_battleships, -1);
  draw(*other, m_others, 1);
}
