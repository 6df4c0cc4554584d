// The mask that tools paint. Alpha: worked; green: direction of a mower's stripe.
uniform highp sampler2D uMask;
uniform highp vec4 uMaskU, uMaskV;  // from the world to the mask
uniform highp vec2 uMaskScale;
uniform highp vec2 uWorked;         // factor and offset: turns alpha round, or declares all work done

// Only a scaled texture repeats: beyond any other its edge goes on.
vec2 PlaceIn(vec4 u, vec4 v, vec2 scale, vec3 p) {
  vec2 place = vec2(dot(u, vec4(p, 1.0)), dot(v, vec4(p, 1.0)));
  return scale == vec2(1.0) ? place : fract(place * scale);
}

vec2 MaskPlace(vec3 p) { return PlaceIn(uMaskU, uMaskV, uMaskScale, p); }

// x: how far the work is done here, y: the stripe.
vec2 Mask(vec3 p) {
  vec4 texel = textureLod(uMask, MaskPlace(p), 0.0);
  return vec2(texel.a * uWorked.x + uWorked.y, texel.g);
}
