// Turns colours about the grey axis. values: the angle in radians.
vec4 effect() {
    vec4 c = texel() * tint();
    vec3 k = vec3(0.57735);
    float turn = cos(values[0]);
    return vec4(c.rgb * turn + cross(k, c.rgb) * sin(values[0]) + k * dot(k, c.rgb) * (1.0 - turn), c.a);
}
