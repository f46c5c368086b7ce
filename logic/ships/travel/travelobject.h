#pragma once

/// What travels along waypoints: a ship or a projectile. It knows its own speed and delays.
struct ITravelObject {
  virtual int GetDepartTimeInTicks() const = 0;
  virtual int GetDockedObjectId() const = 0;                                            // -1 = not docked
  virtual int GetTimeToTravelDistance(int distance, int finalDestinationObjectID) = 0;  // seconds
  virtual void OnStartedTravellingOnWarpLane() = 0;

 protected:
  ~ITravelObject() = default;
};
