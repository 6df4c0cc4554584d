#version 300 es
// Water of a pool, drawn with solid.vert and blended over its floor: a net of light that drifts, a bright rim.
precision highp float;
#include "light.glsl"
#include "noise.glsl"

uniform vec4 uRect;    // the pool's corners: smallest x and z, largest x and z
uniform vec3 uColour;  // linear
uniform float uAlpha;
in vec3 vPosition;
out vec4 oColour;

float Net(vec2 p) {  // bright lines where the points of two cells are equally near
  vec2 cell = floor(p);
  float a = 9.0, b = 9.0;
  for (int y = -1; y <= 1; y++) {
    for (int x = -1; x <= 1; x++) {
      vec2 c = cell + vec2(x, y);
      vec2 q = c + 0.5 + 0.38 * sin(uTime * 0.8 + 6.2832 * vec2(Hash(c), Hash(c + 17.0)));
      float d = length(p - q);
      b = min(b, max(a, d));
      a = min(a, d);
    }
  }
  return 1.0 - smoothstep(0.02, 0.14, b - a);
}

void main() {
  vec2 at = vPosition.xz;
  vec2 in2 = min(at - uRect.xy, uRect.zw - at);
  float rim = 1.0 - smoothstep(0.03, 0.09, min(in2.x, in2.y) + 0.03 * sin(at.x * 4.0 + at.y * 3.0 + uTime));
  float light = Net(at * 1.1 + 0.25 * vec2(Noise(at * 1.7), Noise(at * 1.7 + 9.0)));
  vec3 colour = mix(uColour, vec3(1.0), 0.75 * max(rim, light * 0.5));
  float alpha = mix(uAlpha, 0.85, max(rim * 0.8, light * 0.28));
  oColour = vec4(Finish(Light(colour, vec3(0.0, 1.0, 0.0), vPosition, 0.5, 0.0), vPosition), alpha);
}
