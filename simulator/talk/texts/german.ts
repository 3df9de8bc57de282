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

A: Es gibt Kuchen, und zwar {ort}. Sofort.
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

A: Frage an die Runde: Noten auf Papier oder Tablet?
B: Papier. Es hat noch nie ein Update gebraucht
C: Tablet. Es ist noch nie vom Ständer geweht
D: Auswendig 😌
B: Angeber {😁4}

A: Mein Vermieter hat sich für das Konzert bedankt
B: Welches Konzert?
A: Das ist es ja. Ich habe geübt
B: Ein Kompliment ist ein Kompliment

A: {tag} kann ich nicht, da ist Elternabend
B: Bring die Eltern mit
A: Dann haben wir ein Orchester {😁5}

A: [photo:flowers] Die Blumen vom Publikum leben immer noch
B: Drei Wochen!
C: Die haben einfach gut zugehört

A: Hat jemand ein Stimmgerät? Meins zeigt nur noch Fragezeichen
B: Vielleicht meint es dich
A: Sehr freundlich

A: Kurze Umfrage: Zugabe ja oder nein?
B: Ja
C: Ja, aber kurz
D: Nur wenn jemand klatscht
A: Wir klatschen zur Not selbst

A: Die Bahn hat 40 Minuten Verspätung. Fangt mit dem langsamen Satz an
B: Der ist dann auch fertig, wenn du kommst
A: Der ist nie fertig

A: Ich habe den Schlüssel zum Probenkeller verloren
B: Unter dem Blumentopf liegt der zweite
A: Unter dem Blumentopf liegt ein Zettel: „Habe den zweiten. Gruß, C.“
C: Ups. Bin gleich da {😁6}

A: Wie heißt das, wenn alle gleichzeitig aufhören?
B: Zufall
`;
