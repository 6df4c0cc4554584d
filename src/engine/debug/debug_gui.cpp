/*
 * Wraps ImGui so that each control is placed by its own rectangle. The first call that shows
 * something in a frame creates the ImGui context if needed and opens one borderless window over
 * the whole screen, into which all controls of the frame go. EndFrame closes the window and
 * renders it to draw data, which Draw then hands to the renderer. The rectangles of the controls
 * are kept for one more frame, so that input can be tested against them before the new ones exist.
 * Without such a call, EndFrame and Draw do next to nothing.
 */
#include "engine/debug/debug_gui.h"

#include <imgui.h>
#include <imgui_stdlib.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <vector>

#include "engine/debug/debug_gui_renderer.h"
#include "engine/host/font_file.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

constexpr int kDefaultLinesOnScreen = 60;
constexpr int kSmallestFont = 8;
constexpr size_t kMaxFontSizes = 8;  // each resize of the window adds some, so above this all are dropped
constexpr float kRowGap = 4;
// ImGui requires that time advances between frames, so a frame of zero seconds is reported as
// this.
constexpr float kShortestFrame = 0.001f;

constexpr std::pair<ImGuiKey, std::string_view> kEditingKeys[] = {
    {ImGuiKey_LeftArrow, "left"}, {ImGuiKey_RightArrow, "right"}, {ImGuiKey_Home, "home"},
    {ImGuiKey_End, "end"},        {ImGuiKey_Delete, "delete"},    {ImGuiKey_Backspace, "backspace"},
    {ImGuiKey_Enter, "return"},   {ImGuiKey_Escape, "escape"}};

// An atlas of all Chinese characters would be huge, so it only holds those used so far, and is rebuilt when
// new ones are needed.
class Fonts {
 public:
  Fonts() { seen_.AddRanges(ImGui::GetIO().Fonts->GetGlyphRangesDefault()); }

  void Want(std::string_view text) {
    // In UTF-8, each byte of a character beyond ASCII has its top bit set. This spares most Latin
    // labels the copy and comparison below.
    if (std::ranges::none_of(text, [](char letter) { return letter & 0x80; })) return;  // ASCII only
    // AddText doesn't tell whether a character was new, so the set is compared with a copy from
    // before.
    before_.assign(seen_.UsedChars.begin(), seen_.UsedChars.end());
    seen_.AddText(text.data(), text.data() + text.size());
    stale_ |= !std::ranges::equal(before_, seen_.UsedChars);
  }

  // A new size is available from the next frame on. Until then this returns null, which means the default
  // font.
  ImFont* FindOrAdd(int pixels) {
    // A new size is stored with a null font, which Refresh fills in. Requests below the smallest
    // size share its entry.
    const auto [entry, isNew] = bySize_.try_emplace(std::max(pixels, kSmallestFont), nullptr);
    stale_ |= isNew;
    return entry->second;
  }

  // Only call this between frames. True if the atlas has changed.
  bool Refresh(int defaultSize) {
    // Clearing also drops the default size, so the next line adds it as new and thereby forces a
    // rebuild.
    if (bySize_.size() > kMaxFontSizes) bySize_.clear();
    FindOrAdd(defaultSize);
    if (!stale_) return false;
    stale_ = false;
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    atlas.Clear();
    // BuildRanges appends and ends its list with a zero. Without this, the old zero would end the
    // list early and new characters would be missing.
    ranges_.clear();
    seen_.BuildRanges(&ranges_);
    ImFontConfig config;
    config.OversampleH = 1;
    // Without the font file, ImGui's built-in font stands in, which has no Chinese characters.
    const bool installed = std::filesystem::exists(kFontFile);
    for (auto& [size, font] : bySize_) {
      font = installed ? atlas.AddFontFromFileTTF(kFontFile, size, &config, ranges_.Data)
                       : atlas.AddFontDefault();
    }
    atlas.Build();
    return true;
  }

 private:
  ImFontGlyphRangesBuilder seen_;
  std::vector<ImU32> before_;
  ImVector<ImWchar> ranges_;
  std::map<int, ImFont*> bySize_;
  bool stale_ = true;
};

struct Gui {
  // This must stay the first member: the constructor of Fonts already uses the current context,
  // which also has to outlive the members below.
  std::unique_ptr<ImGuiContext, decltype(&ImGui::DestroyContext)> context{ImGui::CreateContext(),
                                                                          ImGui::DestroyContext};
  Fonts fonts;
  gpu::Held<DebugGuiRenderer> renderer;
  bool atlasChanged = false;
  bool frameOpen = false;
  bool visible = false;
  std::vector<GuiRect> touchable, touchableBefore;
  std::string caption, typed;  // zero-terminated copies for ImGui
};

PerRun<std::unique_ptr<Gui>> gui;

ImVec2 MinOf(const GuiRect& rect) { return {rect.x, rect.y}; }
ImVec2 MaxOf(const GuiRect& rect) { return {rect.x + rect.width, rect.y + rect.height}; }

void CreateGui() {
  *gui = std::make_unique<Gui>();
  ImGuiIO& io = ImGui::GetIO();
  // Keeps ImGui from writing its settings file.
  io.IniFilename = nullptr;
  ImGuiStyle& style = ImGui::GetStyle();
  style.WindowPadding = {0, 0};
  style.WindowBorderSize = 0;
  style.FrameRounding = 6;
  style.Colors[ImGuiCol_Button] = {0.18f, 0.24f, 0.34f, 0.85f};
  style.Colors[ImGuiCol_FrameBg] = {0.08f, 0.10f, 0.14f, 0.85f};
}

// Reports a key to ImGui: newer versions have a function for this, older ones two fields.
template <class Io>
void SetKey(Io& io, ImGuiKey key, bool isDown) {
  // This has to be a template. Only there is the branch that doesn't fit the installed ImGui
  // discarded, so that its missing members cause no error.
  if constexpr (requires { io.AddKeyEvent(key, isDown); }) {
    io.AddKeyEvent(key, isDown);
  } else {
    io.KeyMap[key] = key;
    io.KeysDown[key] = isDown;
  }
}

void FeedInput(Gui& state) {
  ImGuiIO& io = ImGui::GetIO();
  io.DisplaySize = {Screen::Size().x, Screen::Size().y};
  io.DeltaTime = std::max(Time::UnscaledFrameSeconds(), kShortestFrame);
  // The pointer's y counts from the bottom, ImGui's from the top: on a screen 1080 high, 1000
  // becomes 80.
  io.MousePos = {Input::PointerPosition().x, io.DisplaySize.y - Input::PointerPosition().y};
  // Holding only continues a press that ImGui has already seen. A finger that was down before the
  // controls appeared therefore doesn't press one.
  io.MouseDown[0] = Input::PointerPressed() || (io.MouseDown[0] && Input::PointerHeld());
  for (const auto& [key, name] : kEditingKeys)
    SetKey(io, key, Input::KeyPressed(name) || Input::KeyHeld(name));
  state.typed = Input::TypedText();
  io.AddInputCharactersUTF8(state.typed.c_str());
}

Gui& OpenFrame() {
  if (!*gui) CreateGui();
  Gui& state = **gui;
  if (std::exchange(state.frameOpen, true)) return state;

  const int defaultSize = Screen::Height() / kDefaultLinesOnScreen;
  // The atlas may only change before NewFrame. The flag accumulates until Draw has passed it on,
  // even if several frames open in between.
  state.atlasChanged |= state.fonts.Refresh(defaultSize);
  FeedInput(state);
  ImGui::NewFrame();
  ImGui::SetNextWindowPos({0, 0});
  ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
  ImGui::Begin("screen", nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoMove |
                   ImGuiWindowFlags_NoNav);
  // EndFrame pops this font. In between, SetFontSize replaces it, so exactly one font stays
  // pushed.
  ImGui::PushFont(state.fonts.FindOrAdd(defaultSize));
  return state;
}

// A control is identified by its position, so that its text may change while it is pressed.
void BeginControl(const GuiRect& rect, std::string_view text) {
  Gui& state = OpenFrame();
  state.fonts.Want(text);
  state.touchable.push_back(rect);
  // At a width of 1080, a control at (20, 100) gets 108020. A control that moves while pressed
  // becomes a different one and loses the press.
  ImGui::PushID(static_cast<int>(rect.y) * Screen::Width() + static_cast<int>(rect.x));
  ImGui::SetCursorScreenPos(MinOf(rect));
}

}  // namespace

void DebugGui::SetFontSize(int pixels) {
  ImFont* font = OpenFrame().fonts.FindOrAdd(pixels);
  ImGui::PopFont();
  ImGui::PushFont(font);
}

void DebugGui::Label(const GuiRect& rect, std::string_view text, glm::vec4 color, float align) {
  // Characters that are new appear from the next frame on, once Refresh has rebuilt the atlas.
  OpenFrame().fonts.Want(text);
  if (text.empty()) return;
  const char* end = text.data() + text.size();
  const ImVec2 size = ImGui::CalcTextSize(text.data(), end);
  // With x 10, width 100 and a text 40 wide, `align` 0 starts the text at 10, 0.5 at 40 and 1 at
  // 70.
  const ImVec2 at{rect.x + (rect.width - size.x) * align, rect.y + (rect.height - size.y) / 2};
  ImDrawList& list = *ImGui::GetWindowDrawList();
  list.AddText({at.x + 1, at.y + 1}, IM_COL32_BLACK, text.data(), end);  // readable on any background
  list.AddText(at, ImColor(color.r, color.g, color.b, color.a), text.data(), end);
}

bool DebugGui::Button(const GuiRect& rect, std::string_view text) {
  BeginControl(rect, text);
  // ImGui hides everything from "###" on and takes the identity from that part alone, so the
  // caption has no influence on it.
  std::string& caption = (*gui)->caption.assign(text).append("###button");
  const bool clicked = ImGui::Button(caption.c_str(), {rect.width, rect.height});
  ImGui::PopID();
  return clicked;
}

bool DebugGui::TextField(const GuiRect& rect, std::string& text) {
  BeginControl(rect, text);
  // ImGui makes the field as high as its font plus twice this padding: for a height of 40 and a
  // font of 18 that is 11 above and below.
  const float padding = std::max(0.0f, (rect.height - ImGui::GetFontSize()) / 2);
  ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {kRowGap, padding});
  ImGui::SetNextItemWidth(rect.width);
  const bool changed = ImGui::InputText("###field", &text);
  ImGui::PopStyleVar();
  ImGui::PopID();
  return changed;
}

void DebugGui::Panel(const GuiRect& rect, const glm::vec4& color, float cornerRadius) {
  // All controls share one draw list in the order of their calls, so show a panel before the
  // controls that lie on it.
  OpenFrame().touchable.push_back(rect);
  const ImU32 packed = ImGui::ColorConvertFloat4ToU32({color.r, color.g, color.b, color.a});
  ImGui::GetWindowDrawList()->AddRectFilled(MinOf(rect), MaxOf(rect), packed, cornerRadius);
}

GuiRect DebugGui::RowCell(const GuiRect& row, int index, int count) {
  // The gap added to the width makes up for the last cell having none after it. A width of 100
  // with 4 cells gives steps of 26 and cells of 22, the last from 78 to 100.
  const float step = (row.width + kRowGap) / std::max(count, 1);
  return {row.x + step * index, row.y, step - kRowGap, row.height};
}

bool DebugGui::Covers(glm::vec2 pointerPosition) {
  if (!*gui) return false;
  const float x = pointerPosition.x, y = Screen::Height() - pointerPosition.y;
  return std::ranges::any_of((*gui)->touchableBefore, [&](const GuiRect& rect) {
    return x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height;
  });
}

// ImGui keeps its last answer while no frames are opened, hence the test for `visible`.
bool DebugGui::IsTyping() { return *gui && (*gui)->visible && ImGui::GetIO().WantTextInput; }

void DebugGui::EndFrame() {
  if (!*gui) return;
  Gui& state = **gui;
  state.touchableBefore.swap(state.touchable);
  state.touchable.clear();
  state.visible = state.frameOpen;
  state.frameOpen = false;
  if (!state.visible) {
    // FeedInput would otherwise carry the old press on when controls appear again while the
    // pointer is still held.
    ImGui::GetIO().MouseDown[0] = false;
    return;
  }
  ImGui::PopFont();
  ImGui::End();
  ImGui::Render();
}

void DebugGui::Draw() {
  if (!*gui || !(*gui)->visible) return;
  Gui& state = **gui;
  state.renderer.GetOrMake().Draw(*ImGui::GetDrawData(), state.atlasChanged);
  state.atlasChanged = false;
}

}  // namespace engine
