#version 300 es
// PAINTED: the colours of a mask lie over those of the mesh.
precision highp float;
#include "light.glsl"
#ifdef PAINTED
#include "mask.glsl"
#endif

uniform float uAlpha;
in vec3 vPosition;
in vec3 vNormal;
in vec3 vColour;
in vec2 vSurface;
out vec4 oColour;

void main() {
  vec3 colour = vColour;
#ifdef PAINTED
  vec4 paint = texture(uMask, MaskPlace(vPosition));
  colour = mix(colour, pow(paint.rgb, vec3(2.2)), paint.a);
#endif
  vec3 lit = Light(colour, normalize(vNormal), vPosition, vSurface.x, 0.0);
  oColour = vec4(Finish(lit + colour * vSurface.y * uGlow, vPosition), uAlpha);
}
