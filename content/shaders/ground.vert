#version 300 es
// Flat pieces of ground, one instance each.
precision highp float;
layout(location = 0) in vec4 aMiddle;  // w: patches of colour per unit
layout(location = 1) in vec4 aAxes;    // vectors (x, z) from the middle to the right and the far edge
layout(location = 2) in vec3 aColour;  // linear
layout(location = 3) in vec3 aPatches;
uniform mat4 uView;
out vec3 vPosition;
flat out vec4 vColour;  // w: patches of colour per unit
flat out vec3 vPatches;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  vec2 at = aMiddle.xz + aAxes.xy * corner.x + aAxes.zw * corner.y;
  vPosition = vec3(at.x, aMiddle.y, at.y);
  vColour = vec4(aColour, aMiddle.w);
  vPatches = aPatches;
  gl_Position = uView * vec4(vPosition, 1.0);
}
