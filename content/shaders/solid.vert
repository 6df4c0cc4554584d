#version 300 es
// Everything solid: houses, furniture, characters. Both shadow maps are drawn with it too.
// BONES: each vertex follows one bone. PICTURED: it also has UVs for a picture.
// LEAVES: where the mask is set, vertices sink into the core of their plant.
precision highp float;
#ifdef PICTURED
#define BONES
layout(location = 8) in vec2 aPicture;
out vec2 vPicture;
#endif

layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aColour;    // sRGB
layout(location = 3) in vec4 aMaterial;  // gloss, glow, shade from 0.75 to 1.25, number of the bone
// Three rows of the object's matrix.
layout(location = 4) in vec4 aRowX;
layout(location = 5) in vec4 aRowY;
layout(location = 6) in vec4 aRowZ;
layout(location = 7) in vec4 aTint;  // rgb multiplies the colour, a makes it flash

uniform mat4 uView;
#ifdef BONES
uniform vec4 uBones[96];  // three rows per bone
#endif
#ifdef LEAVES
#include "mask.glsl"
uniform vec3 uCoreLeast, uCoreMost;
out float vCut;
#endif

out vec3 vPosition;
out vec3 vNormal;
out vec3 vColour;
out vec2 vSurface;  // gloss, glow

void main() {
#ifdef PICTURED
  vPicture = aPicture;
#endif
  vec4 p = vec4(aPosition, 1.0);
  vec3 n = aNormal;
#ifdef BONES
  int bone = int(aMaterial.w * 255.0 + 0.5) * 3;
  vec4 x = uBones[bone], y = uBones[bone + 1], z = uBones[bone + 2];
  p.xyz = vec3(dot(x, p), dot(y, p), dot(z, p));
  n = vec3(dot(x.xyz, n), dot(y.xyz, n), dot(z.xyz, n));
#endif
#ifdef LEAVES
  vCut = smoothstep(0.1, 0.8, Mask(vec3(dot(aRowX, p), dot(aRowY, p), dot(aRowZ, p))).x);
  p.xyz = mix(p.xyz, clamp(p.xyz, uCoreLeast, uCoreMost), vCut);
#endif
  vPosition = vec3(dot(aRowX, p), dot(aRowY, p), dot(aRowZ, p));
  // Dividing by the squared scale keeps normals perpendicular on things that are stretched along one axis.
  n /= max(aRowX.xyz * aRowX.xyz + aRowY.xyz * aRowY.xyz + aRowZ.xyz * aRowZ.xyz, 1e-12);
  vNormal = vec3(dot(aRowX.xyz, n), dot(aRowY.xyz, n), dot(aRowZ.xyz, n));
  vNormal *= inversesqrt(max(dot(vNormal, vNormal), 1e-20));
  vColour = pow(aColour.rgb, vec3(2.2)) * aTint.rgb * (0.75 + 0.5 * aMaterial.z);
  vSurface = vec2(aMaterial.x, aMaterial.y + aTint.a);
  gl_Position = uView * vec4(vPosition, 1.0);
}
