/*
 * Shows an object's name, link and lock and writes back what the user changes there. showObject()
 * takes the object and fills the tabs. Meanwhile m_isFilling is set, so editedObject() gives null
 * and signals from the controls change nothing. The slots for name, link and lock first compare
 * control and object, so an unchanged value has no effect. An event filter on the child widgets
 * decides which keys a field may keep.
 */
#include "HalcyonGui/pages/ObjectPage.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/pages/ObjectHeader.h"
#include "HalcyonGui/widgets/OpenLink.h"
#include "HalcyonGui/widgets/QColorPickFrame.h"
#include "core/ConfigManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/UndoStack.h"

#include <QFileDialog>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QTabWidget>

namespace {

/// The style draws them as dark as text; so many of them would drown it.
void lightenSeparators(const QWidget &page)
{
    for (QFrame *line : page.findChildren<QFrame *>()) {
        // Labels are frames too, so the shape has to tell the lines apart.
        if (line->frameShape() != QFrame::HLine)
            continue;
        QPalette colors = line->palette();
        colors.setColor(QPalette::Dark, page.palette().window().color().darker(112));
        line->setPalette(colors);
    }
}

} // namespace

ObjectPage::ObjectPage(QWidget *parent, Qt::WindowFlags flags) : QWidget(parent, flags)
{
    connect(GeoObjectManager::instance(), &GeoObjectManager::sigAboutToRemoveObject, this,
            [this](GvGeoObject *object) {
                // clear() is virtual, so a derived page also ends its own work with the object.
                if (object == m_object)
                    clear();
            });
}

void ObjectPage::setupPage()
{
    lightenSeparators(*this);
    m_tabs = findChild<QTabWidget *>();
    m_header = findChild<ObjectHeader *>();
    setTabOrder(m_header->openLinkButton, m_header->lockButton); // the name comes first
    connect(m_tabs, &QTabWidget::currentChanged, this, &ObjectPage::slotFillCurrentTab);
    connect(m_header->nameLineEdit, &QLineEdit::editingFinished, this,
            &ObjectPage::slotObjectNameChanged);
    connect(m_header->linkLineEdit, &QLineEdit::editingFinished, this,
            &ObjectPage::slotLinkChanged);
    connect(m_header->linkPushButton, &QPushButton::clicked, this, &ObjectPage::slotLinkPushButton);
    connect(m_header->openLinkButton, &QPushButton::clicked, this, &ObjectPage::slotOpenLink);
    connect(m_header->lockButton, &QPushButton::toggled, this, &ObjectPage::slotLockButtonToggled);
    // Only controls that exist now get the filter; one made later would keep all its keys.
    for (QWidget *control : findChildren<QWidget *>())
        control->installEventFilter(this);
    // textEdited comes from the user's typing, not from setText(), so filling the field leaves it
    // untouched.
    for (const QLineEdit *field : findChildren<QLineEdit *>())
        connect(field, &QLineEdit::textEdited, this, [this] { m_untouchedField = nullptr; });
}

ObjectPage::~ObjectPage()
{
    // The children are deleted by QWidget's destructor, when this class's members are already
    // gone.
    for (QObject *control : findChildren<QObject *>())
        control->disconnect(this); // a field reports the loss of its focus even while it goes
}

// Keys

/// The program has commands for some keys that fields know as well. It gets them, by way of the
/// page's parents, unless the field has use for them.
bool ObjectPage::eventFilter(QObject *control, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (type == QEvent::MouseButtonPress && control == m_untouchedField)
        m_untouchedField = nullptr;
    // The filter sits on widgets only, which is what allows the cast of the control.
    if ((type != QEvent::ShortcutOverride && type != QEvent::KeyPress)
        || isForField(static_cast<QKeyEvent &>(*event), static_cast<QWidget *>(control)))
        return QWidget::eventFilter(control, event);
    // Returning true keeps the key from the field; being ignored, it goes on to the parents or is
    // tried as a shortcut.
    event->ignore();
    return true;
}

bool ObjectPage::isForField(const QKeyEvent &key, const QWidget *field) const
{
    // Undo belongs to the field only while its text differs from the object's; otherwise it is the
    // program's. holdsTyping() needs an object, hence the first test.
    if (key.matches(QKeySequence::Undo))
        return m_object && holdsTyping(field);
    // The mask makes Shift+Del on the keypad count as well.
    const bool deletesObjects =
        key.key() == Qt::Key_Delete && (key.modifiers() & ~Qt::KeypadModifier) == Qt::ShiftModifier;
    return !deletesObjects || field != m_untouchedField;
}

bool ObjectPage::holdsTyping(const QWidget *field) const
{
    return (field == m_header->nameLineEdit
            && m_header->nameLineEdit->text() != m_object->getName())
           || (field == m_header->linkLineEdit
               && m_header->linkLineEdit->text() != m_object->getLink());
}

// Picking

void ObjectPage::activatePicking(bool on)
{
    if (g_mainWindow)
        g_mainWindow->slotActivatePicking(on);
}

void ObjectPage::switchOwnPicking(bool on)
{
    if (on)
        emit sigResetPickMode(); // whoever picked before switches picking off, so this comes first
    activatePicking(on);
}

// The object

void ObjectPage::showObject(GvGeoObject *object)
{
    m_untouchedField = nullptr;
    m_object = object;
    // The qualified call passes over overrides of the slot, but fillTabs() in it is virtual and
    // still fills the derived page's tabs.
    ObjectPage::slotFillCurrentTab();
}

void ObjectPage::clear()
{
    m_object = nullptr;
}

void ObjectPage::refresh()
{
    if (!m_object)
        return;
    const QScopedValueRollback filling(m_isFilling, true);
    fillGeneralTab();
    fillAppearanceTab(); // and no more: filling the tab of a flight ends the flight
}

void ObjectPage::endUndoStep()
{
    UndoStack::endRunOf(m_object->getId());
}

void ObjectPage::slotFillCurrentTab()
{
    if (!m_object)
        return;
    // The rollback restores the former value, not false, so a fill within another doesn't end the
    // outer one early.
    const QScopedValueRollback filling(m_isFilling, true);
    fillTabs();
}

void ObjectPage::fillTabs()
{
    fillGeneralTab();
    fillAppearanceTab();
}

void ObjectPage::fillGeneralTab()
{
    showText(m_header->nameLineEdit, m_object->getName());
    showText(m_header->linkLineEdit, m_object->getLink());
    // This emits toggled when the state changes; during a fill slotLockButtonToggled() ignores it.
    m_header->lockButton->setChecked(m_object->isLocked());
}

void ObjectPage::slotObjectNameChanged()
{
    const QString typed = m_header->nameLineEdit->text();
    // editingFinished can come for Enter and again when the focus goes; the second time the names
    // are equal.
    if (!editedObject() || typed == m_object->getName())
        return;
    const QString name = GeoObjectManager::instance()->makeUniqueName(typed);
    rename(name);
    endUndoStep();
    // The unique name may differ from the typed one. The field now agrees with the object, so the
    // next Undo goes to the program.
    showText(m_header->nameLineEdit, name);
    emit sigObjectNameChanged(m_object->getId(), name);
}

void ObjectPage::rename(const QString &name)
{
    m_object->changeName(name);
}

void ObjectPage::slotLinkChanged()
{
    const QString link = m_header->linkLineEdit->text();
    if (!editedObject() || link == m_object->getLink())
        return;
    m_object->changeLink(link);
    endUndoStep();
    showText(m_header->linkLineEdit, link);
}

void ObjectPage::slotLinkPushButton()
{
    if (!m_object)
        return;
    const QString file =
        QFileDialog::getOpenFileName(this, tr("Wähle eine Verknüpfung"), m_linkFolder);
    if (file.isEmpty())
        return;
    m_linkFolder = QFileInfo(file).path();
    // setText() doesn't emit editingFinished, so the slot is called by hand. It asks for the
    // object again, which may have gone while the dialog was open.
    m_header->linkLineEdit->setText(file);
    slotLinkChanged();
}

void ObjectPage::slotOpenLink()
{
    if (!m_object)
        return;
    // A link still being typed is taken over first, as linkToOpen() reads the object.
    slotLinkChanged();
    openLink(this, linkToOpen(), ConfigManager::instance()->picViewer);
}

QString ObjectPage::linkToOpen() const
{
    return m_object->getLink();
}

void ObjectPage::slotLockButtonToggled(bool isLocked)
{
    if (!editedObject() || isLocked == m_object->isLocked())
        return;
    m_object->setLocked(isLocked);
    m_object->setModified(true);
    // Virtual, so a path page also disables or enables its point buttons.
    fillGeneralTab();
}

void ObjectPage::showText(QLineEdit *field, const QString &text)
{
    // Equal text alone isn't enough to return: a field with a history still needs setText() to
    // drop it.
    if (field->text() == text && !field->isUndoAvailable() && !field->isRedoAvailable())
        return;
    field->setText(text); // what has been typed so far can't be taken back or redone any more
    if (!field->hasFocus())
        field->setCursorPosition(0); // a long one shows its beginning
}

void ObjectPage::showColor(QColorPickFrame *frame, const ColorRGBA &color)
{
    // A colour with a part outside 0 to 1 leaves the frame as it is.
    const auto fits = [](float part) { return part >= 0 && part <= 1; };
    if (fits(color.r) && fits(color.g) && fits(color.b))
        frame->setColor({color.getRed255(), color.getGreen255(), color.getBlue255()});
}

ColorRGBA ObjectPage::colorOf(const QColorPickFrame *frame)
{
    const QColor color = frame->getColor();
    return {color.red() / 255.0, color.green() / 255.0, color.blue() / 255.0};
}

int ObjectPage::toTransparency(float alpha)
{
    // An alpha of 0.75 gives 25. Adding 0.5 rounds, so that 30 percent, stored as 0.7, comes back
    // as 30. Values out of range count as opaque.
    return alpha >= 0 && alpha <= 1 ? int((1 - alpha) * 100 + 0.5) : 0;
}

int ObjectPage::toPercent(double factor)
{
    constexpr double slack = 1 + 1e-6; // what the user has set to 29 must not come back as 28
    // 0.29 * 100 falls just short of 29, and the slack lifts it over. The cap keeps huge factors
    // within int.
    return factor > 0 ? int(std::min(factor * 100 * slack, 1e9)) : 0;
}
