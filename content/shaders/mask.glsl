// The mask that tools paint. Alpha: how far the work is done; green: direction of a mower's stripe.
uniform highp sampler2D uMask;
uniform highp vec4 uMaskU, uMaskV;  // from the world to the mask
uniform highp vec2 uMaskScale;
uniform highp vec3 uWave;           // at the end of a day, all in this circle is drawn as done: x, z, radius
uniform highp vec2 uWorked;         // factor and offset for alpha: can invert it, or show all work as done

// A texture with a scale repeats. One without a scale doesn't: beyond its edge, the edge's texels continue.
vec2 PlaceIn(vec4 u, vec4 v, vec2 scale, vec3 p) {
  vec2 place = vec2(dot(u, vec4(p, 1.0)), dot(v, vec4(p, 1.0)));
  return scale == vec2(1.0) ? place : fract(place * scale);
}

vec2 MaskPlace(vec3 p) { return PlaceIn(uMaskU, uMaskV, uMaskScale, p); }

// x: how much of the work here is done, y: the stripe, from 0 (dark) to 1 (light).
vec2 Mask(vec3 p) {
  vec4 texel = textureLod(uMask, MaskPlace(p), 0.0);
  float done = clamp((uWave.z - distance(p.xz, uWave.xy)) * 1.5, 0.0, 1.0);
  // The stripes are regular where nothing has been painted, and when the whole lawn is drawn as mown.
  float stripe = uWorked.x == 0.0 || texel.a < 0.2 ? smoothstep(-0.12, 0.12, sin(p.z * 3.1416)) : texel.g;
  return vec2(max(texel.a * uWorked.x + uWorked.y, done), stripe);
}
