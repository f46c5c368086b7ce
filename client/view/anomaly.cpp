#include "client/view/anomaly.h"

#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/selection.h"
#include "logic/core/datatables.h"

static const Input s_building("building");

void ClientBSAnomaly::Update() {
  Root.at = Xf::At(ToWorld(Object->GetPosition()));
  ScaleRoot.at = Xf::At(Root.at.at, GetPop());
  const int radius = Globals().MinDistanceBetweenBuildings;
  Scene.WorldEffects.Keep(m_placementIndicator, m_isPlacing && radius > 0, "PlacementIndicatorNotAllowed",
                          {&Root, Xf::At({}, float(radius) * WorldUnitsPerLogicUnit), Layers().PlanetOverlays});
  ClientObject::Update();
}

void ClientBSAnomaly::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const picture = FindLook("BSAnomalyTemplate");
  picture->Draw(canvas, {Layers().SolarSystem, -1}, toScreen * ScaleRoot.at,
                GetLookArgs().Set(s_building, m_hasBuilding));
}

void ClientBSAnomaly::SetBuildingActive(ClientSpaceBuilding& scanner) {
  if (IsSelected()) Selected().SetSingle(&scanner);
  IsSelectable = false;
  m_hasBuilding = true;
}

std::string ClientBSAnomaly::GetSelectionAreaDisplayName() const { return Loc("TID_BLUE_STAR_ANOMALY"); }
