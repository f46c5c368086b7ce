#pragma once

#include "engine/base/ref.h"

struct Pointer;

/// Takes the drags that begin on a view. All others move the camera.
class IClientObjectDragHandler : public Tracked {
 public:
  virtual void OnInitializePotentialDrag(Pointer& pointer) = 0;
  virtual void OnDrag(Pointer& pointer) = 0;
  virtual void OnEndDrag(Pointer& pointer) = 0;
};
