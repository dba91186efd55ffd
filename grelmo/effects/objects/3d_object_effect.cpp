/*
 * Draws a grid of equal solids that share one pose and colour, taken from a sequence of key
 * frames. The effect only keeps the settings and advances the sequence; it posts orders with the
 * current pose, and a painter turns them into draw calls, keeping its solid from one order to the
 * next. A kind that isn't in the table yields no icon, no new name and no picture.
 */
#include "grelmo/effects/objects/3d_object_effect.h"

#include "grelmo/effects/effect_colors.h"
#include "grelmo/effects/gl/shapes.h"
#include "grelmo/project/file/project_xml.h"

namespace {

/// The grid is a square that reaches this far from the centre.
constexpr float kHalfGrid = 10;
constexpr int kHighestSpeed = 10;

template <class Solid>
std::unique_ptr<C3DObject> Make() {
    return std::make_unique<Solid>();
}

struct Kind {
    const char *name;
    std::unique_ptr<C3DObject> (*make)();
};
/// In the order of ObjectKind.
constexpr Kind kKinds[] = {{"Cubes", Make<C3DCube>}, {"Spheres", Make<C3DSphere>}, {"Pyramids", Make<C3DPyramid>}};

// The cast makes a negative number huge, so a single comparison rejects it along with those past
// the end.
const Kind *FindKind(ObjectKind kind) {
    return size_t(kind) < std::size(kKinds) ? &kKinds[size_t(kind)] : nullptr;
}

class CGridPainter {
public:
    struct Order {
        const Kind *kind = nullptr;
        QSize repeats;
        QVector3D color;
        QMatrix4x4 pose;
    };

    void Draw(CGlCanvas &canvas, const Order &order) {
        if (!order.kind) {
            return;
        }
        // Pointers into kKinds are compared, so the solid is built at the first order and again
        // only when the kind changes.
        if (std::exchange(kind, order.kind) != order.kind) {
            object = kind->make();
        }
        object->color = order.color;
        const QMatrix4x4 projection = FlatProjection(canvas.Size(), kHalfGrid);
        // Cuts the side from -10 to 10 into equal pieces and takes their middles: 4 repeats give
        // -7.5, -2.5, 2.5 and 7.5.
        const auto centre = [](int index, int count) { return kHalfGrid * (float(2 * index + 1) / float(count) - 1); };
        // All is of one colour, so it doesn't matter which face lies in front: no depth test, no culling.
        for (int column = 0; column < order.repeats.width(); ++column) {
            for (int row = 0; row < order.repeats.height(); ++row) {
                object->transform.setToIdentity();
                object->transform.translate(centre(column, order.repeats.width()), centre(row, order.repeats.height()));
                // Multiplied from the right, the pose acts before the shift, so a rotation doesn't
                // swing the solid around the middle of the grid.
                object->transform *= order.pose;
                object->Draw(canvas, projection);
            }
        }
    }

private:
    const Kind *kind = nullptr;
    std::unique_ptr<C3DObject> object;
};

}  // namespace

EffectIcon C3DObjectEffect::Icon() const {
    return FindKind(objectKind) ? EffectIcon(QStringLiteral("Objects.png"), int(objectKind)) : EffectIcon();
}

void C3DObjectEffect::InitName() {
    if (const Kind *kind = FindKind(objectKind)) {
        name = QLatin1String(kind->name);
    }
}

void C3DObjectEffect::Init(const EffectArea &area) {
    C3DViewEffect::Init(area);
    sequence.Start();
}

void C3DObjectEffect::Order(CGlMailbox &mailbox, const QSize &size) const {
    const Transformation &pose = sequence.Pose();
    // Load limits the repeats, but they are public, so the upper limit is applied again here.
    const QSize repeats = QSize(repeatX, repeatY).boundedTo({kMostRepeats, kMostRepeats});
    mailbox.Post<CGridPainter>(size, {FindKind(objectKind), repeats, VectorOf(pose.color), pose.Matrix()});
}

void C3DObjectEffect::Load(CProjectXml &file) {
    C3DViewEffect::Load(file);
    file.ReadClamped("VNERepeatX", repeatX, 1, kMostRepeats);
    file.ReadClamped("VNERepeatY", repeatY, 1, kMostRepeats);
    file.ReadHundredths("VNESpeed", sequence.speed, 0, kHighestSpeed);
    // The limits admit every int, so an unknown kind isn't turned into a known one.
    file.ReadClamped("VNEObject", objectKind, INT_MIN, INT_MAX);
    file.ForEachIn("VNETransfos", "VNETransfo", [&] {
        Transformation frame;
        if (!file.ReadClamped("VNEDuration", frame.duration, 0, INT_MAX)) {
            return;
        }
        file.ReadColor("VNEColor", frame.color);
        file.ReadPoint3D("VNESize", frame.size);
        file.ReadPoint3D("VNEPos", frame.position);
        file.ReadPoint3D("VNERot", frame.rotation);
        // Frames are added to those already there, so loading expects an effect that has none.
        sequence.transformations.push_back(frame);
    });
}

void C3DObjectEffect::Save(CProjectXml &file) const {
    C3DViewEffect::Save(file);
    file.WriteInt("VNERepeatX", repeatX);
    file.WriteInt("VNERepeatY", repeatY);
    file.WriteHundredths("VNESpeed", sequence.speed);
    file.WriteInt("VNEObject", int(objectKind));
    file.WriteEffectList("VNETransfos", "VNETransfo", int(sequence.transformations.size()), [&](int index) {
        const Transformation &frame = sequence.transformations[size_t(index)];
        file.WriteInt("VNEDuration", frame.duration);
        file.WriteColor("VNEColor", frame.color);
        file.WritePoint3D("VNESize", frame.size);
        file.WritePoint3D("VNEPos", frame.position);
        file.WritePoint3D("VNERot", frame.rotation);
    });
}
