#include "training/windows/users/WinVelmontLogin.h"

#include "training/courses/SLConfig.h"
#include "training/database/SLUser.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/TreeItems.h"
#include "training/windows/users/Passwords.h"
#include "training/windows/users/WinVelmontPassword.h"
#include "training/windows/users/WinVelmontUsers.h"

#include <QKeyEvent>

WinVelmontLogin::WinVelmontLogin(Purpose purpose, QWidget *parent)
    : VelmontDialog(parent), m_purpose(purpose)
{
    setupUi(this);
    connect(pbNewUser, &QPushButton::clicked, this, &WinVelmontLogin::slotNewUser);
    connect(tree, &QTreeWidget::itemSelectionChanged, this,
            [this] { pbOk->setEnabled(!userIds().isEmpty()); });
    pbOk->setEnabled(false);
    tree->fill(false);

    if (purpose == PickSeveral) {
        setWindowTitle(tr("Benutzerauswahl"));
        lbHeading->setText(tr("Wessen Trainings?"));
        tree->setSelectionMode(QAbstractItemView::MultiSelection);
        loginFields->hide();
        pbNewUser->hide();
        return;
    }

    // A list would take the letters of a password for a name: the mouse leads to no other field.
    tree->setFocusProxy(lePassword);
    lePassword->setFocus();
    cbDevice->installEventFilter(this);
    connect(tree, &QTreeWidget::itemDoubleClicked, this, &WinVelmontLogin::accept);
    tree->setCurrentUser(SLConfig::instance()->lastUser);
    if (userIds().isEmpty())
        stepThroughTree(tree, 1);
    fillWithDevices(cbDevice, SLConfig::instance()->lastDevice);
    cbDevice->setEnabled(cbDevice->count() > 0);
    lbNoDevice->setVisible(cbDevice->count() == 0);
}

int WinVelmontLogin::deviceHandle() const
{
    return cbDevice->count() > 0 ? cbDevice->currentData().toInt() : -1;
}

/// The field for the password has no use for these keys: they choose the rider.
void WinVelmontLogin::keyPressEvent(QKeyEvent *event)
{
    constexpr std::array keysOfTree{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown};
    if (std::count(keysOfTree.begin(), keysOfTree.end(), event->key()))
        static_cast<QObject *>(tree)->event(event); // what it leaves must not come back here
    else
        VelmontDialog::keyPressEvent(event);
}

/// Who comes to the devices with the Tab key and types means his password, too.
bool WinVelmontLogin::eventFilter(QObject *watched, QEvent *event)
{
    const auto isLetter = [](const QString &text) {
        return !text.isEmpty() && text[0].isPrint() && !text[0].isSpace(); // Space opens the box
    };
    if (event->type() != QEvent::KeyPress || !isLetter(static_cast<QKeyEvent *>(event)->text()))
        return VelmontDialog::eventFilter(watched, event);
    lePassword->setFocus();
    return lePassword->event(event);
}

void WinVelmontLogin::slotNewUser()
{
    if (!Passwords::admitAdministrator(this, &SLConfig::manageUserNeedsAdmin))
        return;
    WinVelmontUsers users(this);
    users.slotNewUser();
    users.exec();
    tree->fill(false);
    tree->setCurrentUser(users.tree->currentUserId());
}

void WinVelmontLogin::accept()
{
    const QList<int> ids = userIds();
    if (!ids.isEmpty() && (m_purpose == PickSeveral || admit(ids.first())))
        VelmontDialog::accept();
}

bool WinVelmontLogin::admit(int userId)
{
    SLUser user;
    user.load(userId);
    // Whoever types a password is not the rider who has none.
    if (user.hasEmptyPassword() && lePassword->text().isEmpty())
        return !SLConfig::instance()->passwordRequired || WinVelmontPassword(userId, this).exec();
    if (user.checkPassword(lePassword->text()))
        return true;

    Passwords::sayWrong(this);
    lePassword->clear();
    lePassword->setFocus();
    return false;
}
