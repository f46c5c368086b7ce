#pragma once

#include "engine/platform/audio.h"

/// The interface's sounds. Without a device, and switched off, they do nothing.
struct SFXManager {
  static inline bool SFXEnabled = true;
  static inline Audio* UISFX = nullptr;  // set by whoever owns the device

  static void PlaySFX(std::string_view fx) {
    if (SFXEnabled && UISFX) UISFX->Play(fx);
  }
  static void OnButtonClicked() { PlaySFX("ButtonClick"); }
  static void OnDialogOpened() { PlaySFX("UI_DialogOpenedSFX"); }
  static void OnDialogClosed() { PlaySFX("UI_DialogClosedSFX"); }
  static void OnTabClicked() { PlaySFX("UI_TabClickSFX"); }
  static void OnObjectSelectionChanged() { PlaySFX("ObjectSelectionSFX"); }
  static void OnPanelSlideIn() { PlaySFX("SlideInSfx"); }
  static void OnPanelSlideOut() { PlaySFX("SlideOutSfx"); }
  static void OnError() { PlaySFX("OnErrorSfx"); }
  static void OnPushNotification() { PlaySFX("PushNotificationSfx"); }
  static void OnGainResource(int resource);  // 0 credits, 1 hydrogen, 2 crystals
  static void OnLevelUp() { PlaySFX("LevelUpSfx"); }
  static void OnSelectModuleSlot() { PlaySFX("SelectModuleSlotSfx"); }
  static void OnSpeedUpProgress() { PlaySFX("SpeedUpProgressSfx"); }
  static void OnArtifactRewards() { PlaySFX("ArtifactRewardsSfx"); }
  static void OnTutorialSectionSlideDownAutomatically() { PlaySFX("TutorialSectionSlideDownAutomatically"); }
  static void OnPing() { PlaySFX("PingSfx"); }
};
