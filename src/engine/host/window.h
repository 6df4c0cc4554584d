#pragma once

#include <memory>
#include <string>
#include <string_view>

struct SDL_Window;
union SDL_Event;

namespace engine {

// The desktop's window with its GL context. It hands mouse, fingers and keys to Input and its size to Screen.
class Window {
 public:
  // A size of 0 gives the largest 9:16 window that suits the desktop. None, with the reason in `error`, when
  // there is no display.
  static std::unique_ptr<Window> Open(const std::string& title, int width, int height, std::string& error);

  // By the name that the driver gives its renderer. Where the processor draws in place of a chip, samples
  // take more than half of all its work, so a window has none.
  static bool HasGpu(std::string_view renderer);

  // For pictures on a machine without a display: makes a context current that belongs to nothing visible.
  static bool MakeHiddenContext(std::string& error);

  // A box that stays until the player closes it. Not every desktop can show one: log it too.
  static void Alert(const std::string& title, const std::string& text);

  ~Window();

  // With `wait`, sleeps until something happens.
  void PumpEvents(bool wait);
  void Present();
  int DisplayRate() const;  // pictures a second; 0 when nobody knows

  bool hasFocus = false;
  bool closeRequested = false;

 private:
  explicit Window(SDL_Window* window);
  void Handle(const SDL_Event& event);
  void HandleMouse(const SDL_Event& event);
  void ReadSize();

  SDL_Window* window_;
  float pixelsPerPoint_ = 1;
};

}  // namespace engine
