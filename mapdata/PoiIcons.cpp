#include "mapdata/PoiIcons.h"

namespace {

constexpr struct
{
    int type;
    const char *name;
} icons[] = {
    {2084, "Weinkellerei"},
    {3578, "Geldautomat"},
    {4013, "Bahnhof"},
    {4100, "P-Bahnhof"},
    {4170, "Busbahnhof"},
    {4444, "Platz"},
    {4482, "Faehre"},
    {4493, "Hafen"},
    {4580, "Sportflughafen"},
    {4581, "Flughafen"},
    {5000, "Gewerbebetrieb"},
    {5400, "Lebensmittel"},
    {5511, "Autohaendler"},
    {5540, "Tankstelle"},
    {5571, "Motorradhaendler"},
    {5800, "Restaurant"},
    {5813, "Nachtleben"},
    {5999, "Denkmal"},
    {6000, "Bank"},
    {6512, "Einkaufen"},
    {7011, "Hotel"},
    {7012, "Skiort"},
    {7389, "Fremdenverkehrsamt"},
    {7510, "Autovermietung"},
    {7520, "Parkplatz"},
    {7521, "Parkhaus"},
    {7522, "PuR"},
    {7538, "Werkstatt"},
    {7832, "Kino"},
    {7897, "Raststaette"},
    {7929, "Theater"},
    {7933, "Kegelbahn"},
    {7940, "Stadion"},
    {7947, "Naherholungsgebiet"},
    {7985, "Casino"},
    {7990, "Kongresszentrum"},
    {7992, "Golf"},
    {7994, "Gemeindezentrum"},
    {7996, "Freizeit"},
    {7997, "Sportzentrum"},
    {7998, "Eishalle"},
    {7999, "Sehenswuerdigkeit"},
    {8060, "Krankenhaus"},
    {8200, "Hochschule"},
    {8211, "Schule"},
    {8231, "Bibliothek"},
    {8410, "Museum"},
    {9121, "Rathaus"},
    {9221, "Polizei"},
    {9530, "Post"},
    {9565, "Apotheke"},
    {9583, "Klinik"},
    {9591, "Friedhof"},
    {9992, "Kirche"},
    {9993, "Botschaft"},
    {9995, "Buchladen"},
    {9999, "Grenzuebergang"},
};

} // namespace

QString getPoiIconFile(int type)
{
    for (const auto &icon : icons) {
        if (icon.type == type)
            return QString("Features/Icons/%1.jpg").arg(icon.name);
    }
    return {};
}
