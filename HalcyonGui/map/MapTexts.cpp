/*
 * Gives the messages and labels of the two map windows in the translation of the window that asks.
 * The class of the window picks the context and the enumerator picks the text, so callers shared
 * by both windows need no distinction of their own.
 */
#include "HalcyonGui/map/MapTexts.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"

/// Each text is spelled out twice, so that the translators' tools find it in both contexts.
QString mapText(const QObject *window, MapText text)
{
    // A null pointer or any other object fails the cast and gets the texts of Win2D. Callers that
    // pass a parent must therefore make sure that it is the window itself.
    const bool is3D = qobject_cast<const Win3D *>(window);
    // Without a default branch, compilers can warn when a new enumerator has no text here.
    switch (text) {
    case MapText::Error:
        return is3D ? Win3D::tr("Fehler") : Win2D::tr("Fehler");
    case MapText::NoGraphicsMemory:
        return is3D ? Win3D::tr(
                   "Nicht genug Grafikkartenspeicher vorhanden um diese Aktion durchzuführen")
                    : Win2D::tr(
                        "Nicht genug Grafikkartenspeicher vorhanden um diese Aktion durchzuführen");
    case MapText::NotSaved:
        return is3D ? Win3D::tr("Datei konnte nicht gespeichert werden!")
                    : Win2D::tr("Datei konnte nicht gespeichert werden!");
    case MapText::ChooseFileName:
        return is3D ? Win3D::tr("Wählen Sie einen Dateinamen")
                    : Win2D::tr("Wählen Sie einen Dateinamen");
    case MapText::BitmapFilter:
        return is3D ? Win3D::tr("Windows Bitmap (*.bmp)") : Win2D::tr("Windows Bitmap (*.bmp)");
    case MapText::JpegFilter:
        return is3D ? Win3D::tr("JPEG-Image (*.jpg)") : Win2D::tr("JPEG-Image (*.jpg)");
    case MapText::CopyingDisabled:
        return is3D ? Win3D::tr("Ablage deaktiviert.") : Win2D::tr("Ablage deaktiviert.");
    case MapText::SavingDisabled:
        return is3D ? Win3D::tr("Speichern deaktiviert.") : Win2D::tr("Speichern deaktiviert.");
    case MapText::PrintingDisabled:
        return is3D ? Win3D::tr("Druck deaktiviert.") : Win2D::tr("Druck deaktiviert.");
    case MapText::Loading:
        return is3D ? Win3D::tr("Lade Daten") : Win2D::tr("Lade Daten");
    case MapText::DataMissing:
        return is3D ? Win3D::tr("Detaildaten fehlen") : Win2D::tr("Detaildaten fehlen");
    }
    // Reached only with a value that is none of the enumerators.
    return {};
}
