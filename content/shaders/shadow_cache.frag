#version 300 es
// Fills the sun's or the sky's shadow map with the cached scenery. The sun's only uses the depth, the sky's
// also the height.
precision highp float;
uniform highp sampler2D uKept;  // the cache, which wraps around at its edges
uniform vec4 uArea;             // corner and size of the map within the cache
uniform vec2 uToDepth;          // factor and offset for a cached depth
uniform vec2 uToHeight;
in vec2 vUv;
out vec4 oHeight;

void main() {
  float kept = texture(uKept, fract(uArea.xy + vUv * uArea.zw)).r;
  gl_FragDepth = clamp(kept * uToDepth.x + uToDepth.y, 0.0, 1.0);
  oHeight = vec4(clamp(kept * uToHeight.x + uToHeight.y, 0.0, 1.0));
}
