// The mask that tools paint. Alpha: worked; green: direction of a mower's stripe.
uniform highp sampler2D uMask;
uniform highp vec4 uMaskU, uMaskV;  // from the world to the mask
uniform highp vec2 uWorked;         // factor and offset: turns alpha round, or declares all work done

vec2 MaskPlace(vec3 p) { return vec2(dot(uMaskU, vec4(p, 1.0)), dot(uMaskV, vec4(p, 1.0))); }

// x: how far the work is done here, y: the stripe.
vec2 Mask(vec3 p) {
  vec4 texel = textureLod(uMask, MaskPlace(p), 0.0);
  return vec2(texel.a * uWorked.x + uWorked.y, texel.g);
}
