#pragma once

#include <QWidget>
#include <functional>

#include "common/widgets/form.h"
#include "tarvik/effects/playing/effect_worker.h"
#include "tarvik/windows/effects/effect_tools.h"

class CEffectCursor;
class CEffectSlider;
class QBoxLayout;
struct EffectChannels;

/// The editor of one kind of effect, as the effects window drives it. Its effect belongs to the show's runtime, which
/// has to keep it for as long as the editor lives. Only the user's changes mark the effect as modified.
///
/// Frames are computed on another thread: until they are there the former ones play on.
class CEffectWnd : public QWidget {
    Q_OBJECT

public:
    CEffect &Effect() const { return edited; }
    bool IsComputing() const { return computing; }

    /// Binds the effect to the selected fixtures. `matrix` is the one selected matrix, or null.
    virtual void SetTarget(CMatrix *matrix) = 0;
    /// Claims the channels that the effect drives: only those reach the output, and their controls show "Fx".
    virtual void MarkChannels() = 0;

    // Where the preview is: a frame, and the ms in it. -1 without a preview.
    virtual void SetPosition(int frame, int offset);
    virtual int GetFrame() const { return -1; }
    virtual int GetOffset() const { return -1; }
    /// Moves the preview on. Returns the position of a video in ms, else -1.
    virtual int Tick(int elapsedMs);

    virtual EffectTools Tools() const { return {}; }
    virtual void UseTool(EffectTool tool);
    /// The scene gives the effect less time than it takes.
    virtual void LimitLength(int ms);
    /// The editing ends. Afterwards the runtime holds the frames of the effect as it is now, or none.
    virtual void Finish();

    /// Its two panes stand side by side where they fit into the width, else one above the other.
    void ArrangeFor(int width);

signals:
    void effectLenChanged(int ms);
    void toolsChanged();
    void channelsChanged();  ///< it drives others now

protected:
    explicit CEffectWnd(std::unique_ptr<CEffect> effect);

    /// All that it shows, in one pane or in two; the second takes the free room.
    void SetPane(QLayout *content);
    void SetPanes(QWidget *first, QWidget *second);
    /// On a small screen only so many tiles have room beside the cursor.
    static constexpr int kTilesInNarrowRow = 3;
    bool IsNarrow() const { return narrow; }
    virtual void PlaceTiles();  ///< after that has changed
    /// Made with the first call; the subclass lays it out.
    CEffectCursor *Cursor();
    /// A tile that the cursor serves. `change` hears what the user does to it.
    CEffectSlider *NewSlider(const Form::CCaption &label, Icon32 icon, std::pair<int, int> range, int value,
                             const std::function<void(int)> &change);

    /// Binds the effect anew; its frames are gone.
    void Bind(CMatrix *matrix);
    /// Changes that come while frames are computed are computed together afterwards.
    void Recompute();
    void DropFrames();
    /// The runtime of a copy of the effect, which may have changed since.
    virtual void Computed(CEffectRuntime &computed);

    static void ShowEffectChannels(const EffectChannels &channels);
    static void MarkChannelType(int channelType);

    void paintEvent(QPaintEvent *event) override;

    CEffectRuntime &runtime;

private:
    void StopComputing();

    CEffect &edited;
    CEffectWorker worker;
    bool computing = false, isOutdated = false;
    bool narrow = false;
    QBoxLayout *panes;
    CEffectCursor *cursorBox = nullptr;
};
