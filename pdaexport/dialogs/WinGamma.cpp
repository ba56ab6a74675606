/*
 * Turns two slider positions into a brightness setting, applies it to pictures and previews it.
 * The sliders hold the choice: the getters read them, and the text fields mirror them through the
 * slots in both directions. run() notes the positions and borrows the picture while the dialog is
 * open, and reject() puts the positions back.
 */
#include "pdaexport/dialogs/WinGamma.h"

#include "pdaexport/dialogs/ImageOf.h"

#include <QProgressDialog>

#include <algorithm>

namespace {

constexpr int textMin = -50, textMax = 50;

// Position 70 is shown as "20". An equal text is not set again, which keeps the cursor in place
// while the user types.
void showPosition(QLineEdit &field, int position)
{
    if (const QString text = QString::number(textMin + position); text != field.text())
        field.setText(text);
}

// "20" gives position 70 and "-60" is clamped to position 0; text that is no number counts as 0
// and gives 50.
void moveSlider(QSlider &slider, const QString &text)
{
    // A number that has only been begun is left alone: the slider would overwrite it with "0".
    if (!text.isEmpty() && text != "-")
        slider.setValue(std::clamp(text.toInt(), textMin, textMax) - textMin);
}

} // namespace

WinGamma::WinGamma(QWidget *parent, Qt::WindowFlags flags) : GUI_Gamma(parent, flags)
{
    setObjectName("GammaDialog");
}

double WinGamma::getBrightnessAll() const
{
    return (slider_brightness_all->value() - neutral) / 100.0;
}

double WinGamma::getBrightnessGreen() const
{
    return (slider_brightness_green->value() - neutral) / 100.0;
}

double WinGamma::getGamma() const
{
    // x runs from -1 to 1 and each side has its own slope: position 100 gives 2.3, 75 gives 1.65,
    // 50 gives 1 and 0 gives 0.8.
    const double x = 2 * getBrightnessAll();
    return 1 + (x > 0 ? 1.3 : 0.2) * x;
}

bool WinGamma::apply(RawPicture *picture, QProgressDialog *progress) const
{
    if (!picture)
        return false;
    // Read once, so that the whole picture gets the same setting even if events handled in the
    // loop move a slider. A neutral one skips the loop and counts as success.
    const Brightness brightness = getBrightness();
    for (int row = 0; row < picture->height && !brightness.isNeutral(); ++row) {
        if (progress) {
            progress->setValue(int(100LL * row / picture->height));
            QCoreApplication::processEvents();
            if (progress->wasCanceled())
                return false;
        }
        brightness.apply(picture->row(row), size_t(picture->width), picture->channels);
    }
    return true;
}

void WinGamma::run(const RawPicture *picture)
{
    m_savedAll = slider_brightness_all->value();
    m_savedGreen = slider_brightness_green->value();
    m_source = picture;
    pixmapOrg->setPixmap(picture ? QPixmap::fromImage(imageOf(*picture)) : QPixmap());
    // Called directly because a slider that does not move sends no signal, while the preview must
    // follow the new picture. m_source has to be set before.
    slotBrightnessAll(m_savedAll);
    slotBrightnessGreen(m_savedGreen);
    exec();
    m_source = nullptr;
}

void WinGamma::reject()
{
    // Esc and the window's close button end up here as well as slotCancel().
    setPositions(m_savedAll, m_savedGreen);
    GUI_Gamma::reject();
}

void WinGamma::setPositions(int all, int green)
{
    slider_brightness_all->setValue(all);
    slider_brightness_green->setValue(green);
}

void WinGamma::slotBrightnessAll(int position)
{
    showPosition(*lineEdit_brightness_all, position);
    updatePreview();
}

void WinGamma::slotBrightnessGreen(int position)
{
    showPosition(*lineEdit_brightness_green, position);
    updatePreview();
}

void WinGamma::slotBrightnessAllText(const QString &text)
{
    moveSlider(*slider_brightness_all, text);
}

void WinGamma::slotBrightnessGreenText(const QString &text)
{
    moveSlider(*slider_brightness_green, text);
}

void WinGamma::updatePreview()
{
    // Outside run() a change of the sliders just clears the preview.
    if (!m_source)
        return pixmapNew->clear();
    RawPicture preview = *m_source;
    apply(&preview, nullptr);
    pixmapNew->setPixmap(QPixmap::fromImage(imageOf(preview)));
}
