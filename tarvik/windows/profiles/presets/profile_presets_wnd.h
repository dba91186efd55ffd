#pragma once

#include "common/windows/profiles/card_list.h"
#include "tarvik/windows/profiles/presets/presets_editor.h"

/// The presets of a channel, the lowest at the bottom as on a fader, and the commands for them.
class CProfilePresetsWnd : public CCardList {
    Q_OBJECT

public:
    CProfilePresetsWnd(const CProfile &profile, const CProfileChannel &channel, QWidget *parent);

    const QVector<int> &Selection() const { return selection; }  // in the order in which they were pressed
    int ClipboardCount() const { return int(clipboard.size()); }
    bool ShowsParams() const { return showsParams; }
    void SetShowParams(bool show);

    /// Above the one that was selected last, else at the top.
    void AddPreset(const PresetEntry &entry);
    void UpdateSelected(const PresetEntry &entry);
    void RemoveSelected();
    void DeletePreset(int index);
    void Copy();
    void Paste(bool reversed);

    CPresetsEditor presets;

signals:
    void selChanged();

protected:
    int CardCount() const override { return presets.Count(); }
    CCard *NewCard() override;
    QColor DropColor() const override;
    void OnPressed(int card, const QMouseEvent &event) override;
    QPixmap DragPicture(int card) const override;
    void OnDragged(int card, int place, bool withCtrl) override;
    void OnDropped(const QMimeData &data, int place, bool withCtrl) override;

private:
    bool ShowInserted(int position, bool hadRoom);
    void Select(const QVector<int> &indexes);

    QVector<int> selection;
    std::vector<CProfilePreset> clipboard;  // from the lowest to the highest
    bool showsParams = false;
};
