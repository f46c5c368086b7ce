#pragma once

#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "logic/fwd.h"

/// Sells artifacts for crystals. They go straight to the research station.
class BuyArtifactDialog : public Dialog<BuyArtifactDialog> {
 public:
  N View() override;
  void OnUpdate() override;

 protected:
  void InitializeDialog() override;

 private:
  static inline float s_scrollPos = 0;  // where the last one was left
  Ref<ScrollArea2> m_items;
};

/// An artifact in it, with what it may hold.
class BuyArtifactItem : public Panel {
 public:
  void SetArtifact(const LogicArtifactData& artifact);

  N View() override;

 private:
  void OnBuyButtonClicked() const;

  const LogicArtifactData* m_artifact = nullptr;
  Widget m_picture, m_name, m_description, m_credits, m_hydrogen, m_price;
};
