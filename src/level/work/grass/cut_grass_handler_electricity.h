#pragma once

#include "framework/engine_names.h"
#include "level/work/grass/cut_grass_data.h"

class LoopingAudioPlayer;
class View_Common_Greenhold;

// The charge of the player's garden tool, stored in CutGrassData::electricity. If `work.drains` is false,
// this only sets the initial charge, which then lasts for the whole level.
class CutGrassHandler_Electricity : public Component {
 public:
  GrassWork work;  // set it before the first frame

  float leftElectricity() const;  // 0 to 1
  bool IsEmpty() const;           // no charge, but still grass to cut

  // Both do nothing while the tool is fully charged or being charged.
  void ReplenishElectricity(Vec3 startPosition);  // makes sparks jump from this position to the player
  void ReplenishElectricityNotFly();

  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  bool CanRefill() const;
  Routine Refill();

  Ref<View_Common_Greenhold> _view_common;
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;  // the sound of charging; null except at the hedge
  bool _playLowElectricitySound = false;        // already played since the last refill
  RoutineHandle _coro_ReplenishElectricity;
};

// Added to a role, it shows a refill: sparks or water fly to the role. Then it removes itself. Set it up
// before its first frame.
class SrcOnObj_ElectricityToRole : public Component {
 public:
  SrcOnObj_ElectricityToRole* SetShootEffectStartPos(Vec3 position);
  SrcOnObj_ElectricityToRole* SetLeftPercent(float value);  // 0 to 1; the lower, the more pieces fly
  SrcOnObj_ElectricityToRole* SetFlyObj(std::shared_ptr<Template> piece);

  void OnStart() override { StartRoutine(Show()); }

 private:
  Routine Show();

  Vec3 _shootEffectStartPos{};
  float _leftPercent = 0;
  std::shared_ptr<Template> _flyEffectTemplate;
};
