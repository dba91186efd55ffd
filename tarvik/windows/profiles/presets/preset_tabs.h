#pragma once

#include <QWidget>
#include <optional>

#include "tarvik/windows/presets/lists/presets_list.h"
#include "tarvik/windows/profiles/presets/preset_library.h"

class CColorPicker;
class QTabWidget;

/// Offers ready-made presets, of which one may be the current one.
class CPresetTab : public QWidget {
    Q_OBJECT

public:
    virtual std::optional<PresetEntry> CurrentEntry() const;

signals:
    void selChanged();

protected:
    using QWidget::QWidget;

    void SetCurrentList(CPresetsList *list);

    CPresetsList *currentList = nullptr;
};

/// Plain colours from the picker, and presets of several colours. The picker's own is the current one until one of the
/// others is chosen.
class CColorTab : public CPresetTab {
public:
    explicit CColorTab(QWidget *parent);

    std::optional<PresetEntry> CurrentEntry() const override;

private:
    CColorPicker *picker;
};

/// Pages of pictures. Those of a page are read when it is first shown.
class CLibraryTab : public CPresetTab {
public:
    CLibraryTab(PresetLibrary library, int firstPage, QWidget *parent);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void ShowPage();

    const std::vector<PresetPage> pages;
    QTabWidget *tabs;
};
