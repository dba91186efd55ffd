#pragma once

#include "grelmo/project/layout/wiring.h"
#include "grelmo/windows/patch/parts/volume_view.h"

class CTestOutput;

/// A regular matrix with its wiring: where it begins, where each universe does, and the one fixture that is lit on the
/// rig, because it was clicked, looked up or reached by test play.
class C3DMatrixView : public CVolumeView {
    Q_OBJECT

public:
    static constexpr int kNone = -1;

    C3DMatrixView(CTestOutput &output, QWidget *parent) : CVolumeView(parent), output(output) {}

    /// Nothing is lit afterwards. A rig that can't be addressed isn't drawn, and has no fixtures.
    void SetWiring(const Wiring &newWiring);
    int FixtureCount() const { return int(fixtures.size()); }
    void ShowPath(bool on);
    bool ShowsPath() const { return showsPath; }
    /// Then only the lit fixture has a colour.
    void SetPlaying(bool on);

    /// By its place in the wiring, or none.
    void Light(int fixture);
    void SelectByAddress(int channel);
    void Recolor();

signals:
    /// Of the fixture that was clicked.
    void setAddress(int channel);

protected:
    bool Pick(const QPoint &point) override;

private:
    template <class Test>
    void LightFirst(Test test);

    CTestOutput &output;
    Wiring wiring;
    std::vector<WiredFixture> fixtures;
    int lit = kNone;
    bool showsPath = false, isPlaying = false;
};
