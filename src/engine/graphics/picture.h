// Textures whose source is an entry of a folder's catalog.json.
//
// A picture of a model on a transparent background, drawn when it is first shown:
//   "sofa.png": {"picture": "沙发/lv2", "colours": {...}, "turn": 180, "zoom": 1.2, "target": [0, 0.5, 0]}
// `picture` is a model's name, a list of nodes, or the address of a .prefab. `from` (eye minus target) moves
// the camera, `reach` widens the square that gets shadows, `size` is in pixels.
//
// A mask, with positions from 0 to 1 from the lower left. `"soft": true` smooths its edges, for dirt on
// floors:
//   "path.png": {"mask": "#FFFFFF", "size": 256, "shapes": [
//       {"at": [0.5, 0.2], "size": [0.1, 0.4], "round": 0.05, "colour": "#00000000"}]}
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/graphics/texture.h"

namespace engine {

class Template;

// Returns null after a mistake, which is logged.
std::shared_ptr<Texture> MakePicture(const Json& recipe, const JsonPlace& place);
// As above, but uses the recipe in the catalog entry with this address, and shows the templates in `shown`
// instead of the entry's own nodes. All are posed like the first of those nodes.
std::shared_ptr<Texture> MakePicture(std::string_view address,
                                     std::span<const std::shared_ptr<Template>> shown);

// Until the run ends, `read` creates the asset for every catalog entry that contains this key. The interface
// adds its icons this way.
void AddPictureKind(std::string key,
                    std::function<std::shared_ptr<Asset>(const Json&, const JsonPlace&)> read);

namespace detail {
void AddTextureLoader();
void OrderPicture(std::shared_ptr<const PictureRecipe> recipe, std::shared_ptr<gpu::Texture> texture);
// Both return how many pictures they have drawn. A picture is a small scene with shadows, and the album of
// skins needs twenty of them. So DrawNextPicture draws only one, and starts baking the meshes of the next.
int DrawNextPicture();
int DrawAllPictures();
}  // namespace detail

}  // namespace engine
