// Families of hard shapes. Each gives the field (see inks.glsl) of a place p at a time t in seconds.

// Outlines that grow out of the centre.
vec2 Rings(vec2 p, float t, float count, float corners, float share) {
    float x = Radius(p, corners) * count - 0.7 * t;
    return vec2(Pulse(x, share, count), 0.5 * floor(x) + 0.04 * t);
}

// Spokes that turn; with a twist they are a spiral.
vec2 Rays(vec2 p, float t, float count, float twist, float share) {
    float x = Angle(p) * count + twist * length(p) + 0.6 * t;
    float density = length(vec2(count / (6.28 * length(p) + 0.01), twist));
    return vec2(Pulse(x, share, density), 0.8 * length(p) - 0.15 * t);
}

// Bars that run to the right; `teeth` folds them into arrows.
vec2 Stripes(vec2 p, float t, float count, float share, float teeth) {
    float bend = teeth > 0.0 ? (1.0 - Zigzag(0.5 * teeth * p.y)) / teeth : 0.0;
    float x = (p.x + bend) * count - 0.8 * t;
    return vec2(Pulse(x, share, count), 0.5 * floor(x) + 0.1 * p.y);
}

// A chequerboard whose rows slide against each other, or with `slide` 0 whose fields turn over in a wave.
vec2 Checks(vec2 p, float t, float columns, float rows, float slide) {
    float row = floor(p.y * rows);
    float x = p.x * columns + slide * t * (2.0 * mod(row, 2.0) - 1.0);
    float odd = mod(floor(x) + row, 2.0);
    float width = slide > 0.0 ? odd : smoothstep(0.15, 0.85, Swing(0.5 * odd + 0.4 * t - 0.07 * floor(x)));
    return vec2(Inside((Zigzag(x) - 1.2 * width + 0.1) * 0.5 / columns) * step(0.01, width), 0.5 * row + 0.05 * t);
}

// A grid of dots that swell in a wave: from the centre (`wave` 0), from the left (1), or each by itself (2).
vec2 Dots(vec2 p, float t, float count, float corners, float wave) {
    vec2 cell = floor(p * count + 0.5);
    float delay = wave < 0.5 ? 0.7 * length(cell) / count : wave < 1.5 ? 0.4 * cell.x / count : CellDice(cell);
    float radius = 0.55 * Swing(0.45 * t - delay) - 0.03;
    return vec2(Inside((Radius(p * count - cell, corners) - radius) / count), delay);
}

// Balls that circle the centre, each with a tail.
vec2 Orbit(vec2 p, float t, float count, float width, float tail) {
    float way = 0.62 + 0.12 * sin(1.3 * t);
    float behind = fract(0.35 * t * count - Angle(p) * count);
    float nearest = min(behind, 1.0 - behind) * 6.28 * length(p) / count;
    float ball = Inside(length(vec2(length(p) - way, nearest)) - width);
    float fading = max(1.0 - behind / tail, 0.0);
    return vec2(max(ball, fading * Inside(abs(length(p) - way) - width * fading)), Angle(p));
}

// A turning star that breathes, filled or as one outline within the other.
vec2 Star(vec2 p, float t, float points, float sharpness, float outlines) {
    vec2 q = Sliced(Turned(p, 0.08 * t), points);
    float radius = (q.y + sharpness * q.x) / (1.0 + 0.3 * sharpness);
    float light = outlines > 0.0 ? Pulse(radius * outlines - 0.6 * t, 0.5, outlines)
                                 : Inside(radius - 0.58 - 0.22 * sin(2.2 * t));
    return vec2(light, radius - 0.2 * t);
}

// Cells that flash up by chance and fade.
vec2 Blocks(vec2 p, float t, float columns, float rows, float share) {
    vec2 cell = floor((p + 1.0) * 0.5 * vec2(columns, rows));
    float beat = 1.3 * t + 7.0 * CellDice(cell);
    float chance = CellDice(cell + 31.0 * floor(beat));
    return vec2(step(chance, share) * min(1.7 - 1.7 * fract(beat), 1.0), chance / share);
}

// Lights that run along lanes and pull a tail.
vec2 Chase(vec2 p, float t, float lanes, float tail, float disorder) {
    float lane = floor((p.y + 1.0) * 0.5 * lanes);
    float way = 0.5 * t * (1.0 + disorder * (Dice(lane) - 0.5)) + mix(lane / lanes, Dice(lane + 9.0), disorder);
    float light = max(1.0 - fract(way - 0.4 * p.x) / tail, 0.0);
    return vec2(min(1.3 * light, 1.0), lane / lanes);
}

// Rings around roaming points, which cancel each other.
vec2 Moire(vec2 p, float t, float sources, float count, float corners) {
    float light = 0.0;
    for (float i = 0.0; i < 4.0; i++) {
        float ring = Pulse(count * Radius(p - 0.7 * Roaming(i + sources, 0.7 * t), corners), 0.5, count);
        light = i < sources ? abs(light - ring) : light;
    }
    return vec2(light, 0.4 * (p.x + p.y) + 0.1 * t);
}

// Pieces of rings that turn against each other.
vec2 Arcs(vec2 p, float t, float rings, float pieces, float corners) {
    float x = Radius(p, corners) * rings;
    float ring = floor(x);
    float around = pieces * (Angle(p) + (0.3 - 0.03 * ring) * t * (mod(ring, 2.0) - 0.5)) + 0.3 * ring;
    return vec2(Pulse(x, 0.8, rings) * Pulse(around, 0.6, pieces / (6.28 * length(p) + 0.01)), 0.5 * ring);
}
