// The few parts of OpenGL ES 3.0 that we need. Use them only inside a draw pass, where there is a context;
// create resources at first use and keep them in a Held or a PerContext. All draw calls are counted in
// FrameStats.
#pragma once

#include <glm/glm.hpp>

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/per_run.h"

namespace engine::gpu {

// Passes may use any texture unit below these two, which are for the shadow maps of the sun and the sky.
constexpr int kShadowUnit = 5;
constexpr int kSkyUnit = 6;

// The number of the current GL context. A phone may take the context away at any pause, and all resources
// with it.
int Context();
void ForgetContext();  // call this when there is a new context

// While a DryRun exists, nothing reaches the driver and no context is needed, but everything is counted as
// usual.
class DryRun {
 public:
  DryRun();
  DryRun(const DryRun&) = delete;
  ~DryRun();
};

// Keeps GPU resources, or an object that has some, for as long as their context is current.
template <class T>
class Held {
 public:
  T* Get() { return value_ && context_ == Context() ? &*value_ : nullptr; }
  template <class... Arguments>
  T& Make(Arguments&&... arguments) {
    context_ = Context();
    return value_.emplace(std::forward<Arguments>(arguments)...);
  }
  void Drop() { value_.reset(); }
  template <class... Arguments>
  T& GetOrMake(Arguments&&... arguments) {
    return Get() ? *value_ : Make(std::forward<Arguments>(arguments)...);
  }

 private:
  std::optional<T> value_;
  int context_ = 0;
};

// Static state like PerRun, but also created again for each context.
template <class T>
class PerContext {
 public:
  T& operator*() { return held_->GetOrMake(); }
  T* operator->() { return &**this; }

 private:
  PerRun<Held<T>> held_;
};

// An object in the driver's memory; can't be copied.
class Resource {
 public:
  Resource() = default;
  Resource(const Resource&) = delete;
  Resource& operator=(const Resource&) = delete;

 protected:
  ~Resource() = default;
  bool IsAtDriver() const;  // false in a later context, where its id may be another object's

  uint32_t id_ = 0;

 private:
  int context_ = Context();
};

class Program : Resource {
 public:
  // Takes files of content/shaders/. `#include "x.glsl"` inserts that file, and `define` is set in both
  // shaders. Errors are logged, and the program then draws nothing. A shader that includes light.glsl is lit
  // like the world.
  Program(std::string_view vertexFile, std::string_view fragmentFile, std::string_view define = "");
  ~Program();

  void Use() const;
  // Set uniforms of the program in use. Names must be literals, because locations are cached by address.
  void Set(const char* name, int value) const;
  void Set(const char* name, float value) const;
  void Set(const char* name, glm::vec2 value) const;
  void Set(const char* name, glm::vec3 value) const;
  void Set(const char* name, glm::vec4 value) const;
  void Set(const char* name, const glm::mat4& value) const;
  void Set(const char* name, std::span<const glm::vec4> values) const;

 private:
  int Location(const char* name) const;
  mutable std::vector<std::pair<const char*, int>> locations_;
};

enum class Format { Rgba8, R8, Rgb10, Depth, PlainDepth };

// A texture, clamped at its edges and filtered. Row 0 is v = 0. Depth textures have 16 bits; Depth is read
// through a shadow sampler, PlainDepth as single, unfiltered texels.
class Texture : Resource {
 public:
  Texture(Format format, glm::ivec2 size, const void* texels = nullptr);
  ~Texture();

  // Uploads one rectangle. `texels` must contain the whole texture.
  void Update(glm::ivec2 corner, glm::ivec2 extent, const void* texels);
  void Clear();  // to transparent black; the current render target stays bound
  void Bind(int unit) const;
  glm::ivec2 Size() const { return size_; }

 private:
  friend class Target;
  Format format_;
  glm::ivec2 size_;
};

class Buffer : Resource {
 public:
  enum class Kind { Vertices, Indices, Uniforms };
  explicit Buffer(Kind kind = Kind::Vertices);
  ~Buffer();

  void Upload(const void* data, size_t bytes);
  template <typename Items>
  void Upload(const Items& items) {
    Upload(std::data(items), std::size(items) * sizeof(*std::data(items)));
  }
  void Patch(size_t offset, const void* data, size_t bytes);
  void BindAsLook() const;  // as the uniform block `Look` of look.glsl

 private:
  friend class VertexArray;
  uint32_t target_;
  bool wasFilled_ = false;
};

struct Attribute {
  enum Kind { Float, Byte, PackedNormal };  // a byte becomes 0 to 1; a packed normal has 10 bits per axis
  int components;
  Kind kind;
  size_t offset;
};

// The buffers that a draw call reads. Shaders that only need gl_VertexID use one without buffers.
class VertexArray : Resource {
 public:
  enum class Step { PerVertex, PerInstance };
  VertexArray();
  ~VertexArray();

  // The attributes get consecutive locations from `location` on. `first` is the first item to read.
  void Attach(const Buffer& buffer, int location, size_t stride, std::span<const Attribute> attributes,
              Step step, size_t first = 0);
  void SetIndices(const Buffer& buffer);  // 32 bits each

  void DrawTriangles(int vertices, int instances = 1) const;
  void DrawQuads(int instances) const;  // gl_VertexID is from 0 to 3; bit 0 is the corner's x, bit 1 its y
  // `vertices`: how many different vertices the indices refer to, for the statistics.
  void DrawIndexed(int firstIndex, int indices, int vertices, int instances = 1) const;
};

// Draws many quads in one call, for the interface and for marks on the ground. Each quad is an instance, with
// attributes from location 0 on.
class QuadBatch {
 public:
  QuadBatch(size_t stride, std::initializer_list<Attribute> attributes);

  template <typename Quads>
  void Upload(const Quads& quads) {
    buffer_.Upload(quads);
  }
  void Draw(size_t first, size_t count);

 private:
  size_t stride_;
  std::vector<Attribute> attributes_;
  Buffer buffer_;
  VertexArray array_;
};

// A render target.
class Target : Resource {
 public:
  // Draws into a texture; `withDepth` adds a depth buffer to a colour texture.
  explicit Target(const Texture& texture, bool withDepth = false);
  // Draws into colour and depth buffers of its own, with several samples per pixel; see ResolveInto.
  Target(glm::ivec2 size, int samples);
  ~Target();

  void Bind() const;
  void Bind(glm::ivec2 corner, glm::ivec2 extent) const;  // restricts drawing and clearing to this part
  void ResolveInto(const Target& other) const;  // must have the same size; this target's content is lost
  std::vector<uint8_t> ReadPixels() const;      // RGBA, bottom row first; only for a target with a texture
  glm::ivec2 Size() const { return size_; }

 private:
  void AddBuffer(uint32_t attachment, uint32_t format, int samples);
  glm::ivec2 size_;
  std::vector<uint32_t> buffers_;
};

// Remembers the current render target, to return to it after drawing maps and pictures.
class BoundTarget {
 public:
  explicit BoundTarget(glm::ivec2 size);
  void Bind() const;
  glm::ivec2 Size() const { return size_; }
  int Samples() const { return samples_; }

 private:
  int id_ = 0, samples_ = 0;
  glm::ivec2 size_;
};

enum class Blend { Off, Alpha, Premultiplied, NoColour };
enum class Depth { Off, Test, TestAndWrite };  // TestAndWrite keeps the first of equally near surfaces
enum class Cull { Off, Back, Front };

void SetBlend(Blend blend);
void SetDepth(Depth depth);
void SetCull(Cull cull);
void SetDepthSlope(glm::vec2 factorAndUnits);  // as in glPolygonOffset; zero switches it off
void Clear(glm::vec4 colour);  // also clears depth; like ClearDepth, leaves Depth::TestAndWrite set
void ClearDepth();

// The work that was sent to the driver since the last call of TakeUsage.
struct Usage {
  int drawCalls = 0;
  int vertices = 0;
  int targetsMade = 0;
};
Usage TakeUsage();

}  // namespace engine::gpu
