#pragma once

#include <string>

#include "engine/animation/curve.h"
#include "engine/cameras/virtual_camera.h"

namespace engine {

class Camera;

enum class BlendStyle { Cut, EaseInOut, EaseIn, EaseOut, HardIn, HardOut, Linear, Custom };
DESCRIBED_ENUM(BlendStyle, Cut, EaseInOut, EaseIn, EaseOut, HardIn, HardOut, Linear, Custom)

struct CameraBlend {
  static void Describe(Type<CameraBlend>& type);

  BlendStyle style = BlendStyle::EaseInOut;
  float seconds = 0.5f;
  Curve curve;  // for Custom: from 0 at time 0 to 1 at time 1
};

// At the end of each frame, moves the camera on its object to the view of the leader: the active virtual
// camera of `group` that was enabled last. When the leader changes, a blend starts with the current settings
// in `defaultBlend`. Without a camera on its object, this component only stores a blend for other code to
// copy.
class CameraBlender : public Component {
 public:
  static void Describe(Type<CameraBlender>& type);
  static void RunAll();

  VirtualCamera* Leader() const { return leader_; }  // the leader in the last frame that had one
  bool IsBlending() const { return blending_; }

  void OnEnable() override;
  void OnDisable() override;

  CameraBlend defaultBlend;
  std::string group;

 private:
  void Run(Camera& camera);
  void ChangeLeader(VirtualCamera* leader);

  Ref<VirtualCamera> leader_;
  Ref<VirtualCamera> former_;  // the previous leader; follows its targets until the blend ends
  CameraBlend blend_;
  Shot from_, shown_;
  double time_ = 0;
  bool hasShown_ = false;
  bool blending_ = false;
};

}  // namespace engine
