#pragma once

#include <QWidget>
#include <optional>

#include "tarvik/windows/presets/lists/presets_list.h"
#include "tarvik/windows/profiles/presets/preset_library.h"

class QTabWidget;

/// Offers ready-made presets, of which one may be the current one.
class CPresetTab : public QWidget {
    Q_OBJECT

public:
    std::optional<PresetEntry> CurrentEntry() const;

signals:
    void selChanged();

protected:
    using QWidget::QWidget;

    void SetCurrentList(CPresetsList *list);

    CPresetsList *currentList = nullptr;
};

/// Plain colours, which are dragged out of the picker, and presets of several colours.
class CColorTab : public CPresetTab {
public:
    explicit CColorTab(QWidget *parent);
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
