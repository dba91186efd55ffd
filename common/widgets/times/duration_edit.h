#pragma once

#include <QTime>
#include <QWidget>
#include <vector>

#include "common/widgets/times/time_fields.h"

class CFocusSpinBox;

enum class TimeEditSize {
    Compact,  ///< 18 pixels high, for panels full of controls
    Small,    ///< the same with larger buttons
    Large,    ///< for fingers
};

/// Edits a duration in milliseconds: a field for each unit, and one pair of buttons that steps the field clicked last,
/// shown highlighted, carrying into the larger ones.
class CDurationEdit : public QWidget {
    Q_OBJECT

public:
    CDurationEdit(const TimeFields &fields, TimeEditSize size, QWidget *parent = nullptr);
    ~CDurationEdit() override;

    int GetTime() const;
    /// Silent, and not held to the range before the next step or edit.
    void SetTime(int ms);
    /// 0 to 24 hours at first; editors without an hours field 0 to 1 hour.
    void SetRange(int minimum, int maximum);

    /// Chooses the field that the buttons step. Nothing happens without such a field.
    void SelectField(TimeUnit unit);

signals:
    /// The user stepped the time or finished editing a field. Always within the range.
    void timeChanged(int ms);

protected:
    bool focusNextPrevChild(bool next) override {
        return GoToNextField(boxes, next) || QWidget::focusNextPrevChild(next);
    }

private:
    void AddField(const TimeField &field, TimeEditSize size);
    void AddButton(bool up, TimeEditSize size);
    void OnFocusChanged(size_t index);
    void OnFinished(size_t index);
    void Step(bool up);
    void Deselect();

    TimeFields fields;
    std::vector<CFocusSpinBox *> boxes;  ///< one for each field
    size_t selected = 0;
    int minimum = 0;
    int maximum;
    bool updating = false;
};

// The sets of fields that are in use.

class CHMSMsTimeEdit : public CDurationEdit {
    Q_OBJECT

public:
    explicit CHMSMsTimeEdit(QWidget *parent = nullptr, TimeEditSize size = TimeEditSize::Compact)
        : CDurationEdit({{TimeUnit::Hours, 24}, kMinuteField, kSecondField, kFrameField}, size, parent) {}
};

class CMSMsTimeEdit : public CDurationEdit {
    Q_OBJECT

public:
    explicit CMSMsTimeEdit(QWidget *parent = nullptr, TimeEditSize size = TimeEditSize::Compact)
        : CDurationEdit({kMinuteField, kSecondField, kFrameField}, size, parent) {}
};

class CSMsTimeEdit : public CDurationEdit {
    Q_OBJECT

public:
    explicit CSMsTimeEdit(QWidget *parent = nullptr, TimeEditSize size = TimeEditSize::Compact)
        : CDurationEdit({{TimeUnit::Seconds, 3600}, kFrameField}, size, parent) {}
};

class CSTimeEdit : public CDurationEdit {
    Q_OBJECT

public:
    explicit CSTimeEdit(QWidget *parent = nullptr, TimeEditSize size = TimeEditSize::Compact)
        : CDurationEdit({{TimeUnit::Seconds, 60}}, size, parent) {}
};
