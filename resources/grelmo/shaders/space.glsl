// Families with depth.

// Chequered (`style` 0), in rings (1), in a spiral (2) or as a net (3).
vec2 Tunnel(vec2 p, float t, float corners, float around, float style) {
    float radius = Radius(p, corners) + 0.001;
    float depth = 1.4 / (radius + 0.25) + 1.2 * t;
    float across = around * Angle(p);
    float alongDensity = 1.4 / ((radius + 0.25) * (radius + 0.25));
    float acrossDensity = around / (6.28 * radius);
    float light = style < 0.5   ? abs(Pulse(depth, 0.5, alongDensity) - Pulse(across, 0.5, acrossDensity))
                  : style < 1.5 ? Pulse(depth, 0.5, alongDensity)
                  : style < 2.5 ? Pulse(depth + across, 0.5, alongDensity)
                                : max(Pulse(depth, 0.22, alongDensity), Pulse(across, 0.18, acrossDensity));
    return vec2(light * smoothstep(0.05, 0.55, radius), 0.3 * depth);
}

// A flight over a floor that is chequered (`style` 0), a net (1) or dotted (2); `ceiling` 1 adds its twin above.
vec2 Ground(vec2 p, float t, float ceiling, float style, float steering) {
    float below = ceiling > 0.5 ? abs(p.y) : 0.55 * (0.75 - p.y);
    float depth = 1.0 / (max(below, 0.0) + 0.2);
    vec2 q = Turned(vec2(0.9 * p.x, 1.3) * depth, steering * sin(0.6 * t)) + vec2(0.25, 1.1 * t);
    vec2 density = vec2(depth, 0.7 * depth * depth);
    float light = style < 0.5   ? abs(Pulse(q.x, 0.5, density.x) - Pulse(q.y, 0.5, density.y))
                  : style < 1.5 ? max(Pulse(q.x, 0.2, density.x), Pulse(q.y, 0.22, density.y))
                                : Inside((length(fract(q) - 0.5) - 0.33) / depth);
    return vec2(light * smoothstep(0.02, 0.45, below), 0.25 * q.y + 0.25 * sign(p.y) * ceiling);
}

// A turning ball: chequered (`style` 0), striped (1), with continents (2), or of mirrors (3).
vec2 Globe(vec2 p, float t, float style, float count, float tilt) {
    p /= 0.92;
    vec3 normal = vec3(p, sqrt(max(1.0 - dot(p, p), 0.0)));
    vec3 q = normal;
    q.yz = Turned(q.yz, tilt / 360.0);
    q.xz = Turned(q.xz, 0.14 * t);
    vec2 map = count * vec2(Angle(q.xz), asin(clamp(q.y, -1.0, 1.0)) / 6.2831853);
    float density = count / 6.0;
    float light = style < 0.5   ? abs(Pulse(map.x, 0.5, density) - Pulse(map.y, 0.5, density))
                  : style < 1.5 ? Pulse(map.x + map.y, 0.55, density)
                  : style < 2.5 ? smoothstep(0.4, 0.55, 0.5 * (Noise(count * 0.4 * q.xy + 5.0) + Noise(count * 0.4 * q.zy + 9.0)))
                                : pow(Swing(CellDice(floor(mod(2.0 * map, 2.0 * count))) + 0.5 * t), 2.0);
    float shade = 0.35 + 0.75 * max(dot(normal, vec3(-0.35, 0.45, 0.8)), 0.0);
    return vec2(min((0.18 + 0.82 * light) * shade, 1.0) * Inside(length(p) - 1.0), 0.3 * light + 0.3 * q.y + 0.04 * t);
}

// To a cube (`kind` 0), a ring (1), an octahedron (2), a cross (3), the edges of a cube (4), or two linked rings (5).
float ToSolid(vec3 q, float kind) {
    vec3 a = abs(q);
    float largest = max(a.x, max(a.y, a.z));
    float middle = a.x + a.y + a.z - largest - min(a.x, min(a.y, a.z));
    if (kind < 0.5) return length(max(a - 0.55, 0.0)) - 0.06;
    if (kind < 1.5) return length(vec2(length(q.xz) - 0.72, q.y)) - 0.3;
    if (kind < 2.5) return 0.577 * (a.x + a.y + a.z - 1.1);
    if (kind < 3.5) return max(middle - 0.24, largest - 0.95);
    if (kind < 4.5) return max(largest - 0.65, 0.42 - middle);
    return min(length(vec2(length(q.xz - vec2(0.3, 0.0)) - 0.58, q.y)), length(vec2(length(q.xy + vec2(0.3, 0.0)) - 0.58, q.z))) - 0.18;
}

vec3 Tumbled(vec3 q, float t) {
    q.yz = Turned(q.yz, 0.09 * t + 0.05);
    q.xz = Turned(q.xz, 0.14 * t);
    return q;
}

// One of the solids of ToSolid, tumbling.
vec2 Solid(vec2 p, float t, float kind) {
    vec3 ray = Tumbled(normalize(vec3(p, 3.2)), t);
    vec3 q = Tumbled(vec3(0.0, 0.0, -3.6), t) + 2.4 * ray;
    float away = 0.0;
    for (float i = 0.0; i < 20.0; i++) {
        away = ToSolid(q, kind);
        q += min(away, 1.0) * ray;
    }
    vec2 aside = vec2(0.03, 0.0);
    vec3 normal = normalize(vec3(ToSolid(q + aside.xyy, kind), ToSolid(q + aside.yxy, kind), ToSolid(q + aside.yyx, kind)) - ToSolid(q, kind) + 1e-5);
    float shade = 0.3 + 0.8 * max(dot(normal, Tumbled(vec3(-0.35, 0.45, -0.8), t)), 0.0);
    return vec2(min(shade, 1.0) * (1.0 - smoothstep(0.03, 0.07, away)), dot(normal, vec3(0.12, 0.27, 0.42)) + 0.04 * t);
}

// A flight through stars, which become streaks.
vec2 Warp(vec2 p, float t, float lanes, float streak, float twist) {
    vec2 field = vec2(0.0);
    float radius = length(p) + 0.01;
    for (float i = 0.0; i < 3.0; i++) {
        float around = fract(Angle(p) + twist * radius + 0.37 * i) * lanes;
        float own = CellDice(vec2(floor(around), i));
        float way = fract((0.4 + 0.3 * own) * t + 9.0 * own);
        float head = 0.1 + 1.6 * way * way;
        float along = radius - clamp(radius, head * (1.0 - streak), head);
        float away = length(vec2(along, (fract(around) - 0.5) * 6.28 * radius / lanes));
        field = Brighter(field, vec2(Inside(away - 0.03 - 0.09 * radius) * min(0.25 + 1.3 * radius, 1.0), own));
    }
    return field;
}

// A flight through walls of balls (`style` 0), of squares (1) or of bars (2).
vec2 Lattice(vec2 p, float t, float style, float thickness, float sway) {
    vec2 field = vec2(0.0);
    for (float i = 4.0; i > -0.5; i--) {
        float depth = i + 1.0 - fract(0.6 * t);
        float scale = 0.45 * depth + 0.1;
        vec2 within = abs(fract(p * scale + sway * sin(vec2(0.5, 0.37) * t)) - 0.5);
        float away = style < 0.5 ? length(within) : style < 1.5 ? max(within.x, within.y) : min(within.x, within.y);
        float shade = (1.0 - depth / 5.0) * (style < 0.5 ? 1.25 - 0.6 * away / thickness : 1.15);
        float cover = Inside((away - thickness) / scale) * min(4.0 * depth, 1.0);
        field.x = mix(field.x, clamp(shade, 0.0, 1.0), cover);
        field.y = cover > 0.3 || field.x < 0.02 ? 0.21 * (i + floor(0.6 * t)) : field.y;
    }
    return field;
}

// Ridges behind each other that pass by, the near ones faster; `crest` 1 lights only their tops.
vec2 Ridges(vec2 p, float t, float frequency, float jagged, float crest) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 4.0; i++) {
        float x = frequency * (1.0 - 0.17 * i) * (p.x + (0.15 + 0.2 * i) * t) + 0.37 * i;
        float shape = mix(Swing(x), 0.65 * Zigzag(x) + 0.35 * Zigzag(2.3 * x), jagged);
        float under = 0.45 - 0.45 * i + (0.15 + 0.45 * Band(i / 3.0)) * shape - p.y;
        float light = mix(exp(-2.0 * max(under, 0.0)), Glow(under, 0.09), crest) * (0.55 + 0.15 * i);
        float cover = Inside(-under - 0.05);
        field = vec2(mix(field.x, light, cover), cover > 0.2 || i < 0.5 ? 0.19 * i + 0.03 * t : field.y);
    }
    return field;
}

// A flight through gates, along a way that bends and twists.
vec2 Gates(vec2 p, float t, float corners, float twist, float bend) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 5.0; i++) {
        float number = i + floor(0.9 * t);
        float depth = i + 1.0 - fract(0.9 * t);
        float scale = 0.35 + 0.12 * depth * depth + 0.3 * depth;
        vec2 q = p - bend * 0.12 * depth * sin(vec2(0.8, 0.55) * t + 0.3 * depth);
        float away = Radius(Turned(q, twist * number), corners) - 0.85 / scale;
        float light = Glow(away, 0.025 + 0.06 / scale) * min(3.0 * depth, 1.0) * min(1.5 - 0.3 * depth, 1.0);
        field = Brighter(field, vec2(light, 0.17 * number));
    }
    return field;
}

// Balls on a ring (`style` 0), on a screw (1) or on a sphere (2), which turns.
vec2 Carousel(vec2 p, float t, float count, float radius, float style) {
    vec2 field = vec2(0.0);
    float front = 9.0;
    for (float i = 0.0; i < 12.0; i++) {
        float up = style < 0.5 ? 0.0 : (2.0 * i + 1.0) / count - 1.0;
        vec2 around = Heading(i * (style < 0.5 ? 1.0 / count : style < 1.5 ? 0.17 : 0.382) + 0.2 * t);
        vec3 ball = 0.72 * vec3(around * (style > 1.5 ? sqrt(max(1.0 - up * up, 0.0)) : 1.0), up).xzy;
        ball.yz = Turned(ball.yz, style < 0.5 ? 0.1 + 0.06 * sin(0.7 * t) : 0.03);
        vec2 within = (p * (1.0 + 0.3 * ball.z) - ball.xy) / radius;
        float cover = Inside((length(within) - 1.0) * radius);
        float light = cover * (0.85 - 0.5 * ball.z) * (1.1 - 0.4 * length(within + vec2(0.3, -0.3)));
        if (i < count && cover > 0.0 && (ball.z < front && cover > 0.5 || front > 8.0 && light > field.x)) {
            field = vec2(min(light, 1.0), i / count);
            front = cover > 0.5 ? ball.z : front;
        }
    }
    return field;
}
