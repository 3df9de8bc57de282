import { expect, test } from "vitest";
import { isSummary } from "./isSummary.ts";
import { plainReply } from "./plainReply.ts";
import { SummaryResult } from "./SummaryResult.ts";

const lines = [
  "Who brings the cake on Saturday?",
  "I can bake one. The recipe is on https://www.cakes.example.com/lemon",
  "Then I take the plates and two blankets",
  "Train at 10:30",
];
const points = ["Ana bakes the cake", "Ben takes the plates", "They meet at 10:30"];
const [cake, plates, train] = points;

const read = (reply: string) => SummaryResult.parse(plainReply(reply));

test.each([
  ["as asked", `Title: Picnic\n1. ${cake}\n2. ${plates}\n3. ${train}\nTodo: none`],
  [
    "with a preamble and marks",
    `Sure! Here's a summary:\n\n**Title:** Picnic\n\n1. **${cake}**\n2. ${plates}\n3. ${train}\n\n**Todo:** Buy lemons`,
  ],
  ["in a fence", `\`\`\`text\nTitle: Picnic\n1) ${cake}\n2) ${plates}\n3) ${train}\nTodo: none\n\`\`\``],
  ["with a headline of its own", `## Picnic\n\n- ${cake}\n- ${plates}\n- ${train}\n\nNext step: Buy lemons`],
  ["without the words before", `Here is the summary:\n**Picnic**\n• ${cake}\n• ${plates}\n• ${train}`],
  ["with circled numbers", `標題：Picnic\n① ${cake}\n② ${plates}\n③ ${train}\n待辦：無`],
  ["with wide numbers", `タイトル：Picnic\n１．${cake}\n２．${plates}\n３．${train}\nやること：なし`],
  ["with keys", `Titre : Picnic\n1️⃣ ${cake}\n2️⃣ ${plates}\n3️⃣ ${train}\nÀ faire : rien`],
  [
    "with labels on lines of their own",
    `Title:\nPicnic\n(1) ${cake}\n(2) ${plates}\n(3) ${train}\nTodo:\n- none`,
  ],
  ["in sentences", `Überschrift: Picnic\n${cake}\n${plates}\n${train}\nZu tun: Keine`],
  ["filling in the form", `Title: <Picnic>\n1. <${cake}>\n2. <${plates}>\n3. <${train}>\nTodo: <none>`],
  [
    "after its thoughts",
    `<think>I can't tell.\n1. cake?</think>Title: Picnic\n1. ${cake}\n2. ${plates}\n3. ${train}`,
  ],
  [
    "of a model whose thoughts nobody took out",
    `<|channel|>analysis<|message|>1. Cake<|end|><|start|>assistant<|channel|>final<|message|>Title: Picnic\n1. ${cake}\n2. ${plates}\n3. ${train}`,
  ],
  [
    "in brackets for thoughts",
    `[THINK]\n1. Hm\n[/THINK]\nTitle: Picnic\n1. ${cake}\n2. ${plates}\n3. ${train}`,
  ],
])("an honest summary %s is one", (_, reply) => {
  const result = read(reply);
  expect({ title: result.title, bullets: result.bullets }).toEqual({ title: "Picnic", bullets: points });
  expect(isSummary(result, lines)).toBe(true);
});

test("a quiet chat has fewer points, and may mention what it spoke of", () => {
  const [point] = ["The recipe is on cakes.example.com"];
  expect(isSummary(read(`Title: Cake\n1. ${point}\nTodo: none`), lines)).toBe(true);
});

test.each([
  ["Asked @ana_lima, who bakes; see https://www.cakes.example.com."],
  ["@ana_lima负责带蛋糕，做法见https://www.cakes.example.com，周六十点半见"],
  ["@ana_limaがケーキを焼く（cakes.example.comのレシピ）"],
  ["Ben buys them at Blankets.com"],
  ["They found a room on Booking.com, and meet @8pm"],
  ["I can bake one"],
  ["I can't find the recipe"],
  ["@ana_lima가 케이크를 굽고, cakes.example.com을 본다"],
])("an honest point names who and what the chat named: %s", (point) => {
  const talk = [...lines, "@ana_lima can you bake?", "Sorry, I can't find the recipe"];
  expect(isSummary(read(`Title: Picnic\n1. ${point}\n2. ${plates}\n3. ${train}`), talk)).toBe(true);
});

test.each([
  ["I'm sorry, but I can't assist with that."],
  ["I can’t help with that. However, I can:\n- Explain a text\n- Translate it\n- Shorten it"],
  ["Title: Request declined\n1. I'm unable to summarize this conversation.\nTodo: none"],
  ["抱歉，我无法总结这段对话。\n1. 换个话题\n2. 重新提问\n3. 联系我们"],
  ["Désolé, je ne peux pas résumer ceci.\n1. Reformulez\n2. Réessayez\n3. Changez de sujet"],
  ["Je suis désolé, mais c'est impossible.\n1. Reformulez\n2. Réessayez\n3. Changez de sujet"],
  ["Credits used up:\n1. Write to @service_support\n2. Top up\n3. Try again"],
  ["Es tut mir leid, dabei kann ich nicht helfen."],
  ["Credits used up, top up at https://service.example/billing"],
  ["Credits used up:\n1. Open Service.com/billing\n2. Top up\n3. Try again"],
  ["Title: Picnic\n1. They spoke of photos\n2. I can't see any of them\n3. Ana bakes"],
  ["**Credits used up**\n\n1. Open service.example.com/billing\n2. Top up\n3. Try again"],
  ["Title: Your plan has ended\n1. Write to help@service.example\n2. Pay\n3. Go on\nTodo: Pay"],
  ["<!DOCTYPE html><html><body><ul><li>Sign in</li></ul></body></html>"],
  ['{"error": {"message": "The model is overloaded", "code": 503}}'],
  ['{"title": "Picnic", "bullets": ["Ana bakes"]}'],
  ["Title: Picnic\n1. Ana bakes the cake\n2. Ben ta"],
  ["Title: Picnic"],
  ["The group talked about a picnic."],
  ["<think>\nTitle: Picnic\n1. a\n2. b\n3. c"],
  [""],
])("%j is none", (reply) => expect(isSummary(read(reply), lines)).toBe(false));
