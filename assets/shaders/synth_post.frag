// An old screen over everything beneath: scan lines, bright parts that glow, darker corners. Nothing is bent, so the pointer still fits.
vec4 effect() {
    vec2 size = vec2(textureSize(picture, 0)), pixel = 1.0 / size;
    float grain = max(1.0, floor(size.y / 860.0 + 0.5));      // of fine screens
    vec3 c = texture(picture, uv).rgb;
    vec2 off = pixel * grain * 2.5;
    vec3 around = texture(picture, uv + vec2(off.x, off.y)).rgb + texture(picture, uv + vec2(-off.x, off.y)).rgb
                + texture(picture, uv + vec2(off.x, -off.y)).rgb + texture(picture, uv - off).rgb;
    c = 1.0 - (1.0 - c) * (1.0 - max(around * 0.25 - 0.25, 0.0) * 0.45);
    float line = mod(floor(uv.y * size.y / grain), 3.0);
    c *= line < 1.0 ? 0.8 : 1.04;
    vec2 p = uv * 2.0 - 1.0;
    float edge = dot(p * p, p * p);
    c *= 1.0 - 0.28 * smoothstep(0.5, 2.0, edge);
    c += vec3(0.020, 0.028, 0.032) * (1.0 - edge * 0.5) * (1.0 - uv.y);      // the glass catches some light
    return vec4(c, 1.0);
}
