#version 300 es
precision highp float;
#include "shapes.glsl"

// vKind.x is one of these, or 0 for a box. vKind.yz is, for an arc: half its angle and half its width;
// for a glyph: what to add to its distances to make it bolder, and how much they change per unit;
// for a picture: the number of its sampler, and 1 if its colours are already multiplied by alpha.
const float kTriangle = 1.0, kStar = 2.0, kArc = 3.0, kGlyph = 4.0, kPicture = 5.0;
// Above these limits, one sample per pixel isn't enough: glyphs would lose strokes, and pictures look jagged.
const float kSmallGlyph = 0.1;  // how much the glyph's distances change across a pixel
const float kShrunk = 1.7;      // texels of the picture across a pixel

uniform sampler2D uGlyphs;  // distances, 0.5 on the outline
uniform sampler2D uPicture0, uPicture1, uPicture2, uPicture3;
in vec2 vAt, vUv;
in vec4 vInClip;
flat in vec4 vSize, vEdge, vTop, vBottom, vKind;
out vec4 oColour;

vec2 PictureSize() {
  if (vKind.y == 0.0) return vec2(textureSize(uPicture0, 0));
  if (vKind.y == 1.0) return vec2(textureSize(uPicture1, 0));
  if (vKind.y == 2.0) return vec2(textureSize(uPicture2, 0));
  return vec2(textureSize(uPicture3, 0));
}

vec4 PictureAt(vec2 uv) {
  if (vKind.y == 0.0) return textureLod(uPicture0, uv, 0.0);
  if (vKind.y == 1.0) return textureLod(uPicture1, uv, 0.0);
  if (vKind.y == 2.0) return textureLod(uPicture2, uv, 0.0);
  return textureLod(uPicture3, uv, 0.0);
}

float InkAt(vec2 uv, float width) {
  return clamp((textureLod(uGlyphs, uv, 0.0).r - 0.5 + vKind.y) / width + 0.5, 0.0, 1.0);
}

// Takes one sample, or four around the same point. This is a loop with its condition at the end, because a computer
// that draws without a GPU runs both sides of an `if`, but repeats such a loop only as often as needed.
vec4 Textured(vec2 across, vec2 up) {
  bool isGlyph = vKind.x == kGlyph;
  float width = vKind.z * vSize.z;
  vec2 texels = PictureSize(), from = vec2(0.0), next = vec2(0.0);
  int samples = 1;
  if (isGlyph ? width >= kSmallGlyph : max(length(across * texels), length(up * texels)) >= kShrunk) {
    samples = 4;
    width *= 0.5;
    from = (across + up) * 0.25;
    next = (across - up) * 0.25;
  }
  vec4 sum = vec4(0.0);
  int taken = 0;
  do {
    sum += isGlyph ? vec4(InkAt(vUv + from, width)) : PictureAt(vUv + from);
    vec2 last = from;
    from = next;
    next = -last;
  } while (++taken < samples);
  sum /= float(samples);
  return isGlyph || vKind.z > 0.0 ? sum : vec4(sum.rgb * sum.a, sum.a);
}

float Shape() {
  float d;
  if (vKind.x == kTriangle) d = Triangle(vAt, vSize.xy, vEdge.x);
  else if (vKind.x == kStar) d = Star(vAt, vSize.x, vEdge.x);
  else if (vKind.x == kArc) d = Arc(vAt, vSize.x - vKind.z, vKind.z, vKind.y);
  else d = Box(vAt, vSize.xy, vEdge.x);
  if (vEdge.z > 0.0) d = abs(d + vEdge.z * 0.5) - vEdge.z * 0.5;
  if (vEdge.y <= 0.0) return clamp(0.5 - d / vSize.z, 0.0, 1.0);
  float soft = 1.0 - smoothstep(-vEdge.y, vEdge.y, d);
  return soft * soft;  // a shadow that fades out gently
}

void main() {
  vec2 across = dFdx(vUv), up = dFdy(vUv);
  // Calculated before any texture is read: afterwards it would need more registers, and a phone's GPU would run
  // only half as many threads.
  float inside = min(min(vInClip.x, vInClip.y), min(vInClip.z, vInClip.w));
  float shown = clamp(inside / vSize.w + 0.5, 0.0, 1.0);
  if (vKind.w > 0.0) shown *= smoothstep(0.0, vKind.w, vInClip.y);
  if (vEdge.w < 1.0) {  // shows only this share of the circle, clockwise from the top
    float left = (vEdge.w - fract(Bearing(vAt.xy) / 6.283185)) * 6.283185;
    shown *= clamp(left * length(vAt) / vSize.z + 0.5, 0.0, 1.0);
  }

  vec4 shape = vKind.x >= kGlyph ? Textured(across, up) : vec4(Shape());
  vec4 colour = mix(vBottom, vTop, clamp(vAt.y / vSize.y * 0.5 + 0.5, 0.0, 1.0));
  colour.rgb *= colour.a;
  oColour = colour * shape * shown;
}
