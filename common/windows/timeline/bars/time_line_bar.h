#pragma once

#include <QHash>
#include <functional>
#include <optional>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_bar.h"
#include "common/windows/timeline/time_line_look.h"

class CHMSMsTimeEdit;
class QGridLayout;
class QLabel;
class QToolButton;
struct TimeLineParts;

/// A tool bar of a time line: two rows of buttons, and fields behind them. It keeps no state of its own: Refresh shows
/// what the time line is like now, so a button whose command was refused springs back by itself.
class CTimeLineBar : public CCustomToolBar {
    Q_OBJECT

public:
    explicit CTimeLineBar(TimeLineParts &parts);

    /// Without a text the caller sets the tool tip.
    QToolButton *AddButton(int row, int column, LinePic picture, std::optional<Text> tip, std::function<void()> action);
    void Refresh();
    /// Texts and pictures.
    void Retranslate();

protected:
    QToolButton *AddSwitch(int row, int column, LinePic picture, std::optional<Text> tip, std::function<void()> action);
    /// Once, after the buttons and before the fields.
    void AddFieldBox(int column);
    void AddField(Text label, QWidget *field);
    /// `changed` hears only of a time that differs from the one shown.
    CHMSMsTimeEdit *AddTimeField(Text label, std::function<void(int)> changed);
    void ShowTime(CHMSMsTimeEdit &field, int ms);
    void ShowPicture(QToolButton &button, LinePic picture);
    /// Turns an option of the time line round, if the user may.
    void Toggle(bool &option);

    virtual void ShowState() = 0;

    TimeLineParts &parts;

private:
    struct Button {
        QToolButton *button;
        LinePic picture;
        std::optional<Text> tip;
    };

    std::vector<Button> buttons;
    std::vector<std::pair<QLabel *, Text>> labels;
    QHash<const CHMSMsTimeEdit *, int> shownTimes;
    QGridLayout *fields = nullptr;
    bool isRefreshing = false;
};
