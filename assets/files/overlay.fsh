// Tints a sprite with its colour: dark parts are multiplied, light ones screened, so shading and gloss stay.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;

void main() {
    vec4 texel = texture2D(u_texture, v_texCoord);
    vec3 base = texel.rgb / max(texel.a, 0.001);
    vec3 tint = v_color.rgb / max(v_color.a, 0.001);
    vec3 mixed = mix(2.0 * base * tint, 1.0 - 2.0 * (1.0 - base) * (1.0 - tint), step(0.5, base));
    gl_FragColor = vec4(mixed, 1.0) * texel.a * v_color.a;
}
