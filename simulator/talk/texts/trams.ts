/** Posts of a city's transport service. */
export default `
line = 2 | 5 | 7 | 11 | 16
stop = Market Square | Old Mill | University | Harbour Gate | Botanical Garden
min = 5 | 8 | 12 | 20

A: **Line {line}**: {min} minutes late because of a swan near {stop}. The swan is fine. {😁96 ❤️41}

A: **Line {line}** runs normally again. Thank you for your patience! {👍33}

A: Tomorrow from 9:00 to 15:00 no trams between {stop} and the depot. Buses replace them, look for the yellow signs. {👍12 😢8}

A: [photo:tram] Eighty years old today, and still quicker than walking. Happy birthday, car 14! {🎉210 ❤️180}

A: Lost property of the week: one trombone, two left gloves, a cake in a box. We have kept the cake cool. {😁377}

A: Timetable change from Monday: https://example.org/plain {👍9}

A: Night lines run every {min} minutes over the holidays. Get home safely 🌙 {❤️88}
`;
