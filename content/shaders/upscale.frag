#version 300 es
// Enlarges the world, drawn at a lower resolution, to the size of the screen.
precision highp float;
uniform sampler2D uWorld;
in vec2 vUv;
out vec4 oColour;

void main() { oColour = texture(uWorld, vUv); }
