/** A group of people who share a courtyard, a garden and a cellar. */
export default `
thing = a ladder | a drill | a cake tin | a bicycle pump | a sewing machine | a tent for four
day = Saturday | Sunday | Wednesday evening | Friday after work
plant = tomatoes | beans | courgettes | strawberries | sunflowers | pumpkins
place = the courtyard | the bicycle cellar | the roof terrace | the garden shed

A: Does anybody have {thing} I could borrow until {day}?
B: Yes! Third floor, left. Just ring
A: You're a treasure, thank you
C: [sticker:thumbs]

A: Whose parcel has been lying in the hallway since Monday?
B: Mine 🙈 I was away. Sorry!
C: It moved on its own yesterday, by the way
D: That was me, I nearly fell over it {😁4}

A: [photo:garden] First row is in!
B: What is it? {plant}?
A: {plant} and a lot of hope
C: The snails say thank you {😁3}
D^1: Beautiful! I can water on {day}

A: The water will be off **tomorrow from 9 to 11**. The plumber is coming for the pipe in the cellar.
B: Thanks for the warning
C: Does that include the washing machines?
A^3: Yes, everything. Fill a pot before nine if you want coffee {👍6}
D: I would never have thought of the coffee. You saved my morning

A: Who is coming to the summer party on {day}? I'd like to know how many tables we need
B: Two of us, plus potato salad
C: Four!
D: One and a half (he's three)
E: I'm bringing the accordion. This is a warning {🔥5 😁3}
A: So eleven people, one accordion and no cutlery

A: Somebody left the door to {place} open again last night
B: It doesn't close by itself any more, one has to lift it a little
A: Lift it?
B^2: Up and then to the left. Like a fridge from 1970
C: I can fix that on {day}, I have the hinge already {❤️5}

A: [photo:cat] Is this one of ours?
B: That's Biscuit from number 12. He visits everybody
C: He had lunch with us
D: He had lunch with us __too__ {😁7}

A: I baked too much. There's bread on the bench in {place}, please take some
B: [photo:bread] It was still warm!!
C: By the time I got there, only crumbs. And Tomáš, looking guilty
D^3: I regret nothing {😁6}

A: Reminder: the bulky waste gets collected on Thursday. Nothing before Wednesday 18:00 on the pavement, please
B: Is a mattress bulky?
A: Very
C: I also have half a wardrobe if anybody needs half a wardrobe

A: Found a set of keys near the mailboxes: blue ribbon, small fish
B: MINE
B: The fish is called Otto
A: Otto is on my kitchen table {❤️4}

A: [poll:party]
B: Voted!
C: Why is "both" not an option?
A: Because then we never decide anything

A: Does the internet work for you?
B: Yes, no problems here
C: Not since ten o'clock
D: Mine came back after I unplugged the box for a minute
C^4: That did it. Why does that always do it?

A: Minutes of yesterday's house meeting:\\n\\n**1. Roof.** Two offers, we take the one with the scaffolding included.\\n**2. Bicycles.** Those without a name tag by the end of the month go to the workshop.\\n**3. Garden.** Beds 3 and 5 are free again.\\n**4. Cake.** Was good.
B: Thank you for writing it down!
C: I'd like bed 5, if nobody else does
D^1: I second number 4 {👍8}

A: Could whoever practises the trumpet tell me the name of the piece? I rather like it
B: That's very kind. It's supposed to be a different one each day {😁9}

A: The first snow! ❄️
B: [photo:snow] From the roof terrace
C: Who has the shovel this week?
D: According to the plan: you
C: I knew I shouldn't have asked

A: [file:plan.pdf] Here's the plan for the bicycle room
B: Where do cargo bikes go?
A: Along the wall on the right, under the window
B: Perfect

A: Our little one starts school tomorrow. If you hear crying in the stairwell, it's me
B: 😄 Good luck to all of you!
C: They grow up so fast. Yesterday he still ate sand
A: He ate sand this morning {❤️8 😁5}

A: Is the {place} key with anybody? The hook is empty
B: With me, sorry! I'm at work until five
C: No hurry, I found the window

A: There's a duck in the courtyard
B: A duck?
A: [photo:lake] Two ducks
C: They were here last spring too. Please don't feed them bread
D: I'd never. They had oats {😁8 ❤️5}

A: Who wants to share a delivery of soil? From ten bags on it's free
B: Three bags
C: Two
D: Four, I'm digging a pond
A: A POND?
D: A small one. For the ducks {😁11}

A: The intercom on the left says "MÜLLER" but nobody of that name lives here
B: Müller is a lifestyle
C: Müller moved out in 2009. We keep the sign out of respect

A: Cellar film night on {day}? I have the projector, you bring blankets
B: Yes!! Which film?
C: Something with a submarine, it suits the room
D: I can make popcorn for twenty
A: Then we're twenty {🎉6 👍9}

A: To whoever waters the plants on the second floor: thank you. The fern has never been so happy
B: That's me. We talk a little, too {❤️14}

A: Does anybody speak Portuguese? I got a letter for my grandmother
B: I do! Come up after six
A: You're wonderful. I'll bring cake
B: I hoped you'd say that

A: The heating man comes on Wednesday between 7 and 16 o'clock
B: Very precise
C: Somebody has to be in the house. I work from home and can let him in
A: Then the house owes you a coffee {👍7}

A: My son lost a tooth somewhere between the third floor and the garden. It's small, white and worth one euro
B: I'll keep my eyes open
C: [photo:garden] Is it the thing next to the radish?
A: That's a radish seedling. But thank you! {😁9}

A: Some numbers from the compost heap: 41 °C inside, two hedgehogs, one teaspoon
B: I've been looking for that teaspoon for a year

A: Quiet hours start at ten. I'm saying this because of the drill, not because of the piano. The piano may stay
B: The drill says sorry
C: The piano says thank you {😁6 ❤️8}

A: Roof terrace, now. You won't believe the sky
B: [photo:aurora] WOW
C: I'm in my pyjamas
A: So are we all {❤️22 🔥9}

A: Has anybody got experience with wasps?
B: Only bad ones
C: Leave them alone and they leave you alone. They're gone by October
A: I was hoping for a quicker answer

A: I'm moving out at the end of March 😢
B: No!
C: Who will complain about the bins then?
A: I'm leaving that to you in my will
D: We'll give you the best farewell party this courtyard has ever seen {❤️17 😢9}

A: Welcome to our new neighbours on the first floor!
B: Hello everybody! We're three people and one very shy cat
C: Bread and salt are in front of your door
B: We found them! That's the nicest thing that ever happened to us on a moving day {❤️19}

A: {place} light is broken again
B: I ordered the part
A: When does it come?
B: "Soon", says the shop, in a tone I didn't like

A: Does anyone else hear a ticking sound at night?
B: Yes! Every four seconds
C: That's my metronome. I fall asleep to it
B: You fall asleep, I count {😁10}

A: Snow shovelling order for January: see the list at the door. Swapping is allowed, forgetting isn't
B: What if it doesn't snow?
A: Then you shovel in spirit
`;
