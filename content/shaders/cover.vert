#version 300 es
// Writes only the depth of the parts of the interface that hide everything behind them.
precision highp float;
layout(location = 0) in vec4 aCorners;  // lower left and upper right, in clip space
layout(location = 1) in float aDepth;   // in clip space, just behind the part itself
uniform float uBeforeAll;               // 1: at the near plane, in front of everything; 0: at aDepth
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(mix(aCorners.xy, aCorners.zw, corner), mix(aDepth, -1.0, uBeforeAll), 1.0);
}
