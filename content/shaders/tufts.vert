#version 300 es
// Tufts of two or three blades, one triangle each. Light, height and colour are computed per vertex: per pixel, a
// lawn would cost twice as much and look the same.
// FIELD: one tuft in each cell of a grid, computed from its number alone. Otherwise each tuft is an instance.
#define PER_VERTEX
precision highp float;
precision highp int;
#include "light.glsl"
#include "grass.glsl"

const vec2 kCorners[3] = vec2[3](vec2(-1.1, 0.0), vec2(1.1, 0.0), vec2(0.0, 1.0));  // side, up

uniform mat4 uView;
uniform mat4 uPlace;      // from a tuft's x and z to the world
uniform vec4 uSize;       // height and half width of long grass, then of mown grass
uniform float uLean;
uniform float uMownPart;  // share of the tufts that stays visible where the lawn is mown
uniform float uGrows;     // 1: work makes grass grow, 0: work cuts it
out vec3 vColour;

#ifdef FIELD
const int kBladeCount = 2;
const vec2 kBlades[2] = vec2[2](vec2(0.35, 0.0), vec2(0.95, 2.2));  // lean, direction

uniform vec2 uCells;
uniform vec2 uThinning;  // depth from which there are fewer tufts, and smallest share left
// First cell of a tile of 8 x 8 cells, and a layer from 0 to 3. Each layer has one tuft in every 2 x 2 cells.
layout(location = 0) in vec3 aLayer;

// Four random numbers from 0 to 1. The factors are random odd numbers.
vec4 Random(uvec2 cell) {
  uvec4 n = cell.x * 0xD3E528B3u + cell.y * 0x97F1E0F5u + uvec4(0, 1, 2, 3) * 0xA3F1C449u;
  n = (n ^ n >> 15u) * 0xAD5B36DDu;
  n = (n ^ n >> 13u) * 0xAD5B36DDu;
  return vec4(n >> 8u) / 16777216.0;
}

// `rank` is from 0 to 1. Where the lawn is mown or far away, the tufts with the highest ranks disappear first.
vec4 Tuft(out float rank) {
  int number = gl_VertexID / 6;
  uvec2 square = uvec2(aLayer.xy) + 2u * uvec2(number % 4, number / 4);
  uint corner = uint(Random(square + 999u).x * 4.0 + aLayer.z);
  uvec2 cell = square + uvec2(corner & 1u, corner >> 1u & 1u);
  vec4 random = Random(cell);
  rank = (aLayer.z + fract(random.z * 64.0)) / 4.0;
  return vec4(vec2(cell) + 0.1 + 0.8 * random.xy, random.zw);
}

// 0 outside the field. Far away, a tuft narrows to nothing before it disappears, so that nobody sees it go.
float WidthOf(vec4 tuft, float rank, vec3 foot) {
  if (any(greaterThan(tuft.xy, uCells))) return 0.0;
  float nearness = uThinning.x / max((uView * vec4(foot, 1.0)).w, 0.001);
  float share = max(nearness * nearness, uThinning.y);
  return 1.35 * clamp((share - rank) * 12.0, 0.0, 1.0) * inversesqrt(min(share, 1.0));
}
#else
const int kBladeCount = 3;
const vec2 kBlades[3] = vec2[3](vec2(0.15, 0.0), vec2(0.95, 2.5944), vec2(0.75, 4.1888));

layout(location = 0) in vec4 aTuft;  // x, z and two random numbers
vec4 Tuft(out float rank) {
  rank = 0.0;
  return aTuft;
}

float WidthOf(vec4 tuft, float rank, vec3 foot) { return 1.0; }
#endif

void main() {
  float rank;
  vec4 tuft = Tuft(rank);
  vec3 foot = (uPlace * vec4(tuft.x, 0.0, tuft.y, 1.0)).xyz;
  float width = WidthOf(tuft, rank, foot);
  vec2 mask = Mask(foot);
  float mown = smoothstep(0.35, 0.65, mix(mask.x, 1.0 - mask.x, uGrows));
  if ((mown > 0.95 && rank >= uMownPart) || Grassy(foot) < 0.3 || width == 0.0) {  // moved off the screen
    gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
    vColour = vec3(0.0);
    return;
  }
  vec2 blade = kBlades[gl_VertexID / 3 % kBladeCount], corner = kCorners[gl_VertexID % 3];
  float height = mix(uSize.x * (0.70 + 0.6 * tuft.z), uSize.z * (0.8 + 0.4 * tuft.w), mown);
  float up = corner.y;
  float angle = tuft.w * 6.2832 + blade.y;
  vec2 forward = vec2(cos(angle), sin(angle)), side = vec2(-forward.y, forward.x);
  float gust = 0.65 + 0.35 * sin(uTime * 0.6 + foot.x * 0.35 - foot.z * 0.2);
  float wind = sin(uTime * 1.7 + foot.x * 0.9 + foot.z * 0.6) * 0.16 * gust * height * (1.0 - mown);
  vec2 at = foot.xz + forward * (blade.x * height * uLean * up + 0.018 * (1.0 - mown)) +
            side * corner.x * width * mix(uSize.y, uSize.w, mown) + vec2(wind * up, 0.0);
  vec3 position = vec3(at.x, foot.y + height * up, at.y);

  vec3 tall = mix(uRoot, mix(mix(uLong, uTip, tuft.z * 0.30), uTip, 0.55), up);
  tall *= 1.0 + 0.14 * sin(foot.x * 1.3 + sin(foot.z * 0.9) * 1.7) * sin(foot.z * 1.1 + foot.x * 0.4);
  vec3 cut = MownColour(foot, mask.y) * mix(0.90, 1.05, up) * (0.96 + 0.08 * tuft.z);

  // The whole tuft is lit as one point with almost one normal, so that a lawn looks like a surface, not like
  // blades.
  vec3 normal = normalize(vec3(forward.x * 0.40 * up, 1.0, forward.y * 0.40 * up));
  vec3 middle = foot + vec3(0.0, height * 0.5, 0.0);
  vColour = Finish(Light(mix(tall, cut, mown), normal, middle, 0.0, 0.35), position);
  gl_Position = uView * vec4(position, 1.0);
}
