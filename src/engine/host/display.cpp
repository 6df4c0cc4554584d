/*
 * Draws the game into whatever framebuffer is bound and turns such drawings into pictures and PNG
 * files. A screenshot is drawn on a multisampled framebuffer, resolved into a plain one, read
 * back, and flipped so that its top row comes first. The variant for one camera redirects that
 * camera into a texture, takes a normal screenshot to make it render, and then replaces the pixels
 * with the texture's. Failures travel as an empty picture, which the saving step turns into false.
 */
#include "engine/host/display.h"

#include <GLES3/gl3.h>
#include <SDL_video.h>
#include <stb_image_write.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/debug/debug_gui.h"
#include "engine/debug/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "engine/host/window.h"

namespace engine {
namespace {

constexpr int kSamples = 4;
constexpr int kChannels = 4;
constexpr std::uint8_t kOpaque = 255;

// A framebuffer to draw a screenshot on. The hidden window can't be used, because it keeps its first size.
class Target {
 public:
  // Leaves the new framebuffer bound, so the Target that is built last is the one that drawing
  // goes to. With 0 samples the storage is an ordinary single-sampled one.
  Target(int width, int height, int samples) {
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glGenRenderbuffers(2, buffers_);
    const auto attach = [&](GLuint buffer, GLenum format, GLenum place) {
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    attach(buffers_[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
    // The target without samples only receives finished colours, so it needs no depth or stencil.
    if (samples > 0) attach(buffers_[1], GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
  }
  Target(const Target&) = delete;
  ~Target() {
    glDeleteFramebuffers(1, &framebuffer);
    glDeleteRenderbuffers(2, buffers_);
  }

  GLuint framebuffer = 0;
  bool complete = false;

 private:
  GLuint buffers_[2] = {};
};

}  // namespace

bool Display::HasContext() { return SDL_GL_GetCurrentContext() != nullptr; }

bool Display::EnsureContext() {
  std::string error;
  // A hidden context is only made when no context is current, so a window's context is never
  // replaced here.
  if (HasContext() || Window::MakeHiddenContext(error)) return true;
  Error("No picture can be drawn: OpenGL ES 3 is not available (", error, ")");
  return false;
}

void Display::Draw(DrawMode mode) {
  Graphics::Draw({Screen::Width(), Screen::Height()}, mode);
  DebugGui::Draw();
}

void Display::DrawDry() {
  // Must stay alive during Draw, since the dry run is tied to this object's lifetime.
  const gpu::DryRun dry;
  Draw();
}

Screenshot Display::TakeScreenshot() {
  if (!EnsureContext()) return {};
  const int width = Screen::Width(), height = Screen::Height();
  // The order matters: `sampled` comes second, so its framebuffer is the bound one when Draw runs
  // below.
  const Target resolved(width, height, 0);
  const Target sampled(width, height, kSamples);
  if (!resolved.complete || !sampled.complete) {
    Error("No picture of ", width, " x ", height, " can be drawn");
    return {};
  }
  Draw(DrawMode::Still);
  // The scissor test also clips blits, so a rectangle left over from drawing would cut off part of
  // the copy.
  glDisable(GL_SCISSOR_TEST);
  // glReadPixels can't read a multisampled framebuffer. The blit averages the samples into
  // `resolved`, and both must have the same size and colour format for that.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, sampled.framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved.framebuffer);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved.framebuffer);

  // Four bytes per pixel make each row a multiple of 4, so OpenGL's default pack alignment adds no
  // padding. At 1080 x 1920 a row has 4,320 bytes.
  const size_t rowBytes = static_cast<size_t>(width) * kChannels;
  Screenshot picture{width, height, std::vector<std::uint8_t>(rowBytes * height)};
  std::uint8_t* pixels = picture.pixels.data();
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  // OpenGL delivers the bottom row first. With 5 rows, 0 and 1 trade places with 4 and 3, and row
  // 2 stays.
  for (int row = 0; row < height / 2; ++row) {
    std::swap_ranges(pixels + row * rowBytes, pixels + (row + 1) * rowBytes,
                     pixels + (height - 1 - row) * rowBytes);
  }
  // Blending can leave other alpha values behind, which would make parts of the PNG transparent.
  for (size_t alpha = kChannels - 1; alpha < picture.pixels.size(); alpha += kChannels)
    pixels[alpha] = kOpaque;
  return picture;
}

Screenshot Display::TakeScreenshotOf(Camera& camera) {
  const auto texture = std::make_shared<Texture>(glm::ivec2(Screen::Width(), Screen::Height()), nullptr);
  // The old target is put back before the result is looked at, so the camera is restored even if
  // no screenshot could be taken. The local `texture` keeps the drawing alive after that.
  std::shared_ptr<Texture> before = std::exchange(camera.targetTexture, texture);
  Screenshot picture = TakeScreenshot();
  camera.targetTexture = std::move(before);
  if (picture.pixels.empty()) return picture;
  // These rows also run from bottom to top, so row 0 of the picture is copied from the last
  // rowBytes of the buffer.
  const std::vector<uint8_t> upsideDown = gpu::Target(texture->Upload()).ReadPixels();
  const size_t rowBytes = static_cast<size_t>(picture.width) * kChannels;
  for (int row = 0; row < picture.height; ++row)
    std::copy_n(upsideDown.end() - (row + 1) * rowBytes, rowBytes, picture.pixels.begin() + row * rowBytes);
  return picture;
}

bool Display::SaveScreenshot(const Screenshot& picture, const std::string& pngFile) {
  if (picture.pixels.empty()) return false;
  std::error_code ignored;
  // An error needs no handling here: without the directory the file doesn't open, and the check at
  // the end reports it.
  std::filesystem::create_directories(std::filesystem::path(pngFile).parent_path(), ignored);
  std::ofstream file(pngFile, std::ios::binary);  // the library's own writer doesn't notice a full disk
  // It captures nothing, so it can be passed as a C function pointer; the stream comes in through
  // the first parameter.
  const auto write = [](void* stream, void* bytes, int count) {
    static_cast<std::ofstream*>(stream)->write(static_cast<const char*>(bytes), count);
  };
  const bool encoded = stbi_write_png_to_func(write, &file, picture.width, picture.height, kChannels,
                                              picture.pixels.data(), 0);
  // Closing writes out what is still buffered, so a full disk may only show now. The stream must
  // be checked after this.
  file.close();
  if (encoded && file) return true;
  Error("The picture ", pngFile, " cannot be written");
  return false;
}

}  // namespace engine
