/** Posts of a newspaper in a town by a canal. */
export default `
place = the Old Mill | Market Square | Harbour Gate | the Botanical Garden | Canal Street
who = The mayor | The harbour master | A retired teacher | The choir
days = two | three | four

A: [photo:harbour] **Harbour bridge opens again at noon**\\n\\nAfter {days} weeks of repairs, the first ferry passed the bridge this morning. "She closes without a sound now," says the harbour master. "I rather miss the groan."\\n\\nBuses 4 and 9 take their usual way again from 12:30. The footpath on the east side stays closed until the paint is dry; it is green, by public vote. The old handrail is sold in pieces of one metre at the town hall, for the new playground. {❤️214 👏96 🎉31}

A: {who} has found the missing weathercock. It was on the wrong church. {😁388 ❤️120}

A: [album:city] The night of open windows, in pictures
A: [album:village]
A: [album:harbour]
A: [album:tram] {❤️302 🔥58 🤩41}

A: **This morning in short**\\n\\n• Water is off in Canal Street from 10 to 11\\n• The library lends umbrellas, from today\\n• Road works near {place} take {days} days longer\\n• The swans are back, all nine of them {👍173 ❤️49}

A: [poll:bridge]

A: [photo:books] **The library never closes any more**\\n\\nWhoever has a card can now read at night, too. The first visitor came at 3:40, stayed for two chapters and left a thank-you note in the returns box. {❤️267 👏88}

A: [video:crossing] Ninety seconds at the new junction near {place}. Nobody is in a hurry, and that is the news. {👍92 😁64}

A: **Correction.** Yesterday we wrote that the market opens at 6. It opens at 7. We apologise to everybody whom we met there. {😁511 ❤️77}

A: [file:Programme of the week.pdf] Concerts, films and one very long poem {👍58}
`;
