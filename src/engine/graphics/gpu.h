// The few things we ask of OpenGL ES 3.0. Use them only inside a draw pass, where there is a context; make
// them at first use and keep them in a Held or a PerContext. Every call is counted in FrameStats.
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

// Texture units below this one are free for any pass; the others hold the light's maps.
constexpr int kShadowUnit = 5;
constexpr int kSkyUnit = 6;

// The number of the context that is drawn with. A phone may take it away at any pause, and all resources with
// it.
int Context();
void ForgetContext();  // a new one is current

// While one exists nothing reaches the driver and no context is needed, but all is counted as ever.
class DryRun {
 public:
  DryRun();
  DryRun(const DryRun&) = delete;
  ~DryRun();
};

// Resources, or something that has some, for as long as their context is the one in use.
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

// Static state like PerRun, which is also made anew for each context.
template <class T>
class PerContext {
 public:
  T& operator*() { return held_->GetOrMake(); }
  T* operator->() { return &**this; }

 private:
  PerRun<Held<T>> held_;
};

// What the driver holds for us: never copied.
class Resource {
 public:
  Resource() = default;
  Resource(const Resource&) = delete;
  Resource& operator=(const Resource&) = delete;

 protected:
  ~Resource() = default;
  bool IsAtDriver() const;  // in a later context its name may be somebody else's

  uint32_t id_ = 0;

 private:
  int context_ = Context();
};

class Program : Resource {
 public:
  // Files of content/shaders/. `#include "x.glsl"` stands for that file's text, `define` is set in both.
  // A fault is logged, and the program then draws nothing. With light.glsl a shader is lit like the world.
  Program(std::string_view vertexFile, std::string_view fragmentFile, std::string_view define = "");
  ~Program();

  void Use() const;
  // For the program in use. Names are literals: their places are remembered by address.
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

// Clamped and smooth. Row 0 is v = 0. A depth texture has 16 bits and is read through a shadow sampler, a
// plain one as it is, texel by texel.
class Texture : Resource {
 public:
  Texture(Format format, glm::ivec2 size, const void* texels = nullptr);
  ~Texture();

  // Sends one rectangle of `texels`, which holds the whole texture.
  void Update(glm::ivec2 corner, glm::ivec2 extent, const void* texels);
  void Clear();  // to nothing; what is being drawn into stays bound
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
  void BindAsLook() const;  // the block `Look` of look.glsl

 private:
  friend class VertexArray;
  uint32_t target_;
  bool wasFilled_ = false;
};

struct Attribute {
  enum Kind { Float, Byte, PackedNormal };  // bytes read as 0 to 1; a packed normal has 10 bits an axis
  int components;
  Kind kind;
  size_t offset;
};

// Which buffers a draw reads. One without any serves shaders that work from gl_VertexID.
class VertexArray : Resource {
 public:
  enum class Step { PerVertex, PerInstance };
  VertexArray();
  ~VertexArray();

  // The attributes take the locations from `location` on. `first` is the item to begin with.
  void Attach(const Buffer& buffer, int location, size_t stride, std::span<const Attribute> attributes,
              Step step, size_t first = 0);
  void SetIndices(const Buffer& buffer);  // 32 bits each

  void DrawTriangles(int vertices, int instances = 1) const;
  void DrawQuads(int instances) const;  // strips of four: corner = (gl_VertexID & 1, gl_VertexID >> 1)
  // `vertices` is how many different ones the indices name, for the statistics.
  void DrawIndexed(int firstIndex, int indices, int vertices, int instances = 1) const;
};

// Quads that are one instance each, attributes from location 0 on: the interface, marks, particles.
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

// Something to draw into.
class Target : Resource {
 public:
  // Into a texture; a colour texture gets a depth buffer if asked.
  explicit Target(const Texture& texture, bool withDepth = false);
  // Into colour and depth buffers of its own with several samples a pixel; see ResolveInto.
  Target(glm::ivec2 size, int samples);
  ~Target();

  void Bind() const;
  void Bind(glm::ivec2 corner, glm::ivec2 extent) const;  // only this part, also for clearing
  void ResolveInto(const Target& other) const;            // of equal size; this one is spent
  std::vector<uint8_t> ReadPixels() const;                // RGBA, rows from the bottom; of a texture's target
  glm::ivec2 Size() const { return size_; }

 private:
  void AddBuffer(uint32_t place, uint32_t format, int samples);
  glm::ivec2 size_;
  std::vector<uint32_t> buffers_;
};

// Remembers what is being drawn into, so that one can come back after drawing maps and pictures.
class BoundTarget {
 public:
  explicit BoundTarget(glm::ivec2 size);
  void Bind() const;
  glm::ivec2 Size() const { return size_; }
  int Samples() const;  // binds it

 private:
  int id_ = 0;
  glm::ivec2 size_;
};

enum class Blend { Off, Alpha, Premultiplied, NoColour };
enum class Depth { Off, Test, TestAndWrite };  // of what is written, the first of equally near ones stays
enum class Cull { Off, Back, Front };

void SetBlend(Blend blend);
void SetDepth(Depth depth);
void SetCull(Cull cull);
void SetDepthSlope(glm::vec2 factorAndUnits);  // zero switches it off
void Clear(glm::vec4 colour);                  // and the depth; both leave Depth::TestAndWrite set
void ClearDepth();

// What was asked of the driver since the last call.
struct Usage {
  int drawCalls = 0;
  int vertices = 0;
  int targetsMade = 0;
};
Usage TakeUsage();

}  // namespace engine::gpu
