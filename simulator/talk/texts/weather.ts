/** A weather forecast for people who look out of the window. */
export default `
degrees = 11 | 13 | 14 | 16 | 17
time = ten | noon | two | four

A: [photo:lake] **Good morning! Fog until {time}, then {degrees} degrees**\\n\\nTake a scarf that fits into a pocket. {❤️143 👍61}

A: Rain from {time} o'clock, and it means it. Umbrella: yes. Heroics: no. {👍208 😁45}

A: [photo:aurora] Northern lights last night, seen from the kitchen of a reader who only wanted water {🤩391 ❤️276 🔥90}

A: Wind turns west at {time}. Cyclists who ride east will be happy, and will think that it's them. {😁324 👍52}

A: [album:snow] First snow above 600 metres
A: [album:mountain] {❤️189 🤩37}

A: Sunday: dry, {degrees} degrees, a good day for whatever you have put off since spring. {👍117}
`;
