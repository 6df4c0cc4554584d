/*
 * Opens the game's window through SDL, or an invisible one that only provides a context, and
 * translates SDL's events into the engine's input. Events are pumped once per frame: each goes
 * through Handle, which updates the focus and close flags or feeds touches, keys and text to
 * Input. SDL measures in points or fractions from the top left, the engine in pixels from the
 * bottom left, so positions are converted on the way. ReadSize keeps the factor between points and
 * pixels and passes the size on to Screen.
 */
#include "engine/host/window.h"

#include <SDL.h>
#include <SDL_opengles2.h>

#include <algorithm>
#include <cctype>
#include <cstring>
#include <span>
#include <string_view>

#include "engine/assets/assets.h"
#include "engine/debug/debug_gui.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/texture.h"
#include "engine/host/mute_stderr.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/input/text_input.h"

namespace engine {
namespace {

constexpr int kSamples = 4;
constexpr float kShareOfDesktopHeight = 0.9f;
constexpr int kAspectWidth = 9;
constexpr int kAspectHeight = 16;
constexpr int kSmallestUnit = 20;  // the smallest window is 9 x 16 of these: 180 x 320
// Fingers on a touch screen are numbered from 1, so they can't be mixed up with the mouse.
constexpr int kMouseFinger = 0;

// Must run before the window is created, because SDL chooses the window's pixel format from these
// attributes. They stay set, so a second attempt has to overwrite the sample settings too.
void AskForContext(int samples) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_RED_SIZE, 8);
  SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, 8);
  SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, 8);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
}

SDL_Window* CreateWithContext(const char* title, int width, int height, Uint32 flags, int samples) {
  AskForContext(samples);
  SDL_Window* window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                        SDL_WINDOW_OPENGL | flags);
  // Returns null if the window couldn't be created, with SDL's error still in place. On success
  // the new context is also the current one.
  if (!window || SDL_GL_CreateContext(window)) return window;
  // Destroying the window may overwrite SDL's error, so it is copied and set again for the caller.
  // The "%s" keeps percent signs in it from being read as formats.
  const std::string error = SDL_GetError();
  SDL_DestroyWindow(window);
  SDL_SetError("%s", error.c_str());
  return nullptr;
}

void DestroyWithContext(SDL_Window* window) {
  // Deletes whichever context is current, so this is only right while that is the window's own, as
  // just after CreateWithContext.
  SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
  SDL_DestroyWindow(window);
}

void SetIcon(SDL_Window* window) {
  const std::shared_ptr<Texture> icon = LoadNow<Texture>("builtin/icon.png");
  if (!icon) return;
  SDL_Surface* topDown =
      SDL_CreateRGBSurfaceWithFormat(0, icon->Width(), icon->Height(), 32, SDL_PIXELFORMAT_RGBA32);
  for (int row = 0; row < icon->Height(); ++row) {
    const std::span<const Texel> texels = icon->Texels().subspan(row * icon->Width(), icon->Width());
    std::memcpy(static_cast<char*>(topDown->pixels) + (icon->Height() - 1 - row) * topDown->pitch,
                texels.data(), texels.size_bytes());
  }
  SDL_SetWindowIcon(window, topDown);
  // SDL has made its own copy of the icon by now.
  SDL_FreeSurface(topDown);
}

// Without a display SDL falls back on drivers with invisible windows.
bool HasRealDisplay() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

// Names a key by its position, so that WASD is under the same fingers on every keyboard.
std::string KeyName(SDL_Scancode key) {
  // Both Enter keys get the name "return", so the game needs to know only one.
  std::string name = SDL_GetScancodeName(key == SDL_SCANCODE_KP_ENTER ? SDL_SCANCODE_RETURN : key);
  // The cast to unsigned char is needed because tolower is undefined for negative values.
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return name;
}

void FeedFinger(const SDL_TouchFingerEvent& finger, TouchPhase phase) {
  // The mask keeps the number within 1 to 65,536, whatever 64-bit id SDL hands out.
  const int id = kMouseFinger + 1 + static_cast<int>(finger.fingerId & 0xFFFF);
  // SDL gives fractions from the top left. On a screen 1,920 high, y = 0.25 becomes 0.75 x 1,920 =
  // 1,440.
  Input::FeedTouch({id, phase, glm::vec2(finger.x, 1 - finger.y) * Screen::Size()});
}

bool IsPaste(const SDL_Keysym& key) {
  // Looks at the key's symbol, not its position as KeyName does, so that the shortcut follows the
  // letter on the user's own keyboard layout.
  return (key.sym == SDLK_v && (key.mod & (KMOD_CTRL | KMOD_GUI))) ||
         (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT));
}

void Paste() {
  char* text = SDL_GetClipboardText();
  if (text) Input::FeedText(text);
  SDL_free(text);
}

// Accepts text only while a text field is active, because an input method would swallow the keys that move
// the player.
void OfferKeyboard(float pixelsPerPoint) {
  const std::optional<glm::vec2> caret = *TextInput::caret;
  if (caret) {
    // With 2 pixels per point and a height of 1,920, a caret at (540, 1500) becomes the point
    // (270, 210). The input method places its suggestions there.
    const glm::ivec2 point = glm::vec2(caret->x, Screen::Height() - caret->y) / pixelsPerPoint;
    const SDL_Rect place{point.x, point.y, 1, 1};
    SDL_SetTextInputRect(&place);
  }
  const bool isWanted = caret || DebugGui::IsTyping();
  // This runs on every pump, so SDL is only told when the wish has changed.
  if (isWanted == static_cast<bool>(SDL_IsTextInputActive())) return;
  if (isWanted) {
    SDL_StartTextInput();
  } else {
    SDL_StopTextInput();
  }
}

}  // namespace

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height, std::string& error) {
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  // Otherwise SDL would report each touch as a mouse click too, and the game would get it twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  // The error stream is silent only during this statement. The driver may be asked for only after
  // SDL_Init has succeeded, because before that its name is null.
  if (const MuteStderr hush; SDL_Init(SDL_INIT_VIDEO) != 0 || !HasRealDisplay()) {
    error = "there is no display to open a window on";
    return nullptr;
  }
  if (width <= 0 || height <= 0) {
    // These values are the fallback for a desktop that SDL can't measure.
    SDL_Rect desktop{0, 0, Screen::kDefaultHeight, Screen::kDefaultWidth};
    SDL_GetDisplayUsableBounds(0, &desktop);
    // A desktop 1,080 high gives 972 / 16 = 60 units, so a window of 540 x 960. Whole units keep
    // the shape at exactly 9:16.
    const int unit =
        std::max(kSmallestUnit, static_cast<int>(desktop.h * kShareOfDesktopHeight) / kAspectHeight);
    width = unit * kAspectWidth;
    height = unit * kAspectHeight;
  }
  // The window stays hidden until its icon and minimum size are set, and because the first one may
  // be thrown away again.
  const Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
  SDL_Window* window = CreateWithContext(title.c_str(), width, height, flags, kSamples);
  // Without a GPU the processor would have to compute all four samples, so that window is given
  // up. Setting the variable to null makes the next line create one without multisampling, which
  // also covers a display that refuses multisampling.
  if (window && !HasGpu(reinterpret_cast<const char*>(glGetString(GL_RENDERER))))
    DestroyWithContext(std::exchange(window, nullptr));
  if (!window) window = CreateWithContext(title.c_str(), width, height, flags, 0);
  if (!window) {
    error = std::string("the display can't open a window with OpenGL ES 3 (") + SDL_GetError() + ")";
    return nullptr;
  }
  // Our colours are already encoded as sRGB. A window that encodes them again would wash them out.
  if (SDL_GL_ExtensionSupported("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
  SetIcon(window);
  SDL_SetWindowMinimumSize(window, kSmallestUnit * kAspectWidth, kSmallestUnit * kAspectHeight);
  // Makes Present wait for the display's refresh, where the driver supports it.
  SDL_GL_SetSwapInterval(1);
  SDL_ShowWindow(window);
  return std::unique_ptr<Window>(new Window(window));
}

bool Window::HasGpu(std::string_view renderer) { return renderer.find("llvmpipe") == std::string_view::npos; }

bool Window::MakeHiddenContext(std::string& error) {
  // The override priority beats a driver chosen through the environment, which might need a real
  // display.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  // Nothing reads SDL's events here, so Ctrl+C must end the process itself.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // The window isn't kept in a variable; later code finds the context because it is current. One
  // pixel is enough, since screenshots have framebuffers of their own.
  if (SDL_Init(SDL_INIT_VIDEO) == 0 && CreateWithContext("", 1, 1, SDL_WINDOW_HIDDEN, 0)) return true;
  error = SDL_GetError();
  return false;
}

void Window::Alert(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), SDL_GL_GetCurrentWindow());
}

// Screen must know the real size before the first frame is laid out.
Window::Window(SDL_Window* window) : window_(window) { ReadSize(); }

// The context stays, because objects that still hold GL names may delete them later.
Window::~Window() { SDL_HideWindow(window_); }

void Window::PumpEvents(bool wait) {
  OfferKeyboard(pixelsPerPoint_);
  SDL_Event event;
  // Waits for one event, then the loop takes the rest that has piled up, so a burst of events
  // leads to a single frame.
  if (wait && SDL_WaitEvent(&event)) Handle(event);
  while (SDL_PollEvent(&event)) Handle(event);
}

void Window::Present() { SDL_GL_SwapWindow(window_); }

int Window::DisplayRate() const {
  SDL_DisplayMode mode;
  // A result of 0 means that the rate is unknown.
  return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window_), &mode) == 0 ? mode.refresh_rate : 0;
}

void Window::Handle(const SDL_Event& event) {
  // A click or touch also means focus, because without a keyboard or a window manager there are no focus
  // events.
  if (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN) hasFocus = true;
  switch (event.type) {
    case SDL_QUIT:
      closeRequested = true;
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) ReadSize();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) hasFocus = true;
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) hasFocus = false;
      break;
    case SDL_RENDER_DEVICE_RESET:  // after a pause, SDL has created a new context and made it current
      // Names of textures and buffers from the lost context mean nothing in the new one.
      gpu::ForgetContext();
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION:
      HandleMouse(event);
      break;
    case SDL_MOUSEWHEEL:
      Input::FeedWheel(event.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
      FeedFinger(event.tfinger, TouchPhase::Down);
      break;
    case SDL_FINGERMOTION:
      FeedFinger(event.tfinger, TouchPhase::Move);
      break;
    case SDL_FINGERUP:
      FeedFinger(event.tfinger, TouchPhase::Up);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      // A held key repeats as further SDL_KEYDOWN events, and these are passed on as well.
      Input::FeedKey(KeyName(event.key.keysym.scancode), event.type == SDL_KEYDOWN);
      if (event.type == SDL_KEYDOWN && IsPaste(event.key.keysym)) Paste();
      break;
    case SDL_TEXTEDITING:
      *TextInput::composing = event.edit.text;
      break;
    case SDL_TEXTINPUT:
      // The finished text replaces what the input method was still composing.
      TextInput::composing->clear();
      Input::FeedText(event.text.text);
      break;
  }
}

void Window::HandleMouse(const SDL_Event& event) {
  // With 2 pixels per point and a height of 1,920, the mouse at (100, 50) becomes (200, 1820).
  const auto toPixels = [this](int x, int y) {
    return glm::vec2(x * pixelsPerPoint_, Screen::Height() - y * pixelsPerPoint_);
  };
  if (event.type == SDL_MOUSEMOTION) {
    const glm::vec2 position = toPixels(event.motion.x, event.motion.y);
    // A move counts as a touch only while the left button is held, but it always updates the hover
    // position.
    if (event.motion.state & SDL_BUTTON_LMASK) Input::FeedTouch({kMouseFinger, TouchPhase::Move, position});
    Input::FeedHover(position);
  } else if (event.button.button == SDL_BUTTON_LEFT) {
    const TouchPhase phase = event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Down : TouchPhase::Up;
    const glm::vec2 position = toPixels(event.button.x, event.button.y);
    Input::FeedTouch({kMouseFinger, phase, position});
    Input::FeedHover(position);
  }
}

void Window::ReadSize() {
  int width = 0, height = 0, widthInPoints = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  SDL_GetWindowSize(window_, &widthInPoints, nullptr);
  // On a high-density display 2,160 pixels over 1,080 points give 2. The lower bound of 1 prevents
  // a division by zero.
  pixelsPerPoint_ = static_cast<float>(width) / std::max(widthInPoints, 1);
  Screen::SetSize(width, height);
}

}  // namespace engine
