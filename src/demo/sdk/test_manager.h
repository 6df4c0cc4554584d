#pragma once

#include <string>

#include "demo/sdk/panel_kit.h"

namespace Cloudmere::Demo {

// The scene SdkDemo: starts the SDK, and has a menu of panels for testing it by hand.
class TestManager : public Component {
 public:
  struct JsonTest {
    std::string name;
    std::vector<int> numbers;

    static void Describe(Type<JsonTest>& type);
  };

  static inline PerRun<Ref<TestManager>> Instance;

  Panel* CreateTest(const std::string& title);  // creates a hidden panel and its menu item
  void ShowTest(const std::string& label);
  void OnMenuButtonClick() { menu->SetActive(!menu->IsActiveSelf()); }
  void HideMenu() { menu->SetActive(false); }

  static void OnGetSessionKey();
  static void TestJson();
  static Routine Request(std::string url);

  Ref<SceneObject> testContainer, menu, menuContainer;
  std::shared_ptr<Template> menuItemTemplate, panelTemplate;

  static void Describe(Type<TestManager>& type);

 private:
  void OnWake() override { StartRoutine(StartUp()); }
  void OnStart() override { HideMenu(); }
  void OnDestroy() override;

  Routine StartUp();
  void AddTest(Panel* panel);

  OrderedMap<std::string, Ref<SceneObject>> tests;
  Ref<SceneObject> currentTest;
  int sessionKeyToken_ = 0;
};

class MenuItem : public Component {
 public:
  const std::string& Label() const;
  void Setup(const std::string& label);
  void OnClick();

  Ref<engine::Text> labelText;

  static void Describe(Type<MenuItem>& type);
};

}  // namespace Cloudmere::Demo
