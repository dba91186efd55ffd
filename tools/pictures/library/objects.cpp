// Fixtures in the round: fifteen views of one turn side by side, 128 x 128 each, which the profile editor plays.
#include <QPolygonF>
#include <QVector3D>
#include <QtMath>
#include <algorithm>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// A sheet is 15 * 128 = 1920 pixels wide, and the model turns by 360 / 15 = 24 degrees from view
// to view.
constexpr int kFrames = 15;

// A flat polygon. Its corners must run counter-clockwise as seen from outside: Draw takes the
// normal from the first three and drops faces that look away, so a face wound the other way would
// vanish.
struct Face {
    QVector<QVector3D> corners;
    QColor color;
    bool lit = false;    // glows by itself
    double forward = 0;  // thin parts are drawn after the wall that they lie on
};

/// Put together from boxes and round parts. Y points up, the light leaves towards positive Z; about 2 units high.
class CModel {
public:
    // Size is the full extent: 1.6 reaches from -0.8 to 0.8 around the middle. Returns the model
    // itself, so that calls can be chained.
    CModel &Box(QVector3D middle, QVector3D size, const QColor &color, bool lit = false) {
        const QVector3D h = size / 2;
        for (int axis = 0; axis < 3; ++axis) {
            for (const int side : {-1, 1}) {
                QVector3D normal, u, v;
                normal[axis] = side * h[axis];
                u[(axis + 1) % 3] = h[(axis + 1) % 3];
                v[(axis + 2) % 3] = h[(axis + 2) % 3];
                // u x v points along the positive axis; for the opposite face the two change
                // places, which turns its normal outwards.
                if (side < 0) {
                    std::swap(u, v);
                }
                const QVector3D at = middle + normal;
                faces.append({{at - u - v, at + u - v, at + u + v, at - u + v}, color, lit});
            }
        }
        return *this;
    }

    /// A can along an axis (0 to 2); its ends may differ in size, and the far end can glow.
    CModel &Tube(QVector3D middle, int axis, double length, double near, double far, const QColor &color,
                 const QColor &end = {}) {
        constexpr int kSides = 18;
        QVector<QVector3D> rims[2];
        for (int i = 0; i < kSides; ++i) {
            const double a = i * 2 * M_PI / kSides;
            for (const int side : {0, 1}) {
                QVector3D point;
                const double r = side ? far : near;
                // Side 0, the near end, lands at minus half the length. On the Y axis near is
                // therefore the bottom, and on the Z axis far is the front.
                point[axis] = float((side - 0.5) * length);
                point[(axis + 1) % 3] = float(r * cos(a));
                point[(axis + 2) % 3] = float(r * sin(a));
                rims[side].append(middle + point);
            }
        }
        // A face is sorted by one mean depth, so a small disc off the middle of a turned wall can
        // count as behind it: a lens at x = 0.525 loses 0.525 * sin(0.5), about 0.25, in the first
        // view. The extra 1.5 outweighs that.
        const double forward = length < 0.1 ? 1.5 : 0;
        for (int i = 0; i < kSides; ++i) {
            const int k = (i + 1) % kSides;
            faces.append({{rims[0][i], rims[0][k], rims[1][k], rims[1][i]}, color, false, forward});
        }
        // Without an end colour the cap is shaded like the body; with one it counts as lit and
        // shows that colour unchanged, even a dark one.
        faces.append({rims[1], end.isValid() ? end : color, end.isValid(), forward});
        // The rim runs counter-clockwise as seen from the far end, so the near cap needs it
        // backwards, but only after the sides have used it.
        std::reverse(rims[0].begin(), rims[0].end());
        faces.append({rims[0], color, false});
        return *this;
    }

    /// Lenses in rows on a face that looks along Z.
    CModel &Lenses(QVector3D middle, double width, double height, int columns, int rows) {
        const QColor colors[] = {"#FF5046", "#50E65A", "#5082FF", "#FFFFFF"};
        // The smaller pitch decides, so that lenses never touch: 1.8 x 1 with 6 columns and 3 rows
        // gives min(0.3, 0.333) * 0.4 = 0.12.
        const double r = std::min(width / columns, height / rows) * 0.4;
        for (int i = 0; i < columns * rows; ++i) {
            const QVector3D at(float(((i % columns + 0.5) / columns - 0.5) * width),
                               float(((i / columns + 0.5) / rows - 0.5) * height), 0);
            // Column plus row picks the colour, so direct neighbours differ. A lens is 0.05 thick
            // around its middle: at z = 0.2 it starts at 0.175, the front of a wall 0.35 thick.
            Tube(middle + at, 2, 0.05, r, r, "#323232", colors[(i % columns + i / columns) % 4]);
        }
        return *this;
    }

    // Width runs between the middles of the arms, each 0.12 thick, so 1.15 leaves 1.03 for the
    // head. y is the middle of their height.
    CModel &Yoke(double width, double height, double y) {
        const QColor color("#5A5F69");
        Box({float(-width / 2), float(y), 0}, {0.12F, float(height), 0.3F}, color);
        Box({float(width / 2), float(y), 0}, {0.12F, float(height), 0.3F}, color);
        return *this;
    }

    // Paints from back to front without a depth buffer: each face is turned around Y, tilted to be
    // seen from slightly above, projected, shaded and sorted. One depth per face can't resolve
    // faces that pierce each other.
    void Draw(QPainter &p, double turn) const {
        struct Seen {
            QPolygonF outline;
            double depth;
            QColor color;
        };
        QVector<Seen> seen;
        const double tilt = 0.38;
        for (const Face &face : faces) {
            QPolygonF outline;
            QVector<QVector3D> turned;
            double depth = face.forward;
            for (const QVector3D &corner : face.corners) {
                const double x = corner.x() * cos(turn) + corner.z() * sin(turn);
                const double z0 = -corner.x() * sin(turn) + corner.z() * cos(turn);
                const double y = corner.y() * cos(tilt) - z0 * sin(tilt);
                const double z = corner.y() * sin(tilt) + z0 * cos(tilt);
                turned.append(QVector3D(float(x), float(y), float(z)));
                // The eye is 6 units from the origin, so z must stay below 6. A unit measures 46
                // pixels at z = 0 and 276 / 5 = 55.2 at z = 1.
                const double scale = 46 * 6 / (6 - z);
                outline << QPointF(64 + x * scale, 66 - y * scale);
                depth += z / face.corners.size();
            }
            const QVector3D normal = QVector3D::normal(turned[1] - turned[0], turned[2] - turned[0]);
            if (normal.z() <= -0.05F) {
                continue;
            }
            // The normal is already turned, so the light stays at the upper left in front while
            // the object turns. Its direction is almost 1 long, which keeps the factor from 0.42
            // to 1 and the channels within 255.
            const double light =
                0.42 + 0.58 * std::max(0.F, QVector3D::dotProduct(normal, QVector3D(-0.35F, 0.62F, 0.7F)));
            const QColor color = face.lit ? face.color
                                          : QColor(int(face.color.red() * light), int(face.color.green() * light),
                                                   int(face.color.blue() * light));
            seen.append({outline, depth, color});
        }
        // Nearer faces paint over farther ones; at equal depth the part added later stays on top,
        // which a plain sort wouldn't promise.
        std::stable_sort(seen.begin(), seen.end(), [](const Seen &a, const Seen &b) { return a.depth < b.depth; });
        for (const Seen &face : seen) {
            // An outline in the fill's own colour closes the hairlines that antialiasing leaves
            // between neighbouring faces.
            p.setPen(QPen(face.color, 0.6));
            p.setBrush(face.color);
            p.drawPolygon(face.outline);
        }
    }

private:
    QVector<Face> faces;
};

void SaveObject(const QString &path, const CModel &model) {
    CPaper paper(128 * kFrames, 128);
    for (int i = 0; i < kFrames; ++i) {
        paper.painter.save();
        paper.painter.translate(i * 128, 0);
        paper.painter.fillRect(0, 0, 128, 128, QColor("#16171C"));
        // Perspective enlarges near parts, which could otherwise reach into the next view.
        paper.painter.setClipRect(0, 0, 128, 128);
        // Starts at 0.5, about 29 degrees, and ends one step before a full turn, so the views
        // repeat without a doubled one.
        model.Draw(paper.painter, i * 2 * M_PI / kFrames + 0.5);
        paper.painter.restore();
    }
    paper.Save(path);
}

const QColor kBody("#8C919B");
const QColor kDark("#5F646E");
const QColor kLight("#FFE68C");

// Unless round is set, this is only the foot and the arms, and the caller adds the head.
CModel HeadOnYoke(bool round) {
    CModel model;
    model.Box({0, -0.85F, 0}, {1.1F, 0.35F, 0.9F}, kDark).Yoke(1.15, 1, -0.25);
    if (round) {
        model.Tube({0, 0.2F, 0.05F}, 2, 1.0, 0.42, 0.46, kBody, kLight);
    }
    return model;
}

}  // namespace

// The chained calls return a reference to a temporary model, which lives until save has returned;
// SaveObject draws at once and keeps nothing of it.
void DrawObjects(const QString &folder) {
    const auto save = [&folder](const QString &name, const CModel &model) {
        SaveObject(folder + name + ".png", model);
    };
    save("LED/LED1", CModel().Tube({0, 0, 0}, 2, 0.35, 0.95, 0.95, kBody).Lenses({0, 0, 0.2F}, 1.2, 1.2, 4, 4));
    save("LED/LED2", CModel().Box({0, 0, 0}, {1.6F, 1.6F, 0.35F}, kBody).Lenses({0, 0, 0.2F}, 1.4, 1.4, 4, 4));
    save("LED/LED3", CModel().Box({0, 0, 0}, {1.9F, 1.1F, 0.35F}, kBody).Lenses({0, 0, 0.2F}, 1.8, 1, 6, 3));
    save("LED/LED4", CModel().Tube({0, 0, 0}, 2, 0.9, 0.55, 0.7, kBody).Lenses({0, 0, 0.47F}, 0.9, 0.9, 3, 3));
    save("LED/LED5", CModel().Box({0, 0, 0}, {2.3F, 0.4F, 0.4F}, kBody).Lenses({0, 0, 0.22F}, 2.2, 0.36, 8, 1));
    save("LED/LED6", CModel().Box({0, 0, 0}, {1.8F, 0.9F, 0.4F}, kBody).Lenses({0, 0, 0.22F}, 1.7, 0.85, 2, 1));
    save("LED/LED7", CModel().Box({0, 0, 0}, {2.2F, 0.2F, 0.3F}, kDark).Lenses({0, 0, 0.3F}, 2.2, 0.55, 4, 1));
    save("LED/LED8", CModel().Tube({0, 0, 0}, 2, 0.2, 0.35, 0.35, kBody, kLight));
    save("LED/LED9", CModel().Box({0, 0, 0}, {0.6F, 0.6F, 0.2F}, kBody).Lenses({0, 0, 0.12F}, 0.5, 0.5, 1, 1));
    save("LED/LED10", CModel().Tube({0, 0, 0}, 0, 2.3, 0.14, 0.14, "#E6F0FF"));
    save("LED/LED11", CModel()
                          .Box({0, -0.5F, 0}, {2.3F, 0.25F, 0.5F}, kDark)
                          .Box({0, 0.1F, 0}, {2.2F, 0.45F, 0.45F}, kBody)
                          .Lenses({0, 0.1F, 0.25F}, 2.1, 0.4, 8, 1));
    save("TRAD/TRAD1", CModel()
                           .Tube({0, 0, 0}, 2, 1.6, 0.45, 0.6, kDark, kLight)
                           .Yoke(1.35, 1, 0.3)
                           .Box({0, 0.8F, 0}, {1.45F, 0.1F, 0.3F}, kDark));
    save("SCAN/SCAN1",
         CModel().Box({0, 0, -0.2F}, {0.7F, 0.6F, 1.6F}, kBody).Box({0, 0, 0.85F}, {0.08F, 0.5F, 0.4F}, "#BED7EB"));
    save("MH/MH1", HeadOnYoke(true));
    save("MH/MH2",
         HeadOnYoke(false).Tube({0, 0.2F, 0.05F}, 2, 0.7, 0.5, 0.5, kBody).Lenses({0, 0.2F, 0.42F}, 0.75, 0.75, 3, 3));
    save("MH/MH3", HeadOnYoke(false).Tube({0, 0.2F, 0.1F}, 2, 1.5, 0.36, 0.42, kBody, kLight));
    save("MH/MH4",
         HeadOnYoke(false).Box({0, 0.2F, 0}, {0.95F, 0.95F, 0.5F}, kBody).Lenses({0, 0.2F, 0.27F}, 0.9, 0.9, 2, 2));
    save("MH/MH6", CModel()
                       .Box({0, -0.7F, 0}, {2.2F, 0.3F, 0.6F}, kDark)
                       .Box({0, 0, 0}, {2, 0.6F, 0.5F}, kBody)
                       .Lenses({0, 0, 0.27F}, 1.9, 0.5, 4, 1));
    save("MH/MH7",
         HeadOnYoke(false).Box({0, 0.3F, 0}, {1, 1.1F, 0.4F}, kBody).Lenses({0, 0.3F, 0.22F}, 0.95, 1.05, 5, 5));
    save(
        "LASER/LASER1",
        CModel().Box({0, 0, 0}, {1.3F, 0.7F, 1.2F}, kDark).Box({0, 0.1F, 0.61F}, {0.4F, 0.2F, 0.04F}, "#50FF64", true));

    save("OTHER/OTHER1",
         CModel().Box({0, -0.2F, 0}, {1, 0.7F, 1.5F}, kDark).Tube({0, -0.1F, 0.85F}, 2, 0.25, 0.12, 0.08, kBody));
    save("OTHER/OTHER2",
         CModel().Tube({0, 0, 0}, 2, 0.5, 0.9, 0.9, kDark, "#3C4150").Box({0, -0.95F, 0}, {1.2F, 0.12F, 0.7F}, kBody));
    save("OTHER/OTHER3",
         CModel().Box({0, 0, 0}, {2, 0.8F, 0.4F}, kBody).Box({0, 0, 0.21F}, {1.8F, 0.25F, 0.04F}, "#FFFFFF", true));
    // Near is the lower end here, so the two cones meet at y = 0 with the same radius of 0.9.
    save("OTHER/OTHER4",
         CModel().Tube({0, 0.4F, 0}, 1, 0.8, 0.9, 0.5, "#AFB9C8").Tube({0, -0.4F, 0}, 1, 0.8, 0.5, 0.9, "#AFB9C8"));
    save("OTHER/OTHER5", CModel().Box({0, 0, 0}, {1.8F, 0.8F, 0.8F}, kDark).Lenses({0, 0, 0.42F}, 1.6, 0.4, 6, 1));
    save("OTHER/OTHER6", CModel()
                             .Box({0, -0.4F, 0}, {1.2F, 0.5F, 1.2F}, kDark)
                             .Tube({0, 0.2F, 0}, 1, 0.9, 0.25, 0.4, "#FF9646", QColor("#FFD250")));
    save("OTHER/OTHER7",
         CModel().Box({0, 0, 0}, {1.8F, 1.1F, 0.12F}, kDark).Box({0, 0, 0.07F}, {1.7F, 1, 0.02F}, "#5A8CFF", true));
    save("OTHER/OTHER8", CModel()
                             .Box({0, 0, 0}, {1, 1.7F, 0.8F}, kDark)
                             .Tube({0, 0.4F, 0.42F}, 2, 0.06, 0.25, 0.25, kBody, "#282C34")
                             .Tube({0, -0.35F, 0.42F}, 2, 0.06, 0.4, 0.4, kBody, "#282C34"));
    save("OTHER/OTHER9",
         CModel().Tube({0, -0.3F, 0}, 1, 1.2, 0.4, 0.4, kBody).Tube({0, 0.5F, 0}, 1, 0.4, 0.2, 0.12, kDark));
    save("OTHER/OTHER10", CModel().Box({0, 0, 0}, {1.2F, 1.2F, 1.2F}, kBody));
}
