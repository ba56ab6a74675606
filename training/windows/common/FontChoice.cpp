#include "training/windows/common/FontChoice.h"

#include <QCoreApplication>
#include <QFontDialog>

std::optional<QFont> askForDigitFont(QWidget *parent, QFont present)
{
    // For a family that is only stood in for, the dialog would offer another one, and not in bold.
    present.setFamily(QFontInfo(present).family());

    bool isChosen = false;
    const QFont font =
        QFontDialog::getFont(&isChosen, present, parent,
                             QCoreApplication::translate("WinVelmontMain", "Ziffernschrift"));
    return isChosen ? std::optional(font) : std::nullopt;
}
