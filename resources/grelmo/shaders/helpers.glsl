// What the families are made with. tools/make_shaders takes a function, with the comment above it, when a shader needs
// it; so there is an empty line between two functions and none within one. Angles are counted in whole turns.

// The shorter side runs from -1 to 1. Very long matrices stretch the picture, so that it still fills them.
vec2 Place() {
    vec2 reach = min(resolution / min(resolution.x, resolution.y), 2.5);
    return (2.0 * texCoordOut - 1.0) * reach;
}

// Half a pixel, but so little that a small matrix keeps its contrast.
float Softness() {
    return clamp(1.0 / min(resolution.x, resolution.y), 0.008, 0.06);
}

// 1 where the distance is negative, with a smooth edge.
float Inside(float away) {
    return 1.0 - smoothstep(-Softness(), Softness(), away);
}

// A line with a halo.
float Glow(float away, float width) {
    float x = away * away / (width * width);
    return min(1.25 / (1.0 + x + 0.05 * x * x), 1.0);
}

// From 1 down to 0 and back, once for each whole x.
float Swing(float x) {
    return 0.5 + 0.5 * cos(6.2831853 * x);
}

// The same in straight lines.
float Zigzag(float x) {
    return abs(2.0 * fract(x) - 1.0);
}

// 1 for that share of each whole x, of which there are `count` in a unit of the picture.
float Pulse(float x, float share, float count) {
    return Inside((Zigzag(x) - share) * 0.5 / count);
}

vec2 Heading(float angle) {
    return vec2(cos(6.2831853 * angle), sin(6.2831853 * angle));
}

float Angle(vec2 p) {
    return atan(p.y, p.x + 1e-6) / 6.2831853;
}

vec2 Turned(vec2 p, float angle) {
    vec2 h = Heading(angle);
    return vec2(h.x * p.x - h.y * p.y, h.y * p.x + h.x * p.y);
}

// Into one slice of a pie that points upwards, mirrored about its middle.
vec2 Sliced(vec2 p, float slices) {
    return length(p) * Heading(0.25 - (1.0 - Zigzag((Angle(p) - 0.25) * slices)) * 0.5 / slices);
}

// The distance from the centre, by which a polygon is a circle. Fewer than three corners are a true circle.
float Radius(vec2 p, float corners) {
    return corners < 3.0 ? length(p) : dot(Sliced(p, corners), Heading(0.25 - 0.5 / corners));
}

float ToSegment(vec2 p, vec2 from, vec2 to) {
    vec2 way = to - from;
    return length(p - from - way * clamp(dot(p - from, way) / max(dot(way, way), 1e-6), 0.0, 1.0));
}

// From 0 to 1, without any order between one whole x and the next.
float Dice(float x) {
    float y = fract(x * 0.618034 + 0.137);
    y *= 37.0 + 91.0 * y;
    return fract(y * (1.0 + 0.173 * y));
}

float CellDice(vec2 cell) {
    return Dice(cell.x + floor(997.0 * Dice(cell.y)));
}

// Smooth hills from 0 to 1, about one in each unit.
float Noise(vec2 p) {
    vec2 cell = floor(p);
    vec2 share = smoothstep(0.0, 1.0, p - cell);
    return mix(mix(CellDice(cell), CellDice(cell + vec2(1.0, 0.0)), share.x),
               mix(CellDice(cell + vec2(0.0, 1.0)), CellDice(cell + 1.0), share.x), share.y);
}

// Hills of three sizes that drift against each other.
float Billow(vec2 p, float t) {
    return 0.57 * Noise(p + vec2(0.3, 0.1) * t) + 0.29 * Noise(2.1 * p.yx + 17.0 - vec2(0.2, 0.4) * t) +
           0.14 * Noise(4.3 * p + 41.0 + vec2(-0.5, 0.3) * t);
}

// A point that roams about the picture; each number has its own way.
vec2 Roaming(float number, float t) {
    return sin(t * (0.6 + 0.8 * vec2(Dice(number), Dice(number + 50.0))) + number * vec2(2.4, 4.1));
}

// The brighter of two fields. Where they are alike, their colours run into each other, the short way round their circle.
vec2 Brighter(vec2 a, vec2 b) {
    vec2 weight = pow(vec2(a.x, b.x), vec2(3.0)) + 1e-6;
    float apart = b.y - a.y;
    return vec2(max(a.x, b.x), a.y + (apart - floor(apart + 0.499)) * weight.y / (weight.x + weight.y));
}

// How loud the low (0) to the middle (1) tones are. Shaders that don't listen hear a steady 0.8.
float Band(float x) {
#ifdef LISTENS
    return x < 0.5 ? mix(spectrum.y, spectrum.z, 2.0 * x) : mix(spectrum.z, spectrum.w, 2.0 * x - 1.0);
#else
    return 0.8;
#endif
}

// The level lights the whole picture, the bands each a part of its colours.
vec2 Heard(vec2 field) {
    return vec2(min(field.x * (0.3 + 0.5 * spectrum.x + 0.5 * Band(Zigzag(field.y))), 1.0), field.y);
}
