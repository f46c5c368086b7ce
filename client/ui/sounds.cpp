#include "client/ui/sounds.h"

void SFXManager::OnGainResource(int resource) {
  constexpr const char* sounds[] = {"GainCreditsSfx", "GainHydrogenSfx", "GainCrystalsSfx"};
  if (resource >= 0 && resource < 3) PlaySFX(sounds[resource]);
}
