// An ink turns a field into a colour. A field is how light a place is (x, 0 to 1) and where it lies in a circle of
// colours (y, which repeats with every whole number).

vec3 White(vec2 field) {
    return vec3(field.x);
}

vec3 First(vec2 field) {
    return color1 * field.x;
}

// For fields that are light all over.
vec3 FirstShaded(vec2 field) {
    return color1 * field.x * (0.08 + 0.92 * Swing(field.y));
}

vec3 Both(vec2 field) {
    return field.x * mix(color2, color1, smoothstep(0.25, 0.75, Swing(field.y)));
}

vec3 SecondOnFirst(vec2 field) {
    return mix(color1, color2, field.x);
}

vec3 FirstOnSecond(vec2 field) {
    return mix(color2, color1, field.x);
}

vec3 RainbowOnFirst(vec2 field) {
    return Rainbow(field) + color1 * (1.0 - field.x);
}

vec3 TintedRainbow(vec2 field) {
    return Rainbow(field) * color1;
}

vec3 Rainbow(vec2 field) {
    vec3 hue = vec3(Zigzag(field.y), Zigzag(field.y - 0.3333), Zigzag(field.y - 0.6667));
    return field.x * smoothstep(0.25, 0.75, hue);
}

// Three colours around the circle.
vec3 Circle(vec2 field, vec3 a, vec3 b, vec3 c) {
    vec3 share = smoothstep(0.42, 0.91, vec3(Zigzag(field.y), Zigzag(field.y - 0.3333), Zigzag(field.y - 0.6667)));
    return field.x * (a * share.x + b * share.y + c * share.z);
}

// Three colours from dim to bright.
vec3 Heat(vec2 field, vec3 dim, vec3 warm, vec3 hot) {
    float heat = 3.0 * field.x * (0.8 + 0.2 * Swing(field.y));
    return mix(mix(dim * min(heat, 1.0), warm, clamp(heat - 1.0, 0.0, 1.0)), hot, clamp(heat - 2.0, 0.0, 1.0));
}

vec3 Neon(vec2 field) {
    return Circle(field, vec3(1.0, 0.0, 0.7), vec3(0.0, 0.9, 1.0), vec3(0.4, 0.0, 1.0));
}

vec3 Sunset(vec2 field) {
    return Circle(field, vec3(1.0, 0.1, 0.0), vec3(1.0, 0.7, 0.0), vec3(0.8, 0.0, 0.6));
}

vec3 Ocean(vec2 field) {
    return Circle(field, vec3(0.0, 0.15, 1.0), vec3(0.0, 1.0, 0.9), vec3(0.0, 0.55, 1.0));
}

vec3 Jungle(vec2 field) {
    return Circle(field, vec3(0.0, 1.0, 0.1), vec3(0.9, 1.0, 0.0), vec3(0.0, 0.7, 0.6));
}

vec3 Candy(vec2 field) {
    return Circle(field, vec3(1.0, 0.2, 0.5), vec3(1.0, 0.9, 0.3), vec3(0.2, 0.8, 1.0));
}

vec3 Polar(vec2 field) {
    return Circle(field, vec3(0.0, 1.0, 0.4), vec3(0.0, 0.5, 1.0), vec3(0.8, 0.1, 1.0));
}

vec3 Police(vec2 field) {
    return Circle(field, vec3(1.0, 0.0, 0.05), vec3(0.0, 0.1, 1.0), vec3(0.9, 0.8, 1.0));
}

vec3 Carnival(vec2 field) {
    return Circle(field, vec3(1.0, 0.35, 0.0), vec3(0.0, 0.9, 0.7), vec3(0.6, 0.0, 1.0));
}

vec3 Reggae(vec2 field) {
    return Circle(field, vec3(1.0, 0.0, 0.0), vec3(1.0, 0.85, 0.0), vec3(0.0, 0.9, 0.0));
}

vec3 Ember(vec2 field) {
    return Heat(field, vec3(0.85, 0.05, 0.0), vec3(1.0, 0.55, 0.0), vec3(1.0, 0.95, 0.5));
}

vec3 Ice(vec2 field) {
    return Heat(field, vec3(0.0, 0.1, 0.8), vec3(0.0, 0.65, 1.0), vec3(0.8, 1.0, 1.0));
}

vec3 Poison(vec2 field) {
    return Heat(field, vec3(0.0, 0.4, 0.1), vec3(0.1, 0.95, 0.0), vec3(0.85, 1.0, 0.3));
}

vec3 Violet(vec2 field) {
    return Heat(field, vec3(0.25, 0.0, 0.7), vec3(0.85, 0.0, 0.9), vec3(1.0, 0.65, 0.9));
}

vec3 Gold(vec2 field) {
    return Heat(field, vec3(0.45, 0.15, 0.0), vec3(0.95, 0.55, 0.0), vec3(1.0, 0.9, 0.35));
}
