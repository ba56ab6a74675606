<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en_GB" sourcelanguage="de_DE">
<context>
    <name>GUI_Halcyon</name>
    <message>
        <source>&amp;Fenster</source>
        <translation>&amp;Window</translation>
    </message>
</context>
<context>
    <name>GUI_2D</name>
    <message>
        <source>2D-&amp;Werkzeuge</source>
        <translation>2D &amp;tools</translation>
    </message>
</context>
<context>
    <name>WinHalcyon</name>
    <message>
        <source>Übersichtskarte</source>
        <translation>Overview map</translation>
    </message>
</context>
<context>
    <name>GUI_VelmontLogin</name>
    <message>
        <source>Wer trainiert?</source>
        <translation>Who is training?</translation>
    </message>
</context>
<context>
    <name>WinVelmontMain</name>
    <message>
        <source>Nicht angemeldet</source>
        <translation>Not logged in</translation>
    </message>
</context>
</TS>
