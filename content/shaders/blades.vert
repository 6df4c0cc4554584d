#version 300 es
// Single blades of grass, one instance each, made of three bands that taper to a tip.
#define PER_VERTEX
precision highp float;
#include "light.glsl"

layout(location = 0) in vec4 aRoot;  // w: 0 hides the blade
layout(location = 1) in vec3 aLean;

uniform mat4 uView;
uniform vec3 uUp, uDownwind, uRoot, uTip;
uniform vec2 uBladeSize;
out vec3 vColour;

const vec2 kOutline[7] = vec2[7](vec2(-0.5, 0.0), vec2(0.5, 0.0), vec2(-0.3333, 0.3333), vec2(0.3333, 0.3333),
                                 vec2(-0.1667, 0.6667), vec2(0.1667, 0.6667), vec2(0.0, 1.0));  // side, up
const float kLean = 0.43, kSway = 0.21;  // how far the tip moves, as shares of the blade's height

void main() {
  if (aRoot.w == 0.0) {
    gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
    vColour = vec3(0.0);
    return;
  }
  vec2 at = kOutline[gl_VertexID];
  float bend = at.y * at.y * uBladeSize.y;
  float gust = sin(uTime * 1.7 - dot(aRoot.xyz, vec3(1.9, 1.3, 1.3)));
  vec3 position = aRoot.xyz + cross(uUp, aLean) * (at.x * uBladeSize.x) + uUp * (at.y * uBladeSize.y) +
                  (aLean * kLean + uDownwind * (gust * kSway)) * bend;
  // A blade is lit like the ground, whichever side is visible.
  vec3 colour = Light(mix(uRoot, uTip, at.y), uUp, aRoot.xyz + uUp * (uBladeSize.y * 0.5), 0.0, 0.35);
  vColour = Finish(colour, position);
  gl_Position = uView * vec4(position, 1.0);
}
