/*
 * Writes the help of an edition as HTML pages, and its legend as a picture or as a page with a
 * picture. writeHelpPages goes through the languages of the edition, then adds the page about
 * devices and the legend; writePage wraps each body in the same frame and creates the folder where
 * needed. The first failure ends the work, and pages already written remain.
 */
#include "sample/installation/HelpPages.h"

#include "platform/WriteFile.h"
#include "sample/painting/Legend.h"

#include <QDir>

namespace {

// The body goes into the page as it stands, so it must be valid HTML. The frame supplies the h1
// title, which is why headings here begin with h2.
constexpr char firstSteps[] = R"(
<h2>Karten</h2>
<p>Die 2D-Karte und das 3D-Gelände zeigen dieselbe Gegend. In der Karte verschiebt Ziehen mit der
mittleren Maustaste den Ausschnitt, mit der rechten zoomt es; beim Werkzeug <i>Karte verschieben</i>
genügt die linke. Im Gelände fliegt die Kamera, solange die linke Maustaste gezogen bleibt: nach oben
vorwärts, zur Seite in eine Kurve.</p>
<p>Die Werkzeugleiste jedes Fensters nennt ihre Werkzeuge, wenn der Mauszeiger auf ihnen ruht.</p>
<h2>Übersichtskarte</h2>
<p>Das rote Rechteck ist der Ausschnitt der 2D-Karte, die beiden Keile sind der Blick der
3D-Kamera. Ein Klick bringt die 2D-Karte dorthin.</p>
<h2>Suchen</h2>
<p>Der Anfang eines Namens oder einer Postleitzahl genügt, zum Beispiel <i>Erlen</i>. Ein
Doppelklick auf einen Treffer zeigt ihn in der Karte.</p>
<h2>Objekte</h2>
<p>Der Objekt-Manager legt Texte, Bilder, Linien und Flächen an. Sie werden mit dem Projekt
gespeichert.</p>
)";

constexpr char aboutTheRegion[] = R"(
<p>Das Musterland ist eine erfundene Gegend von 16 km Seitenlänge um die Stadt Erlenbrück, mit
topographischer Karte, Luftbild, Höhen und Ortsverzeichnis.</p>
)";

constexpr char aboutDevices[] = R"(
<p><i>PDA-Kartenexport</i> speichert den Ausschnitt der 2D-Karte, oder einen Streifen entlang einer
Linie, in einem Ordner des PCs oder des Geräts.</p>
<p><i>Projekte mit PDA austauschen</i> zeigt die Dateien beider Seiten. Die Pfeile kopieren die
gewählte Datei in den gewählten Ordner der anderen Seite; Ziehen mit der Maus tut dasselbe.</p>
<p>Das Gerät muss als Ordner eingebunden sein. Im Musterland steht der Ordner <i>device</i> dafür.</p>
)";

/// Beside where the help file \a name would lie.
bool writePage(const QString &name, const QString &title, const QString &body)
{
    // The last suffix gives way to .html: Lux2Go.chm becomes Lux2Go.html in the same folder.
    const QFileInfo help(name);
    const QString page =
        "<!DOCTYPE html>\n<html lang=\"de\">\n<meta charset=\"utf-8\">\n"
        "<title>%1</title>\n<body style=\"font-family: sans-serif; max-width: 45em\">\n"
        "<h1>%1</h1>%2</body>\n</html>\n";
    // Both values are filled in by a single call of arg, so a percent sign with a digit in the
    // title would not be taken for a place to fill.
    return help.dir().mkpath(".")
           && writeFile(help.dir().filePath(help.completeBaseName() + ".html"),
                        page.arg(title, body).toUtf8());
}

} // namespace

bool writeHelpPages(const Edition &edition, const QString &programFolder)
{
    const QString folder = programFolder + '/';
    for (const LanguageEntry &language : edition.languages) {
        // A language without a code gets the plain name, while a code such as "en" adds "_en". The
        // text is the same for all languages.
        const QString ending = language.code.isEmpty() ? "" : '_' + language.code;
        if (!writePage(folder + edition.helpFile + ending, edition.dataMediumName, firstSteps)
            || !writePage(folder + edition.productHelpFile + ending, "Musterland", aboutTheRegion))
            return false;
    }

    if (!writePage(folder + "Lux2Go.chm", "PDA-Funktionen", aboutDevices))
        return false;

    const QImage legend = drawLegend(edition.vectorLayer);
    const QString legendFile = folder + edition.legendFile;
    // The format is named explicitly, so the picture is a BMP whatever the suffix of legendFile.
    if (!edition.legendHelpFile)
        return legend.save(legendFile, "BMP");
    // The page refers to its picture by bare name, so both must lie in the same folder. The page
    // comes first because writePage creates that folder, which saving an image does not.
    return writePage(legendFile, "Legende", "<img src=\"legende.png\" alt=\"Legende\">")
           && legend.save(QFileInfo(legendFile).dir().filePath("legende.png"));
}
