#pragma once

#include "grelmo/effects/pictures/text_effect.h"
#include "grelmo/windows/effects/effect_wnd.h"

class CIconButton;
class QLineEdit;

/// Edits a text with its font, colours and movement. A new text begins in the style that was chosen last.
class CTextEffectWnd : public CEffectWnd {
public:
    CTextEffectWnd(const CEffect *source, QWidget *parent);

private:
    QLayout *CreateTextRows();
    QLayout *CreateLookRow();
    void SetFont(const QFont &font);
    void ShowStyle();
    void OnOffsetValueChanged(int value);

    CTextEffect &effect = Working<CTextEffect>();
    QLineEdit *textEdit;
    CIconButton *boldButton, *italicButton;
};
