#pragma once

#include <memory>
#include <string>
#include <string_view>

struct SDL_Window;
union SDL_Event;

namespace engine {

// The desktop's window with its GL context. It passes mouse, touch and key events to Input, and its size to
// Screen.
class Window {
 public:
  // A size of 0 gives the largest 9:16 window that suits the desktop. Null, with the reason in `error`, if no
  // window can be opened.
  static std::unique_ptr<Window> Open(const std::string& title, int width, int height, std::string& error);

  // `renderer` is the name that the driver reports. Without a GPU the window has no multisampling, which
  // would take more than half of the processor's time.
  static bool HasGpu(std::string_view renderer);

  // For screenshots of a headless run: creates a context that belongs to no visible window.
  static bool MakeHiddenContext(std::string& error);

  // Shows a message box until the player closes it. Not every desktop can, so log the text too.
  static void Alert(const std::string& title, const std::string& text);

  explicit Window(SDL_Window* window);  // for Open, and for tests with an invisible window
  ~Window();

  // With `wait`, sleeps until there is an event.
  void PumpEvents(bool wait);
  void Present();
  int DisplayRate() const;  // frames per second; 0 if unknown

  bool hasFocus = false;
  bool closeRequested = false;

 private:
  void Handle(const SDL_Event& event);
  void HandleMouse(const SDL_Event& event);
  void ReadSize();

  SDL_Window* window_;
  float pixelsPerPoint_ = 1;
};

}  // namespace engine
