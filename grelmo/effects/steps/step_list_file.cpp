// The steps in the project file.
#include <QtCore/QBuffer>
#include <QtGui/QImageReader>

#include "common/base/safe_file.h"
#include "common/files/attribute_text.h"
#include "grelmo/effects/steps/effect_runtime.h"
#include "grelmo/effects/steps/step_list.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/layout/matrix_layout.h"

namespace {

/// The largest picture with four bytes a pixel, and its header.
constexpr qint64 kMostImageBytes = 4 * kMostPixels + 1024;

QImage ReadImage(const CProjectXml &file) {
    QString text;
    if (!file.ReadString("VNEImage", text)) {
        return {};
    }
    QByteArray data = Unpack(HexToData(TextOf(text.toLatin1())), kMostImageBytes).value_or(QByteArray());
    QBuffer buffer(&data);
    QImageReader reader(&buffer);
    const QSize size = reader.size();
    if (size.isEmpty() || qint64(size.width()) * size.height() > kMostPixels) {
        return {};
    }
    return reader.read().convertToFormat(kImageFormat);
}

/// Packing hundreds of them would hold up the windows.
void WriteImage(CProjectXml &file, const QImage &image) {
    if (!image.isNull()) {
        file.WriteData("VNEImage", [image] {
            QBuffer buffer;
            image.save(&buffer, "BMP");
            return buffer.data();
        });
    }
}

void ReadLevels(const CProjectXml &file, CEffectStep &step) {
    QString text;
    file.ReadString("VNELevels", text);
    for (const QByteArray &item : text.toLatin1().split(';')) {
        const QVector<int> fields = TextToIntList(TextOf(item));
        if (fields.size() == 3) {
            step.SetLevel(fields[0], fields[1], quint8(fields[2]));
        }
    }
}

void WriteLevels(CProjectXml &file, const QVector<StepLevel> &levels) {
    QByteArray text;
    for (const StepLevel &entry : levels) {
        text += IntListToText({entry.universe, entry.channel, entry.level}) + ';';
    }
    text.chop(1);
    file.WriteString("VNELevels", QString::fromLatin1(text));
}

void WriteGroup(CProjectXml &file, const CPresetEffect &preset) {
    file.AddElement("VNEffect");
    file.WriteInt("Type", int(preset.kind));
    preset.Save(file);
    file.AddElement("VNSelection");
    preset.selection.Save(file);
}

}  // namespace

void CStepList::LoadGroup(CProjectXml &file, const CEffectStep &model) {
    int kind = 0;
    file.ReadInt("Type", kind);
    std::unique_ptr<CPresetEffect> preset = CPresetEffect::Make(PresetKind(kind));
    if (!preset || !file.Within("VNSelection", [&] { preset->selection.Load(file); })) {
        return;
    }
    preset->Load(file);
    preset->fixtures = FixturesInSelection(preset->selection, file.Layout());
    CEffectRuntime runtime;
    runtime.SetEffect(std::move(preset), file.Layout());
    runtime.Generate();
    const int first = steps.Count();
    InsertPresetSteps(runtime, first, model);
    for (int index = first; index < steps.Count(); ++index) {
        steps.At(index)->SetLevels(model.LevelsByHand());  // also over those of the effect
    }
}

void CStepList::LoadSteps(CProjectXml &file) {
    file.ForEachIn("VNESteps", "VNEStep", [&] {
        auto step = std::make_unique<CEffectStep>();
        file.ReadClamped("VNESFade", step->fade, 0, kLongestStepMs);
        file.ReadClamped("VNESWait", step->wait, 0, kLongestStepMs);
        step->image = ReadImage(file);
        ReadLevels(file, *step);
        if (!file.Within("VNEffect", [&] { LoadGroup(file, *step); })) {
            steps.Append(std::move(step));
        }
    });
}

void CStepList::SaveSteps(CProjectXml &file) const {
    const ElementRef list = file.AddElement("VNESteps");
    file.WriteInt("VNENum", steps.Count());
    for (const int index : RowStarts()) {
        const CEffectStep &step = *steps.At(index);
        file.AddElement(list, "VNEStep");
        file.WriteInt("VNESFade", step.fade);
        file.WriteInt("VNESWait", step.wait);
        WriteImage(file, step.image);
        const QVector<StepLevel> levels = step.group ? step.LevelsByHand() : step.Levels();
        if (!step.group || !levels.isEmpty()) {
            WriteLevels(file, levels);
        }
        if (step.group) {
            WriteGroup(file, *step.group);
        }
        file.Breathe();
    }
}
