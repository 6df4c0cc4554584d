/*
 * Shows a dressed character with debug buttons that change its weapon and parts, and has a
 * component that assembles a character from given templates. Main keeps the chosen variant of each
 * row in worn_, turns row and variant into a template name and hands that name to the character.
 * Buttons are drawn and answered in the same call, so a click takes effect inside OnDebugGui.
 * Src_SkinBind holds the templates themselves instead of names and builds a new character on each
 * Bind.
 */
#include "demo/skin/skin_demo.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"

namespace Vela::Skin {
namespace {

using engine::DebugGui;

constexpr Vec3 kPlace{0, -1, -5}, kFacingTheCamera{0, 180, 0};
constexpr float kButtonWidth = 100, kButtonHeight = 50, kTabHeight = 30, kWideButton = 150;
constexpr int kFontSize = 16;
constexpr const char* kVariants[] = {"004", "006", "008"};

constexpr struct {
  const char* caption;
  const char* pattern;
} kRows[] = {{"Weapon", "ch_we_one_hou_{0}"},
             {"Head", "ch_pc_hou_{0}_tou"},
             {"Chest", "ch_pc_hou_{0}_shen"},
             {"Hand", "ch_pc_hou_{0}_shou"},
             {"Feet", "ch_pc_hou_{0}_jiao"}};

// Both arguments must be valid indices, as nothing checks them here. NameOf(1, 2) puts "008" into
// the head pattern, which gives "ch_pc_hou_008_tou".
std::string NameOf(int row, int variant) { return FormatText(kRows[row].pattern, kVariants[variant]); }
std::string Ticked(std::string_view caption, bool isOn) { return Concat(caption, isOn ? "(√)" : ""); }

}  // namespace

void Main::OnStart() {
  const auto name = [this](int row) { return NameOf(row, worn_[row]); };
  character = &App::Game().CharacterMgr.Generatecharacter(
      "ch_pc_hou", name(0), UCharacterController::PartNames{name(1), name(2), name(3), name(4)}, combine);
  character->Instance->SetPosition(kPlace);
  character->Instance->SetEulerAngles(kFacingTheCamera);
}

void Main::OnDebugGui() {
  if (!character) return;
  DebugGui::SetFontSize(kFontSize);
  for (int i = 0; i < std::ssize(kVariants); i++)
    DebugGui::Button({kButtonWidth * i, 0, kButtonWidth, kTabHeight}, Concat("Euipments ", i + 1));
  for (int row = 0; row < std::ssize(kRows); row++) ShowRow(row);

  const auto atRight = [](int row, float width, std::string_view caption) {
    return DebugGui::Button({engine::Screen::Width() - width, kButtonHeight * row, width, kButtonHeight},
                            caption);
  };
  // Read once, so that the caption and the action agree although the calls below change
  // animationState.
  const bool stands = character->animationState == 0;
  if (atRight(0, kButtonWidth, stands ? "Attack" : "Stand")) {
    if (stands) {
      character->PlayAttack();
    } else {
      character->PlayStand();
    }
  }
  if (atRight(1, kButtonWidth, character->rotate ? "Static" : "Rotate"))
    character->rotate = !character->rotate;
  if (atRight(2, kWideButton, Ticked("Merge materials", combine))) combine = !combine;
}

void Main::ShowRow(int row) {
  for (int i = 0; i < std::ssize(kVariants); i++) {
    const engine::GuiRect place{kButtonWidth * i, kTabHeight + kButtonHeight * row, kButtonWidth,
                                kButtonHeight};
    // The button comes first in this condition because the call also draws it. With the test of
    // worn_ in front, the worn variant would lose its button.
    if (!DebugGui::Button(place, Ticked(kRows[row].caption, worn_[row] == i)) || worn_[row] == i) continue;
    worn_[row] = i;
    if (row == 0) {
      character->ChangeWeapon(NameOf(row, i));
    } else {
      // Row 0 is the weapon, so rows 1 to 4 map to equipment slots 0 to 3: the Hand row, 3, is
      // slot 2.
      character->ChangeEquipment(row - 1, NameOf(row, i), combine);
    }
  }
}

void Src_SkinBind::Describe(Type<Src_SkinBind>& type) {
  type.Fields<&Src_SkinBind::combine, &Src_SkinBind::skeleton, &Src_SkinBind::head, &Src_SkinBind::body,
              &Src_SkinBind::hand, &Src_SkinBind::leg, &Src_SkinBind::foot, &Src_SkinBind::weapon>();
}

void Src_SkinBind::Bind() {
  Log("Src_SkinBind Refresh");
  DestroyNow(root);
  root =
      App::Game()
          .CharacterMgr.Generatecharacter(skeleton, weapon, std::vector{head, body, hand, leg, foot}, combine)
          .Instance;
  root->SetParent(Object()->Parent(), /*keepWorld=*/false);
  root->SetLocalPosition(kZero);
}

// Hand, weapon and skeleton stay as they are. Bind builds the whole character anew, so the four
// models have to be set before it runs.
void Src_SkinBind::RefreshSkinData(Model newHead, Model chest, Model newLeg, Model feet) {
  head = std::move(newHead);
  body = std::move(chest);
  leg = std::move(newLeg);
  foot = std::move(feet);
  Bind();
}

}  // namespace Vela::Skin

DESCRIBED(Vela::Skin::Main);
DESCRIBED(Vela::Skin::Src_SkinBind);
