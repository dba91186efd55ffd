#version 120
uniform mat4 projMatrix;
uniform mat4 mvMatrix;
attribute vec4 vertex;
attribute vec2 texCoord;
attribute vec3 color;
varying vec2 texCoordOut;
varying vec3 colorOut;

void main() {
    gl_Position = projMatrix * mvMatrix * vertex;
    texCoordOut = texCoord;
    colorOut = color;
}
