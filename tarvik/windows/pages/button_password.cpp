#include "tarvik/windows/pages/button_password.h"

#include "common/base/password.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"

bool UnlockButton(QWidget *parent, const QString &password, bool &unlocked, bool isHeld) {
    if (password.isEmpty() || unlocked) {
        return true;
    }
    unlocked = MatchesPassword(AskPassword(parent, Translate(Text::Lock), QStringLiteral("Password :")), password);
    return unlocked && !isHeld;
}
