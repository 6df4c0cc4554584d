/*
 * Wraps OpenGL ES 3 objects in owning classes and sets the drawing state. Shaders are put together
 * from content files, and programs, textures, buffers and vertex arrays are then bound and drawn
 * into targets. Two shared values steer it all: isDry skips the GL calls while draws are still
 * counted, and realContext numbers the GL context, so that destructors delete only what belongs to
 * the current one. Much of the state is global to GL, so binds and modes last until something
 * changes them.
 */
#include "engine/graphics/gpu.h"

#include <GLES3/gl3.h>

#include <sstream>

#include "engine/assets/content.h"
#include "engine/debug/log.h"

namespace engine::gpu {
namespace {

constexpr int kSpareUnit = 7;  // used to create and fill textures, so that no texture in use is unbound
// Program ties its "Look" block to this binding and BindAsLook puts the buffer there, so both must
// use the same number.
constexpr int kLookBinding = 0;
// Stops files that include each other from recursing without end.
constexpr int kDeepestInclude = 8;

// Can't equal realContext, which starts at 1 and only goes up.
constexpr int kDryContext = -1;

// Not PerRun, because the GL context may outlive a run of the game.
Usage usage;
int realContext = 1;
bool isDry = false;

void CountDraw(int vertices, int instances) {
  usage.drawCalls++;
  // For example, 1000 instances of 7 vertices count as 7000.
  usage.vertices += vertices * instances;
}

std::string ShaderText(std::string_view file, std::string_view define, int depth = 0) {
  constexpr std::string_view kInclude = "#include \"";
  const std::optional<std::string> source = ReadContent("shaders/" + std::string(file));
  // The text becomes a shader that can't compile, so the failure shows up in the log together with
  // the name of the file.
  if (!source || depth > kDeepestInclude) return "#error can't include " + std::string(file) + "\n";
  std::istringstream lines(*source);
  std::string text;
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with(kInclude)) {
      // In a line that includes "fog.glsl", the name starts at 10 and the last quote is at 18, so
      // 8 characters are taken.
      text += ShaderText(line.substr(kInclude.size(), line.rfind('"') - kInclude.size()), define, depth + 1);
    } else {
      text += line + "\n";
    }
    // GLSL wants #version before everything else, so the define can't simply go at the top of the
    // text.
    if (line.starts_with("#version") && !define.empty()) text += "#define " + std::string(define) + "\n";
  }
  return text;
}

void AttachShader(GLuint program, GLenum kind, std::string_view file, std::string_view define) {
  const std::string source = ShaderText(file, define);
  const char* text = source.c_str();
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint isGood = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
  // A shader that fails is still attached. Linking then fails too, and Program cleans up.
  if (!isGood) {
    char reason[2048] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    Error("shaders/", file, ": ", reason);
  }
  glAttachShader(program, shader);
  glDeleteShader(shader);  // the program keeps the shader alive
}

struct Layout {
  GLenum inner, parts, type;
};

Layout LayoutOf(Format format) {
  switch (format) {
    case Format::Rgba8:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case Format::R8:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Format::Rgb10:
      return {GL_RGB10_A2, GL_RGBA, GL_UNSIGNED_INT_2_10_10_10_REV};
    case Format::Depth:
    case Format::PlainDepth:
      break;
  }
  return {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT};
}

void Switch(GLenum feature, bool isOn) {
  if (isOn) {
    glEnable(feature);
  } else {
    glDisable(feature);
  }
}

}  // namespace

int Context() { return isDry ? kDryContext : realContext; }

// Objects made before this no longer count as being at the driver. Their ids could by now belong
// to other objects in the new context, so they must not be deleted there.
void ForgetContext() { realContext++; }

DryRun::DryRun() { isDry = true; }

// Ends the dry run outright, so one DryRun must not be nested in another.
DryRun::~DryRun() { isDry = false; }

bool Resource::IsAtDriver() const { return context_ == realContext; }

Program::Program(std::string_view vertexFile, std::string_view fragmentFile, std::string_view define) {
  if (isDry) return;
  id_ = glCreateProgram();
  AttachShader(id_, GL_VERTEX_SHADER, vertexFile, define);
  AttachShader(id_, GL_FRAGMENT_SHADER, fragmentFile, define);
  glLinkProgram(id_);
  GLint isGood = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &isGood);
  if (!isGood) {
    char reason[2048] = "";
    glGetProgramInfoLog(id_, sizeof reason, nullptr, reason);
    Error("shaders/", vertexFile, " and ", fragmentFile, " don't fit: ", reason);
    // With the id back at 0, Location gives -1 for each name instead of asking GL.
    glDeleteProgram(std::exchange(id_, 0));
    return;
  }
  const GLuint look = glGetUniformBlockIndex(id_, "Look");
  if (look != GL_INVALID_INDEX) glUniformBlockBinding(id_, look, kLookBinding);
  // glUniform acts on the program in use, so it has to be current before its samplers get their
  // units. It is still in use when the constructor returns.
  glUseProgram(id_);
  glUniform1i(Location("uShadowMap"), kShadowUnit);
  glUniform1i(Location("uSkyMap"), kSkyUnit);
}

Program::~Program() {
  if (IsAtDriver()) glDeleteProgram(id_);
}

void Program::Use() const {
  if (!isDry) glUseProgram(id_);
}

// Remembers each answer, including -1 for names that the shader doesn't use, so GL is asked once
// per name.
int Program::Location(const char* name) const {
  for (const auto& [known, location] : locations_) {
    if (known == name) return location;
  }
  return locations_.emplace_back(name, id_ ? glGetUniformLocation(id_, name) : -1).second;
}

// This and the other overloads write to whichever program is in use, so call Use first.
void Program::Set(const char* name, int value) const {
  if (!isDry) glUniform1i(Location(name), value);
}

void Program::Set(const char* name, float value) const {
  if (!isDry) glUniform1f(Location(name), value);
}

void Program::Set(const char* name, glm::vec2 value) const {
  if (!isDry) glUniform2f(Location(name), value.x, value.y);
}

void Program::Set(const char* name, glm::vec3 value) const {
  if (!isDry) glUniform3f(Location(name), value.x, value.y, value.z);
}

void Program::Set(const char* name, glm::vec4 value) const { Set(name, std::span(&value, 1)); }

void Program::Set(const char* name, const glm::mat4& value) const {
  // `false` means no transposing: glm stores matrices by column, as GL expects.
  if (!isDry) glUniformMatrix4fv(Location(name), 1, false, &value[0].x);
}

void Program::Set(const char* name, std::span<const glm::vec4> values) const {
  if (!isDry) glUniform4fv(Location(name), values.size(), reinterpret_cast<const float*>(values.data()));
}

Texture::Texture(Format format, glm::ivec2 size, const void* texels) : format_(format), size_(size) {
  if (isDry) return;
  const Layout layout = LayoutOf(format);
  glGenTextures(1, &id_);
  glActiveTexture(GL_TEXTURE0 + kSpareUnit);
  glBindTexture(GL_TEXTURE_2D, id_);
  // Rows are packed tightly. With GL's default alignment of 4, an R8 row of 5 texels would be read
  // as 8 bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexImage2D(GL_TEXTURE_2D, 0, layout.inner, size.x, size.y, 0, layout.parts, layout.type, texels);
  // The default filter needs mipmaps, which are never made here. Depth that is read without
  // comparison can't be filtered linearly in ES 3.
  const GLint filter = format == Format::PlainDepth ? GL_NEAREST : GL_LINEAR;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (format == Format::Depth) {
    // Sampling then returns the result of a depth comparison, which linear filtering can smooth,
    // instead of the depth itself.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  }
}

Texture::~Texture() {
  if (IsAtDriver()) glDeleteTextures(1, &id_);
}

void Texture::Update(glm::ivec2 corner, glm::ivec2 extent, const void* texels) {
  Bind(kSpareUnit);
  if (isDry) return;
  const Layout layout = LayoutOf(format_);
  // `texels` is the whole picture, not just the changed part. In an Rgba8 picture 100 wide, the
  // corner (10, 2) starts at (2 * 100 + 10) * 4 = 840 bytes.
  const size_t skipped = (size_t(corner.y) * size_.x + corner.x) * (format_ == Format::R8 ? 1 : 4);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_UNPACK_ROW_LENGTH, size_.x);
  glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, extent.x, extent.y, layout.parts, layout.type,
                  static_cast<const uint8_t*>(texels) + skipped);
  // The row length is global, and the constructor counts on 0, which means as wide as the upload.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void Texture::Clear() {
  if (isDry) return;
  // Clears through a temporary framebuffer, so the caller's draw framebuffer and scissor test are
  // saved here and put back at the end. An active scissor would limit the clear to its rectangle.
  GLint bound = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &bound);
  const bool cuts = glIsEnabled(GL_SCISSOR_TEST);
  glDisable(GL_SCISSOR_TEST);
  GLuint frame = 0;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id_, 0);
  constexpr float kNothing[4] = {};
  glClearBufferfv(GL_COLOR, 0, kNothing);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, bound);
  glDeleteFramebuffers(1, &frame);
  Switch(GL_SCISSOR_TEST, cuts);
}

void Texture::Bind(int unit) const {
  if (isDry) return;
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, id_);
}

Buffer::Buffer(Kind kind)
    : target_(kind == Kind::Vertices  ? GL_ARRAY_BUFFER
              : kind == Kind::Indices ? GL_ELEMENT_ARRAY_BUFFER
                                      : GL_UNIFORM_BUFFER) {
  if (!isDry) glGenBuffers(1, &id_);
}

Buffer::~Buffer() {
  if (IsAtDriver()) glDeleteBuffers(1, &id_);
}

void Buffer::Upload(const void* data, size_t bytes) {
  if (isDry) return;
  glBindVertexArray(0);  // or binding indices would change the current vertex array
  glBindBuffer(target_, id_);
  // The first upload is taken as lasting. A buffer that is filled again is probably refilled
  // often, and the hint tells the driver so.
  glBufferData(target_, bytes, data, wasFilled_ ? GL_STREAM_DRAW : GL_STATIC_DRAW);
  wasFilled_ = true;
}

// Overwrites part of the existing storage, so the range must lie within the last Upload.
void Buffer::Patch(size_t offset, const void* data, size_t bytes) {
  if (isDry) return;
  glBindVertexArray(0);
  glBindBuffer(target_, id_);
  glBufferSubData(target_, offset, bytes, data);
}

void Buffer::BindAsLook() const {
  if (!isDry) glBindBufferBase(GL_UNIFORM_BUFFER, kLookBinding, id_);
}

VertexArray::VertexArray() {
  if (!isDry) glGenVertexArrays(1, &id_);
}

VertexArray::~VertexArray() {
  if (IsAtDriver()) glDeleteVertexArrays(1, &id_);
}

void VertexArray::Attach(const Buffer& buffer, int location, size_t stride,
                         std::span<const Attribute> attributes, Step step, size_t first) {
  if (isDry) return;
  glBindVertexArray(id_);
  glBindBuffer(GL_ARRAY_BUFFER, buffer.id_);
  for (const auto& [components, kind, offset] : attributes) {
    const GLenum type = kind == Attribute::Float  ? GL_FLOAT
                        : kind == Attribute::Byte ? GL_UNSIGNED_BYTE
                                                  : GL_INT_2_10_10_10_REV;
    // Attributes take consecutive locations: two of them attached at 0 become 0 and 1.
    glEnableVertexAttribArray(location);
    // Kinds other than Float are normalised, so a byte of 255 reaches the shader as 1. ES 3.0
    // can't start at a later instance, so `first` moves the pointers instead: 10 instances of 32
    // bytes skip 320.
    glVertexAttribPointer(location, components, type, kind != Attribute::Float, stride,
                          reinterpret_cast<const void*>(first * stride + offset));
    // 1 moves on once per instance, 0 once per vertex.
    glVertexAttribDivisor(location, step == Step::PerInstance);
    ++location;
  }
}

void VertexArray::SetIndices(const Buffer& buffer) {
  if (isDry) return;
  glBindVertexArray(id_);
  // The vertex array remembers this binding, so it must be bound first.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer.id_);
}

void VertexArray::DrawTriangles(int vertices, int instances) const {
  // Counted before the dry check, so a dry run reports the same usage.
  CountDraw(vertices, instances);
  if (isDry) return;
  glBindVertexArray(id_);
  glDrawArraysInstanced(GL_TRIANGLES, 0, vertices, instances);
}

void VertexArray::DrawQuads(int instances) const {
  CountDraw(4, instances);
  if (isDry) return;
  glBindVertexArray(id_);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, instances);
}

// `vertices` only feeds the usage count. GL gets the number of indices and a byte offset:
// firstIndex 6 becomes 24.
void VertexArray::DrawIndexed(int firstIndex, int indices, int vertices, int instances) const {
  CountDraw(vertices, instances);
  if (isDry) return;
  glBindVertexArray(id_);
  glDrawElementsInstanced(GL_TRIANGLES, indices, GL_UNSIGNED_INT,
                          reinterpret_cast<const void*>(firstIndex * sizeof(uint32_t)), instances);
}

QuadBatch::QuadBatch(size_t stride, std::initializer_list<Attribute> attributes)
    : stride_(stride), attributes_(attributes) {}

void QuadBatch::Draw(size_t first, size_t count) {
  if (count == 0) return;
  // Attached anew for each draw, because `first` is part of the attribute pointers.
  array_.Attach(buffer_, 0, stride_, attributes_, VertexArray::Step::PerInstance, first);
  array_.DrawQuads(count);
}

Target::Target(const Texture& texture, bool withDepth) : size_(texture.size_) {
  usage.targetsMade++;
  if (isDry) return;
  glGenFramebuffers(1, &id_);
  Bind();
  const bool isDepth = texture.format_ == Format::Depth || texture.format_ == Format::PlainDepth;
  glFramebufferTexture2D(GL_FRAMEBUFFER, isDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                         texture.id_, 0);
  if (isDepth) {
    // A depth texture leaves the framebuffer without a colour buffer, so colour output and reading
    // are turned off.
    const GLenum none = GL_NONE;
    glDrawBuffers(1, &none);
    glReadBuffer(GL_NONE);
  } else if (withDepth) {
    AddBuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT16, 0);
  }
}

Target::Target(glm::ivec2 size, int samples) : size_(size) {
  usage.targetsMade++;
  if (isDry) return;
  glGenFramebuffers(1, &id_);
  Bind();
  AddBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, samples);
  AddBuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, samples);
}

Target::~Target() {
  if (!IsAtDriver()) return;
  glDeleteFramebuffers(1, &id_);
  // Only the renderbuffers made by AddBuffer are deleted. A texture that was passed in belongs to
  // its own object.
  glDeleteRenderbuffers(buffers_.size(), buffers_.data());
}

// Attaches to the framebuffer that is bound now, so the constructors call Bind first. With 0
// samples the storage is an ordinary one.
void Target::AddBuffer(uint32_t attachment, uint32_t format, int samples) {
  GLuint& buffer = buffers_.emplace_back();
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size_.x, size_.y);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

void Target::Bind() const {
  if (isDry) return;
  glBindFramebuffer(GL_FRAMEBUFFER, id_);
  glViewport(0, 0, size_.x, size_.y);
  // The other Bind leaves the scissor test on, which would cut off drawing and clearing here.
  glDisable(GL_SCISSOR_TEST);
}

void Target::Bind(glm::ivec2 corner, glm::ivec2 extent) const {
  if (isDry) return;
  glBindFramebuffer(GL_FRAMEBUFFER, id_);
  glViewport(corner.x, corner.y, extent.x, extent.y);
  // The viewport alone doesn't limit a clear, so the scissor keeps it inside the rectangle as
  // well.
  glScissor(corner.x, corner.y, extent.x, extent.y);
  glEnable(GL_SCISSOR_TEST);
}

void Target::ResolveInto(const Target& other) const {
  if (isDry) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, id_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.id_);
  // GL resolves samples only between equal rectangles, so both targets should have the same size.
  // Afterwards the contents of this one are undefined, and it must be drawn afresh before it is
  // used again.
  glBlitFramebuffer(0, 0, size_.x, size_.y, 0, 0, size_.x, size_.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  // Saves phones from writing these buffers back to memory.
  constexpr GLenum kSpent[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, std::size(kSpent), kSpent);
}

// Four bytes per pixel, from the bottom row up. GL can't read pixels from a multisampled
// framebuffer, so resolve such a target into a plain one first. A dry run returns zeros of the
// same size.
std::vector<uint8_t> Target::ReadPixels() const {
  Bind();
  std::vector<uint8_t> pixels(size_t(size_.x) * size_.y * 4);
  if (isDry) return pixels;
  glReadPixels(0, 0, size_.x, size_.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

// Remembers the framebuffer that is bound at this moment, without owning it, so that Bind can
// return to it later. The caller gives the size.
BoundTarget::BoundTarget(glm::ivec2 size) : size_(size) {
  if (isDry) return;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &id_);
  glGetIntegerv(GL_SAMPLES, &samples_);
}

void BoundTarget::Bind() const {
  if (isDry) return;
  glBindFramebuffer(GL_FRAMEBUFFER, id_);
  glViewport(0, 0, size_.x, size_.y);
  glDisable(GL_SCISSOR_TEST);
}

void SetBlend(Blend blend) {
  if (isDry) return;
  const bool hasColour = blend != Blend::NoColour;
  glColorMask(hasColour, hasColour, hasColour, hasColour);
  Switch(GL_BLEND, blend != Blend::Off && hasColour);
  // Alpha always accumulates as coverage, so that a picture on a transparent background comes out
  // premultiplied.
  glBlendFuncSeparate(blend == Blend::Premultiplied ? GL_ONE : GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                      GL_ONE_MINUS_SRC_ALPHA);
}

void SetDepth(Depth depth) {
  if (isDry) return;
  Switch(GL_DEPTH_TEST, depth != Depth::Off);
  // Without writing, an equal depth passes too, so a surface can be drawn again over itself.
  glDepthFunc(depth == Depth::TestAndWrite ? GL_LESS : GL_LEQUAL);
  glDepthMask(depth == Depth::TestAndWrite);
}

void SetCull(Cull cull) {
  if (isDry) return;
  Switch(GL_CULL_FACE, cull != Cull::Off);
  glFrontFace(GL_CW);  // the world is left-handed
  glCullFace(cull == Cull::Front ? GL_FRONT : GL_BACK);
}

void SetDepthSlope(glm::vec2 factorAndUnits) {
  if (isDry) return;
  // Zero for both turns the offset off.
  Switch(GL_POLYGON_OFFSET_FILL, factorAndUnits != glm::vec2(0));
  glPolygonOffset(factorAndUnits.x, factorAndUnits.y);
}

void Clear(glm::vec4 colour) {
  // The colour and depth masks also apply to glClear, so both must be open first. These modes stay
  // set afterwards.
  SetBlend(Blend::Off);
  SetDepth(Depth::TestAndWrite);
  if (isDry) return;
  glClearColor(colour.r, colour.g, colour.b, colour.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void ClearDepth() {
  SetDepth(Depth::TestAndWrite);
  if (isDry) return;
  glClear(GL_DEPTH_BUFFER_BIT);
}

// Returns what has been counted since the last call and starts again from zero.
Usage TakeUsage() { return std::exchange(usage, {}); }

}  // namespace engine::gpu
