#version 300 es
// Every shape, glyph and picture of the interface is an instance of one quad. y points up.
precision highp float;
layout(location = 0) in vec4 aBox;      // centre on the canvas; half size in its own space
layout(location = 1) in vec4 aAxes;     // x and y axis of that space, on the canvas
layout(location = 2) in vec4 aEdge;     // corner radius, blur, width of a ring or 0, visible share of a circle
layout(location = 3) in vec4 aPicture;  // upper left and lower right in the atlas or the picture
layout(location = 4) in vec4 aKind;     // see interface.frag; w: height over which the clip fades
layout(location = 5) in vec4 aClip;     // lower left and upper right, on the canvas
layout(location = 6) in vec4 aTop;      // colours, blended from top to bottom
layout(location = 7) in vec4 aBottom;
layout(location = 8) in vec2 aPlace;    // number of the canvas; depth, from 1 at the back to -1
uniform vec4 uCanvases[48 * 3];  // for each canvas: origin, x axis and y axis in clip space
uniform vec2 uScreen;
uniform float uInOrder;  // 1: depth follows the drawing order, not the canvas's position in the world
out vec2 vAt, vUv;
out vec4 vInClip;          // distances to the clip's edges
flat out vec4 vSize;       // half size; size of a pixel in the shape's units and in the canvas's
flat out vec4 vEdge, vTop, vBottom, vKind;

float Pixels(vec4 at, vec4 axis) { return length((axis.xy - at.xy / at.w * axis.w) / at.w * uScreen * 0.5); }

// Moves the edges of an upright canvas's clip to the borders between pixels. If an edge were within a pixel,
// a frame around a picture would only partly cover that pixel, and a thin line of the picture would remain.
vec4 WholePixels(vec4 clip, vec4 origin, vec4 x, vec4 y) {
  if (vec4(x.yw, y.xw) != vec4(0.0)) return clip;
  vec4 scale = vec2(x.x, y.y).xyxy / origin.w, middle = origin.xyxy / origin.w + 1.0, screen = uScreen.xyxy * 0.5;
  return (round((middle + scale * clip) * screen) / screen - middle) / scale;
}

void main() {
  int canvas = int(aPlace.x) * 3;
  vec4 origin = uCanvases[canvas], x = uCanvases[canvas + 1], y = uCanvases[canvas + 2];
  vec4 centre = origin + x * aBox.x + y * aBox.y;
  vec2 pixel = 1.0 / max(vec2(Pixels(centre, x * aAxes.x + y * aAxes.y), Pixels(centre, x * aAxes.z + y * aAxes.w)), 1e-4);

  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  bool textured = aKind.x >= 4.0;
  vAt = corner * (aBox.zw + (textured ? vec2(0.0) : aEdge.y + pixel * 1.5));  // room for blur and soft edge
  vUv = mix(aPicture.xy, aPicture.zw, corner * vec2(0.5, -0.5) + 0.5);
  vec2 at = aBox.xy + aAxes.xy * vAt.x + aAxes.zw * vAt.y;
  vec4 clip = WholePixels(aClip, origin, x, y);
  vInClip = vec4(at - clip.xy, clip.zw - at);
  vSize = vec4(aBox.zw, sqrt(pixel.x * pixel.y), 1.0 / max(Pixels(centre, x), 1e-4));
  vEdge = aEdge;
  vTop = aTop;
  vBottom = aBottom;
  vKind = aKind;
  gl_Position = origin + x * at.x + y * at.y;
  gl_Position.z = mix(gl_Position.z, aPlace.y * gl_Position.w, uInOrder);
}
