/** Science in the length of a cup of coffee. */
export default `
animal = octopus | owl | otter | ape

A: [photo:coffee] **Why the last sip is the coldest**\\n\\nA full cup has much to lose its warmth from, and little to lose it through. The emptier it gets, the more surface there is for each drop. So the last sip cools about four times as fast as the first.\\n\\nWhat helps:\\n1. A narrow cup\\n2. A lid\\n3. Drinking it\\n\\n>>The sum behind it\\nThe loss grows with the surface, the store with the volume. Halve the height of the coffee and you keep the round top as it was, but have only half of what stays warm. Add the wall of the cup, which takes its share, and you are at the famous factor of four. {❤️176 🤓92 👍44}

A: An {animal} can tell two people apart, and prefers one of them. It isn't known which. {😁402 ❤️158}

A: [photo:aurora] Tonight the sun's wind reaches us at 480 km a second. It left on Tuesday. {🤯233 ❤️81}

A: [poll:moon]

A: **Number of the day: 7**\\n\\nSo many times can a sheet of paper be folded, says everybody. A school class managed **12**, with a very long hallway. {👏149 👍70}

A: [photo:forest] Trees in a dense wood leave gaps between their crowns, as if they were shy. It's called just that: crown shyness. {❤️365 🤩54}
`;
