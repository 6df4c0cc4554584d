/*
 * Fills a card with the name, colours and images of a skin from the item table. Show sets the text
 * and background at once, while ShowWhenLoaded adds the icon and special frame later and uses
 * `skinId_` to drop results that come too late.
 */
#include "staff/wardrobe/skin_picture.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "state/save/item_data_system.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kGround[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/FashionSwapUI/swap_card_{0}.png";
constexpr char kSpecialFrame[] =
    "Assets/Arts/房间装扮/GreenholdMataUI/Texture/item_frame_dinosaur/{0}_{1}.png";
constexpr const char* kQualityNames[] = {"white", "green", "blue"};

// 1 gives "white" and 3 gives "blue". Grades outside the list are written as numbers, so 4 gives
// "4".
std::string QualityName(int quality) {
  return quality >= 1 && quality <= std::ssize(kQualityNames) ? kQualityNames[quality - 1] : Concat(quality);
}

}  // namespace

void SkinPicture::Describe(Type<SkinPicture>& type) {
  type.Fields<&SkinPicture::quailtySprite, &SkinPicture::img_icon, &SkinPicture::img_rarity,
              &SkinPicture::img_special_frame, &SkinPicture::caption>();
}
DESCRIBED(SkinPicture);

void SkinPicture::Show(int skinId) {
  if (skinId == skinId_) return;
  const 道具表_Entity& item = NewConfig::data_Items().Items.At(skinId);
  // Must be set before the images are requested, because ShowWhenLoaded remembers it as the skin
  // they belong to.
  skinId_ = skinId;
  caption->SetText(item.ui_name);
  img_rarity->SetColour(ItemDataSystem::GetRarityColor(item.quality));
  quailtySprite->SetSprite(Res::getRes<engine::Sprite>(FormatText(kGround, QualityName(item.quality))));
  ShowWhenLoaded(img_icon, ItemDataSystem::GetSkinSpritePath(skinId));
  // A reused card may still show the frame of its previous skin.
  img_special_frame->Object()->SetActive(false);
  if (!item.frame.empty())
    ShowWhenLoaded(img_special_frame, FormatText(kSpecialFrame, item.frame, item.quality));
}

void SkinPicture::ShowWhenLoaded(engine::Image* image, const std::string& address) {
  image->Object()->SetActive(false);
  Res::loadAddressableRes(address, [self = Ref(this), image = Ref(image), address, wanted = skinId_] {
    if (!self || self->skinId_ != wanted) return;  // a reused card may show another skin by now
    image->SetSprite(Res::getRes<engine::Sprite>(address));
    // An image without a sprite stays hidden.
    image->Object()->SetActive(image->GetSprite() != nullptr);
  });
}
