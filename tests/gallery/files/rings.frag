uniform float u_time; // Stands still for particles.
uniform float u_clock;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    float radius = 2.0 * length(v_texCoord - 0.5);
    gl_FragColor = v_color * step(radius, 1.0) * step(fract(2.0 * radius - u_time - u_clock), 0.5);
}
