/*
 * Finds models, people, bodies, clothes and outlines by name, reading each from JSON when it is
 * first needed and keeping it in one shared library. Creating the library only lists the model
 * files; NodeOf reads one when FindModel or ModelNames needs it, and the catalogues read single
 * entries on request. The plain pointers handed out lead into maps, whose elements don't move when
 * others are added. A name that isn't found is reported at the place that asked for it.
 */
#include "engine/mesh/model_library.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <map>

#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {
constexpr std::string_view kFolder = "models/", kExtension = ".json";
// WornParts leaves out a person's `bare` list when a garment's name contains this.
constexpr std::string_view kHatWord = "_头部";
constexpr int kDeepestClothes = 8;

// An entry of a list of clothes: a part, or the name of another list.
struct Garment {
  std::string other;
  PartNode part;

  bool Read(const Json& json, const JsonPlace& place) {
    if (!json.is_string()) return engine::Read(part, json, place);
    // Wear reports mistakes in the named list at this place, so it is set although the rest of the
    // part stays unused.
    part.source = place.ToKeep();
    return engine::Read(other, json, place);
  }
};

// A file with named entries. Each is read when it is first requested.
template <class T>
class Catalogue {
 public:
  Catalogue(std::string_view file, std::string_view noun) : address_(Concat(kFolder, file)), noun_(noun) {}

  const T* Find(const std::string& name, const JsonPlace& asker) {
    if (const auto known = read_.find(name); known != read_.end()) return &known->second;
    if (!json_) json_ = ReadContentJson(address_);
    const Json* entry = json_ ? FindMember(*json_, name) : nullptr;
    if (!entry) {
      asker.Fail(Concat("no ", noun_, " is called \"", name, "\" in ", address_));
      return nullptr;
    }
    T& value = read_[name];
    Read(value, *entry, JsonPlace{.file = address_}.Node(name));
    return &value;
  }

 private:
  std::string address_;
  // Only a view, so the text must outlive the catalogue, as a literal does.
  std::string_view noun_;
  std::shared_ptr<const Json> json_;
  std::map<std::string, T> read_;
};

struct ModelFile {
  std::string address;
  std::optional<ModelNode> node{};  // empty until it is read
};

struct Library {
  // Models may be in any folder below models/, and are found by their file names alone.
  Library() {
    for (const std::string& address : AddressesBelow(kFolder)) {
      const size_t start = address.rfind('/') + 1;
      // Files directly in models/ are skipped, as the catalogues have theirs there.
      // "models/trees/oak.json" gets the name "oak".
      if (start == kFolder.size() || !address.ends_with(kExtension)) continue;
      const std::string name = address.substr(start, address.size() - start - kExtension.size());
      // Of two files with equal names, the first stays.
      const auto [file, isNew] = files.emplace(name, ModelFile{address});
      if (!isNew) JsonPlace{.file = address}.Fail("has the same name as " + file->second.address);
    }
  }

  std::map<std::string, ModelFile, std::less<>> files;
  std::map<std::string, std::shared_ptr<const Outline>> outlines;
  Catalogue<OrderedMap<std::string, std::vector<Vec2>>> outlinePoints{"outlines.json", "kind of outline"};
  Catalogue<Person> people{"people.json", "person"};
  Catalogue<OrderedMap<std::string, Vec3>> bodies{"bodies.json", "body"};
  Catalogue<std::vector<Garment>> clothes{"clothes.json", "garment"};
};
PerRun<Library> library;

const ModelNode& NodeOf(ModelFile& file) {
  // The node is made before reading, so a file that can't be read leaves an empty model and isn't
  // tried again.
  if (!file.node) {
    file.node.emplace();
    if (const auto json = ReadContentJson(file.address)) Read(*file.node, *json, {.file = file.address});
  }
  return *file.node;
}

// Adds the parts of a garment in order, putting the parts of a named list where its name stands.
// Lists that include each other would never end, hence the limit on depth.
void Wear(const std::string& name, int depth, std::vector<const PartNode*>& worn, const JsonPlace& place) {
  if (depth > kDeepestClothes) {
    place.Fail("the garment \"" + name + "\" includes itself");
    return;
  }
  const std::vector<Garment>* garments = library->clothes.Find(name, place);
  if (!garments) return;
  for (const Garment& garment : *garments) {
    if (garment.other.empty())
      worn.push_back(&garment.part);
    else
      Wear(garment.other, depth + 1, worn, garment.part.source);
  }
}
}  // namespace

FoundModel FindModel(std::string_view name, const JsonPlace& place) {
  const size_t slash = name.find('/');
  // The text before the first slash names the file, the rest a variant, as in "tree/oak". An
  // unknown variant falls through to the same error as an unknown file.
  if (const auto file = library->files.find(name.substr(0, slash)); file != library->files.end()) {
    const ModelNode& node = NodeOf(file->second);
    if (slash == name.npos) {
      if (!node.variants.empty() && node.parts.empty() && node.nodes.empty() && node.model.empty()) {
        place.Fail(Concat("the model \"", name, "\" is only its variants: name one, such as \"", name, "/",
                          node.variants.front().name, "\""));
        return {};
      }
      return {&node};
    }
    const auto variant = std::ranges::find(node.variants, name.substr(slash + 1), &ModelNode::name);
    if (variant != node.variants.end()) return {&node, &*variant};
  }
  place.Fail(Concat("no model is called \"", name, "\""));
  return {};
}

std::vector<std::string> ModelNames() {
  std::vector<std::string> names;
  for (auto& [name, file] : library->files) {
    const ModelNode& node = NodeOf(file);
    // A model with variants is listed by these alone, even if it has parts of its own.
    if (node.variants.empty()) names.push_back(name);
    for (const ModelNode& variant : node.variants) names.push_back(name + "/" + variant.name);
  }
  return names;
}

std::shared_ptr<const Outline> FindOutline(ModelPart::Kind kind, const std::string& name,
                                           const JsonPlace& place) {
  const bool isLathe = kind == ModelPart::Kind::Lathe;
  const std::string group = isLathe ? "lathe" : "prism", fullName = group + " " + name;
  // The group is in the key, so a lathe and a prism may share a name. After a failure the entry
  // stays null, so the next request tries again.
  std::shared_ptr<const Outline>& outline = library->outlines[fullName];
  if (outline) return outline;

  const auto* all = library->outlinePoints.Find(group, place);
  const std::vector<Vec2>* points = all ? all->Find(name) : nullptr;
  if (!points || points->size() < 3) {
    place.Fail("no outline of three points or more is called \"" + name + "\"");
    return nullptr;
  }
  // A prism has the same shape at both levels.
  const auto make = [&](bool coarse) {
    return isLathe ? MakeLatheShape(*points, coarse) : MakePrismShape(*points);
  };
  outline =
      std::make_shared<const Outline>(Outline{.name = fullName, .fine = make(false), .coarse = make(true)});
  return outline;
}

const Person* FindPerson(const std::string& who, const JsonPlace& place) {
  return library->people.Find(who, place);
}

const OrderedMap<std::string, Vec3>* FindBody(const std::string& name, const JsonPlace& place) {
  return library->bodies.Find(name, place);
}

std::vector<const PartNode*> WornParts(const Person* person, const std::vector<std::string>& more,
                                       const JsonPlace& place) {
  std::vector<const PartNode*> worn;
  bool hasHat = false;
  const auto add = [&](const std::vector<std::string>& names, const JsonPlace& source) {
    for (const std::string& name : names) {
      hasHat |= name.find(kHatWord) != name.npos;
      Wear(name, 0, worn, source);
    }
  };
  if (person) add(person->wear, person->source);
  add(more, place);
  // The hat check sees only the names in `wear` and `more`, not those inside garments, and both
  // lists must be done before `bare` is decided.
  if (person && !hasHat) add(person->bare, person->source);
  return worn;
}

bool Person::Read(const Json& json, const JsonPlace& place) {
  source = place.ToKeep();
  return ReadRecord(TypeOf<Person>(), this, json, place);
}

void Person::Describe(Type<Person>& type) {
  // `source` isn't listed, as Read sets it.
  type.Fields<&Person::body, &Person::scale, &Person::wear, &Person::bare, &Person::colours>();
}
DESCRIBED(Person);

}  // namespace engine
