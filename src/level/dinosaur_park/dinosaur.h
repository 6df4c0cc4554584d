#pragma once

#include "level/dinosaur_park/open_params_spec_level.h"

class StaffAIBase;
class StaffMoveController;
namespace engine {
class Animator;
class NavObstacle;
}  // namespace engine

// A dinosaur's behaviour: it rests, walks somewhere, may chase the player, prances, and rests again.
class DinosaurAI : public Component {
 public:
  DinosaurAI* SetTemplateName(std::string name);
  DinosaurAI* SetControll(bool enabled);  // false stops it and its timers
  static bool IsPlayerInGound();
  void Impact();

  Ref<engine::Animator> _animator;
  Ref<SceneObject> _effect_chase;

  void OnStart() override;
  void OnFrame() override;
  void OnTriggerEnter(Collider* other) override;

 private:
  enum Pose { kIdle = 0, kPrance = 9, kWalk = 12 };  // the numbers in the models' animation controllers

  void Show(Pose pose);
  bool SpotsPlayer() const;
  bool MeetsOther(Vec3 from, Vec3 direction, float distance) const;
  void GoRoundOthers();
  Routine Wake();
  Routine Roam();
  Routine Idle();
  Routine Walk();
  Routine Chase();
  Routine Prance();
  Routine Gloat();

  Ref<StaffAIBase> _aiBase;
  Ref<StaffMoveController> mover_;
  DinosaurPropertyData _propertyData;  // all 0 for a kind without tuning
  std::string _templateName;
  float _chaseIntervalLeftTime = 0;
  float reach_ = 0;  // from its centre to its nose
  bool _canBehaviour = true;
  bool lostPlayer_ = false;  // the last chase ended because the player left the park
  bool hasPranced_ = false;  // since its last walk
};

// One dinosaur. Its kind, `_templateName`, selects the model and the tuning.
class Dinosaur : public Component {
 public:
  Dinosaur* SetTemplateName(std::string name);

  Ref<DinosaurAI> aiCom;  // null before its first frame
  std::string _templateName;
  Ref<engine::NavObstacle> _navObstacle;

  static void Describe(Type<Dinosaur>& type);
  void OnStart() override;
};

// Creates a dinosaur at each of the park's markers, and pauses all dinosaurs with the game. Without markers
// it removes itself.
class DinosaurHandle : public Component {
 public:
  void SetDinosaurControll(bool enabled);  // lasts until the next OnFrame

  std::vector<Ref<Dinosaur>> list_dinosaurObj;

  void OnStart() override;
  void OnFrame() override;

 private:
  void CreateDinosaur();

  std::shared_ptr<Template> _template_dinosaur;
  Ref<SceneObject> _dinasaurContainerTs;
};
