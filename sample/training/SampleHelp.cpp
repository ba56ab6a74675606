/*
 * Keeps the German help page as one HTML string and writes it into the HELP folder, making that
 * folder if need be.
 */
#include "sample/training/SampleHelp.h"

#include "platform/WriteFile.h"

#include <QDir>

namespace {

// A raw string: quotes and line breaks reach the file as they stand here, and a closing
// parenthesis followed directly by a quote would end the text early. The page declares UTF-8, so
// its umlauts must be compiled as UTF-8 too.
const char page[] = R"(<!DOCTYPE html>
<html lang="de">
<meta charset="utf-8">
<title>TrailMotion</title>
<body style="font-family: sans-serif; max-width: 44em; margin: 2em auto; line-height: 1.5">
<h1>TrailMotion</h1>
<h2>Ein Training</h2>
<ol>
<li><b>Anmelden</b>: Benutzer und Gerät wählen, beim ersten Mal mit <i>Neuer Benutzer</i>.
<li>Eine Kursart wählen, dann einen Kurs, dann <b>Weiter</b>.
<li>Unter <b>Vorgaben</b> nach Wunsch Puls, Zielwerte und Trittfrequenz einstellen.
<li><b>Start</b>, und losfahren. Ein simuliertes Gerät fährt mit der Leertaste los und hält mit ihr an.
<li>Anhalten, <b>Ende</b>, speichern. Ein unterbrochener Kurs lässt sich beim nächsten Start fortsetzen.
<li><b>Auswerten</b> zeigt, druckt und exportiert gespeicherte Trainings.
</ol>
<h2>Tasten</h2>
<p>Das Bild unten rechts zeigt, was die vier Tasten am Gerät gerade tun. Während der Fahrt ist es rot;
dann sind Menü und Werkzeugleiste gesperrt, und die Pfeiltasten wirken wie die Tasten am Gerät.
<ul>
<li><b>oben, unten</b>: Leistung, Geschwindigkeit, Zielpuls oder Gang ändern
<li><b>unten</b>, wenn das Gerät steht: das Menü
<li><b>links, rechts</b>: Zeitfenster, Steigung oder Kamera; lange gedrückt: Vollbild
<li><b>Bild auf, Bild ab</b>: Zeitfenster
<li><b>C</b>: Cool-down
<li><b>Esc</b>: zurück zur normalen Ansicht
</ul>
<h2>Ansicht</h2>
<p>Die Fenster und die Spalten der Werte lassen sich mit der Maus verschieben.
<i>Ansicht speichern</i> merkt sich die Anordnung für den angemeldeten Benutzer.
<h2>Geräte und Studio</h2>
<p>Geräte werden unter <i>Extras, Einstellungen</i> eingerichtet. Im <i>Studio-Modus</i> fahren bis zu
zehn Benutzer auf Geräten derselben Art denselben Kurs.
</html>
)";

} // namespace

bool writeSampleHelp(const QString &installDir)
{
    // The path is joined without a separator, hence the slash that installDir must end with. The
    // file is tried only once the folder exists. QByteArray takes the text up to its terminating
    // null, which isn't written.
    return QDir().mkpath(installDir + "HELP")
           && writeFile(installDir + "HELP/TrailMotion_de.html", QByteArray(page));
}
