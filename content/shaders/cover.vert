#version 300 es
// Lays the parts of the interface that hide all behind them into the depth alone.
precision highp float;
layout(location = 0) in vec4 aCorners;  // lower left and upper right, in clip space
layout(location = 1) in float aDepth;   // its place among the quads
uniform float uBeforeAll;               // 1: before the world too
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(mix(aCorners.xy, aCorners.zw, corner), mix(aDepth, -1.0, uBeforeAll), 1.0);
}
