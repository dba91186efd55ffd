// Families of things that can be named.

// The nine bars of the sound.
vec2 Analyser(vec2 p, float t) {
    float x = texCoordOut.x * 9.0;
    vec3 own = vec3(equal(vec3(mod(floor(x) + 0.5, 3.0)), vec3(0.5, 1.5, 2.5)));
    float level = dot(own, x < 3.0 ? spectrum1.yzw : x < 6.0 ? spectrum2.xyz : vec3(spectrum2.w, spectrum3.xy));
    float gap = resolution.x < 36.0 ? 1.0 : step(Zigzag(x), 0.82);
    return vec2(gap * Inside(2.0 * (texCoordOut.y - level)) * (0.7 + 0.3 * spectrum1.x), 0.7 - 0.7 * texCoordOut.y);
}

// Bars that jump, in so many steps or smooth with 0.
vec2 Bars(vec2 p, float t, float count, float steps) {
    float x = (p.x + 1.0) * 0.5 * count;
    float up = 0.5 * (p.y + 1.0);
    float level = 0.1 + 1.2 * Noise(vec2(7.0 * floor(x), 2.5 * t)) * Band(Zigzag(0.5 + 0.5 * x / count));
    float light = steps > 0.0 ? step(floor(up * steps) / steps, level - 0.1) * Pulse(up * steps, 0.8, 0.5 * steps)
                              : Inside(2.0 * (up - level));
    return vec2(light * Pulse(x, 0.82, 0.5 * count), steps > 0.0 ? 0.7 - 0.7 * up : floor(x) / count);
}

// Hours, minutes and seconds, each as a share of its round.
vec3 TimeOfDay() {
    return mod(vec3(time), vec3(43200.0, 3600.0, 60.0)) / vec3(43200.0, 3600.0, 60.0);
}

vec2 HandsClock(vec2 p, float t) {
    vec3 angles = 0.25 - TimeOfDay();
    float marks = Inside(length(Sliced(p, 12.0) - vec2(0.0, 0.9)) - 0.06);
    float hands = max(Inside(ToSegment(p, vec2(0.0), 0.45 * Heading(angles.x)) - 0.08),
                      Inside(ToSegment(p, vec2(0.0), 0.74 * Heading(angles.y)) - 0.055));
    float seconds = Inside(distance(p, 0.88 * Heading(angles.z)) - 0.12);
    return vec2(max(max(0.55 * marks, hands), seconds), 0.0);
}

// Three rings that fill up.
vec2 RingsClock(vec2 p, float t) {
    float x = (length(p) - 0.15) * 3.5;
    float share = x < 1.0 ? TimeOfDay().x : x < 2.0 ? TimeOfDay().y : TimeOfDay().z;
    float filled = Inside(6.28 * length(p) * (fract(0.25 - Angle(p)) - share));
    return vec2(Pulse(x, 0.78, 3.5) * step(abs(x - 1.5), 1.5) * (0.15 + 0.85 * filled), floor(x) / 3.0);
}

// Whether a cell of three times five belongs to a digit. Each octal figure of a glyph is one row, the top one first.
float DigitCell(float digit, vec2 cell) {
    float glyph = digit < 0.5 ? 31599.0 : digit < 1.5 ? 11415.0 : digit < 2.5 ? 29671.0 : digit < 3.5 ? 29647.0
                : digit < 4.5 ? 23497.0 : digit < 5.5 ? 31183.0 : digit < 6.5 ? 31215.0 : digit < 7.5 ? 29257.0
                : digit < 8.5 ? 31727.0 : 31695.0;
    float within = step(abs(cell.x - 1.0), 1.5) * step(abs(cell.y - 2.0), 2.5);
    return within * step(1.0, mod((glyph + 0.5) / exp2(3.0 * clamp(cell.y, 0.0, 4.0) + 2.0 - clamp(cell.x, 0.0, 2.0)), 2.0));
}

// The hours above the minutes, on a grid of 16 x 16; the seconds fill the lowest rows.
vec2 DigitsClock(vec2 p, float t) {
    vec2 cell = floor(8.0 * p + 8.0);
    float number = floor(cell.y > 8.5 ? mod(time + 0.5, 86400.0) / 3600.0 : mod(time + 0.5, 3600.0) / 60.0);
    float tens = floor((number + 0.5) / 10.0);
    float column = floor((cell.x - (cell.x < 7.5 ? 1.0 : 9.0) + 0.5) / 2.0);
    float light = DigitCell(cell.x < 7.5 ? tens : number - 10.0 * tens, vec2(column, cell.y - (cell.y > 8.5 ? 10.0 : 3.0)));
    float seconds = step(cell.y, 1.5) * step(abs(p.x), 1.0) * clamp(16.0 * TimeOfDay().z - cell.x, 0.12, 1.0);
    return vec2(max(light, seconds), 0.0);
}

// A beating heart, filled or as one outline within the other.
vec2 Heart(vec2 p, float t, float outlines) {
    p.y += 0.24 - 0.62 * sqrt(abs(p.x) + 0.003) * sqrt(min(length(p) + 0.3, 1.0));
    float radius = length(p * vec2(0.9, 1.1));
    float beat = pow(Swing(t), 2.0);
    float light = outlines > 0.0 ? Pulse(radius * outlines - 0.6 * t, 0.5, outlines) : Inside(radius - 0.5 - 0.24 * beat);
    return vec2(light, outlines > 0.0 ? 0.2 * floor(radius * outlines - 0.6 * t) : 0.15 * radius);
}

vec2 Fireworks(vec2 p, float t, float count, float sparks, float reach) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 4.0; i++) {
        float life = 0.55 * t + i / count;
        float age = fract(life);
        float shot = 4.0 * floor(life) + i;
        vec2 q = p - 1.1 * (vec2(Dice(shot), Dice(shot + 400.0)) - 0.5) + vec2(0.0, 0.25 * age * age);
        float radius = reach * sqrt(age);
        float away = ToSegment(Sliced(q, sparks), vec2(0.0, age * radius), vec2(0.0, radius));
        field = Brighter(field, vec2(Glow(away, 0.055) * (1.0 - age * age) * step(i + 0.5, count), Dice(shot + 77.0)));
    }
    return field;
}

// Flakes that sway down in two sizes; `hollow` 1 makes bubbles of them.
vec2 Flakes(vec2 p, float t, float count, float corners, float hollow) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 2.0; i++) {
        float scale = count * (1.0 + 0.5 * i);
        vec2 q = p * scale + vec2(0.37 * i, 0.9 * t);
        q.y += 5.0 * Dice(floor(q.x) + 20.0 * i);
        float own = CellDice(floor(q) + 30.0 * i);
        vec2 within = Turned(fract(q) - 0.5 - vec2(0.2 * sin(1.5 * t + 30.0 * own), 0.0), 0.2 * t + own);
        float away = Radius(within, corners) - 0.16 - 0.06 * hollow - 0.05 * own;
        float light = Inside(mix(away, abs(away) - 0.045, hollow) / scale);
        field = Brighter(field, vec2(light * (1.0 - 0.22 * i), own));
    }
    return field;
}

// Beams that sweep over a screen and light its echoes.
vec2 Radar(vec2 p, float t, float beams, float rings) {
    float afterglow = pow(1.0 - fract(beams * (Angle(p) + 0.25 * t)), 3.0);
    float lines = Pulse(length(p) * rings / 0.92 + 0.5, 0.06 * rings, rings);
    vec2 cell = floor(2.5 * p);
    float echo = step(CellDice(cell + beams), 0.25) * Inside(distance(p, (cell + 0.5) / 2.5) - 0.09);
    float light = max(max(afterglow, 0.45 * lines), echo * pow(afterglow, 0.25));
    return vec2(light * Inside(length(p) - 0.97), 0.35 + 0.3 * echo + 0.2 * afterglow);
}

// It looks around and blinks; `slit` 1 is a cat's.
vec2 Eye(vec2 p, float t, float slit) {
    float open = 1.0 - pow(Swing(0.3 * t), 40.0);
    float lid = Inside(abs(p.y) - 0.68 * open * (1.0 - p.x * p.x / 0.95));
    vec2 q = p - vec2(0.35, 0.12) * Roaming(5.0, 1.4 * t);
    float iris = Inside(length(q) - 0.46);
    float pupil = Inside(length(q * vec2(1.0 + slit, 1.0 - 0.45 * slit)) - 0.2);
    return vec2(lid * (1.0 - pupil) * mix(0.4, 1.0, iris), 0.4 * iris + 0.03 * t);
}

// A sun with flickering rays; `eclipse` 1 leaves only the rays.
vec2 Sun(vec2 p, float t, float rays, float eclipse) {
    float reach = 0.25 + 0.45 * Swing(rays * (Angle(p) + 0.04 * t)) * (0.5 + Noise(2.0 * normalize(p + 1e-5) + 1.5 * t));
    float beyond = length(p) - 0.4;
    float light = clamp(1.0 - beyond / reach, 0.0, 1.0);
    return vec2(light * (1.0 - eclipse * Inside(beyond)), 0.4 * max(beyond, 0.0));
}

// Balls that bounce on the floor (`weight` 1), or off all four walls (0).
vec2 Bounce(vec2 p, float t, float count, float radius, float weight) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 5.0; i++) {
        vec2 way = vec2(Zigzag((0.2 + 0.06 * i) * t + 0.3 * i), Zigzag((0.55 - 0.05 * i) * t + 0.4 * i));
        way.y = mix(way.y, 1.0 - way.y * way.y, weight);
        float light = Inside(distance(p, (2.0 * way - 1.0) * (1.0 - radius)) - radius);
        field = Brighter(field, vec2(light * step(i + 0.5, count), i / count));
    }
    return field;
}

// How fast a point flees when it is squared and moved again and again.
vec2 Fractal(vec2 p, float t, float reach, float zoom) {
    vec2 move = reach * Heading(0.5 + 0.26 * sin(0.35 * t));
    p *= 1.4 / zoom;
    float stay = 0.0;
    for (float i = 0.0; i < 16.0; i++) {
        p = clamp(vec2(p.x * p.x - p.y * p.y, 2.0 * p.x * p.y) + move, -99.0, 99.0);
        stay += exp(-0.4 * dot(p, p));
    }
    return vec2(smoothstep(0.5, 6.0, stay), 0.09 * stay - 0.1 * t);
}
