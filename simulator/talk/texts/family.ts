/** A family spread over three towns. */
export default `
day = Sunday | Saturday | Christmas Eve | Mum's birthday | Midsummer
dish = the fish pie | pancakes | Grandma's meatballs | the apple cake | waffles

A: Who's coming on {day}?
B: Me, with one guest 👀
C: A GUEST
A: How lovely! Does the guest eat {dish}?
B: The guest eats everything. Please be normal
C^5: No promises {😁2}

A: [photo:flowers] The garden says hello
B: Beautiful, Mum!
C: Is that the rose I gave you?
A: The very same. It only needed two years and some shouting

A: How do I make the letters bigger?
B: Settings, then "Text size"
A: THANK YOU
A: Oh, that was something else {❤️2}

A: The cat has eaten the butter
B: All of it?
A: She left the paper
C: [photo:cat] No regrets whatsoever

A: Dad is asking whether anybody needs the big ladder
B: Tell him he has a phone
A: He says the phone is for emergencies
C: The ladder __is__ an emergency in this family

A: Did you arrive safely?
B: Yes, just now
A: And did you eat?
B: Yes, Mum
A: What?
B: {dish} ❤️

A: [voice:14]
B: Mum, you recorded the kettle
A: I know. It's a new kettle {😁2}

C: I need the recipe for {dish}. The real one, not "until it looks right"
A: 3 eggs, 4 dl milk, flour until it looks right
C: MUM {😁3}

B: [album:beach] Old pictures from the attic!
B: [album:dog]
B: [album:village]
A: Oh, look at that hair
C: I had forgotten the dog's name
A: Captain. Captain Lindqvist

A: Don't forget to change the clocks tonight
B: They do that by themselves now
A: Not the one in the kitchen

C: Exam is over!!
A: And???
C: I passed
A: [sticker:party]
B: Knew it. {dish} on {day}, my treat {🎉3 ❤️3}

A: Your father has bought a drone
B: No
A: It's in the cherry tree
B: Already?
A: It was a short flight {😁3}

B: Which shelf is the good tablecloth on?
A: The one above the one where you're looking
B: How do you know where I'm looking?
A: I'm your mother {❤️2}

C: Can I bring my washing on {day}?
A: You can always bring your washing
A: Bring yourself too

A: I counted: seventeen jars of plum jam
B: I can take two
C: Three
A: I'm thinking of numbers like eight each

B: Do we still have the old sledge?
A: In the attic, behind the accordion nobody plays
C: I play it!
A: Behind the accordion nobody wants to hear {😁3}

A: Grandma turns ninety in May. I'd like everybody to write down one memory of her
B: The time she drove the tractor to the opera
C: That was __true__?
A: I was on the tractor {❤️3}

C: How long do I boil an egg?
A: Until it's done
C: Mum
A: Seven minutes, love
`;
