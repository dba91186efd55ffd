#pragma once

#include "tarvik/document/editing/edit_levels.h"

/// Colours applied to the selected fixtures. Component 0 to 2 are the three of the profile's colour model, 3 is white.
class CColorEdit {
public:
    explicit CColorEdit(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CColorEdit)

    void SetColor(const HeadColor &color, Heads heads);
    void SetHeadColor(int head, const HeadColor &color, Heads heads);
    void SetColorChannel(int component, quint8 value, quint8 fine, Heads heads);
    void SetHeadColorChannel(int head, int component, quint8 value, quint8 fine, Heads heads);

    void RecordColorChannel(int component, quint8 value, quint8 fine, Heads heads);
    void RecordHeadColorChannel(int head, int component, quint8 value, quint8 fine, Heads heads);
    void ReleaseColorChannel(int component, Heads heads);  // any other component: all of them
    void ReleaseHeadColorChannel(int head, int component, Heads heads);

    /// One head of one fixture from a colour in red, green and blue. After the last one: FinishDrawing.
    void SetFixtureColor(CFixture &fixture, int head, const HeadColor &rgb);
    void FinishDrawing();

    /// An effect's colour into the levels of the edited scene, where the effect's channel setting sends it.
    void WriteFixtureColor(const CColorEffect &effect, const CFixture &fixture, int cell, quint8 red, quint8 green,
                           quint8 blue, quint8 white);

private:
    void Apply(Heads heads, SelectionEdit edit);
    void SetComponent(int head, int component, quint8 value, quint8 fine, Heads heads);
    void Record(int head, int component, quint8 value, quint8 fine, Heads heads);
    void Release(int head, int component, Heads heads);

    CShow &show;
};
