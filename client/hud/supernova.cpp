#include "client/hud/supernova.h"

#include "client/view/star.h"

N SupernovaWarning::View() { return N().frame("frame/supernova").touchable(false).alpha(0); }
void SupernovaWarning::OnUpdate() { Root.SetAlpha(IsSupernovaImminent()); }
