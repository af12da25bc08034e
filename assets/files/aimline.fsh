// The band of the long aim line. Colours arrive premultiplied, so a lower alpha makes it shine on what lies below.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;

void main() {
    vec4 color = v_color * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(color.rgb, color.a * 0.6);
}
