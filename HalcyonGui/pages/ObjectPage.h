#pragma once

#include "base/ColorRGBA.h"
#include "core/GvGUID.h"

#include <QDir>
#include <QWidget>

class GvGeoObject;
class ObjectHeader;
class QColorPickFrame;
class QKeyEvent;
class QLineEdit;
class QTabWidget;

/// What all edit pages of the object manager share: the object they show, and its name, link and
/// lock. Showing an object never changes it, and a page lets go of it before it is deleted.
///
/// The form of a page derives from PathPage or PointPage. Controls that several forms have bear
/// the same name in each, by which these classes find them.
class ObjectPage : public QWidget
{
    Q_OBJECT

public:
    ~ObjectPage() override;

    virtual void clear(); ///< forgets the object, and ends what the page was doing with it
    bool isShowing(const GvGeoObject *object) const { return object && object == m_object; }
    /// The object has been changed elsewhere. What the user is doing on the page goes on, but what
    /// he is typing gives way to what the object says.
    void refresh();
    virtual void startNewObject() = 0; ///< the user has just made the object that is shown
    QTabWidget *tabs() const { return m_tabs; }

public slots:
    virtual void slotFillCurrentTab(); ///< shows the object anew

signals:
    void sigObjectNameChanged(GvGUID id, QString name);
    void sigUpdate();        ///< the user has changed what the views draw
    void sigResetPickMode(); ///< the page is about to switch picking on for itself

protected slots:
    void slotObjectNameChanged();
    void slotLinkChanged();
    void slotLinkPushButton();
    void slotOpenLink();
    void slotLockButtonToggled(bool isLocked);

protected:
    ObjectPage(QWidget *parent, Qt::WindowFlags flags);
    void setupPage(); ///< once the form has made its controls
    bool eventFilter(QObject *control, QEvent *event) override;

    void showObject(GvGeoObject *object);
    GvGeoObject *object() const { return m_object; }
    /// The object for a control's slot to change: none while the controls are being filled.
    GvGeoObject *editedObject() const { return m_isFilling ? nullptr : m_object; }
    /// Lets \a change work on the edited object, if there is one, and has the views show it.
    template <class Object, class Change>
    void edit(Change change)
    {
        if (!editedObject())
            return;
        change(static_cast<Object &>(*m_object));
        emit sigUpdate();
    }

    void endUndoStep(); ///< the next edit is another thing that the user does, even of this kind

    static void activatePicking(bool on); ///< in the views
    void switchOwnPicking(bool on);       ///< the same, after others have been told to stop

    // These are called with an object only.
    virtual void fillTabs();
    virtual void fillGeneralTab();
    virtual void fillAppearanceTab() = 0;
    virtual void rename(const QString &name);
    virtual QString linkToOpen() const;
    /// Whether the field says what the object does not know yet.
    virtual bool holdsTyping(const QWidget *field) const;

    // Between the values of objects and of controls
    static void showText(QLineEdit *field, const QString &text);
    static void showColor(QColorPickFrame *frame, const ColorRGBA &color);
    static ColorRGBA colorOf(const QColorPickFrame *frame);
    static int toTransparency(float alpha); ///< percent
    static float toAlpha(int transparency) { return float(100 - transparency) / 100; }
    static int toPercent(double factor);

    /// That of a new object, which has the focus before the user has turned to it.
    QWidget *m_untouchedField = nullptr;

private:
    bool isForField(const QKeyEvent &key, const QWidget *field) const;

    GvGeoObject *m_object = nullptr;
    bool m_isFilling = false;
    QTabWidget *m_tabs = nullptr;
    ObjectHeader *m_header = nullptr;
    QString m_linkFolder = QDir::currentPath();
};
