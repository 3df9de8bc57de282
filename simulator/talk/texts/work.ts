/** A small team that makes a public-transport app. */
export default `
part = the route planner | the ticket screen | the map | the departure board | the search field
num = 214 | 388 | 402 | 517 | 566
day = today | tomorrow | on Thursday | after lunch

A: Morning! The build is green again
B: What was it?
A: A test that only passed in months with 31 days
B: [sticker:facepalm]
C: I've seen it before, in #{num} {👍2}

A: Could somebody look at #{num}? It's small: {part} forgets the language after a restart
B: Taking it
B: Found it, one line. The fix is up for review
A: That was eleven minutes!
B: Ten of them were coffee {👏3}

A: Notes from the talk with the tram operator:\\n\\n• they can send delays every 20 seconds\\n• platform numbers only for the big stops\\n• they want **one** contact person\\n\\nAny volunteers for the last point?
B: I'll do it
C: Brave
A: Thank you! I'll introduce you {day}

A: How do we show a bus that has been cancelled?
B: Strike it through, keep it in the list
C: And say when the next one comes. That's what people want to know
A^3: Yes. That's the whole point of the board {👍4}

A: \`\`\`ts\\nconst next = departures.find((d) => d.time > now && !d.cancelled);\\n\`\`\`
B: What if nothing comes any more?
A: Then \`\`next\`\` is empty, and we write "No more departures today"
B: 🌙 Nice

A: [photo:desk] New desk, same bugs
B: The mug is very far from the keyboard
A: I have learned

A: {part} takes 900 ms on my old phone
B: Mine says 140
C: Which phone?
A: One from 2017. A third of our riders have something like it
B^1: Then 900 it is. I'll profile it {day}
B: It was the icons. All four thousand of them. Now **90 ms** {🔥5 👏2}

A: [file:timetable.csv] Here's the timetable for the night lines
B: Times after midnight are 24:10, 25:40 and so on, is that right?
A: Yes, it's a tradition
B: I love it and I hate it

A: Lunch?
B: 12:15, the noodle place
C: I'm in
D: Only if we don't talk about {part}
A: We will only talk about {part} {😁3}

A: Release notes, draft 2:\\n\\n>Faster map. Clearer delays. The night bus no longer arrives yesterday.
B: Keep the last one, word for word
C: +1 {❤️4}

A: Who moved the stop "Market Square" into the river?
B: The data did
A: I moved it back. Three metres to the left, to be safe

A: I'm off from Friday to Wednesday. {part} is in good hands with you two
B: Enjoy! Don't look in here
A: I won't
B: You will

A: Small thing: "min" and "mins" are both on the ticket screen
B: "min" everywhere. It works in most of our languages
A: Done, #{num}

A: User feedback of the week: "The app told me to run. I ran. I got the tram."
B: Print it and put it on the wall
C: I'm crying at the office {❤️6}

A: Quick vote: dark map at night, by itself?
B: Yes, with a switch
C: Yes
D: Yes, but not while I'm looking at it
A: Decided. Thanks all

A: Who deployed on a Friday?
B: It was Thursday when I started
A: And?
B: It works. I'm as surprised as you are {😁4}

A: I found out why {part} is in Finnish for three people
B: Are they Finnish?
A: One of them is a boat
C: I have so many questions

A: Can we rename "Utils"?
B: To what?
A: To whatever it does
B: That's the problem

A: We got a postcard from a rider! "Dear app, thank you for the 6:12."
B: 😭
C: Put it next to the coffee machine {❤️7}

A: Design question: how does one draw "maybe"?
B: Dotted line
C: Grey
D: A small cloud
A: Dotted grey cloud it is

A: Standup in two minutes
B: I'm standing
C: I'm up
A: That's both halves

A: {part}: 1,204 lines went, 310 came
B: And it does the same?
A: It does more. It also says "tram" instead of "vehicle type 0"
B: Beautiful. #{num} can be closed then {🔥3}

A: The map shows my house in the sea
B: Since when?
A: Since I live there, I think
B: North and east are swapped in the import. Fixed in five minutes
A: I'll put on dry socks
`;
