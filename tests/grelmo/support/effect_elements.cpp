/*
 * Builds one sample XML element for each effect type from 2 to 13, as text that a project file can
 * hold. A small helper joins the shared attribute strings to those of the effect and puts child
 * elements, such as colours, steps or parameters, between the tags. The steps effect holds further
 * effects inside itself; these are written out by hand and so go without the shared attributes.
 * Nothing is kept between calls.
 */
#include "tests/grelmo/support/effect_elements.h"

namespace {

// Element puts these into each outer tag, so an effect's own list must not repeat one of them: XML
// forbids the same attribute twice in a tag.
const QString kCommon = R"(VNName="Layer" VNBeatMode="1" VNMode="14")";
const QString kArea = R"(VNEArea="1" VNERcArea="1|2|30|40" VNERcDisplay="5|6|70|80")";
// Each colour has its value in another byte: 1, 2 * 256 = 512 and 3 * 65536 = 196608. Swapped
// bytes would therefore change the numbers.
const QString kColors =
    R"(<VNEColors VNENum="3"><VNEColor VNEClr="1"/><VNEColor VNEClr="512"/><VNEColor VNEClr="196608"/></VNEColors>)";
const QString kSelection = R"(<VNSelection><VNMatrixRects VNNumber="1"><VNMatrixRect><VNMatrixAreas VNNumber="1">
    <VNMatrixArea VNMatrix="0" VNArea="0|1|0|0"/></VNMatrixAreas></VNMatrixRect></VNMatrixRects></VNSelection>)";

QString Element(int type, const QString &attributes, const QString &children = {}) {
    // The type fills %1 first; then both texts go in together in one pass, so a percent sign in
    // the attributes would not be taken for another place to fill.
    const QString start = QString(R"(<VNEffect Type="%1" %2 %3)").arg(type).arg(kCommon, attributes).trimmed();
    return children.isEmpty() ? start + "/>" : start + ">" + children + "</VNEffect>";
}

}  // namespace

// The order is that of the types without a gap, so type t stands at index t - 2: the steps effect,
// type 11, is at index 9. A new type belongs at the end to keep this.
QStringList EffectElements() {
    return {
        Element(2, R"(VNEFile="a.png" )" + kArea),
        Element(3, R"(VNESpeed="7" VNEFile="a.gif")"),
        Element(4, R"(VNEFile="a.avi" VNEVideoLen="900" VNEVideoStart="100" VNEVideoStop="800" )" + kArea),
        Element(5, R"(VNESpeed="7" VNEText="Hi you" VNEFontFamily="Serif" VNEFontPointSize="9" VNEFontWeight="75"
                      VNEFontItalic="1" VNEOffset="-2" VNDirection="3" VNETextClr="255" VNEBackClr="256")"),
        Element(6, R"(VNESpeed="7" VNEType="7" VNENum="3" VNESize="5" VNESpace="4" VNEFade="0" VNEFadeSize="3"
                      VNESens="1" VNEVertical="1")",
                kColors),
        Element(7, R"(VNEType="448" VNESize="3" VNESpeed="7" VNEColor="255" VNEColor2="256" VNESound="1")"),
        Element(8, R"(VNEType="2" VNEFile="p.png" VNENum="250" VNEZoom="11" VNESize="6" VNESpeed="17" VNERot="-90"
                      VNEDuration="2" VNEParam1="8" VNEParam2="9" VNEGravity="25" VNPosX="29" VNPosY="-57")",
                kColors),
        Element(9, R"(VNERepeatX="2" VNERepeatY="3" VNESpeed="129" VNEObject="2")",
                R"(<VNETransfos VNENum="1"><VNETransfo VNEDuration="70" VNEColor="255" VNESize="29|57|58"
                   VNEPos="-29|1|2" VNERot="36000|3|4"/></VNETransfos>)"),
        Element(10, R"(VNESpeed="7" VNEType="4" VNENum="3" VNESize="5" VNESpace="4" VNEFade="0" VNEFadeSize="3"
                       VNESens="1" VNDirection="2")",
                kColors),
        Element(11, R"(VNESpeed="7")",
                R"(<VNESteps VNENum="9"><VNEStep VNESFade="80" VNESWait="90" VNELevels="0|3|4;254|511|255"/>
                   <VNEStep VNESFade="40" VNESWait="0"><VNEffect Type="3" VNESId="4" VNELen="160" VNEPhi="5"
                   VNEIntensity="90"><VNEParams VNENum="1"><VNECurveParam VNEType="3" VNEPhi="1" VNEOffset2="2"
                   VNEAmpli="3" VNEPHase="4" VNEOffset="5" VNEFade="6" VNERatio="29" VNEFine="1" VNEActivChan="1"
                   VNEChanType="1" VNEChanNum="1"/></VNEParams>)" +
                    kSelection + R"(</VNEffect></VNEStep>
                   <VNEStep VNESFade="200" VNESWait="0"><VNEffect Type="4" VNELen="800" VNEPhi="5" VNEShapeType="2"
                   VNEStart="1" VNENbControls="2" VNENbPtsPerCtrl="2" VNESens="1"><VNEParams VNENum="2">
                   <VNEPanTiltPos VNEPosX="100" VNEPosY="200"/><VNEPanTiltPos VNEPosX="3000" VNEPosY="4000"/>
                   </VNEParams>)" +
                    kSelection + "</VNEffect></VNEStep></VNESteps>"),
        Element(12, R"(VNESpeed="7")"),
        Element(13, R"(VNEGradLen="700" VNEGradType="0" VNEGradEffect="2" VNDirection="8")",
                R"(<VNEParams VNENum="2"><VNEPeg VNEPegClr="255" VNEPegPos="29" VNEPegFade="0"/>
                   <VNEPeg VNEPegClr="256" VNEPegPos="57" VNEPegFade="1"/></VNEParams>)"),
    };
}
