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
`;
