#version 120
uniform mat4 projMatrix;
attribute vec4 vertex;
attribute vec2 texCoord;
varying vec2 texCoordOut;

void main() {
    gl_Position = projMatrix * vertex;
    texCoordOut = texCoord;
}
