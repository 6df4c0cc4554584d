#version 300 es
// Begins one of the light's maps with what is kept of the scenery. The sun's takes the depth, the sky's the height too.
precision highp float;
uniform highp sampler2D uKept;  // it repeats
uniform vec4 uArea;             // of the map in it: corner and size
uniform vec2 uToDepth;          // factor and offset of a kept depth
uniform vec2 uToHeight;
in vec2 vUv;
out vec4 oHeight;

void main() {
  float kept = texture(uKept, fract(uArea.xy + vUv * uArea.zw)).r;
  gl_FragDepth = clamp(kept * uToDepth.x + uToDepth.y, 0.0, 1.0);
  oHeight = vec4(clamp(kept * uToHeight.x + uToHeight.y, 0.0, 1.0));
}
