/*
 * Offers the given actions as a grid of large buttons, to be clicked or marked by steps and then
 * accepted. open() builds the buttons anew each time, moveSelection() moves the mark, and accept()
 * closes the menu and triggers the marked action. m_buttons and m_offered are filled together, so
 * that one index fits both, and m_marked follows the button that is checked.
 */
#include "training/windows/main/WinVelmontBigMenu.h"

#include <QAction>
#include <QGridLayout>
#include <QToolButton>

WinVelmontBigMenu::WinVelmontBigMenu(const QList<QAction *> &actions, QWidget *parent)
    : VelmontDialog(parent), m_actions(actions)
{
    setWindowTitle(tr("Menü"));
    setModal(true);
    setStyleSheet(
        "QToolButton { font-size: 16pt; padding: 8px; border-radius: 10px;"
        "              border: 4px solid transparent; }"
        "QToolButton:checked { border-color: #2878c0; background: white; color: black; }");
    (new QGridLayout(this))->setSizeConstraint(QLayout::SetFixedSize);
}

void WinVelmontBigMenu::open(bool on)
{
    if (!on)
        return reject();
    // A second call must not rebuild the buttons and lose the mark.
    if (isVisible())
        return;

    constexpr int columns = 4;
    qDeleteAll(std::exchange(m_buttons, {}));
    m_offered.clear();
    for (QAction *action : m_actions) {
        // A checked action, such as the current view, is already in effect.
        if (!action->isEnabled() || action->isChecked())
            continue;
        const int index = m_buttons.size();
        auto *button = new QToolButton(this);
        button->setText(action->iconText());
        button->setIcon(action->icon());
        button->setIconSize({100, 100});
        button->setMinimumWidth(160);
        button->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
        button->setFocusPolicy(Qt::NoFocus);
        button->setCheckable(true);
        button->setAutoExclusive(true);
        // A click toggles the button before it emits clicked(), so m_marked is right by the time
        // accept() reads it.
        connect(button, &QToolButton::toggled, this, [this, index](bool isMarked) {
            if (isMarked)
                m_marked = index;
        });
        connect(button, &QToolButton::clicked, this, &WinVelmontBigMenu::accept);
        // Index 5 lands in row 1, column 1.
        static_cast<QGridLayout *>(layout())->addWidget(button, index / columns, index % columns);
        m_buttons += button;
        m_offered += action;
    }
    m_marked = 0;
    moveSelection(0);
    layout()->activate();
    show();
}

void WinVelmontBigMenu::moveSelection(int step)
{
    // Adding the size lets a step back from the first button reach the last: with 6 buttons, (0 -
    // 1 + 6) % 6 is 5. A step must not go back by more than the number of buttons, or the index
    // would turn negative.
    if (!m_buttons.isEmpty())
        m_buttons[(m_marked + step + m_buttons.size()) % m_buttons.size()]->setChecked(true);
}

void WinVelmontBigMenu::accept()
{
    VelmontDialog::accept();
    // Later: the action may ask something, and whoever handed on the key is not done yet.
    if (QAction *action = m_offered.value(m_marked))
        QMetaObject::invokeMethod(action, &QAction::trigger, Qt::QueuedConnection);
}
