#version 120
uniform sampler2D texture;
varying vec2 texCoordOut;
varying vec3 colorOut;

void main() {
    gl_FragColor = texture2D(texture, texCoordOut) * vec4(colorOut, 1.0);
}
