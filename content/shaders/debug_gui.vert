#version 300 es
precision highp float;

layout(location = 0) in vec2 aPosition;  // pixels from the top left
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColour;
uniform vec2 uPixels;
out vec2 vUv;
out vec4 vColour;

void main() {
  vUv = aUv;
  vColour = aColour;
  gl_Position = vec4((aPosition / uPixels * 2.0 - 1.0) * vec2(1.0, -1.0), 0.0, 1.0);
}
