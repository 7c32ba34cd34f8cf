// A chequered ball that spins in place. values: seconds.
vec4 effect() {
    vec2 p = place * 2.0 - 1.0;
    float square = dot(p, p);
    if (square > 1.0) return vec4(0.0);
    vec3 n = vec3(p, sqrt(1.0 - square));
    float across = atan(n.x, n.z) + 2.2 * values[0], down = asin(clamp(n.y, -1.0, 1.0));
    float checker = mod(floor(across / 3.14159 * 8.0) + floor(down / 1.5708 * 8.0), 2.0);
    float light = 0.45 + 0.55 * clamp(dot(n, normalize(vec3(-0.4, 0.6, 0.7))), 0.15, 1.0);
    vec3 color = (checker < 0.5 ? vec3(1.0, 0.14, 0.14) : vec3(1.0)) * light;
    return vec4(color, 1.0 - smoothstep(0.85, 1.0, square)) * tint();
}
