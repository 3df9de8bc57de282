/*
 * Runs five ways of sending through PanelActions, once with maySend refusing and once with it
 * agreeing. The pages are fakes that submit as soon as they are pushed, in place of a user who
 * fills them in. Checked are the answers, the number of sendings and what is left in the form.
 */
import { expect, it, vi } from "vitest";
import type { AppModels } from "../../../models/AppModels.ts";
import type { Navigator } from "../../../navigation/Navigator.ts";
import { installPlatform } from "../../../platform/Platform.ts";
import { createTestPlatform } from "../../../platform/testing/createTestPlatform.ts";
import type { StickerItem } from "../../../stickers/stores/StickerItem.ts";
import { maySend } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { Attachments } from "../attachments/Attachments.ts";
import { PanelActions } from "./PanelActions.ts";

// Has no whyNotNow: sendVoice doesn't get to it, because a star count above 0 already decides the
// condition there.
vi.mock("../../maySend.ts", () => ({ maySend: vi.fn() }));

it.each([
  ["nothing", false],
  ["everything", true],
])("sends %s when the user is asked for Stars and says %s", async (_, agrees) => {
  installPlatform(createTestPlatform());
  vi.mocked(maySend).mockResolvedValue(agrees);
  const send = vi.fn(async () => {});
  // One form serves the voices, the poll and the checklist. It has no isWaiting, so fillIn doesn't
  // open a second page after the first.
  const form = {
    use: (work: () => unknown) => work(),
    handOver: (send: () => unknown) => send(),
    keep(content: unknown) {
      Object.assign(form, { content });
    },
  };
  const vm = {
    allows: () => true,
    paidMessageStarCount: 1,
    occupy: () => () => {},
    unfinished: () => form,
    sendSticker: send,
    sendVoice: send,
    sendPoll: send,
    sendChecklist: send,
    sendAudioFromMessage: send,
  };
  const closed: boolean[] = [];
  const pages: Record<string, (input: Record<string, (...args: unknown[]) => Promise<boolean>>) => unknown> =
    {
      // Records what onSubmit answers, which is what tells a real page whether it may close.
      pollComposer: async ({ onSubmit }) => closed.push(await onSubmit!("When?", ["Now", "Then"])),
      checklistComposer: async ({ onSubmit }) => closed.push(await onSubmit!("Shopping", ["Bread"])),
      audioSearch: ({ onSendAudio }) => onSendAudio!(1, {}),
    };
  const navigator = { push: async (name: string, input: never) => pages[name]!(input) };
  const actions = new PanelActions(
    vm as unknown as ChatViewModel,
    navigator as unknown as Navigator,
    {} as Attachments,
    () => {},
    {} as AppModels["calls"],
  );
  const sticker = await actions.sendSticker({} as StickerItem);
  const voice = await actions.sendVoice({ bytes: new Uint8Array(1), duration: 1, waveform: "" });
  await actions.createPoll();
  await actions.createChecklist();
  await actions.pickAudio();
  // A form stays open with what was written when the user doesn't want to pay.
  expect([sticker, voice, ...closed]).toEqual([agrees, agrees, agrees, agrees]);
  // Sticker, voice, poll, checklist and audio share one spy, hence 5. The audio page records no
  // answer, so there are just four above.
  expect(send).toHaveBeenCalledTimes(agrees ? 5 : 0);
  // A refused voice note is still kept in the form, while one that was sent has left it.
  expect(form).toMatchObject({ content: agrees ? undefined : [{ duration: 1 }] });
});
