// Lets a film fade out at the top and at both sides.
float rise(float t) { return t * t * (3.0 - 2.0 * t); }
vec4 effect() {
    vec4 c = texel() * tint();
    c.a *= rise(clamp(place.y / 0.42, 0.0, 1.0)) * rise(clamp(min(place.x, 1.0 - place.x) / 0.1, 0.0, 1.0));
    return c;
}
