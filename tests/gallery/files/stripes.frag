uniform sampler2D u_texture;
uniform float u_period;
varying vec2 v_texCoord;

void main() {
    gl_FragColor = texture2D(u_texture, v_texCoord) * step(fract(gl_FragCoord.y / u_period), 0.6);
}
