#version 120
uniform sampler2D texture;
varying vec2 texCoordOut;

void main() {
    gl_FragColor = vec4(texture2D(texture, texCoordOut).rgb, 1.0);
}
