#pragma once

#include "HalcyonGui/map/overview/GUI_Map.h"

/// The overview panel: a page for each kind of picture in the installation's overview folder, with
/// the areas of the installed products tinted.
class WinMap : public GUI_Map
{
    Q_OBJECT

public:
    explicit WinMap(QWidget *parent = nullptr);

    void reloadPictures(); ///< after products came or went

public slots:
    /// Shows the picture of the next finer level that contains the grid position.
    void slotShowDetailPic(double x, double y, int level);
    void slotRepaint() { update(); }
    void slotCameraChanged(Camera camera);

protected:
    void showEvent(QShowEvent *event) override;

private:
    SurveyMap *mapOfKind(int kind) const; ///< null for a detail picture
    void removePage(QWidget *page);
    void loadPictures();

    QString m_folder;
    std::vector<SurveyMapData> m_records;
    bool m_hasPictures = false;
};
