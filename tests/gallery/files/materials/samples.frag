// Each material beside this file picks one effect by its "defines".
uniform sampler2D u_texture;
uniform sampler2D u_own;
uniform sampler2D u_pattern;
uniform vec2 u_texRectOffset;
uniform vec2 u_texRectSize;
uniform float u_grey;
uniform vec2 u_cell;
uniform vec3 u_light;
uniform vec4 u_tint;
uniform mat4 u_mixer;
uniform vec2 u_window;
uniform float u_time;
varying vec2 v_texCoord;

void main() {
    vec4 color = texture2D(u_texture, v_texCoord);
#if defined NUMBER
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.6, 0.1))), u_grey);
#elif defined PAIR
    vec2 lit = step(0.3, fract(gl_FragCoord.xy / u_cell));
    color *= lit.x * lit.y;
#elif defined TRIPLE
    color.rgb += u_light * color.a;
#elif defined QUADRUPLE
    color *= u_tint;
#elif defined MATRIX
    color = u_mixer * color;
#elif defined BOUND
    color.rgb = vec3(gl_FragCoord.xy / u_window, 1.0) * color.a;
#elif defined TIMED
    color.b += (0.5 + 0.5 * sin(gl_FragCoord.x * 0.2 - u_time * 6.0)) * color.a;
#elif defined FRAME
    vec2 place = (v_texCoord - u_texRectOffset) / u_texRectSize;
    color = texture2D(u_own, u_texRectOffset + fract(place * 2.0) * u_texRectSize);
#elif defined SAMPLER
    color = texture2D(u_pattern, gl_FragCoord.xy / 20.0) * color.a;
#endif
    gl_FragColor = color;
}
