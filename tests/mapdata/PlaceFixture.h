/*
 * Gives each test a fresh database of places in its own temporary folder. SetUp fills the tables
 * of placeTables() with a few rows that refer to each other by number, and finishes the writer
 * before the test body starts. A failed finish is fatal, so googletest skips the body.
 */
#pragma once

#include "mapdata/DatabaseWriter.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <string>

/// A small enciphered place database.
struct PlaceFixture : testing::Test
{
    QTemporaryDir dir;
    std::string file = dir.filePath("orteRNAV.dbc").toStdString();

    void SetUp() override
    {
        DatabaseWriter w(file, placeTables());
        // One name is the beginning of the next, one holds a quote that would end an SQL literal,
        // and two hold umlauts.
        w.insert("GvAdminBndy", {1, 101, "NEUSTADT", 4, 0.0, 0.0});
        w.insert("GvAdminBndy", {2, 102, "NEUSTADT-SÜD", 5, 0.0, 0.0});
        w.insert("GvAdminBndy", {3, 103, "D'HOOREN", 4, 0.0, 0.0});
        w.insert("GvAdminBndy", {4, 104, "KÖLN", 4, 0.0, 0.0});
        w.insert("GvAdminBndy", {5, 105, "NEUGAU", 2, 0.0, 0.0});
        w.insert("GvPLZ", {1, 1067, 9.0, 50.0});
        w.insert("GvPLZ", {2, 1069, 9.0, 49.98});
        w.insert("GvPLZ", {3, 10115, 9.5, 50.5});
        w.insert("GvPLZ", {4, 50667, 7.0, 51.0});
        // Repeats the first value 4 with another second value, so that value alone doesn't
        // identify a row.
        w.insert("GvPLZ", {4, 50668, 7.01, 51.0});

        const auto addPoi = [&](int id, const char *name, int type, double x, double y, int area) {
            w.insert("GvPOI", {id, name, type, x, y, area, "Domweg", "4a", "R", "Köln", "Domweg 4a",
                               "0221", "eins", "zwei", 7});
        };
        addPoi(11, "NEUE APOTHEKE", 9565, 9.001, 50.001, 101);
        addPoi(12, "KÖLNER BANK", 6000, 7.0, 51.0, 104);
        // No GvAdminBndy row carries the number 999.
        addPoi(13, "NEUES NICHTS", 1, 7.0, 51.0, 999);

        w.insert("GvNames", {1, ""});
        w.insert("GvNames", {2, "DOMWEG"});
        w.insert("GvNames", {3, "DOMSTRASSE"});
        w.insert("GvHighway", {21, 3, "B"});
        w.insert("GvHighway", {22, 2, ""});
        const auto addStreet = [&](int id, int name, int l1, int l2, int r1, int r2, int left,
                                   int right, double x) {
            w.insert("GvStreetInfo", {id, name, l1, l2, r1, r2, left, right, x, 51.0});
        };
        addStreet(31, 2, 2, 20, 1, 19, 104, 104, 7.0);
        addStreet(32, 2, 0, 0, 0, 0, 104, 104, 7.0);
        // The only street whose left and right areas differ.
        addStreet(33, 3, 15, 1, 0, 0, 101, 104, 9.0);
        addStreet(34, 3, 0, 0, 2, 20, 101, 101, 9.0);
        addStreet(35, 1, 1, 9, 0, 0, 104, 104, 7.0);
        w.insert("GvCityNames", {41, "Köln", 1});
        ASSERT_TRUE(w.finish());
    }
};
