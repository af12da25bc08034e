// Lets waves roll over a picture of the water's colours, whose top is the horizon.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#endif
uniform sampler2D u_texture;
uniform float u_time;
varying vec2 v_texCoord;

void main() {
    float nearness = v_texCoord.y + 0.14;
    float away = 13.0 / nearness;
    float across = (v_texCoord.x - 0.5) * 9.0 / nearness;

    float swell = sin(away + u_time * 1.1 + sin(across * 0.7 + u_time * 0.5) * 0.8);
    float chop = sin(away * 2.3 - u_time * 0.7 + sin(across * 1.3 - away) * 0.9);
    float patch = sin(across * 1.7 + floor((away * 2.3 - u_time * 0.7) / 6.283 + 0.25) * 2.4 + u_time * 0.4);
    float crest = smoothstep(0.72, 0.95, chop * patch) * step(0.0, chop);
    // Near the horizon the waves are finer than the pixels.
    float clarity = smoothstep(0.0, 0.2, v_texCoord.y);

    vec3 water = texture2D(u_texture, v_texCoord).rgb * (1.0 + 0.045 * swell * clarity);
    gl_FragColor = vec4(mix(water, 0.55 + water * 0.7, crest * clarity * 0.5), 1.0);
}
