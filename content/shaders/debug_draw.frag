#version 300 es
precision highp float;
in vec2 vOnFace;
flat in vec4 vColour;
out vec4 colour;

void main() {
#ifdef WIRE
  vec2 pixelsToEdge = (1.0 - abs(vOnFace)) / fwidth(vOnFace);
  if (min(pixelsToEdge.x, pixelsToEdge.y) > 1.0) discard;
#endif
  colour = vColour;
}
