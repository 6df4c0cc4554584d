/*
 * Builds the table of colliding layers from a JSON file. All layers start out meeting, and each
 * rule just removes pairs, so the order of the rules doesn't matter; without the file, the table
 * stays full.
 */
#include "engine/physics/layer_rules.h"

#include "engine/assets/content.h"
#include "engine/assets/value_type.h"

namespace engine::physics {
namespace {

constexpr std::string_view kAddress = "physics.json";

using Names = std::vector<std::string>;

LayerMask MaskOfNames(const Names& names, const JsonPlace& place) {
  LayerMask mask = 0;
  for (const std::string& name : names) {
    const int layer = LayerNumber(name);
    if (layer < 0) place.Fail("there is no layer \"" + name + "\"");
    mask |= LayerBit(layer);
  }
  return mask;
}

}  // namespace

LayerRules::LayerRules() {
  meets_.fill(kAllLayers);
  const std::shared_ptr<const Json> json = HasAddress(kAddress) ? ReadContentJson(kAddress) : nullptr;
  if (!json) return;
  const JsonPlace file{.file = std::string(kAddress)};

  const auto keepApart = [&](std::string_view key, bool allButTheNamed) {
    OrderedMap<std::string, Names> rules;
    ReadMember(rules, *json, key, file);
    for (const auto& [name, others] : rules) {
      const LayerMask own = MaskOfNames({name}, file.Field(key));
      const LayerMask named = MaskOfNames(others, file.Field(key));
      // If layer 8 meets only layer 9, `apart` is every bit but 9. That includes 8 itself, so its
      // colliders don't meet each other unless it is named too.
      const LayerMask apart = allButTheNamed ? ~named : named;
      for (int layer = 0; layer < 32; ++layer) {
        // Both directions are removed, so the table stays symmetric.
        if (own & LayerBit(layer)) meets_[layer] &= ~apart;
        if (apart & LayerBit(layer)) meets_[layer] &= ~own;
      }
    }
  };
  keepApart("meetsOnly", /*allButTheNamed=*/true);
  keepApart("neverMeets", /*allButTheNamed=*/false);

  Names walkThrough;
  ReadMember(walkThrough, *json, "walkThrough", file);
  walkThrough_ = MaskOfNames(walkThrough, file.Field("walkThrough"));
}

}  // namespace engine::physics
