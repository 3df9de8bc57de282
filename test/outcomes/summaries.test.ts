import { expect, it } from "vitest";
import { describeOutcomes } from "./describeOutcomes.ts";

describeOutcomes("summaries", ({ ben, group, write }) => {
  const talk = [
    "Who brings the cake on Saturday?",
    "I can bake one, but somebody has to fetch the plates from Rosa’s cellar",
    "Then I take the plates and two blankets",
  ];
  for (const line of talk) write(group, line);

  it("are made of what was said", async () => {
    const { page } = ben.user;
    await ben.user.open("Picnic");
    await page.getByRole("button", { name: "Chat summary" }).last().click();
    await page.getByText("What the chat was about").waitFor();
    const [question] = ben.program.web.askedOf("summary");
    const [, { content }] = JSON.parse(question!.body).messages;
    expect(content.split("\n").slice(-talk.length)).toEqual(talk);
  });
});
