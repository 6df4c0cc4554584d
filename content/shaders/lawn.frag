#version 300 es
// The ground of a lawn below its tufts; drawn with solid.vert.
precision highp float;
#include "light.glsl"
#include "noise.glsl"
#include "grass.glsl"

uniform vec3 uBare;
in vec3 vPosition;
out vec4 oColour;

void main() {
  vec2 mask = Mask(vPosition);
  float grain = 0.95 + 0.1 * Noise(vPosition.xz * 7.0);
  vec3 colour = mix(uRoot, MownColour(vPosition, mask.y) * grain, smoothstep(0.3, 0.7, mask.x));
  colour = mix(uBare * grain, colour, smoothstep(0.02, 0.6, Grassy(vPosition)));
  oColour = vec4(Finish(Light(colour, vec3(0.0, 1.0, 0.0), vPosition, 0.0, 0.0), vPosition), 1.0);
}
