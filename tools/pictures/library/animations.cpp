// Moving pictures: how to replug an interface, and a library of loops for matrices.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>

#include "tools/pictures/drawing/gif.h"
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/library/loops.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

constexpr double kFull = 2 * M_PI;

// Plugging in and pulling out are one drawing with the way reversed; only the arrow and its color
// differ.
void DrawPlug(const QString &path, bool in) {
    constexpr int kFrames = 16;
    CGif gif(260, 155);
    for (int i = 0; i < kFrames; ++i) {
        CPaper paper(260, 155);
        QPainter &p = paper.painter;
        p.fillRect(0, 0, 260, 155, QColor("#F0F0F0"));
        DrawRaised(p, {14, 40, 96, 76}, 8, "#5A5F6E", "#2D303C", "#14161E");
        p.fillRect(QRectF(96, 66, 14, 24), QColor("#0A0A0A"));
        DrawPicture(p, {34, 54, 48, 48}, "usb #FFFFFF", SkinInks(4));
        // The plug rests in frames 0 to 2, moves until frame 11 and then stays. Frame 5 gives 3 /
        // 9, a third of the way.
        const double way = qBound(0., (i - 2) / 9., 1.);
        // 96 is the plugged position and 158 the free one. A third of the way in, x is about 137;
        // a third of the way out, about 117.
        const double x = 96 + 62 * (in ? 1 - way : way);
        p.setPen(QPen(QColor("#3C3C3C"), 9, Qt::SolidLine, Qt::FlatCap));
        // The cable ends at 270, beyond the picture's 260, so its end never shows. Its start lies
        // under the plug's housing, which is painted later.
        p.drawLine(QPointF(x + 50, 78), QPointF(270, 78));
        // The interface ends at 110. Cutting off the metal tip left of that makes it vanish into
        // the socket: plugged in, it would reach from 96 to 126, and its first 14 are hidden.
        p.setClipRect(QRectF(110, 0, 150, 155));
        DrawRaised(p, {x, 67, 30, 22}, 2, "#E6E6E6", "#A0A0A0", "#505050");
        p.setClipping(false);
        DrawRaised(p, {x + 24, 60, 34, 36}, 5, "#5A5A5A", "#282828", "#0A0A0A");
        DrawPicture(p, {150, 112, 36, 36}, in ? "arrow-left-bold #0A7424" : "arrow-right-bold #C01414", SkinInks(1));
        gif.AddFrame(paper.Picture(), i == kFrames - 1 ? 700 : 70);
    }
    gif.Save(path);
}

// Dropping the whole turns lets callers pass a hue that is negative or above 1, which fromHsvF
// would refuse: 1.25 becomes 0.25 and -0.1 becomes 0.9. The value isn't wrapped and has to lie in
// 0 to 1.
QColor Hue(double hue, double value = 1) {
    return QColor::fromHsvF(hue - floor(hue), 0.9, value);
}

// Draws with whatever pen is set, so callers turn the pen off first, and leaves its brush behind.
void Spot(QPainter &p, double x, double y, double r, const QColor &color) {
    p.setBrush(color);
    p.drawEllipse(QPointF(x, y), r, r);
}

/// Particles that fly on their own ways; each comes round once in a loop.
Moment Particles(int kind) {
    return [kind](QPainter &p, double t) {
        for (int i = 0; i < 40; ++i) {
            // Multiples of the golden ratio's fraction spread the places without clumps and alike
            // in every run: 0, 0.618, 0.236, 0.854 and so on.
            const double own = i * 0.618034;
            const double place = own - floor(own);
            // Ages are staggered by 1 / 40 and wrap at 1: number 30 at t = 0.5 has 1.25 - 1 =
            // 0.25. When t has gone from 0 to 1, the age is back where it began, so the loop
            // closes.
            const double age = t + i / 40. - floor(t + i / 40.);
            const double a = kFull * place;
            if (kind == 0) {  // sparks
                Spot(p, 1.2 * age * cos(a), 1.2 * age * sin(a), 0.07, Hue(0.02 + 0.12 * (1 - age), 1 - 0.6 * age));
            } else if (kind == 1) {  // snow
                // The center falls from -1.1 to 1.1, past both edges, before it jumps back to the
                // top. The sway makes one full swing per age, so it doesn't add a sideways jump.
                Spot(p, 2.1 * place - 1.05 + 0.08 * sin(kFull * age + i), 2.2 * age - 1.1, 0.05 + 0.03 * (i % 3),
                     QColor(220, 235, 255));
            } else if (kind == 2) {  // bubbles
                Spot(p, 2 * place - 1, 1.1 - 2.2 * age, 0.05 + 0.05 * (i % 4), Hue(place, 0.9));
            } else {  // fire
                // A flame rises from the bottom edge while it narrows, darkens and shrinks from
                // 0.23 to 0.03, so little is left to see when it starts again.
                Spot(p, (2 * place - 1) * (0.8 - 0.5 * age), 1 - 1.7 * age, 0.2 * (1 - age) + 0.03,
                     Hue(0.14 * (1 - age), 1 - 0.5 * age));
            }
        }
    };
}

// A negative hue asks for the rainbow, which runs along the radius and differs from arm to arm. 0
// is an ordinary hue, red.
Moment Spirals(int arms, double turns, double hue) {
    return [=](QPainter &p, double t) {
        for (int i = 0; i < arms; ++i) {
            for (int k = 0; k < 40; ++k) {
                const double r = k / 40. * 1.3;
                // Dividing t by the arms turns the figure by one arm's spacing in a loop, 72
                // degrees for five arms, which puts each arm where its neighbor stood. The sign of
                // turns picks the direction.
                const double a = kFull * (double(i) / arms + turns * r + t / arms * (turns > 0 ? -1 : 1));
                Spot(p, r * cos(a), r * sin(a), 0.05 + 0.07 * r,
                     hue < 0 ? Hue(r + double(i) / arms) : Hue(hue + 0.15 * r));
            }
        }
    };
}

Moment Neon(int corners, int step) {
    return [=](QPainter &p, double t) {
        for (int ring = 0; ring < 4; ++ring) {
            // During a loop each ring grows to the size at which the next one began, and its color
            // depends on size alone, so the end meets the start. Ring 1 at t = 0.5 has 1.5 / 4 *
            // 1.5 = 0.5625.
            const double size = (ring + t) / 4 * 1.5;
            QPolygonF shape;
            for (int i = 0; i <= corners; ++i) {
                // The step says how many corners to go on each time: 5 corners with step 2 visit
                // 0, 144, 288, 72 and 216 degrees, a star. A step that shares a factor with the
                // corners would skip some. The last point repeats the first because a polyline
                // doesn't close itself.
                const double a = i * step * kFull / corners - M_PI / 2;
                shape << QPointF(size * cos(a), size * sin(a));
            }
            QColor glow = Hue(0.5 + size / 3);
            p.setBrush(Qt::NoBrush);
            // The wide, half transparent line goes first, and the thin bright one on top of it
            // makes the glow.
            glow.setAlpha(90);
            p.setPen(QPen(glow, 0.18));
            p.drawPolyline(shape);
            p.setPen(QPen(Hue(0.5 + size / 3).lighter(140), 0.06));
            p.drawPolyline(shape);
        }
    };
}

}  // namespace

// A Moment draws in a square from -1 to 1 with y growing downwards, 40 pixels to the unit, and
// finds the pen off. Each frame has a new painter, so nothing set in one carries over. t runs from
// 0 to 0.95; 1 is left out because it would repeat the first frame of a closed loop.
void SaveLoop(const QString &path, const Moment &draw) {
    constexpr int kFrames = 20;
    CGif gif(80, 80);
    for (int i = 0; i < kFrames; ++i) {
        CPaper paper(80, 80);
        paper.painter.fillRect(0, 0, 80, 80, Qt::black);
        paper.painter.translate(40, 40);
        paper.painter.scale(40, 40);
        paper.painter.setPen(Qt::NoPen);
        draw(paper.painter, double(i) / kFrames);
        gif.AddFrame(paper.Picture(), 60);
    }
    gif.Save(path);
}

void DrawPlugAnimations(const QString &folder) {
    DrawPlug(folder + "PlugUSB.gif", true);
    DrawPlug(folder + "UnplugUSB.gif", false);
}

std::vector<Loop> LibraryLoops() {
    std::vector<Loop> loops;
    const auto add = [&loops](const char *folder, const char *name, const Moment &draw) {
        loops.push_back({folder, name, draw});
    };
    const char *const particles[] = {"Sparks", "Snow", "Bubbles", "Fire"};
    // The names stand in the order of the kinds in Particles, so both have to change together.
    for (int i = 0; i < 4; ++i) {
        add("Particles", particles[i], Particles(i));
    }
    add("Spirals", "Rainbow", Spirals(2, 1, -1));
    add("Spirals", "Blue", Spirals(3, 0.7, 0.55));
    add("Spirals", "Red", Spirals(4, -0.6, 0));
    add("Spirals", "Galaxy", Spirals(5, 1.2, 0.75));
    add("Neon", "Circles", Neon(40, 1));
    add("Neon", "Squares", Neon(4, 1));
    add("Neon", "Triangles", Neon(3, 1));
    add("Neon", "Stars", Neon(5, 2));

    add("Anim", "Heart", [](QPainter &p, double t) {
        // The squared sine goes from 0 to 1 and back once per loop, so the half width swells from
        // 0.62 to 0.78 and returns. The curve is 16 wide to each side, hence the division below.
        const double size = 0.62 + 0.16 * pow(sin(M_PI * t), 2);
        QPolygonF heart;
        for (int i = 0; i < 60; ++i) {
            const double a = kFull * i / 60;
            heart << size / 16 *
                         QPointF(16 * pow(sin(a), 3), -13 * cos(a) + 5 * cos(2 * a) + 2 * cos(3 * a) + cos(4 * a));
        }
        p.setBrush(QColor(255, 30, 60));
        p.drawPolygon(heart);
    });
    add("Anim", "Smile", [](QPainter &p, double t) {
        Spot(p, 0, 0, 0.85, QColor(255, 210, 0));
        // True for the last three of the 20 frames, 0.85 to 0.95: the eyes blink.
        const double open = t > 0.8 ? 0.03 : 0.14;
        p.setBrush(Qt::black);
        p.drawEllipse(QPointF(-0.3, -0.2), 0.1, open);
        p.drawEllipse(QPointF(0.3, -0.2), 0.1, open);
        // Qt counts these angles in sixteenths of a degree, counterclockwise from the right, so
        // the chord spans 200 to 340 degrees, the lower part.
        p.drawChord(QRectF(-0.5, -0.35, 1, 0.95), 200 * 16, 140 * 16);
    });
    add("Anim", "Equalizer", [](QPainter &p, double t) {
        for (int i = 0; i < 8; ++i) {
            // Gives 1 to 8 blocks. 1 + i % 3 is a whole number of swings, so each bar ends the
            // loop at the height it began with.
            const int height = int(4.5 + 3.5 * sin(kFull * (t * (1 + i % 3) + i * 0.37)));
            for (int k = 0; k < height; ++k) {
                p.fillRect(QRectF(-0.97 + i * 0.245, 0.77 - k * 0.245, 0.2, 0.2), Hue(0.33 - k * 0.045));
            }
        }
    });
    add("Anim", "Arrows", [](QPainter &p, double t) {
        // The arrows stand 0.8 apart and move 0.8 in a loop. The one at -1 starts out of view, its
        // tip at -1.3, and comes in while the last one leaves.
        for (int i = -1; i < 3; ++i) {
            const double x = -1 + (i + t) * 0.8;
            p.setBrush(Hue(0.3 + i * 0.05));
            p.drawPolygon(
                QPolygonF({{x - 0.4, -0.8}, {x, -0.8}, {x + 0.5, 0}, {x, 0.8}, {x - 0.4, 0.8}, {x + 0.1, 0}}));
        }
    });
    add("Others", "Plasma", [](QPainter &p, double t) {
        for (int y = 0; y < 20; ++y) {
            for (int x = 0; x < 20; ++x) {
                // Three sines sum to -3 to 3, which the division by 6 and the shift of 0.5 bring
                // to a hue of 0 to 1.
                const double value =
                    sin(x * 0.4 + kFull * t) + sin(y * 0.5 - kFull * t) + sin((x + y) * 0.3 + kFull * t);
                // Cells are 0.1 apart but a little larger, so they overlap and no dark seams show.
                p.fillRect(QRectF(-1 + x * 0.1, -1 + y * 0.1, 0.102, 0.102), Hue(value / 6 + 0.5));
            }
        }
    });
    add("Others", "Radar", [](QPainter &p, double t) {
        // Angles count counterclockwise, so the minus turns the beam clockwise and its fading
        // tail, the first 0.35 of the circle, trails behind.
        QConicalGradient sweep(0, 0, -360 * t);
        sweep.setColorAt(0, QColor(60, 255, 90));
        sweep.setColorAt(0.35, Qt::black);
        sweep.setColorAt(1, Qt::black);
        p.setBrush(sweep);
        p.drawEllipse(QPointF(), 0.95, 0.95);
    });
    add("Others", "Checkers", [](QPainter &p, double t) {
        for (int i = 0; i < 16; ++i) {
            // Column and row together decide the color; i alone would repeat it down each column,
            // as a row has four cells.
            p.fillRect(QRectF(-1 + i % 4 * 0.5, -1 + i / 4 * 0.5, 0.5, 0.5), (i + i / 4) % 2 ? Hue(t) : Hue(t + 0.5));
        }
    });
    add("Others", "Waves", [](QPainter &p, double t) {
        for (int k = 0; k < 3; ++k) {
            for (int i = 0; i <= 40; ++i) {
                const double x = -1 + i / 20.;
                Spot(p, x, 0.45 * sin(M_PI * x * (1 + k) + kFull * t + k * 2), 0.07, Hue(k / 3. + 0.05));
            }
        }
    });
    return loops;
}

// Folder and name make up the file name, so each pair in the list has to be different.
void DrawGifLibrary(const QString &folder) {
    for (const Loop &loop : LibraryLoops()) {
        SaveLoop(folder + loop.folder + '/' + loop.name + ".gif", loop.draw);
    }
}

void DrawMedia(const QString &folder) {
    SaveLoop(folder + "Rainbow.gif", Spirals(2, 1, -1));

    constexpr int kSide = 160;
    CPaper paper(kSide, kSide);
    QLinearGradient sky(0, 0, 0, kSide);
    sky.setStops({{0, QColor(20, 0, 110)}, {0.45, QColor(220, 0, 90)}, {0.7, QColor(255, 110, 0)}});
    paper.painter.fillRect(0, 0, kSide, kSide, sky);
    paper.painter.setPen(Qt::NoPen);
    Spot(paper.painter, 0.5 * kSide, 0.62 * kSide, 0.22 * kSide, QColor(255, 225, 60));
    // The sea starts at 112 and is painted after the sun, which reaches down to about 134, so the
    // sun looks half set.
    paper.painter.fillRect(QRectF(0, 0.7 * kSide, kSide, kSide), QColor(0, 40, 140));
    paper.Save(folder + "Sunset.png");
}
