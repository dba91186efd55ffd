#version 120
uniform float alpha;
uniform sampler2D texture;
varying vec2 texCoordOut;

void main() {
    gl_FragColor = vec4(texture2D(texture, texCoordOut).rgb * alpha, 1.0);
}
