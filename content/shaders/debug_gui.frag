#version 300 es
precision highp float;

uniform sampler2D uAtlas;
in vec2 vUv;
in vec4 vColour;
out vec4 colour;

void main() { colour = vec4(vColour.rgb, vColour.a * texture(uAtlas, vUv).r); }
