/** People who go walking together and talk about it more than they walk. */
export default `
trail = the ridge trail | the three-lakes loop | the old railway line | the mill valley | the coast path | the pass
day = this Saturday | next Sunday | on Friday | over the long weekend
gear = poles | gaiters | a head torch | a second pair of socks | a real map
km = 11 | 14 | 17 | 19 | 22

A: Who's in for {trail} {day}? About {km} km, 600 m up
B: Me!
C: Depends on my knee. Ask it on Friday
D: Is there cake at the end?
A^4: There is __always__ cake at the end {❤️6}

A: [photo:mountain] Still snow above the hut
B: How deep?
A: Ankles. Bring {gear}
C: Was the bridge there?
A: Yes, new planks and everything

A: Forecast for the weekend: dry until two, then "changeable"
B: "Changeable" is what they said last time
C: Last time I poured water out of my boots
D: So we start at six
B^4: I hate that you're right {😁5}

A: I have {gear} to spare, does anybody need them?
B: Yes please! Mine broke on {trail}
A: I'll bring them along

A: Train leaves 7:12 from platform 4, we meet in the last carriage
B: Last as seen from where?
A: From the front, obviously
C: I'll be the one with the enormous backpack
D: You'll be the one who's late {😁8}

A: [album:lake] Yesterday, for those who couldn't come
A: [album:forest]
A: [album:mountain]
B: That second one!!
C: Now I'm properly jealous {❤️11 🔥4}

A: What do you eat on longer tours? I'm tired of dry rolls
B: Dates with peanut butter
C: Cold pizza. I will not be taking questions
D: Rice balls. They survive everything
A: Cold pizza it is {🔥7}

A: Did somebody take my blue bottle home?
B: I have a blue bottle that isn't mine
A: Does it have a dent?
B: It has a dent and a sticker of a moose
A: That's her {❤️3}

A: [location:hut] The hut has opened again, warden is the nice one with the dog
B: [photo:dog] THE dog
C: I'm going up there only for the dog

A: Total for last month: **{km} + 23 km**, 2,140 m up, one blister
B: Only one?
A: Only one that I count

A: Has anybody walked {trail} from the other side?
B: Twice. The first hour is steep, then it's lovely
C: And there's a spring about half way, the water is fine
A: Good enough. I'll report

A: [video:sailing] We took the boat back. My legs say thank you
B: That's cheating
C: That's wisdom

A: First aid course, two places left: https://example.org/first-aid
B: I'd take one
C: Me too, then I can repair B
B^3: Rude but fair {😁6}

A: Who put a stone in my backpack?
B: What kind of stone?
A: A BIG one. I carried it for {km} kilometres
C: Character building {😁12}
D: We have a winner

A: [gif:waves] Mood after {km} km
B: Same

A: What does "moderate" mean in this guidebook?
B: It means the author is 24
C: And a goat {😁9}

A: New rule: whoever says "it's just behind that hill" pays for the coffee
B: That would have cost me forty euros last year

A: [photo:forest] We had the whole valley to ourselves
B: What time did you start?
A: We don't speak about that
C: 4:30. I was there. I'm still there in my dreams

A: Boots: buy big or buy exact?
B: Half a size bigger, with thick socks
C: And walk them in at home. My kitchen has seen 40 km
D: Mine too. The stairs are the hard part {👍6}

A: Did we really get lost on a round trail?
B: We weren't lost, we were thorough
A: We passed that bench three times
B: It was a nice bench {😁14}

A: {day}, {trail}: 8 people so far, two seats left in my car
B: One for me!
C: The other one for my backpack, and me on foot
A: There's room for both of you if you hold the soup

A: How many layers for −5 °C?
B: Three thin ones beat one thick one
C: And something to sit on!
A: That's the best tip I've heard in years, honestly

A: Somebody asked for the soup recipe from the hut, here it is:\\n\\n2 onions\\n4 carrots\\n1 litre of stock\\na handful of barley\\n**one hour you don't have**
B: The hour is the important bit
C: We ate it standing. Best soup of my life {❤️12}

A: My watch says I burned 2,400 calories
B: Mine says I'm "unproductive"
C: Mine stopped at the cake. Smart watch {😁8}

A: The marmots are awake!
B: How do they look?
A: Like me before coffee
`;
