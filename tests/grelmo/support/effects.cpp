/*
 * Turns the text of one element into a live effect and back, and makes pictures easy to compare as
 * text. Loading and saving each use an XML file object of their own, so only the effect carries
 * data from one to the other.
 */
#include "tests/grelmo/support/effects.h"

#include <gtest/gtest.h>

#include <QTest>

#include "grelmo/project/file/project_xml.h"

EffectArea CEffectProject::WholeArea() {
    whole = project.Layout().WholeSelection();
    return {whole, 0, project.Layout()};
}

std::unique_ptr<CEffect> CEffectProject::Load(const QString &element) {
    CProjectXml file(project.Layout());
    int type = 0;
    EXPECT_TRUE(file.LoadXml("<VNFile>" + element.toUtf8() + "</VNFile>") && file.SelectElement("VNEffect"));
    // The type must be read before there is an effect, since it decides what MakeEffect builds.
    file.ReadInt("Type", type);
    std::unique_ptr<CEffect> effect = MakeEffect(EffectType(type));
    effect->Load(file);
    return effect;
}

QString CEffectProject::Saved(const CEffect &effect) {
    CProjectXml file(project.Layout());
    file.NewDocument();
    effect.Save(file);
    const QString xml = file.GetXml(0);
    // The cut starts at the first opening tag, so effects nested in a step effect stay inside.
    return xml.left(xml.indexOf("</VNFile>")).mid(xml.indexOf("<VNEffect"));
}

void AwaitPicture(CAwaitedEffect &effect) {
    EXPECT_TRUE(QTest::qWaitFor([&effect] { return effect.FetchPicture(); }, 120'000));
}

std::string Letters(const QImage &image, const std::vector<QColor> &colors) {
    std::string text;
    for (int y = 0; y < image.height(); ++y) {
        text += y > 0 ? " " : "";
        for (int x = 0; x < image.width(); ++x) {
            const auto found = std::find(colors.begin(), colors.end(), image.pixelColor(x, y));
            // Colours 0 to 9 give digits; further ones would give the characters after "9".
            text += found == colors.end() ? '?' : char('0' + (found - colors.begin()));
        }
    }
    return text;
}
