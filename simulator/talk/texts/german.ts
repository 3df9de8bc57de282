/** Eine Hausmusikgruppe. */
export default `
tag = am Dienstag | am Donnerstag | Samstagnachmittag | nächste Woche
ort = im Gemeindesaal | bei mir in der Küche | im Probenkeller | in der Schule
stück = das Schubert-Quintett | der Walzer | das Ding in Fis-Dur | die Suite

A: Proben wir {tag}?
B: Ja, {ort}, ab 19 Uhr
C: Ich komme zehn Minuten später, die S-Bahn macht, was sie will
A: Dann fangen wir ohne dich leise an {😁3}

A: Wer hat meine Noten für {stück}?
B: Die mit den Kaffeeflecken?
A: Genau die
B: Liegen auf dem Klavier. Der Fleck ist neu, Entschuldigung
A: Der gehört jetzt zur Interpretation {😁4}

A: [photo:city] Blick aus dem Probenraum heute Abend
B: Fast zu schön zum Üben
C: __Fast__

A: Takt 48: Wer atmet da?
B: Ich. Ich muss auch leben
A: Dann bitte nach dem Taktstrich {😁5}

A: Das Konzert ist bestätigt: **Freitag, 20 Uhr**, Eintritt frei, Spenden für die Orgel
B: Großartig!
C: Was ziehen wir an?
D: Schwarz, aber fröhlich
C^4: Ich habe genau eine fröhliche schwarze Hose {👍4}

A: [voice:23]
B: Ist das schon das richtige Tempo?
A: Nein, das ist das Tempo, das wir können
B: Ehrlichkeit schätze ich an dir

A: Kann jemand einen Kontrabass transportieren? Meiner passt nicht mehr neben den Kindersitz
B: Mein Kombi ist {tag} frei
A: Du rettest die tiefen Töne dieser Stadt {❤️5}

A: Es gibt Kuchen. {ort}. Sofort.
B: [photo:cake] Beweis
C: Bin unterwegs!
D: Donaudampfschifffahrtsgesellschaftskapitänsgeburtstagstorte? {😁6}

A: Die Nachbarin hat geklingelt
B: Oh je. Zu laut?
A: Nein, sie wollte wissen, wann {stück} endlich mit dem Schluss kommt
C: Das wüsste ich auch gern

A: Hat noch jemand Kolophonium?
B: Im Geigenkasten, linkes Fach
C: Rechts. Links ist das Notfallbrot {😁3}
`;
