/*
 * Paints a gradient between coloured pegs that stands still, scrolls, or fills the whole picture
 * with one changing colour. Setup has to follow a change of pegs or length, because CycleColor
 * looks up the durations by peg. Play moves the clock and Render picks the way to paint:
 * CollectStops turns the pegs into stops, ScrollStops shifts them by the elapsed share of the
 * cycle, and FillWithStops draws them. The list of stops is rebuilt for each such painting.
 */
#include "grelmo/effects/pictures/gradient_effect.h"

#include "grelmo/effects/effect_colors.h"
#include "grelmo/project/file/project_xml.h"

namespace {

constexpr int kIcon = 30;
constexpr int kFrameMs = 25;
constexpr int kLongestMs = 24 * 3600 * 1000;
constexpr size_t kMostPegs = 1000;
/// The width of a hard edge. Two stops at one position would be one.
constexpr double kEdge = 0.0001;

/// Start and end of a linear gradient as corners of the picture, in the order of GradientDirection.
constexpr QLine kLines[] = {{0, 0, 1, 0}, {1, 0, 0, 0}, {1, 1, 0, 0}, {0, 1, 0, 0}, {0, 1, 1, 0},
                            {0, 0, 1, 0}, {0, 0, 1, 1}, {0, 0, 0, 1}, {1, 0, 0, 1}};

QGradient MakeGradient(GradientShape shape, GradientDirection direction, const QSize &size) {
    const QPointF centre(size.width() / 2.0, size.height() / 2.0);
    const double reach = std::max(centre.x(), centre.y());
    if (shape == GradientShape::Radial) {
        return QRadialGradient(centre, reach);
    }
    if (shape == GradientShape::Conical) {
        return QConicalGradient(centre, reach);
    }
    // For UpLeft and a picture of 10 x 5 the line runs from (9, 4) to (0, 0). A standing gradient
    // without a direction runs as Right does.
    const QLine &line = kLines[int(direction)];
    const int right = size.width() - 1;
    const int bottom = size.height() - 1;
    return QLinearGradient(line.x1() * right, line.y1() * bottom, line.x2() * right, line.y2() * bottom);
}

}  // namespace

EffectIcon CGradientEffect::Icon() const {
    return {QStringLiteral("Icons_48x48.png"), kIcon};
}

void CGradientEffect::InitName() {
    if (name.isEmpty()) {
        name = QStringLiteral("Color");
    }
}

void CGradientEffect::Init(const EffectArea &area) {
    CEffect::Init(area);
    Setup(false);
}

int CGradientEffect::Period() const {
    // Whole frames only: 1010 ms become 1000. Below 25 ms it is 0, which Play and ScrollStops
    // check before they divide by it.
    return length / kFrameMs * kFrameMs;
}

// Gives each peg the time of the way to it, in whole frames. With 1000 ms and pegs at 0, 0.5 and
// 0.75 the ways take 500 and 250 ms, and 10 frames are left. Each peg gets 3 of them and the first
// one more, which makes 100, 575 and 325 ms.
void CGradientEffect::SplitLength() {
    std::vector<int> &durations = progress.durations;
    durations.assign(pegs.size(), 0);
    qint64 rest = length;
    for (size_t i = 1; i < pegs.size(); ++i) {
        durations[i] = int((pegs[i].position - pegs[i - 1].position) * length) / kFrameMs * kFrameMs;
        rest -= durations[i];
    }
    // What is left goes round frame by frame, beginning with the way back to the first peg.
    const size_t frames = size_t(std::max<qint64>(rest + kFrameMs - 1, 0) / kFrameMs);
    for (size_t i = 0; i < pegs.size(); ++i) {
        durations[i] += int(frames / pegs.size() + (i < frames % pegs.size())) * kFrameMs;
    }
}

void CGradientEffect::Setup(bool restart) {
    // Without a restart it goes on from where it stands, unless pegs were removed or the cycle
    // became shorter than the time already gone.
    if (restart || progress.peg >= pegs.size()) {
        progress.peg = 0;
        progress.segmentMs = 0;
    }
    if (restart || progress.cycleMs >= Period()) {
        progress.cycleMs = 0;
    }
    SplitLength();
    Render(0);
}

void CGradientEffect::Play(int elapsedMs) {
    if (moving && Period() > 0) {
        progress.cycleMs = int((qint64(progress.cycleMs) + elapsedMs) % Period());
        Render(elapsedMs);
    }
}

void CGradientEffect::Render(int elapsedMs) {
    if (image.isNull() || pegs.empty()) {
        image.fill(Qt::black);
    } else if (!moving) {
        CollectStops(kEdge);
        FillWithStops(false);
    } else if (direction == GradientDirection::None) {
        image.fill(CycleColor(elapsedMs));
    } else {
        // Twice the edge, because ScrollStops may move the last peg back by one edge. It would
        // then land on the stop that holds the colour before it, and the hard edge would be lost.
        CollectStops(2 * kEdge);
        ScrollStops();
        // Stops scroll towards higher positions, so rings run outwards. These four directions
        // mirror the stops and make them run inwards.
        FillWithStops(shape != GradientShape::Linear && direction >= GradientDirection::UpRight &&
                      direction <= GradientDirection::Down);
    }
}

QRgb CGradientEffect::CycleColor(int elapsedMs) {
    const auto next = [this] { return (progress.peg + 1) % pegs.size(); };
    progress.segmentMs += elapsedMs;
    // A call moves on by one peg at most and begins the new way at 0, so no colour is skipped
    // after a long pause.
    if (progress.segmentMs >= progress.durations[next()]) {
        progress.segmentMs = 0;
        progress.peg = next();
    }
    const ColorPeg &peg = pegs[progress.peg];
    const int duration = progress.durations[next()];
    // After 100 of 400 ms the colour is a quarter of the way to the next peg. A peg that doesn't
    // fade keeps share 0 until its time is over.
    const float share = peg.fade && duration > 0 ? float(progress.segmentMs) / float(duration) : 0;
    return MixPixels(share, PixelOf(pegs[next()].color), PixelOf(peg.color));
}

void CGradientEffect::CollectStops(double edge) {
    stops.clear();
    for (size_t i = 0; i < pegs.size(); ++i) {
        const QColor color(PixelOf(pegs[i].color));
        stops.append({pegs[i].position, color});
        if (!pegs[i].fade && i + 1 < pegs.size()) {
            // A second stop of the same colour just before the next peg makes the hard edge: a peg
            // at 0 that holds until 0.5 gives stops at 0 and 0.4999.
            stops.append({pegs[i + 1].position - edge, color});
        }
    }
}

// Needs at least one stop, which Render ensures by handling empty pegs itself.
void CGradientEffect::ScrollStops() {
    const double moved = Period() > 0 ? double(progress.cycleMs) / Period() : 0;
    for (QGradientStop &stop : stops) {
        stop.first += moved;
    }
    const auto wrapped = std::find_if(stops.begin(), stops.end(), [](const auto &stop) { return stop.first > 1; });
    std::optional<QColor> atBorder;
    // The border cuts the way between two stops, so both ends of the picture need the colour at
    // the cut. Stops at 0.6 and 0.9 moved by 0.25 lie at 0.85 and 1.15; the share is 0.15 / 0.3,
    // so the colour halfway between them goes to 0 and to 1.
    if (wrapped != stops.begin() && wrapped != stops.end()) {
        const QGradientStop &before = *(wrapped - 1);
        atBorder = MixPixels(float((1 - before.first) / (wrapped->first - before.first)), wrapped->second.rgb(),
                             before.second.rgb());
    }
    for (QGradientStop &stop : stops) {
        stop.first -= stop.first > 1 ? 1 : 0;
    }
    // Pegs at 0 and at 1 now meet; the last one goes before the first.
    double &last = stops.last().first;
    last -= last > 0 && last < 1 ? kEdge : 0;
    if (atBorder) {
        // In front, so that they are set first: a peg exactly at 0 or 1 then replaces them with
        // its own colour.
        stops.prepend({1, *atBorder});
        stops.prepend({0, *atBorder});
    }
}

void CGradientEffect::FillWithStops(bool reversed) {
    QGradient gradient = MakeGradient(shape, direction, image.size());
    for (const QGradientStop &stop : qAsConst(stops)) {
        // A holding peg whose successor is at 0 has its second stop just below 0, and QGradient
        // refuses positions outside 0 to 1.
        if (stop.first >= 0 && stop.first <= 1) {
            gradient.setColorAt(reversed ? 1 - stop.first : stop.first, stop.second);
        }
    }
    QPainter(&image).fillRect(image.rect(), gradient);
}

void CGradientEffect::Load(CProjectXml &file) {
    CEffect::Load(file);
    // These differ from the defaults of a new effect, which moves to the right. They stand for
    // settings that the project leaves out.
    moving = false;
    shape = GradientShape::Linear;
    direction = GradientDirection::None;
    file.ReadClamped("VNEGradLen", length, 0, kLongestMs);
    file.ReadClamped("VNEGradType", moving, 0, 1);
    file.ReadClamped("VNEGradEffect", shape, 0, int(GradientShape::Conical));
    file.ReadClamped("VNDirection", direction, 0, int(GradientDirection::DownLeft));
    ColorPeg peg;  // what one leaves out repeats the one before it
    file.ForEachIn("VNEParams", "VNEPeg", [&] {
        int percent = 0;
        file.ReadColor("VNEPegClr", peg.color);
        if (file.ReadClamped("VNEPegPos", percent, 0, 100)) {
            peg.position = percent / 100.0;
        }
        file.ReadBool("VNEPegFade", peg.fade);
        if (pegs.size() < kMostPegs) {
            pegs.push_back(peg);
        }
    });
}

void CGradientEffect::Save(CProjectXml &file) const {
    CEffect::Save(file);
    file.WriteInt("VNEGradLen", length);
    file.WriteInt("VNEGradType", moving);
    file.WriteInt("VNEGradEffect", int(shape));
    file.WriteInt("VNDirection", int(direction));
    file.WriteEffectList("VNEParams", "VNEPeg", int(pegs.size()), [&](int index) {
        const ColorPeg &peg = pegs[size_t(index)];
        file.WriteColor("VNEPegClr", peg.color);
        file.WriteHundredths("VNEPegPos", peg.position);
        file.WriteBool("VNEPegFade", peg.fade);
    });
}
