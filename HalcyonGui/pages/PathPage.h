#pragma once

#include "HalcyonGui/pages/ObjectPage.h"
#include "base/algebra/Vector.h"

#include <vector>

class Path;
class QAbstractButton;
class QLabel;
class QSlider;
class QSpinBox;

/// What the pages of lines and areas share: their appearance, and adding and deleting points.
/// While one of the pick buttons is down, each position picked in a view adds a point.
class PathPage : public ObjectPage
{
    Q_OBJECT

public:
    void setPath(Path *path);                 ///< ends the pick modes; null does nothing
    void deactivate() { m_isActive = false; } ///< picks are ignored until the next setPath()
    void clear() override;

    /// Releases the pick buttons, all but \a spared. Picking in the views ends if it was for one of
    /// them.
    void resetPickModes(QAbstractButton *spared = nullptr);

    /// Shows count, length and surface anew, for example after a point was dragged in a view.
    virtual void updateValues() = 0;

public slots:
    void slotFillCurrentTab() override; ///< ends the pick modes, too
    void slotDeleteSelectedWaypoint();

protected slots:
    void slotInsertBeforeSelected() { switchPickMode(m_insertBefore); }
    void slotInsertAfterSelected() { switchPickMode(m_insertAfter); }
    void slotProcess2DPickPoint(P2D grid);
    void slotProcess3DPickPoint(P3D scene);
    void slotPointColorChanged();
    void slotMarkingColorChanged();

protected:
    /// Where a picked point goes in the order of the points.
    enum class Place { AtEnd, AtStart, BeforeSelected, AfterSelected };

    using ObjectPage::ObjectPage;
    void setupPage();
    void addPickMode(QAbstractButton *button, Place place);
    void switchPickMode(QAbstractButton *button); ///< as the button now stands
    virtual void releaseButtons(QAbstractButton *spared);

    Path *path() const;
    Path *reshapedPath() const; ///< the edited one, unless it is locked

    void fillGeneralTab() override;
    void showAppearance(QColorPickFrame *pathColor, QSlider *width);
    static void showLength(double metres, QLabel *value, QLabel *unit);

    void changePathColor(const QColorPickFrame *frame);
    void changeTransparency(int percent);
    void changeWidth(int percent);
    /// Adds the point and selects it. False when there is no such place.
    virtual bool addPoint(const P2D &grid, Place place);

private:
    struct PickMode
    {
        QAbstractButton *button;
        Place place;
    };
    const PickMode *currentPickMode() const;

    QAbstractButton *m_insertBefore = nullptr, *m_insertAfter = nullptr, *m_deletePoint = nullptr;
    QSpinBox *m_transparency = nullptr;
    QColorPickFrame *m_pointColor = nullptr, *m_markingColor = nullptr;
    std::vector<PickMode> m_pickModes;
    bool m_isActive = false;
};
