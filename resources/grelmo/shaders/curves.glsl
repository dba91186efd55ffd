// Families of glowing lines.

// Waves that cross the picture, `spread` apart.
vec2 Waves(vec2 p, float t, float count, float frequency, float spread) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 5.0; i++) {
        float height = (0.1 + 0.7 * Band(i / 4.0)) * (1.0 - 0.75 * spread);
        float own = frequency * (1.0 + 0.3 * i);
        float phase = own * p.x + (2.0 - 0.45 * i) * t + 2.1 * i;
        float away = p.y - height * sin(phase) - spread * (2.0 * i + 1.0 - count) / count;
        float light = Glow(away / length(vec2(1.0, height * own * cos(phase))), 0.07);
        field = Brighter(field, vec2(light * step(i + 0.5, count), i / count + 0.08 * p.x));
    }
    return field;
}

// A pen that swings in two rhythms.
vec2 Pendulum(vec2 p, float t, float across, float up, float trail) {
    vec2 rhythm = vec2(across, up);
    vec2 phase = vec2(0.3 * t, 0.0);
    float now = 3.0 * t / max(across, up);
    vec2 last = 0.8 * sin(rhythm * now + phase);
    vec2 field = vec2(0.0);
    for (float i = 1.0; i < 25.0; i++) {
        vec2 point = 0.8 * sin(rhythm * (now - trail * i / 24.0) + phase);
        field = Brighter(field, vec2(Glow(ToSegment(p, last, point), 0.07) * (1.0 - i * i / 700.0), i / 30.0 - 0.1 * t));
        last = point;
    }
    return field;
}

// Closed lines around the centre that swing in petals.
vec2 Petals(vec2 p, float t, float count, float petals, float depth) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 3.0; i++) {
        float phase = 6.2831853 * (petals * Angle(p) + i / count) + (1.6 - 1.3 * i) * t;
        float swing = depth * (0.25 + Band(i / 2.0)) * (0.8 + 0.2 * sin(1.7 * t));
        float away = length(p) - (0.9 - depth) - swing * sin(phase);
        float light = Glow(away / length(vec2(1.0, swing * petals * cos(phase) / (length(p) + 0.1))), 0.06);
        field = Brighter(field, vec2(light * step(i + 0.5, count), i / count + 0.3 * length(p) + 0.05 * t));
    }
    return field;
}

// Hoops that dance around each other.
vec2 Hoops(vec2 p, float t, float count, float radius, float corners) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 5.0; i++) {
        vec2 centre = (0.9 - radius) * (0.7 + 0.3 * sin(1.1 * t)) * Heading(i / count + 0.12 * t);
        float away = Radius(Turned(p - centre, 0.1 * t + i / count), corners) - radius * (0.5 + 0.6 * Band(i / 4.0));
        field = Brighter(field, vec2(Glow(away, 0.06) * step(i + 0.5, count), i / count));
    }
    return field;
}

// Strands that wind around each other and are thicker in front.
vec2 Braid(vec2 p, float t, float count, float frequency, float taper) {
    vec2 field = vec2(0.0);
    float height = (0.15 + 0.65 * Band(0.5)) * mix(1.0, cos(1.4 * p.x), taper);
    for (float i = 0.0; i < 4.0; i++) {
        vec2 around = Heading(frequency * p.x - 0.35 * t + i / count);
        float away = (p.y - height * around.y) / length(vec2(1.0, 6.28 * frequency * height * around.x));
        float light = Glow(away, 0.075 + 0.03 * around.x) * (0.7 + 0.3 * around.x);
        field = Brighter(field, vec2(light * step(i + 0.5, count), i / count + 0.03 * t));
    }
    return field;
}

// The lines of equal height of a landscape that heaves, on a slope.
vec2 Contours(vec2 p, float t, float frequency, float lines, float slope) {
    vec2 phase = frequency * p + vec2(0.7, -0.5) * t;
    float height = lines * (sin(phase.x) * cos(phase.y) + slope * p.y) + 0.3 * t;
    vec2 rise = lines * vec2(frequency * cos(phase.x) * cos(phase.y), slope - frequency * sin(phase.x) * sin(phase.y));
    return vec2(Glow(0.5 * Zigzag(height) / (length(rise) + 0.3), 0.05), 0.23 * floor(height));
}
