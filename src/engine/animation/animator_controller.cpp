/*
 * Turns the JSON description of a controller into tracks, states and parameters that refer to each
 * other by pointer or index, and answers lookups by name. A controller may start as a copy of
 * another one and then add to it or replace its states. The reader works in a fixed order, since
 * states need the motions and the default blend, and the start needs the states. Tracks that are
 * used are gathered once each in `tracks`, the list that an animator binds to its nodes. Unknown
 * names are reported through the place in the JSON where they stand.
 */
#include "engine/animation/animator_controller.h"

#include <nlohmann/json.hpp>

#include "engine/assets/assets.h"
#include "engine/debug/log.h"

namespace engine {
namespace {
using Controller = AnimatorController;
using Kind = Controller::Parameter::Kind;
using State = Controller::State;

constexpr std::string_view kLayerPrefix = "Base Layer.";
constexpr std::string_view kInStepSuffix = "_walk";
constexpr std::string_view kFreeArms = "free";
constexpr std::string_view kFaces = "face/";

constexpr std::string_view kControllerKeys[] = {"like", "motion", "tracks", "blend",     "start",
                                                "held", "face",   "states", "parameters"};
constexpr std::string_view kStateKeys[] = {"track", "legs", "arms",  "face",    "ground", "still", "clip",
                                           "speed", "loop", "blend", "trigger", "when",   "from",  "then"};

// Reads one name or a list of names. If `Named` is an asset pointer, loads the assets with these addresses.
template <class Named = std::string>
std::vector<Named> ReadNames(const Json& json, std::string_view key, const JsonPlace& place) {
  // A missing key gives an empty list, so callers can loop over the result without asking whether
  // the key exists.
  std::vector<Named> names;
  if (const Json* member = FindMember(json, key)) {
    Read(names, member->is_array() ? *member : Json::array({*member}), place.Field(key));
  }
  return names;
}

class ControllerReader {
 public:
  explicit ControllerReader(Controller& controller) : controller_(controller) {}

  void ReadAll(const Json& json, const JsonPlace& place) {
    ReportUnknownKeys(json, kControllerKeys, place);
    ReadMotions(json, place);
    ReadMember(controller_.blend, json, "blend", place);
    if (std::string name; ReadMember(name, json, "face", place)) ReadFace(name, place);
    if (const Json* states = FindMember(json, "states")) ReadStates(*states, place.Field("states"));
    // Comes after the states so that a name they use as a trigger keeps that kind. Read first, it
    // would be added as a Bool or an Int.
    if (const Json* values = FindMember(json, "parameters")) ReadInitials(*values, place.Field("parameters"));
    ReadHeld(json, place);
    // The loop runs zero times without the key, which leaves a start copied from `like` in place.
    // If several names are given, the last one counts.
    for (const std::string& name : ReadNames(json, "start", place)) {
      controller_.start = StateNamed(name, place.Field("start"));
    }
    // Also catches a start that named no state: it has been reported, and the first state is used.
    if (controller_.start == Controller::kNone && !controller_.states.empty()) controller_.start = 0;
  }

 private:
  void ReadMotions(const Json& json, const JsonPlace& place) {
    const auto add = [&](std::shared_ptr<const Motion> motion) {
      // Use searches from the front, so motions added later win. With "motion": ["a", "b"] and own
      // tracks, the order is own tracks, b, a, and then whatever came from `like`.
      if (motion) controller_.motions.insert(controller_.motions.begin(), std::move(motion));
    };
    for (auto& motion : ReadNames<std::shared_ptr<const Motion>>(json, "motion", place))
      add(std::move(motion));
    if (json.contains("tracks")) add(Motion::Read(json, place.Field("tracks")));
  }

  void ReadFace(const std::string& name, const JsonPlace& place) {
    controller_.face = Need(Concat(kFaces, name), place);
    for (const auto& motion : controller_.motions) {  // code may request any face by name
      for (const Track& track : motion->tracks) {
        // FindFace searches the controller's tracks and not its motions, so a face has to be added
        // here to be found. Looking it up by name picks the winning motion if two have the same
        // face.
        if (track.name.starts_with(kFaces)) Use(track.name);
      }
    }
  }

  // Returns null without a report, for tracks that are optional. The pointers stay valid because
  // the controller shares ownership of its motions.
  const Track* Use(const std::string& name) {
    for (const auto& motion : controller_.motions) {
      const Track* track = motion->Find(name);
      if (!track) continue;
      if (!std::ranges::count(controller_.tracks, track)) controller_.tracks.push_back(track);
      return track;
    }
    return nullptr;
  }

  const Track* Need(const std::string& name, const JsonPlace& place) {
    const Track* track = Use(name);
    if (!track) place.Fail("no track is called " + name);
    return track;
  }

  Controller::Arms ArmsNamed(const std::string& name, const JsonPlace& place) {
    // A name such as "carry_walk" gives arms that move only in step with the legs. Plain "carry"
    // needs "arms/carry" and also takes "arms/carry_walk" if there is one.
    if (name.ends_with(kInStepSuffix)) return {.inStep = Need("arms/" + name, place)};
    return {Need("arms/" + name, place), Use(Concat("arms/", name, kInStepSuffix))};
  }

  int StateNamed(const std::string& name, const JsonPlace& place) {
    const int state = controller_.FindState(name);
    if (state == Controller::kNone) place.Fail("no state is called " + name);
    return state;
  }

  int FindOrAddParameter(const std::string& name, Kind kind) {
    // A parameter that already exists keeps its kind, whichever kind is asked for now.
    if (controller_.FindParameter(name) == Controller::kNone) controller_.parameters.push_back({name, kind});
    return controller_.FindParameter(name);
  }

  // Gives a parameter's index and the value it is compared with; true and false become 1 and 0.
  // Other values, including 1.0, are reported and yield nothing, so the caller skips them.
  std::optional<Controller::Condition> ReadCondition(const std::string& name, const Json& value,
                                                     const JsonPlace& place) {
    if (value.is_boolean()) return {{FindOrAddParameter(name, Kind::Bool), value.get<bool>()}};
    if (value.is_number_integer()) return {{FindOrAddParameter(name, Kind::Int), value.get<int>()}};
    place.Field(name).Expected("true, false or a whole number", value);
    return std::nullopt;
  }

  void ReadInitials(const Json& json, const JsonPlace& place) {
    for (const auto& [name, value] : json.items()) {
      const auto initial = ReadCondition(name, value, place);
      // This may also declare a parameter that no state mentions, so that code can set and read
      // it.
      if (initial) controller_.parameters[initial->parameter].initial = initial->value;
    }
  }

  void ReadHeld(const Json& json, const JsonPlace& place) {
    OrderedMap<std::string, std::string> held;
    ReadMember(held, json, "held", place);
    // The order matters, because an animator takes the arms of the first active node. Entries
    // copied from `like` stay in front.
    for (const auto& [node, arms] : held)
      controller_.held.push_back({node, ArmsNamed(arms, place.Field("held"))});
  }

  void ReadStates(const Json& json, const JsonPlace& place) {
    if (!json.is_object()) {
      place.Expected("states by name", json);
      return;
    }
    // First adds all states by name, because a state may refer to a later one.
    for (const auto& [name, member] : json.items()) {
      if (controller_.FindState(name) == Controller::kNone) controller_.states.push_back({.name = name});
    }
    for (const auto& [name, member] : json.items()) {
      State& state = controller_.states[controller_.FindState(name)];
      // A state that came from `like` is replaced as a whole and keeps none of its old settings.
      // Its index stays the same, so other states and the start still refer to it.
      state = {.name = name, .clip = {name, 0}, .blend = controller_.blend};
      ReportUnknownKeys(member, kStateKeys, place.Field(name));
      ReadTracks(state, member, place.Field(name));
      ReadTransitions(state, member, place.Field(name));
    }
  }

  void ReadTracks(State& state, const Json& json, const JsonPlace& place) {
    std::string name, prefix;
    if (ReadMember(name, json, "track", place)) state.legs = Need(name, place);
    if (ReadMember(name, json, "legs", place)) {
      // The prefix also applies to "still" below: with "legs": "walk" and "still": "stand", the
      // tracks are "legs/walk" and "legs/stand". With "track", both names are taken as they are.
      prefix = "legs/";
      state.legs = Need(prefix + name, place);
    }
    if (ReadMember(name, json, "still", place)) state.still = Need(prefix + name, place);
    ReadMember(state.followsGround, json, "ground", place);
    // The animator divides by the stride and switches to the still track without checking either,
    // so a state lacking one of them must not follow the ground.
    if (state.followsGround && !(state.legs && state.legs->stride > 0 && state.still)) {
      place.Fail("\"ground\" needs legs with a stride and a track for \"still\"");
      state.followsGround = false;
    }
    if (ReadMember(name, json, "arms", place)) {
      state.arms = ArmsNamed(name, place);
      state.armsAreFree = name.starts_with(kFreeArms);
    }
    if (ReadMember(name, json, "face", place)) state.face = Need(Concat(kFaces, name), place);
    ReadMember(state.clip.name, json, "clip", place);
    ReadMember(state.speed, json, "speed", place);
    ReadMember(state.loop, json, "loop", place);
    // The arms decide the length of the clip, and with it when `then` applies: legs of 0.8 s under
    // arms of 2 s give 2 s. Without any track it stays 0.
    const Track* leading = state.arms.own      ? state.arms.own
                           : state.arms.inStep ? state.arms.inStep
                                               : state.legs;
    if (leading) state.clip.length = leading->length;
  }

  void ReadTransitions(State& state, const Json& json, const JsonPlace& place) {
    ReadMember(state.blend, json, "blend", place);
    // With both "trigger" and "when", the state needs one of the triggers and all of the
    // conditions.
    std::vector<std::string> triggers = ReadNames(json, "trigger", place);
    if (const Json* when = FindMember(json, "when")) {
      for (const auto& [name, value] : when->items()) {
        const auto condition = ReadCondition(name, value, place.Field("when"));
        if (condition) state.conditions.push_back(*condition);
      }
    } else if (!json.contains("trigger")) {
      // With neither key, the state's own name is its trigger, so SetTrigger("Sit") enters a state
      // called "Sit".
      triggers = {state.name};
    }
    for (const std::string& name : triggers)
      state.triggers.push_back(FindOrAddParameter(name, Kind::Trigger));
    // A name that no state has is reported and stored as kNone. That matches nothing later,
    // because transitions are tried only from an actual state.
    for (const std::string& name : ReadNames(json, "from", place))
      state.from.push_back(StateNamed(name, place));
    for (const std::string& name : ReadNames(json, "then", place)) state.then = StateNamed(name, place);
  }

  Controller& controller_;
};

template <class T>
int IndexOf(const std::vector<T>& list, std::string_view name) {
  const auto found = std::ranges::find(list, name, &T::name);
  return found == list.end() ? Controller::kNone : static_cast<int>(found - list.begin());
}

}  // namespace

std::shared_ptr<AnimatorController> AnimatorController::Read(const Json& json, const JsonPlace& place) {
  if (!json.is_object()) {
    place.Expected("a controller", json);
    return nullptr;
  }
  std::shared_ptr<const AnimatorController> like;
  // If `like` is given but can't be read, there is no controller at all, rather than one that
  // lacks the inherited states.
  if (json.contains("like") && !ReadMember(like, json, "like", place)) return nullptr;
  // The copy shares the motions of the original, so the track pointers in its states stay valid
  // even if the original is let go.
  auto controller =
      like ? std::make_shared<AnimatorController>(*like) : std::make_shared<AnimatorController>();
  // The copy would otherwise carry the address of the controller it was made from.
  controller->address.clear();
  ControllerReader(*controller).ReadAll(json, place);
  return controller;
}

int AnimatorController::FindState(std::string_view name) const {
  // Code may name a state with its layer, so "Base Layer.Walk" finds "Walk".
  if (name.starts_with(kLayerPrefix)) name.remove_prefix(kLayerPrefix.size());
  return IndexOf(states, name);
}

int AnimatorController::FindParameter(std::string_view name) const { return IndexOf(parameters, name); }

const Track* AnimatorController::FindFace(std::string_view name) const {
  const auto found = std::ranges::find(tracks, Concat(kFaces, name), &Track::name);
  return found == tracks.end() ? nullptr : *found;
}

float AnimatorController::ClipLength(std::string_view name) const {
  // If several states share a clip name, the first one gives the length. Clips keeps the first one
  // too, so both agree.
  for (const State& state : states) {
    if (state.clip.name == name) return state.clip.length;
  }
  return 0;
}

std::vector<AnimatorController::Clip> AnimatorController::Clips() const {
  std::vector<Clip> clips;
  for (const State& state : states) {
    if (IndexOf(clips, state.clip.name) == kNone) clips.push_back(state.clip);
  }
  return clips;
}

}  // namespace engine
