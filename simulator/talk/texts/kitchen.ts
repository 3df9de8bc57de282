/** Posts of a channel about slow cooking. */
export default `
thing = lentils | onions | flour | chickpeas | butter | patience
hours = four | six | nine | eleven

A: [photo:bread] **The bread that bakes while you sleep**\\n\\nFlour, water, salt, and {hours} hours in which you have nothing to do.\\n\\n>>Ingredients\\n500 g flour\\n380 g water\\n10 g salt\\n1 g yeast (really)\\n\\nFull recipe: https://example.org/bread {❤️412 🔥96 👍38}

A: Question of the week: what do you do with too much {thing}? Best answers on Sunday. {👍57 😁12}

A: [photo:food] Tonight: whatever was left, plus ++lemon++. Lemon fixes nearly everything. {❤️230 👏41}

A: A reader asks how to tell when onions are done.\\n\\n__When the neighbours ring the bell and ask what smells so good.__ {😁318 ❤️87}

A: [album:coffee] Breakfast in three acts
A: [album:cake]
A: [album:flowers] {❤️144}

A: **Correction:** yesterday's soup needs ~~2 tbsp~~ **2 tsp** of chilli. We are very sorry. So are we, personally. {😁502 🔥77}

A: [video:sailing] Why this channel was quiet last week {❤️268}

A: Three rules for {thing}:\\n\\n1. Low heat.\\n2. Lower than that.\\n3. Leave the kitchen, come back, stir. {👍190 ❤️66}

A: [poll:party]

A: https://example.org/exhibition is open until the end of the month. There's bread at the opening, guess whose. {❤️71}
`;
