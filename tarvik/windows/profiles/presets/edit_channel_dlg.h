#pragma once

#include <optional>

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "tarvik/windows/presets/lists/presets_list.h"
#include "tarvik/windows/profiles/presets/profile_presets_wnd.h"

class CProfile;
class CProfileChannel;
class QTabWidget;

/// Where the user divides a copy of a channel into presets, taken from the libraries at the left.
class CEditChannelDlg : public CEntryDlg {
public:
    CEditChannelDlg(const CProfile &profile, const CProfileChannel &channel, QWidget *parent);
    ~CEditChannelDlg() override;

    /// The links of its presets must be resolved anew.
    const CProfileChannel &Channel() const;
    void done(int result) override;

private:
    enum Action { kAdd, kRemove, kUpdate, kCopy, kPaste, kReversePaste, kActionCount };

    void AddLibraries(int channelType);
    QWidget *NewToolBar();
    std::optional<PresetEntry> CurrentEntry() const;
    void UpdateActions();

    QTabWidget *libraries;
    CProfilePresetsWnd *list;
    std::array<QAction *, kActionCount> actions{};
    CFieldsCopy copy{*this, *list};
};
