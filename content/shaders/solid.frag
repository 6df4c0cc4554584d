#version 300 es
// PAINTED: the colours of a mask cover those of the mesh.
// PICTURED: a picture covers the mesh's colours, where the mesh has UVs for it.
// LEAVES: the cut part of a leaf isn't drawn, because it is stretched into the plant, like a spike.
precision highp float;
#include "light.glsl"
#ifdef PAINTED
#include "mask.glsl"
#endif

#ifdef PICTURED
uniform sampler2D uPicture;
in vec2 vPicture;
#endif

uniform float uAlpha;
#ifdef LEAVES
in float vCut;
#endif
in vec3 vPosition;
in vec3 vNormal;
in vec3 vColour;
in vec2 vSurface;
out vec4 oColour;

void main() {
#ifdef LEAVES
  if (vCut > 0.2) discard;
#endif
  vec3 colour = vColour;
#ifdef PAINTED
  vec4 paint = texture(uMask, MaskPlace(vPosition));
  colour = mix(colour, pow(paint.rgb, vec3(2.2)), paint.a);
#endif
#ifdef PICTURED
  vec4 shown = texture(uPicture, vPicture);
  colour = mix(colour, pow(shown.rgb, vec3(2.2)), shown.a * step(0.0, vPicture.x));
#endif
  vec3 lit = Light(colour, normalize(vNormal), vPosition, vSurface.x, 0.0);
  oColour = vec4(Finish(lit + colour * vSurface.y * uGlow, vPosition), uAlpha);
}
