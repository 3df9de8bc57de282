/** Two friends who write to each other most days. */
export default `
place = the harbour | the old mill | the lake | the botanical garden | the market hall | the lighthouse
food = lentil soup | dumplings | that potato thing | mushroom risotto | cinnamon buns | ramen
book = the one about the lighthouse keeper | that train novel | the bird atlas | the cookbook with no pictures
day = Thursday | Friday | Saturday | Sunday
time = half past six | seven | a quarter to eight | noon

A: Are you around this evening?
B: From {time}, yes
A: I made way too much {food}
B: Say no more. I'm bringing bread 🥖 {❤️1}

A: [photo:lake] The light this morning. No filter, I promise
B: Oh wow
B: Where is that??
A^3: Twenty minutes behind {place}, you walk past it every week

A: Did you finish {book}?
B: Last night. I have opinions
A: Good ones?
B: **Long** ones. Let's walk and talk on {day}?
A: {day} works. {time} at {place}

A: I locked myself out again
B: Again 😂
A: The key is on the table. I can see it. It's mocking me
B: Rosa has the spare one, third floor
A^4: You are a genius {👏1}

B: [voice:9]
A: I can't listen right now, is it urgent?
B: No, it's just me singing the song I can't get out of my head
A: Then I'm saving it for the tram

A: Do we still need a present for David?
B: He said "nothing", so yes
A: What about a proper bread knife?
B: He'd love that. I saw one near {place}, I'll pass by tomorrow
A: [sticker:thanks]

A: [photo:cat] She has claimed your chair
B: It was never my chair
B: It has always been her chair {😁1}

A: How did it go??
B: I think well? They asked about the bridge project for twenty minutes
A: That's the best sign there is
B: They'll call by {day}. I refuse to think about it until then
A: So you'll think about it until then
B: Constantly

A: Quick question: is it "seperate" or "separate"?
B: There's __a rat__ in separate
A: That's horrible and I will never forget it
B: You're welcome

B: The train is standing still somewhere between two fields
A: Any cows?
B: [photo:village] Two. And a church.
A: Could be worse
B: It's moving! Save me some {food}

A: [location:harbour]
A: I'm here, by the blue door
B: Two minutes, I can see your hat

A: Remember the recipe from last winter? The one with the burnt butter
B: Of course
B: 200 g flour\\n120 g butter, browned\\n1 egg\\n90 g sugar\\na good pinch of salt\\n\\n11 minutes at 190°, and **don't** open the oven
A: You're the best. I opened the oven {😢1 🔥1}

A: I signed us up
B: For what?
A: [link:run]
B: TWELVE kilometres?
A: In May! That's ages away

A: Guess who I ran into at {place}
B: Not the man with the parrot
A: The man with the parrot!
B: And?
A: The parrot said hello first

B: Can you send me the photos from {day}?
A: [album:beach] Here, the good ones
A: [album:harbour]
A: [album:food]
A: [album:dog]
B: That last one is going on the wall {❤️1}

A: Good night, I'm done for today
B: Sleep well. Alarm for the boat is set
A: 5:10 is not a time, it's an insult

B: [video:sailing] Look how calm it was
A: I could watch this all day
A: Next time I'm coming along, no excuses

A: Coffee?
B: Always
A: The new place has chairs now
B: Then it's serious ☕

A: I need a word for when you put something in a safe place and then never find it again
B: Tuesday {😁1}

A: My landlord finally answered!
B: After only six weeks. What does he say?
A: >"The heating is working as intended."
B: As intended by whom?

A: I think I left the oven on
B: Did you?
A: That's what I'm asking myself on the ferry
B: I still have your key. Two minutes
B: It was off. But your plant says hello
A: I owe you a thousand favours
B: 1,004, I keep a list {❤️1}

A: [photo:village] Look at this place. Six houses and a bookshop
B: A bookshop!
A: The owner lives above it and comes down when you ring
B: Did you ring?
A: Twice. I have four books now

A: Be honest: the haircut
B: Send a picture
A: It looked better in the mirror
B: Everything does. Send it
A: [sticker:facepalm]

A: When are we old?
B: When we talk about our knees
A: How's your knee?
B: Much better, thank you
A: Oh no

A: I need your opinion and your van
B: In that order?
A: The opinion is optional

A: What are you reading?
B: {book}
A: Still?!
B: I read it slowly so that it doesn't end

A: I've been thinking about what you said
B: What did I say?
A: That one can be tired without being sad
B: Oh. Yes
B: I still think so {❤️1}

A: Let's go to the sea. Today
B: It's Wednesday
A: The sea is open on Wednesdays
B: ... give me twenty minutes

A: My grandmother sent me her first emoji
B: Which one?
A: An aubergine. For dinner
B: Don't tell her {😁1}

A: They called. I got it!!
B: THE BRIDGE??
A: The bridge!
B: I'm screaming in the supermarket. I'm so proud of you 🎉 {❤️2}
A: {time} at {place}, I'm buying
`;
