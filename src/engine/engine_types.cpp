/*
 * Builds one table with a row per engine component type and hands it out as a read-only span. The
 * rows live in a vector with static storage, so the span stays valid after the call. The vector is
 * filled during static initialisation, so EngineTypes must not be called from another file's
 * static initialiser, which may run first.
 */
#include "engine/assets/type_info.h"

namespace engine {

static const std::vector<TypeRow> kRows = {
    // Graphics and painting
    TYPE(Camera),
    TYPE(Material),
    TYPE(MeshRenderer),
    TYPE(SkinnedMeshRenderer),
    TYPE(Scenery),
    TYPE(ShellGrass),
    TYPE(Blades),
    TYPE(GroundPatch),
    TYPE(GroundMark),
    TYPE(LooseTufts),
    TYPE(WildLeaves),
    TYPE(Paintable),
    TYPE(PaintBrush),

    // Physics and navigation
    TYPE(BoxCollider),
    TYPE(SphereCollider),
    TYPE(CapsuleCollider),
    TYPE(MeshCollider),
    TYPE(CharacterCapsule),
    TYPE(RigidBody),
    TYPE(NavSurface),
    TYPE(NavObstacle),
    TYPE(NavAgent),
    TYPE(WalkingAgent),

    // Animation, cameras and particles
    TYPE(Animator),
    TYPE(ClipPlayer),
    TYPE(VirtualCamera),
    TYPE(CameraBlender),
    TYPE(CameraBounds),
    TYPE(Path),
    TYPE(PathFollower),
    TYPE(PinchZoom),
    TYPE(Poise),
    TYPE(ParticleEmitter),
    TYPE(EffectPlayer),
    TYPE(Rope),
    TYPE(RopeSolver),

    // Interface
    TYPE(Rectangle),
    TYPE(Canvas),
    TYPE(CanvasGroup),
    TYPE(SafeArea),
    TYPE(ClipArea),
    TYPE(Image),
    TYPE(Text),
    TYPE(Button),
    TYPE(PointerEntries),
    TYPE(IconLine),
    TYPE(GridLayout),
    TYPE(WorldPin),
    TYPE(KeepOnScreen),
    TYPE(ScrollView),
    TYPE(ColumnLayout),
    TYPE(TextField),
    TYPE(Slider),
    TYPE(Dropdown),

    // Sound
    TYPE(AudioSource),
    TYPE(AudioListener),

};

// The span refers to kRows itself and copies nothing, so it costs nothing to call this repeatedly.
std::span<const TypeRow> EngineTypes() { return kRows; }

}  // namespace engine
