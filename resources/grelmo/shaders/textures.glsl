// Families of surfaces and of what nature shows.

vec2 Clouds(vec2 p, float t, float scale, float whirl, float cover) {
    vec2 q = scale * p;
    q += whirl * vec2(Noise(q + 0.3 * t), Noise(q + 9.0 - 0.25 * t));
    float height = Billow(q, 1.5 * t);
    return vec2(smoothstep(0.62 - 0.5 * cover, 0.95 - 0.4 * cover, height), 1.2 * height + 0.2 * p.x);
}

// They rise from the lower edge.
vec2 Flames(vec2 p, float t, float scale, float height, float wind) {
    p.x += wind * (p.y + 1.0) * (0.6 + 0.4 * sin(t));
    float tongues = Billow(vec2(scale * p.x, 0.5 * scale * p.y - 1.8 * t), t);
    float heat = 1.8 * tongues + 0.15 - (p.y + 1.0) / (height * (0.4 + 0.75 * Band(0.0)));
    return vec2(clamp(heat, 0.0, 1.0), 0.35 * heat);
}

// Cells around creeping seeds: as panes (`style` 0), as their walls (1), or as pillows (2).
vec2 Cells(vec2 p, float t, float count, float style) {
    vec2 q = p * count;
    float nearest = 9.0;
    float second = 9.0;
    float hue = 0.0;
    for (float i = 0.0; i < 9.0; i++) {
        vec2 cell = floor(q) + vec2(mod(i + 0.5, 3.0) - 1.5, floor((i + 0.5) / 3.0) - 1.0);
        cell = floor(cell + 0.5);
        float own = CellDice(cell);
        float away = length(cell + 0.5 + 0.4 * sin(t * vec2(0.9, 1.2) + own * vec2(40.0, 71.0)) - q);
        hue = away < nearest ? own : hue;
        second = min(second, max(nearest, away));
        nearest = min(nearest, away);
    }
    float wall = (second - nearest) / count;
    float light = style < 0.5 ? Inside(0.07 - wall) : style < 1.5 ? Glow(wall, 0.11) : 1.0 - smoothstep(0.1, 0.75, nearest);
    return vec2(light, style > 0.5 && style < 1.5 ? 0.3 * (p.x + p.y) + 0.1 * t : hue + 0.05 * t);
}

// The net of light on the floor of a pool.
vec2 Pool(vec2 p, float t, float scale, float width, float depth) {
    vec2 q = scale * p;
    q += 0.5 * sin(1.3 * q.yx + vec2(1.1, 0.8) * t);
    q += 0.25 * sin(2.3 * q.yx - vec2(0.9, 1.4) * t);
    float crest = sin(q.x + 0.4 * t) * sin(q.y) + 0.3 * sin(q.x - q.y + t);
    return vec2(mix(depth, 1.0, Glow(crest, width)), 0.15 * (q.x + q.y) / scale + 0.2 * crest);
}

// Veins across the picture (`around` 0), or rings as in wood (1).
vec2 Marble(vec2 p, float t, float veins, float unrest, float around) {
    float x = veins * mix(p.x + 0.5 * p.y, length(p), around) + unrest * Billow(1.3 * p, t) - 0.25 * t;
    return vec2(Swing(x), 0.3 * x);
}

// Combs that light up in a wave from the centre (`style` 0) or by chance (1), or whose walls glow (2).
vec2 Combs(vec2 p, float t, float count, float style) {
    vec2 pitch = vec2(1.0, 1.7320508);
    vec2 q = p * count;
    vec2 even = floor(q / pitch + 0.5) * pitch;
    vec2 odd = (floor(q / pitch) + 0.5) * pitch;
    vec2 centre = distance(q, even) < distance(q, odd) ? even : odd;
    float toWall = (0.5 - Radius(q - centre, 6.0)) / count;
    float delay = abs(style - 1.0) < 0.5 ? CellDice(floor(2.0 * centre / pitch + 0.5)) : 0.6 * length(centre) / count;
    float light = style < 1.5 ? Inside(0.025 - toWall) * (0.15 + 0.85 * Swing(delay - 0.4 * t))
                              : Glow(toWall, 0.02 + 0.07 * Swing(0.5 * length(p) - 0.4 * t));
    return vec2(light, style < 1.5 ? delay + 0.03 * t : 0.4 * length(p) - 0.1 * t);
}

// Tiles that join into winding paths, round or (`straight` 1) slanted; it all drifts.
vec2 Maze(vec2 p, float t, float count, float width, float straight) {
    vec2 q = p * count + vec2(0.5, 0.3) * t;
    vec2 within = fract(q) - 0.5;
    within.x *= sign(CellDice(floor(q)) - 0.5);
    float away = straight > 0.5 ? 0.7 * abs(abs(within.x + within.y) - 0.5)
                                : abs(min(length(within - 0.5), length(within + 0.5)) - 0.5);
    return vec2(Inside((away - width) / count), 0.3 * (p.x - p.y) + 0.1 * t);
}

// Arcs of electricity from left to right.
vec2 Lightning(vec2 p, float t, float count, float jag, float apart) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 3.0; i++) {
        float way = 1.6 * (Billow(vec2(jag * p.x, 13.0 * i + 1.5 * t), 4.0 * t) - 0.5);
        float light = Glow(p.y - way - apart * (2.0 * i + 1.0 - count), 0.06 + 0.1 * Noise(vec2(7.0 * t, 5.0 * i)));
        field = Brighter(field, vec2(light * step(i + 0.5, count), i / count + 0.1 * p.x));
    }
    return field;
}

// Curtains of light with a sharp hem.
vec2 Aurora(vec2 p, float t, float count, float folds, float height) {
    vec2 field = vec2(0.0);
    for (float i = 0.0; i < 3.0; i++) {
        float hem = 1.2 * i / count - 0.6 + 0.22 * sin(folds * p.x + (0.9 - 0.7 * i) * t + 2.0 * i);
        float above = p.y - hem;
        float rays = 0.55 + 0.65 * Noise(vec2(6.0 * p.x + 9.0 * i + t, 0.7 * t));
        float light = smoothstep(-0.12, 0.03, above) * exp(-max(above, 0.0) / (height * rays)) * min(rays + 0.2, 1.0);
        field = Brighter(field, vec2(light * step(i + 0.5, count), 0.5 * above + 0.2 * i));
    }
    return field;
}

// Rows that are set off against each other: bricks (`style` 0), scales (1) or a basket (2). A shine runs over them.
vec2 Courses(vec2 p, float t, float count, float style) {
    vec2 q = p * count * vec2(style < 1.5 ? 0.55 : 1.0, 1.0);
    q.x += style < 1.5 ? 0.5 * floor(q.y) : 0.0;
    vec2 within = fract(q) - 0.5;
    vec2 cell = floor(q);
    float light = Inside((max(abs(within.x) - 0.44, abs(within.y) - 0.39)) / count);
    if (style > 1.5) {
        within = mod(cell.x + cell.y, 2.0) < 1.0 ? within : within.yx;
        light = Inside((abs(within.x) - 0.36) / count) * cos(2.2 * within.y);
    } else if (style > 0.5) {
        float away = length(vec2(2.0 * within.x, within.y - 0.5));
        light = away < 1.0 ? 0.2 + 0.8 * away * away : 0.15;
    }
    float own = style > 1.5 ? 0.5 * (cell.x + cell.y) : 0.4 * CellDice(cell) + 0.1 * cell.y;
    return vec2(light * (0.3 + 0.7 * Swing(0.3 * (p.x + p.y) - 0.35 * t + 0.3 * own)), own + 0.04 * t);
}
