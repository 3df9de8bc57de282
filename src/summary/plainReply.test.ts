import { expect, test } from "vitest";
import { plainReply } from "./plainReply.ts";

const reply = "Title: Harbour\n1. Boats: two\nTodo: none";

test.each([
  ["as it was asked for", reply],
  ["with thoughts", `<think>\nTitle: no. 1. **Hm\n</think>\n\n${reply}`],
  ["with thoughts that nobody opened", `Let me see.\n1. no\n</think>\n${reply}`],
  ["with marks", "```\n### **Title:** Harbour\n1. ***Boats:*** `two`\n**Todo:** none\n```"],
])("a reply %s", (_, text) => expect(plainReply(text)).toBe(reply));

test("a model that never ends its thoughts has said nothing", () => {
  expect(plainReply("<think>Title: Harbour\n1. Boats")).toBe("");
  const aboutModels = "1. Ana asks what <think> and </think> do\n2. 2**3 and __init__";
  expect(plainReply(aboutModels)).toBe(aboutModels);
});
