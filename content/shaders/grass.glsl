// Shared by the soil of a lawn and its tufts.
#include "mask.glsl"

uniform highp sampler2D uBareMask;  // no grass where green is 0
uniform highp vec4 uBareU, uBareV;
uniform highp vec2 uBareScale;
uniform vec3 uLong, uMown, uRoot, uTip;
uniform float uStripe;

float Grassy(vec3 p) {
  return textureLod(uBareMask, PlaceIn(uBareU, uBareV, uBareScale, p), 0.0).g;
}

// Long grass towards the sun shades the mown strip next to it. Without this shade, the lawn would look flat.
vec3 MownColour(vec3 p, float stripe) {
  float open = smoothstep(0.2, 0.9, Mask(p + vec3(uSunDirection.x, 0.0, uSunDirection.z) * 0.20).x);
  return uMown * (1.0 + (stripe - 0.5) * uStripe) * mix(vec3(0.72, 0.80, 0.80), vec3(1.0), open);
}
