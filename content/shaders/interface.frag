#version 300 es
precision highp float;
#include "shapes.glsl"

// vKind.x; 0 is a box. y and z: half angle and half width of an arc; growth of a glyph and its distance a unit;
// slot of a picture and whether its colours are multiplied by alpha.
const float kTriangle = 1.0, kStar = 2.0, kArc = 3.0, kGlyph = 4.0, kPicture = 5.0;
const float kSmallGlyph = 0.1;  // distance across a pixel from which on one sample would miss strokes
const float kShrunk = 1.7;      // texels across a pixel from which on one sample would leave edges jagged

uniform sampler2D uGlyphs;  // distances, 0.5 on the outline
uniform sampler2D uPicture0, uPicture1, uPicture2, uPicture3;
in vec2 vAt, vUv;
in vec4 vInClip;
flat in vec4 vSize, vEdge, vTop, vBottom, vKind;
out vec4 oColour;

float Ink(vec2 uv, float width) {
  return clamp((textureLod(uGlyphs, uv, 0.0).r - 0.5 + vKind.y) / width + 0.5, 0.0, 1.0);
}

float Glyph(vec2 across, vec2 up) {
  float width = vKind.z * vSize.z;
  if (width < kSmallGlyph) return Ink(vUv, width);
  vec2 a = (across + up) * 0.25, b = (across - up) * 0.25;
  width *= 0.5;
  return (Ink(vUv + a, width) + Ink(vUv - a, width) + Ink(vUv + b, width) + Ink(vUv - b, width)) * 0.25;
}

vec4 Shrunk(sampler2D picture, vec2 across, vec2 up) {
  vec2 texels = vec2(textureSize(picture, 0));
  if (max(length(across * texels), length(up * texels)) < kShrunk) return textureLod(picture, vUv, 0.0);
  vec2 a = (across + up) * 0.25, b = (across - up) * 0.25;
  return (textureLod(picture, vUv + a, 0.0) + textureLod(picture, vUv - a, 0.0) +
          textureLod(picture, vUv + b, 0.0) + textureLod(picture, vUv - b, 0.0)) * 0.25;
}

vec4 Picture(vec2 across, vec2 up) {
  vec4 c;
  if (vKind.y == 0.0) c = Shrunk(uPicture0, across, up);
  else if (vKind.y == 1.0) c = Shrunk(uPicture1, across, up);
  else if (vKind.y == 2.0) c = Shrunk(uPicture2, across, up);
  else c = Shrunk(uPicture3, across, up);
  return vKind.z > 0.0 ? c : vec4(c.rgb * c.a, c.a);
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
  vec4 colour = mix(vBottom, vTop, clamp(vAt.y / vSize.y * 0.5 + 0.5, 0.0, 1.0));
  colour.rgb *= colour.a;
  if (vKind.x == kPicture) colour *= Picture(across, up);
  else if (vKind.x == kGlyph) colour *= Glyph(across, up);
  else colour *= Shape();

  if (vEdge.w < 1.0) {  // clockwise from the top
    float left = (vEdge.w - fract(Bearing(vAt.xy) / 6.283185)) * 6.283185;
    colour *= clamp(left * length(vAt) / vSize.z + 0.5, 0.0, 1.0);
  }
  float inside = min(min(vInClip.x, vInClip.y), min(vInClip.z, vInClip.w));
  colour *= clamp(inside / vSize.w + 0.5, 0.0, 1.0);
  if (vKind.w > 0.0) colour *= smoothstep(0.0, vKind.w, vInClip.y);
  oColour = colour;
}
