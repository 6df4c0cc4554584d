#version 300 es
// A floor that work changes from one look (uniforms ending in 0) to another (1); drawn with solid.vert.
precision highp float;
#include "light.glsl"
#include "noise.glsl"
#include "mask.glsl"

uniform vec3 uColour0, uColour1, uPatches0, uPatches1, uJoint0, uJoint1;  // linear
uniform vec4 uKind0, uKind1;         // patches per unit, size of a tile or 0, width of a joint, gloss
uniform float uShine0, uShine1;      // strength of the windows' reflections on a polished floor
uniform highp sampler2D uDirt;       // darkens the unfinished part; its blots end where alpha is 0.5
uniform highp vec4 uDirtU, uDirtV;
uniform highp vec2 uDirtScale;
uniform vec4 uDirtColour;            // colour and amount
uniform vec4 uEdge;                  // colour and strength of the seam between the two looks
in vec3 vPosition;
in vec3 vNormal;
out vec4 oColour;

vec3 Side(vec2 at, vec2 pixel, vec3 colour, vec3 patches, vec3 joint, vec4 kind, float shine) {
  float n = Noise(at * kind.x) * 0.6 + Noise(at * kind.x * 2.7) * 0.4;
  vec3 c = mix(colour, patches, smoothstep(0.35, 0.65, n));
  if (kind.y > 0.0) {
    vec2 tile = at / kind.y, f = abs(fract(tile) - 0.5) * kind.y;
    c *= 0.95 + 0.10 * Hash(floor(tile) + 7.0);
    vec2 line = clamp((f - (kind.y - kind.z) * 0.5) / pixel + 0.5, 0.0, 1.0);
    c = mix(c, joint, max(line.x, line.y));
  }
  if (shine == 0.0) return c;
  float band = at.x * 0.9 + at.y * 0.55;
  float light = smoothstep(0.55, 0.95, sin(band * 1.9) * 0.5 + 0.5) + 0.6 * smoothstep(0.8, 1.0, sin(band * 1.9 + 1.9) * 0.5 + 0.5);
  return c + (vec3(1.0, 0.98, 0.92) - c) * light * shine;
}

void main() {
  vec3 normal = normalize(vNormal);
  vec2 at = abs(normal.y) > 0.5 ? vPosition.xz : vec2(vPosition.x + vPosition.z, vPosition.y);
  float mask = Mask(vPosition).x;
  float done = mask;
  if (mask > 0.0 && mask < 1.0) done += (Noise(at * 5.0) - 0.5) * 0.5 * (1.0 - abs(mask * 2.0 - 1.0));
  float t = smoothstep(0.42, 0.58, done);
  vec4 dirt = texture(uDirt, PlaceIn(uDirtU, uDirtV, uDirtScale, vPosition));
  float blot = clamp((dirt.a - 0.5) / max(fwidth(dirt.a), 0.001) + 0.5, 0.0, 1.0);
  vec2 pixel = fwidth(at);  // fwidth compares neighbouring pixels, so it can't be used in the branches below

  // Each look is only computed where it is visible: most of a floor shows just one.
  vec3 c = vec3(0.0);
  if (t < 1.0) {
    c = Side(at, pixel, uColour0, uPatches0, uJoint0, uKind0, uShine0) *
        mix(vec3(1.0), uDirtColour.rgb * pow(dirt.rgb, vec3(2.2)), blot * uDirtColour.a);
  }
  if (t > 0.0) c = mix(c, Side(at, pixel, uColour1, uPatches1, uJoint1, uKind1, uShine1), t);
  c = mix(c, uEdge.rgb, uEdge.a * smoothstep(0.22, 0.5, done) * (1.0 - smoothstep(0.5, 0.78, done)));
  oColour = vec4(Finish(Light(c, normal, vPosition, mix(uKind0.w, uKind1.w, t), 0.0), vPosition), 1.0);
}
