#pragma once

#include "framework/engine_names.h"
#include "state/tables/settings.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

class SkinPicture;
struct 道具皮肤表_Entity;

// The details of a skin, with the button that puts it on or takes it off.
class StaffUI_ItemPopup : public Component {
 public:
  Ref<SkinPicture> picture;
  Ref<engine::Text> text_name, text_description, text_property, text_charm;
  Ref<engine::Image> img_charm;
  Ref<SceneObject> btn_select, btn_remove, btn_close, mask, loadingCircle;
  std::shared_ptr<AssetPathSO> assetPathSO = std::make_shared<AssetPathSO>();

  void Init(int itemId, int sortIndex, bool isWearing, bool isOnlyShow);

  // The Chinese name of an attribute that the table names in English.
  static std::string_view AttributeName(std::string_view attributeType);
  static std::string PropertyText(const 道具皮肤表_Entity& property);  // "速度 +5%"

  static void Describe(Type<StaffUI_ItemPopup>& type);
  void OnWake() override;

 private:
  Routine Wear();
  void TakeOff();
  void Close();
  std::vector<std::string> MissingModels() const;

  int itemId_ = -1, sortIndex_ = 0;
};
