// A figure that lights up. values: flash (the whole figure), rim (an outline two texels wide), and the flash colour.
vec4 effect() {
    vec4 own = texel(), tinted = tint(), c = own * tinted;
    vec3 light = vec3(values[2], values[3], values[4]);
    c.rgb = mix(c.rgb, light * tinted.rgb, values[0]);
    float beside = texel_beside(vec2(2.0, 0.0)).a + texel_beside(vec2(-2.0, 0.0)).a + texel_beside(vec2(0.0, 2.0)).a + texel_beside(vec2(0.0, -2.0)).a;
    float edge = min(1.0, beside) * (1.0 - own.a) * values[1];
    return mix(c, vec4(light, tinted.a), edge);
}
