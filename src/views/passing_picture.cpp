/*
 * Swaps one picture for the next: Show gives back the last one, hides the image and starts a load
 * whose callback reveals the new sprite.
 */
#include "views/passing_picture.h"

#include "engine/assets/assets.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "framework/tessel/res.h"

namespace {

void GiveBack(const std::string& path) {
  Res::ReleaseRes({path});
  engine::ReleaseAsset(path);
}

}  // namespace

void PassingPicture::Show(const std::string& path) {
  const std::string last = std::exchange(path_, path);
  if (last == path) return;
  GiveBack(last);
  Object()->SetActive(false);
  Res::loadAddressableRes(path, [self = Ref(this), path] {
    // If another picture was requested meanwhile, or the image is gone, nobody else will give this
    // one back.
    if (!self || self->path_ != path) return GiveBack(path);
    auto* image = self->Need<engine::Image>();
    image->SetSprite(Res::getRes<engine::Sprite>(path));
    image->Object()->SetActive(image->GetSprite() != nullptr);
  });
}

void PassingPicture::OnDestroy() { GiveBack(path_); }
