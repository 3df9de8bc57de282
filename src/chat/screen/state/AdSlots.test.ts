import { expect, it } from "vitest";
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { AdSlots } from "./AdSlots.ts";
import type { EntryRow } from "./EntryList.ts";
import type { TranscriptView } from "./TranscriptView.ts";

const rowHeight = 100;

/**
 * Extends the real notifier, so listeners are told as usual; requests do nothing, and opening a
 * channel gives something that can be disposed of.
 */
class Ads extends ChangeNotifier {
  isOff = false;
  offered = true;
  offers = () => this.offered;
  request = () => {};
  openChannel = () => ({ dispose: () => {} });
}

/**
 * One message per row, with the row's id, the record's key and the message's id all made from the
 * same number, so expectations can name posts by it.
 */
const posts = (first: number, end: number): EntryRow[] =>
  Array.from({ length: end - first }, (_, index) => {
    const key = `${first + index}`;
    const record = { key, messageIds: [first + index], isRepeat: false };
    return { id: key, record, estimate: () => rowHeight };
  });

function open(isChannel = true) {
  const ads = new Ads();
  // With no newer messages to load, the last row is the newest post, which is where slot 0
  // belongs.
  const model = { isChannel, hasNewerMessages: false, messages: [] };
  const adSlots = new AdSlots(ads, model, () => {});
  const slots = () =>
    adSlots.rows.flatMap(({ record }, index) =>
      "adSlot" in record ? `${record.adSlot} after ${adSlots.rows[index - 1]!.id}` : [],
    );
  return { ads, model, adSlots, slots };
}

/** A view of three rows, the upper one given. */
function viewOf(adSlots: AdSlots, top: string, distanceToEnd = 5000): TranscriptView {
  // A row's box is its distance in rows from the upper one, times 100. With "16" on top and its ad
  // next, post 17 reaches from 200 to 300, the lower edge of the view. Ids that aren't among the
  // rows have no box.
  const ids = adSlots.rows.map(({ id }) => id);
  const boxOf = (id: string) => {
    const upper = (ids.indexOf(id) - ids.indexOf(top)) * rowHeight;
    return ids.includes(id) ? { top: upper, bottom: upper + rowHeight } : undefined;
  };
  return { boxOf, height: 3 * rowHeight, distanceToEnd } as TranscriptView;
}

// The ninth post is what makes room for slot 1: at eight, the place after post 8 belongs to slot
// 0, and at nine that one moves on to post 9.
it.each<[number, string[]]>([
  [0, []],
  [8, ["0 after 8"]],
  [9, ["1 after 8", "0 after 9"]],
  [70, [...[1, 2, 3, 4, 5, 6, 7].map((slot) => `${slot} after ${8 * slot}`), "0 after 70"]],
])("has an ad after every eighth of %i posts and after the newest", (count, expected) => {
  const { adSlots, slots } = open();
  adSlots.update(posts(1, count + 1), undefined);
  expect(slots()).toEqual(expected);
});

// With 29 posts a channel would have several ads, so the empty list is due to isChannel alone.
it("leaves groups alone", () => {
  const { adSlots, slots } = open(false);
  adSlots.update(posts(1, 30), undefined);
  expect(slots()).toEqual([]);
});

// The view has 101 on top, so the older posts come in above what is read. Comparing from the end
// of the list leaves out the two ads that they bring.
it("keeps ads where they are when older posts are loaded", () => {
  const { adSlots, slots } = open();
  adSlots.update(posts(101, 121), undefined);
  const before = slots();
  adSlots.update(posts(81, 121), viewOf(adSlots, "101"));
  expect(slots().slice(-before.length)).toEqual(before);
  expect(slots()).toHaveLength(before.length + 2);
});

// Withdrawing the ads takes away the ones after 8, 24 and 30, which are out of view, and leaves
// the one between 16 and 17. When they are offered again, that one still has its number and its
// place.
it("moves nothing that the reader sees", () => {
  const { ads, adSlots, slots } = open();
  const rows = posts(1, 31);
  adSlots.update(rows, undefined);
  ads.offered = false;
  ads.notifyListeners();
  adSlots.update(rows, viewOf(adSlots, "16"));
  expect(slots()).toEqual(["2 after 16"]);
  ads.offered = true;
  ads.notifyListeners();
  adSlots.update(rows, viewOf(adSlots, "23"));
  expect(slots()).toEqual(["1 after 8", "2 after 16", "3 after 28", "0 after 30"]);
});

// The distance of 0 says that the reader is at the end, where a new post would otherwise push the
// ad down from under their eyes.
it("lets new posts come after an ad that is read, and moves it later", () => {
  const { adSlots, slots } = open();
  adSlots.update(posts(1, 6), undefined);
  adSlots.update(posts(1, 7), viewOf(adSlots, "4", 0));
  expect(slots()).toEqual(["0 after 5"]);
  adSlots.update(posts(1, 30), viewOf(adSlots, "25"));
  expect(slots().at(-1)).toBe("0 after 29");
});

// The view shows 8, its ad and 9. Unlike ads that are merely no longer offered, those switched off
// go even while they are on the screen.
it("takes all away at once in clean mode", () => {
  const { ads, adSlots, slots } = open();
  const rows = posts(1, 31);
  adSlots.update(rows, undefined);
  ads.isOff = true;
  ads.notifyListeners();
  adSlots.update(rows, viewOf(adSlots, "8"));
  expect(slots()).toEqual([]);
});
