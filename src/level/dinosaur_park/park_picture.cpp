/*
 * Looks up the two sprite paths that belong to the current level's name when the component wakes,
 * and loads both at once into the images of its children "logo" and "back".
 */
#include "level/dinosaur_park/park_picture.h"

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

DESCRIBED(ParkPicture);

void ParkPicture::OnWake() {
  const auto [front, back] = SpecLevelHandle::LogoOf(SpecLevelHandle::activityLevelConfigData().level_name);
  Object()->NeedChild("logo")->Need<engine::Image>()->SetSprite(engine::LoadNow<engine::Sprite>(front));
  Object()->NeedChild("back")->Need<engine::Image>()->SetSprite(engine::LoadNow<engine::Sprite>(back));
}
