/*
 * Checks where ads stand among the posts of a channel, and that they don't shift what is being
 * read. Each test feeds rows of posts to update, together with a view of what is on the screen or
 * undefined for none, and reads the result back as "slot after post". A change of the ads is made
 * in three steps: set the field, notify the listeners, update again.
 */
import { expect, it } from "vitest";
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { AdPlaces } from "./AdPlaces.ts";
import type { EntryRow } from "./EntryList.ts";
import type { TranscriptView } from "./TranscriptView.ts";

const rowHeight = 100;

class Ads extends ChangeNotifier {
  isOff = false;
  /**
   * A plain field that the arrow function below reads at each call, so a test can withdraw the ads
   * and offer them again.
   */
  offered = true;
  offers = () => this.offered;
  request = () => {};
  openChannel = () => ({ dispose: () => {} });
}

/**
 * The end is left out: posts(1, 9) gives eight rows, "1" to "8".
 */
const posts = (first: number, end: number): EntryRow[] =>
  Array.from({ length: end - first }, (_, index) => {
    const key = `${first + index}`;
    const record = { key, messageIds: [first + index], isRepeat: false };
    return { id: key, record, estimate: () => rowHeight };
  });

function open(isChannel = true) {
  const ads = new Ads();
  const model = { isChannel, hasNewerMessages: false, messages: [] };
  const places = new AdPlaces(ads, model, () => {});
  // An ad is named by the row before it, so this counts on no ad being the first row.
  const slots = () =>
    places.rows.flatMap(({ record }, index) =>
      "adSlot" in record ? `${record.adSlot} after ${places.rows[index - 1]!.id}` : [],
    );
  return { ads, model, places, slots };
}

/** A view of three rows, the upper one given. */
function viewOf(places: AdPlaces, top: string, distanceToEnd = 5000): TranscriptView {
  // The ids are taken when the view is made. As an argument it is made before update runs, so its
  // boxes tell of the rows as they were until then.
  const ids = places.rows.map(({ id }) => id);
  const boxOf = (id: string) => {
    const place = (ids.indexOf(id) - ids.indexOf(top)) * rowHeight;
    return ids.includes(id) ? { top: place, bottom: place + rowHeight } : undefined;
  };
  return { boxOf, height: 3 * rowHeight, distanceToEnd } as TranscriptView;
}

// Slot 0 is the one after the newest post. Eight posts have it alone, not a second ad at the same
// place; with 70 posts the numbered slots end at 7, after post 56.
it.each<[number, string[]]>([
  [0, []],
  [8, ["0 after 8"]],
  [9, ["1 after 8", "0 after 9"]],
  [70, [...[1, 2, 3, 4, 5, 6, 7].map((slot) => `${slot} after ${8 * slot}`), "0 after 70"]],
])("has an ad after every eighth of %i posts and after the newest", (count, expected) => {
  const { places, slots } = open();
  places.update(posts(1, count + 1), undefined);
  expect(slots()).toEqual(expected);
});

it("leaves groups alone", () => {
  const { places, slots } = open(false);
  places.update(posts(1, 30), undefined);
  expect(slots()).toEqual([]);
});

// The twenty older posts bring two ads of their own. The earlier ones must remain the tail of the
// list, with the same numbers after the same posts.
it("keeps ads where they are when older posts are loaded", () => {
  const { places, slots } = open();
  places.update(posts(101, 121), undefined);
  const before = slots();
  places.update(posts(81, 121), viewOf(places, "101"));
  expect(slots().slice(-before.length)).toEqual(before);
  expect(slots()).toHaveLength(before.length + 2);
});

// The first view shows 16, its ad and 17, so that ad stays though none is offered any more. The
// second shows 23, 24 and 25: an ad after 24 would push 25 down, so slot 3 comes after 28 instead.
it("moves nothing that the reader sees", () => {
  const { ads, places, slots } = open();
  const rows = posts(1, 31);
  places.update(rows, undefined);
  ads.offered = false;
  ads.notifyListeners();
  places.update(rows, viewOf(places, "16"));
  expect(slots()).toEqual(["2 after 16"]);
  ads.offered = true;
  ads.notifyListeners();
  places.update(rows, viewOf(places, "23"));
  expect(slots()).toEqual(["1 after 8", "2 after 16", "3 after 28", "0 after 30"]);
});

// With the view at the very end, the ad after 5 is on the screen and post 6 goes below it. Once it
// is out of view, slot 0 may move to the newest post, 29.
it("lets new posts come after an ad that is read, and moves it later", () => {
  const { places, slots } = open();
  places.update(posts(1, 6), undefined);
  places.update(posts(1, 7), viewOf(places, "4", 0));
  expect(slots()).toEqual(["0 after 5"]);
  places.update(posts(1, 30), viewOf(places, "25"));
  expect(slots().at(-1)).toBe("0 after 29");
});

it("takes all away at once in clean mode", () => {
  const { ads, places, slots } = open();
  const rows = posts(1, 31);
  places.update(rows, undefined);
  ads.isOff = true;
  ads.notifyListeners();
  places.update(rows, viewOf(places, "8"));
  expect(slots()).toEqual([]);
});
