#version 300 es
// The world, drawn with fewer pixels than the screen has.
precision highp float;
uniform sampler2D uWorld;
in vec2 vUv;
out vec4 oColour;

void main() { oColour = texture(uWorld, vUv); }
