/*
 * Reads and writes the parameters, the view options and the offline devices of a project. The view
 * options fill two places: the cells go to the layout, where matrices are measured with them, and
 * the rest to content.view. Each writer leaves out what its reader can do without, such as gaps
 * between cells that touch, so the conditions on both sides have to change together. Sizes, gaps,
 * opacities and positions are stored as whole hundredths.
 */
#include "grelmo/project/file/sections.h"

namespace {

// Each saved file gets this version, whatever version was read into the content.
constexpr const char *kShowVersion = "1.2.0";
// View units. Without a size there would be no pitch to divide by.
constexpr float kSmallestCell = 0.01f, kLargestCell = 1000;

using AxisNames = std::array<const char *, 3>;
// In the order x, y, z, by which QVector3D is indexed.
constexpr AxisNames kSizeNames{"VNMCellSizeX", "VNMCellSizeY", "VNMCellSizeZ"};
constexpr AxisNames kSpacingNames{"VNMCellSpaceX", "VNMCellSpaceY", "VNMCellSpaceZ"};

/// Older files have one value for all three axes.
QVector3D ReadAxes(const CProjectXml &file, const char *oneName, const AxisNames &names, QVector3D axes, float lowest) {
    // The single attribute wins when it is there: a "VNMCellSize" of 20 makes all three axes 0.2.
    // `axes` comes in with the fallback, and an axis that is missing or out of range keeps it.
    for (int axis = 0; axis < 3; ++axis) {
        file.ReadHundredths(file.HasAttribute(oneName) ? oneName : names[size_t(axis)], axes[axis], lowest,
                            kLargestCell);
    }
    return axes;
}

void WriteAxes(CProjectXml &file, const AxisNames &names, QVector3D axes) {
    // Only the form with three names is written.
    for (int axis = 0; axis < 3; ++axis) {
        file.WriteHundredths(names[size_t(axis)], axes[axis]);
    }
}

void ReadCells(const CProjectXml &file, ViewOptions &view, CellGeometry &cells) {
    // Sizes fall back on these and not on the cells of the project that was open before.
    const CellGeometry defaults;
    file.ReadBool("VNMatrixType", view.separateCells);
    cells.size = ReadAxes(file, "VNMCellSize", kSizeNames, defaults.size, kSmallestCell);
    if (!view.separateCells) {
        // Cells that touch have no gap along x and y. WriteViewOptions stores no gaps for them, so
        // the one along z stays as it came.
        cells.spacing = {0, 0, cells.spacing.z()};
        return;
    }
    cells.spacing = ReadAxes(file, "VNMCellSpace", kSpacingNames, defaults.spacing, 0);
    if (!file.HasAttribute("VNMCellSpace")) {
        // Back to the default first, so that a file without a usable "VNMAlpha" doesn't keep the
        // opacity of the view before. With the single gap attribute the opacity isn't read at all.
        view.cellAlpha = ViewOptions().cellAlpha;
        file.ReadHundredths("VNMAlpha", view.cellAlpha, 0, 1);
    }
}

void ReadBackground(CProjectXml &file, ViewBackground &background) {
    QString text;
    if (!file.ReadString("VNBackground", text)) {
        // Only the switch is turned off; file, opacity and rectangle stay.
        background.shown = false;
        return;
    }
    QStringList parts = text.split('|');
    // The order is shown, file, opacity, fit. The fixed parts are taken from both ends and what
    // remains is the name: "1|a|b.png|80|0" is shown, doesn't fit, has opacity 0.8 and the file
    // "a|b.png". With fewer than four parts nothing is taken over.
    if (parts.size() >= 4) {
        background.shown = parts.takeFirst().toInt() == 1;
        // A hidden background counts as fitted, so no rectangle is looked for.
        background.fit = parts.takeLast().toInt() == 1 || !background.shown;
        background.opacity = float(std::clamp(parts.takeLast().toInt(), 0, 100) / 100.0);
        background.file = file.LocateMedia(parts.join('|'), background.shown);  // a name may have such a sign too
    }
    if (background.shown && !background.fit) {
        file.ReadRect("VNBackRect", background.rect);
    }
}

void WriteBackground(CProjectXml &file, const ViewBackground &background) {
    // ReadBackground takes the parts by their place, so the order is fixed. An opacity of 0.29f is
    // stored as 29.
    const QStringList parts{QString::number(background.shown), background.file,
                            QString::number(TruncateScaled(background.opacity, 100)), QString::number(background.fit)};
    file.WriteString("VNBackground", parts.join('|'));
    if (background.shown && !background.fit) {
        file.WriteRect("VNBackRect", background.rect);
    }
}

}  // namespace

void ReadParams(CProjectXml &file, ProjectContent &content) {
    file.Within("VNParams", [&] {
        file.ReadString("ShowVersion", content.version);
        if (!file.ReadBool("VNProjectMode", content.dmxOutput)) {
            // Here a missing attribute doesn't leave the content alone: the mode is set to false.
            content.SetProjectMode(false);
        }
        file.ReadBool("VNMatrixMode", content.layout.is3D);
        // The list stays unset without the element, and becomes an empty one when the element is
        // there without nodes. The return leaves only the reader of "VNParams".
        if (!file.Within("VNArtNodes", [&] { content.artNetNodes.emplace(); })) {
            return;
        }
        file.ForEachIn("VNArtNodes", "VNArtNode", [&] {
            if (QString text; file.ReadString("VNArtNodeData", text)) {
                content.artNetNodes->append(text);
            }
        });
    });
}

void WriteParams(CProjectXml &file, const ProjectContent &content) {
    file.AddElement(file.RootElement(), "VNParams");
    file.WriteString("ShowVersion", kShowVersion);
    file.WriteBool("VNProjectMode", content.dmxOutput);
    file.WriteBool("VNMatrixMode", content.layout.is3D);
    // An unset list and an empty one are written alike, without an element.
    const QStringList nodes = content.artNetNodes.value_or(QStringList());
    if (!nodes.isEmpty()) {
        file.AddArtNodesElement(nodes.size());
    }
    for (const QString &node : nodes) {
        file.AddArtNodeElement(node);
    }
}

void ReadViewOptions(CProjectXml &file, ProjectContent &content) {
    ViewOptions &view = content.view;
    file.Within("VNViewOptions", [&] {
        ReadCells(file, view, content.layout.cells);
        view.color = QColor();  // a view in the skin's colour stores none
        file.ReadColor("VNViewClr", view.color);
        ReadBackground(file, view.background);
        // The element alone decides: when it lacks an attribute, the position still counts and
        // that number stays as it was. A "VNZoom" of 150 is a zoom of 1.5.
        view.hasPosition = file.Within("VNViewPosition", [&] {
            file.ReadHundredths("VNZoom", view.zoom);
            file.ReadHundredths("VNPosX", view.x);
            file.ReadHundredths("VNPosY", view.y);
        });
    });
}

void WriteViewOptions(CProjectXml &file, const ProjectContent &content) {
    const ViewOptions &view = content.view;
    file.AddElement(file.RootElement(), "VNViewOptions");
    file.WriteBool("VNMatrixType", view.separateCells);
    WriteAxes(file, kSizeNames, content.layout.cells.size);
    // ReadCells asks for opacity and gaps under the same condition.
    if (view.separateCells) {
        file.WriteHundredths("VNMAlpha", view.cellAlpha);
        WriteAxes(file, kSpacingNames, content.layout.cells.spacing);
    }
    AttributeWriter{file}("VNViewClr", view.color);
    WriteBackground(file, view.background);
    if (view.hasPosition) {
        // Comes last, because it moves the cursor: an attribute written after it would land on the
        // position.
        file.AddElement("VNViewPosition");
        file.WriteHundredths("VNZoom", view.zoom);
        file.WriteHundredths("VNPosX", view.x);
        file.WriteHundredths("VNPosY", view.y);
    }
}

void ReadDevices(CProjectXml &file, ProjectContent &content) {
    file.ForEachIn("VNDevices", "VNDevice", [&] {
        // A device without a model is skipped. Each one starts from a new OfflineDevice, so no
        // universes are carried over from the one before.
        if (OfflineDevice device; file.ReadString("VNDevRef", device.model)) {
            file.ReadIntList("VNUniverses", device.universes);
            content.devices.push_back(device);
        }
    });
}

void WriteDevices(CProjectXml &file, const ProjectContent &content) {
    if (content.devices.empty()) {
        return;
    }
    const ElementRef list = file.AddList(file.RootElement(), "VNDevices", int(content.devices.size()));
    for (const OfflineDevice &device : content.devices) {
        // The list is named as the parent, since the cursor is still on the device before.
        file.AddElement(list, "VNDevice");
        file.WriteString("VNDevRef", device.model);
        file.WriteIntList("VNUniverses", device.universes);
    }
}
