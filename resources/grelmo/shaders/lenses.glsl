// A lens changes the place or the time before a family sees them.

// Answers to the effect's size.
void Sized(inout vec2 p, inout float t) {
    p *= exp2(1.0 - 2.0 * size);
}

// Answers to the sound: the picture swells with the bass.
void Listening(inout vec2 p, inout float t) {
    p *= 1.2 - 0.35 * spectrum.y;
}

void Pace(inout vec2 p, inout float t, float factor) {
    t *= factor;
}

void Zoom(inout vec2 p, inout float t, float factor) {
    p /= factor;
}

void Turn(inout vec2 p, inout float t, float degrees) {
    p = Turned(p, -degrees / 360.0);
}

void Spin(inout vec2 p, inout float t, float turnsPerSecond) {
    p = Turned(p, turnsPerSecond * t);
}

void Rock(inout vec2 p, inout float t) {
    p = Turned(p, 0.1 * sin(t));
}

void Shift(inout vec2 p, inout float t, float right, float up) {
    p -= vec2(right, up);
}

void Wander(inout vec2 p, inout float t) {
    p -= 0.5 * Roaming(3.0, t);
}

// Left is like right.
void Mirror(inout vec2 p, inout float t) {
    p.x = abs(p.x);
}

// The lower half is like the upper one, which shows the whole picture.
void Reflect(inout vec2 p, inout float t) {
    p.y = 2.0 * abs(p.y) - 1.0;
}

void Kaleido(inout vec2 p, inout float t, float slices) {
    p = Sliced(p, slices);
}

// Bends the picture into a ring, with its bottom at the centre.
void Round(inout vec2 p, inout float t) {
    p = vec2(3.0 * Zigzag(Angle(p) + 0.25) - 1.5, 1.7 * length(p) - 1.0);
}

// Two times two pictures, each a little later than the one before.
void Tile(inout vec2 p, inout float t) {
    t += 0.7 * floor(p.x) + 1.4 * floor(p.y);
    p = 2.0 * fract(p) - 1.0;
}

void Wobble(inout vec2 p, inout float t) {
    p += 0.16 * sin(3.0 * p.yx + vec2(1.5, 2.0) * t);
}

void Swirl(inout vec2 p, inout float t) {
    p = Turned(p, 0.25 * sin(0.5 * t + 1.0) * (1.5 - length(p)));
}

// As if it were printed on a ball.
void Bulge(inout vec2 p, inout float t) {
    p *= 0.5 + 0.55 * dot(p, p);
}

void Mosaic(inout vec2 p, inout float t) {
    p = (floor(4.0 * p) + 0.5) / 4.0;
}
