#version 120
uniform mat4 projMatrix;
uniform mat4 mvMatrix;
attribute vec4 vertex;

void main() {
    gl_Position = projMatrix * mvMatrix * vertex;
}
