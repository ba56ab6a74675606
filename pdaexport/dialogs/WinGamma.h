#pragma once

#include "pdaexport/dialogs/GUI_Gamma.h"
#include "pdaexport/export/Brightness.h"

class QProgressDialog;
struct RawPicture;

/// Lets the user lighten or darken exported maps, their green areas apart. What he has chosen
/// holds for all later exports.
class WinGamma : public GUI_Gamma
{
    Q_OBJECT

public:
    explicit WinGamma(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    double getBrightnessAll() const;   ///< -0.5 to 0.5
    double getBrightnessGreen() const; ///< likewise
    double getGamma() const;           ///< 0.8 to 2.3
    Brightness getBrightness() const { return {getBrightnessAll(), getBrightnessGreen()}; }

    /// Adjusts a picture with 3 or 4 channels. False without one, and when the user has cancelled
    /// in \a progress, which may be null: it is partly adjusted then.
    bool apply(RawPicture *picture, QProgressDialog *progress) const;

public slots:
    void run(const RawPicture *picture); ///< shows the effect on it, and waits for the user
    void reject() override;

    void slotOK() override { accept(); }
    void slotCancel() override { reject(); }
    void slotStandard() override { setPositions(neutral, neutral); }
    void slotBrightnessAll(int position) override;
    void slotBrightnessGreen(int position) override;
    void slotBrightnessAllText(const QString &text) override;
    void slotBrightnessGreenText(const QString &text) override;

private:
    static constexpr int neutral = 50; ///< of the sliders; the fields count from there

    void setPositions(int all, int green);
    void updatePreview();

    int m_savedAll = neutral, m_savedGreen = neutral;
    const RawPicture *m_source = nullptr; ///< during run()
};
