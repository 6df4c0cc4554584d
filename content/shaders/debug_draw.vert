#version 300 es
// Debug shapes, one instance each. LINE: a strip of four vertices. SOLID, WIRE: a box of 36 vertices.
precision highp float;
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec3 aExtent;
layout(location = 2) in vec4 aColour;
uniform mat4 uView;
uniform vec2 uPixels;
out vec2 vOnFace;  // -1 to 1
flat out vec4 vColour;

const int kQuadCorners[6] = int[](0, 1, 2, 2, 1, 3);
const float kLinePixels = 2.0;

vec2 Corner(int index) { return vec2(index & 1, index >> 1) * 2.0 - 1.0; }

void main() {
  vColour = aColour;
#ifdef LINE
  vOnFace = Corner(gl_VertexID);
  vec4 from = uView * vec4(aPlace, 1.0), to = uView * vec4(aPlace + aExtent, 1.0);
  vec2 along = (to.xy * from.w - from.xy * to.w) * uPixels;
  vec2 aside = vec2(-along.y, along.x) / max(length(along), 1e-6);
  gl_Position = vOnFace.x < 0.0 ? from : to;
  gl_Position.xy += aside * vOnFace.y * kLinePixels / uPixels * gl_Position.w;
#else
  int face = gl_VertexID / 6;
  vOnFace = Corner(kQuadCorners[gl_VertexID % 6]);
  vec3 point = vec3(vOnFace, face < 3 ? 1.0 : -1.0);
  point = face % 3 == 0 ? point : face % 3 == 1 ? point.zxy : point.yzx;
  gl_Position = uView * vec4(aPlace + point * aExtent * 0.5, 1.0);
#endif
}
