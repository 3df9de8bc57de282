/** What people in any chat come to speak of sooner or later. */
export default `
dish = pancakes | goulash | fried rice | pea soup | a very large salad | noodles
thing = my umbrella | the charger | my left glove | the good scissors | my library card | the tape measure
weather = fog | sleet | proper sunshine | wind from every side | rain that can't decide
pet = the cat | the dog | the neighbour's parrot | the tortoise
town = Porto | Ghent | Bergen | Ljubljana | Turku | Bologna
show = the detective series | the baking show | that film about the ferry | the documentary about moss

A: Is it just me or is it dark at four now?
B: It's not just you
B: I had dinner at five because I thought it was eight

A: Has anybody seen {thing}?
B: Where did you have it last?
A: If I knew that, I'd have it {😁2}

A: {weather} all day here
B: Here too. I blame you

A: What's for dinner?
B: {dish}
A: Again?
B: Again, but with confidence

A: I'm learning to whistle with two fingers
B: How is it going?
A: Wet

A: Do you know a good dentist?
B: Mine is lovely, she hums while she works
A: That sounds worse than you think

A: We finished {show} last night
B: No spoilers!!
A: ||It was the gardener||
B: I can see that you hid it and I'm still angry {😁3}

A: [photo:coffee] Third one today
B: It's ten in the morning
A: I know what time it is

A: I booked the train to {town}!
B: When?
A: In three weeks, four days and, let me see, two hours
B: But who's counting

A: {pet} has learned to open the fridge
B: By itself?
A: By itself. It closes it, too. I've never been so proud and so worried {❤️3}

A: Does anybody want half a pumpkin?
B: How big is the half?
A: Bigger than the other half

A: My phone corrected "kind regards" to "kind regrets"
B: And you sent it?
A: To the whole department {😁5}

A: I can't sleep
B: Count something
A: I counted the things I still have to do
B: Count something __else__

A: Tiny victory: the printer worked on the first try
B: Buy a lottery ticket
B: Right now {👏2}

A: Which one is better, the blue or the grey one?
B: Blue
A: I bought the green one

A: [photo:books] Sunday plans
B: All of them?
A: I'm only going to look at them

A: Are you on the 17:20?
B: Yes, second carriage
A: I'm waving
B: That's somebody else

A: What was the name of that song? It goes like daa da-da daa
B: They all go like that
A: [voice:9]
B: Oh! No idea. But I like it

A: Remind me to buy stamps
B: Buy stamps
A: Not now {😁2}

A: I tried the recipe you sent
B: And?
A: We ordered pizza

A: Happy birthday!! 🎂
B: Thank you! It's tomorrow, but thank you
A: Then I'm the first
B: You are very much the first {🎉2}

A: The bakery is closed until the 12th
B: Until the TWELFTH?
A: I've already been through all five stages
B: Flour is 1.20, just saying

A: How do you spell "rhythm"?
B: With determination

A: Just met a dog called Kevin
B: What kind?
A: Accountant {😁6}

A: Can you feed {pet} on Thursday?
B: Sure. What does it eat?
A: Officially: what's in the tin. Unofficially: your sandwich

A: It smells of toast in the tram and now I'm hungry
B: Get out, buy toast, get in again
A: That's how I missed the last meeting

A: I cleaned the window today
B: Just the one?
A: I wanted to see a difference

A: [photo:snow] Look what I woke up to
B: Stay where you are, I'm coming with the sledge

A: Is "{dish} for breakfast" a cry for help?
B: It's a lifestyle

A: The meeting could have been an e-mail
B: The e-mail could have been silence

A: I walked all the way to the shop and forgot what I wanted
B: What did you buy?
A: Candles and a lime

A: Guess how long I was on hold
B: Twenty minutes
A: I know the melody by heart. I dream in it

A: Would you rather be able to fly, but only one metre high, or be invisible, but only on Mondays?
B: One metre. Think of the puddles
A: I hadn't thought of the puddles {😁2}

A: The new glasses are here!
B: Picture!
A: I can't find the camera. I can see everything except the camera

A: Your parcel is with me
B: I didn't order anything
A: It's very heavy and it hums
B: Oh! The bread machine!

A: {town} is wonderful. I've eaten four kinds of cake
B: How long have you been there?
A: Since noon

A: I put salt in my tea
B: By accident?
A: I'd like to say no

A: What do you call a group of people who are always late?
B: Us {😁7}

A: [gif:waves] This is how my Monday feels
B: Pleasant?
A: Wet

A: I have to give a speech at the wedding. Help
B: Short, kind, one story, sit down
A: Which story?
B: Not __that__ one

A: Is there life after the tax return?
B: They say so. Nobody has come back to confirm it

A: Three parking spaces, and each of them exactly as long as a car minus a hand's breadth
B: Buy a shorter car

A: Good morning to everybody except the person with the leaf blower
B: It's six
A: It's been six for an hour {😁4}

A: Did you know that otters hold hands when they sleep?
B: I did, and I think about it more than about my pension {❤️4}

A: I'm at the till and my card is at home
B: What do you have with you?
A: Two euros and a good reputation

A: [photo:flowers] From the market, four euros
B: They'd be worth it for the smell alone

A: Please tell me the lift is working again
B: It is
B: Up. Not down
A: That's half of what I need

A: The choir is looking for basses. Can you sing low?
B: I can hum and look serious
A: You're in

A: Why did I agree to run in the morning
B: Because it was evening

A: Found a photo of us from ten years ago
B: Burn it
A: [photo:beach] Too late
B: Those trousers... {😁3}

A: How many cushions are too many?
B: When you can't find the sofa

A: Could you look at my letter? It's only a page
B: Send it
A: [file:letter.txt]
B: It's good. I'd take out "hereby", nobody has ever said that out loud
A: Hereby removed
`;
