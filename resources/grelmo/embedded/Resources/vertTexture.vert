#version 120
uniform mat4 projMatrix;
uniform mat4 mvMatrix;
attribute vec4 vertex;
attribute vec2 texCoord;
varying vec2 texCoordOut;

void main() {
    gl_Position = projMatrix * mvMatrix * vertex;
    texCoordOut = texCoord;
}
