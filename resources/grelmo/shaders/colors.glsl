// Families that fill the picture with colours.

// Waves from three sides, added up.
vec2 Plasma(vec2 p, float t, float frequency, float cycles, float valleys) {
    float sum = sin(frequency * p.x + t) + sin(frequency * dot(p, Heading(0.2 + 0.02 * t)) - 0.8 * t) +
                sin(1.5 * frequency * length(p - 0.8 * Roaming(frequency, 0.5 * t)));
    return vec2(1.0 - valleys * Swing(0.5 * sum), cycles * sum / 6.0 + 0.06 * t);
}

// Drops that melt into each other.
vec2 Blobs(vec2 p, float t, float count, float radius, float ground) {
    float sum = 0.0;
    float hue = 0.0;
    for (float i = 0.0; i < 7.0; i++) {
        vec2 away = p - 0.7 * Roaming(i + count, 0.9 * t);
        float pull = step(i + 0.5, count) * radius * radius * (0.4 + 0.75 * Band(i / 6.0)) / (dot(away, away) + 0.01);
        sum += pull * pull;
        hue += pull * pull * i / count;
    }
    return vec2(mix(ground, 1.0, smoothstep(0.1, 0.9, sum)), hue / sum + 0.05 * t);
}

// Colours around the centre (`turns`), away from it (`rings`), or both; in so many steps, or smooth with 0.
vec2 Wheel(vec2 p, float t, float turns, float rings, float steps) {
    float hue = turns * Angle(p) + rings * length(p) - 0.3 * t;
    return vec2(1.0, steps > 0.0 ? floor(hue * steps) / steps : hue);
}

// Tiles, each in one colour; with `order` 1 the colours run across them.
vec2 Tiles(vec2 p, float t, float columns, float rows, float order) {
    vec2 q = (p + 1.0) * 0.5 * vec2(columns, rows);
    vec2 cell = floor(q);
    float hue = mix(CellDice(cell), 0.6 * cell.x / columns + 0.4 * cell.y / rows, order);
    return vec2(0.65 + 0.35 * Swing(0.4 * t + 3.0 * hue), hue - 0.2 * t);
}

// Bands of colour, kneaded.
vec2 Silk(vec2 p, float t, float frequency, float folding, float sheen) {
    for (float i = 1.0; i < 4.0; i++) {
        p += folding / i * sin(frequency * i * p.yx + vec2(0.6, 0.45) * t * i + i);
    }
    return vec2(1.0 - sheen * Swing(0.8 * (p.x - p.y)), 0.35 * (p.x + p.y) + 0.05 * t);
}

// Searchlights on the lower edge.
vec2 Searchlights(vec2 p, float t, float count, float width, float apart) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 5.0; i++) {
        float place = (2.0 * i + 1.0) / count - 1.0;
        vec2 q = Turned(p - vec2(apart * place, -1.15), 0.07 * sin(1.3 * t + 2.0 * i) + 0.12 * place * (1.0 - apart));
        float light = Glow(q.x, width * (0.15 + max(q.y, 0.0))) * (0.4 + 0.75 * Band(i / 4.0));
        field = Brighter(field, vec2(light * step(i + 0.5, count), i / count + 0.04 * t));
    }
    return field;
}
