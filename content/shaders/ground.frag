#version 300 es
// Meadow, pavement or road: soft patches of two similar colours, so that large areas don't look like plastic.
precision highp float;
#include "light.glsl"
#include "noise.glsl"

in vec3 vPosition;
flat in vec4 vColour;
flat in vec3 vPatches;
out vec4 oColour;

void main() {
  vec2 at = vPosition.xz * vColour.w;
  vec3 colour = mix(vColour.rgb, vPatches, smoothstep(0.35, 0.65, Noise(at) * 0.6 + Noise(at * 2.7) * 0.4));
  oColour = vec4(Finish(Light(colour, vec3(0.0, 1.0, 0.0), vPosition, 0.0, 0.0), vPosition), 1.0);
}
