/*
 * Checks what the media parsers pick from TDLib message contents: which file is the picture, which
 * its preview, and what stands in for missing names, sizes or coordinates. Small helpers build
 * files that have little more than an id, so the expected values are mostly those ids. Table rows
 * name the rule that they show. Link previews and polls are covered at the end.
 */
import { describe, expect, it } from "vitest";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { asTd } from "../../../tdlib/testing/asTd.ts";
import { TDParse } from "../../TDParse.ts";

/**
 * One argument makes a square; the id belongs to the file, so expectations can name a size by it.
 */
const size = (id: number, width: number, height = width) => ({ photo: { id }, width, height });
const thumbnail = (id: number) => ({ "@type": "thumbnail", file: { id } });
const miniThumb = "/9j/4AAQ";
const minithumbnail = { data: miniThumb };
const mediaOf = (content: TdObject) => TDParse.mediaAttachment(asTd(content));

describe("photo sizes", () => {
  // The last two columns are the ids of the picture and of its preview. The picture is the largest
  // size, the preview the largest other one whose longer side is at most 640. In the fourth row no
  // size is that small, so 800 by 600 is taken as the smallest of the others.
  it.each([
    ["the largest below 641 is the preview", [size(1, 90), size(2, 320), size(3, 800), size(4, 1280)], 4, 2],
    ["a longer side of 640 still serves", [size(1, 90), size(2, 640, 480), size(3, 1280)], 3, 2],
    ["a single size has no preview", [size(1, 90)], 1, undefined],
    ["else the smallest other size", [size(1, 1000), size(2, 800, 600), size(3, 1280)], 3, 2],
    ["the first of two equal ones is the best", [size(1, 500), size(2, 500)], 1, 2],
  ])("%s", (_name, sizes, image, preview) => {
    const media = TDParse.photoAttachment(asTd({ sizes, minithumbnail }));
    expect(media.image).toMatchObject({ id: image, miniThumb });
    expect(media.image?.thumbnail?.id).toBe(preview);
  });
});

describe("a photo in a message", () => {
  // The height is half the width, so the given side is the longer one. The flags say whether
  // Telegram can deliver the file and whether it is already here.
  const version = (id: number, side: number, can_be_downloaded = true, is_downloading_completed = false) => ({
    photo: { id, local: { can_be_downloaded, is_downloading_completed } },
    width: side,
    height: side / 2,
  });
  const [s, m, x, y] = [version(1, 90), version(2, 320), version(3, 800), version(4, 1280)] as const;
  // The columns are the sizes, the id of the picture and the id of the medium version. With 90,
  // 320, 800 and 1280 the picture is 4 and the medium 3. Without the 800 the next one down would
  // be 320, which is too small to serve. Version 5 is the largest but can't be downloaded, so it
  // is passed over while others exist and used when it is alone.
  it.each([
    ["has a medium version to begin with", [s, m, x, y], 4, 3],
    ["has none when the largest is no larger", [s, m, x], 3, undefined],
    ["has none when that would be a small one", [s, m, y], 4, undefined],
    ["has none when the largest is here", [s, m, x, version(4, 1280, true, true)], 4, undefined],
    ["isn't the file that it was sent from", [m, x, y, version(5, 3000, false, true)], 4, 3],
    ["is that file until Telegram has it", [version(5, 3000, false, true)], 5, undefined],
  ])("%s", (_name, sizes, id, mediumId) => {
    const { image } = TDParse.photoAttachment(asTd({ sizes }));
    expect([image?.id, image?.mediumId]).toEqual([id, mediumId]);
  });
});

describe("stickers", () => {
  const sticker = (format: string) =>
    mediaOf({
      "@type": "messageSticker",
      sticker: {
        format: { "@type": format },
        sticker: { id: 1 },
        thumbnail: thumbnail(2),
        set_id: "5312345678901234567",
      },
    });
  // A still sticker is its own picture. The moving kinds show the thumbnail, file 2, and keep file
  // 1 in a field of their own.
  it("show their own picture, or move in front of a preview", () => {
    expect(sticker("stickerFormatWebp")).toMatchObject({ image: { id: 1 }, stickerFileId: 1 });
    expect(sticker("stickerFormatTgs")).toMatchObject({ image: { id: 2 }, animatedSticker: { id: 1 } });
    expect(sticker("stickerFormatWebm")).toMatchObject({ image: { id: 2 }, videoSticker: { id: 1 } });
    // The set id is beyond what a number holds exactly, so it arrives as a string and has to stay
    // a bigint.
    expect(sticker("stickerFormatTgs").stickerSetId).toBe(5312345678901234567n);
  });
});

describe("documents", () => {
  // The last column is the id of the picture. A mini-thumbnail on its own has no file behind it
  // and gets the id 0. The first document is a downloaded image, yet shows no picture because it
  // brings no preview. With the direction mark left in, the program's name would be displayed as
  // aexe.pdf.
  it.each<[string, TdObject, string, number | undefined]>([
    ["nothing shows that nobody asked for", { file_name: "a.b.JPeg" }, "a.b.JPeg", undefined],
    ["a mini-thumbnail stands alone", { file_name: "a.png", minithumbnail }, "a.png", 0],
    ["a preview comes first", { file_name: "a.png", thumbnail: thumbnail(3) }, "a.png", 3],
    ["a program that poses as a PDF", { file_name: "a\u202efdp.exe" }, "afdp.exe", undefined],
    ["no name", { file_name: "" }, "File", undefined],
  ])("%s", (_name, fields, fileName, image) => {
    const document = { ...fields, document: { id: 9, size: 10, local: { is_downloading_completed: true } } };
    const media = mediaOf({ "@type": "messageDocument", document });
    expect(media.document).toMatchObject({ fileName, size: 10, isDownloaded: true, file: { id: 9 } });
    expect(media.image?.id).toBe(image);
  });
});

// Without a thumbnail a GIF serves as its own picture, while an MP4 gets none.
it.each([
  ["a film without preview isn't loaded to show one", "video/mp4", undefined],
  ["a picture that moves shows itself", "image/gif", 9],
])("%s", (_name, mime_type, id) => {
  const animation = { animation: { id: 9 }, mime_type };
  expect(mediaOf({ "@type": "messageAnimation", animation }).image?.id).toBe(id);
});

// Titles and file names are trimmed first, so one made of spaces counts as missing and the next
// choice is used.
it("names music by its title, its file or its kind", () => {
  const title = (audio: TdObject) => mediaOf({ "@type": "messageAudio", audio }).music?.title;
  expect(title({ title: " Song ", file_name: "x.mp3" })).toBe("Song");
  expect(title({ title: "  ", file_name: " x.mp3" })).toBe("x.mp3");
  expect(title({})).toBe("Music");
});

// Either sign of completion is enough: the third task has a date but nobody who completed it. A
// task without an id is dropped, one without text stays with an empty text. The list doesn't say
// whether tasks may be marked, which counts as yes.
it("ticks the checklist tasks that somebody completed", () => {
  const checklist = TDParse.checklistAttachment(
    asTd({
      "@type": "messageChecklist",
      list: {
        title: { text: "Trip" },
        tasks: [
          {
            id: 1,
            text: { text: "Pack" },
            completed_by: { "@type": "messageSenderUser", user_id: 5 },
            completion_date: 9,
          },
          { id: 2, text: { text: "Go" }, completion_date: 0 },
          { id: 3, completion_date: 9 },
          { text: { text: "no id" } },
        ],
      },
    }),
  );
  expect(checklist).toEqual({
    title: "Trip",
    canMarkTasksAsDone: true,
    tasks: [
      { id: 1, text: "Pack", isCompleted: true },
      { id: 2, text: "Go", isCompleted: false },
      { id: 3, text: "", isCompleted: true },
    ],
  });
});

it("locates a venue and whoever moves, and nothing without coordinates", () => {
  // The latitude is a string on purpose: numeric text is accepted as a coordinate too.
  const location = { latitude: "1.5", longitude: 2 };
  const attachment = (content: TdObject) => TDParse.locationAttachment(asTd(content));
  const venue = { location, title: "Café", address: "Street 1" };
  expect(attachment({ "@type": "messageVenue", venue })).toEqual({
    latitude: 1.5,
    longitude: 2,
    title: "Café",
    address: "Street 1",
  });
  // A live location wraps the plain one under the same name. The comparison is exact, so the
  // heading must not appear in the result.
  const moving = { "@type": "liveLocation", location, heading: 90 };
  expect(attachment({ "@type": "messageLiveLocation", location: moving })).toEqual({
    latitude: 1.5,
    longitude: 2,
  });
  // One coordinate alone gives nothing, rather than a point with 0 for the other.
  expect(attachment({ "@type": "messageLocation", location: { latitude: 1 } })).toBeUndefined();
});

describe("link previews", () => {
  const preview = (fields: TdObject) => TDParse.linkPreview(asTd(fields));

  // An address alone makes no preview, while a site name beside it is enough.
  it("need a text or a picture beside the address", () => {
    expect(preview({ url: "https://example.com" })).toBeUndefined();
    expect(preview({ url: "u", site_name: "Example" })).toMatchObject({
      siteName: "Example",
      type: "",
    });
  });

  // In the first row the video is missing, so the picture comes from the photo, but the width of
  // 640 is the player's and not the photo's 320. In the second the video's own thumbnail 3 wins
  // over the cover 4; in the third the video is empty and the cover steps in.
  it.each<[string, TdObject, TdObject]>([
    [
      "linkPreviewTypeEmbeddedVideoPlayer",
      { thumbnail: { sizes: [size(4, 320, 180)] }, width: 640, height: 360 },
      { image: { id: 4 }, imageWidth: 640, video: undefined },
    ],
    [
      "linkPreviewTypeVideo",
      { video: { video: { id: 8 }, thumbnail: thumbnail(3) }, cover: { sizes: [size(4, 90)] } },
      { image: { id: 3 }, video: { id: 8 } },
    ],
    ["linkPreviewTypeVideo", { video: {}, cover: { sizes: [size(4, 90)] } }, { image: { id: 4 } }],
    ["linkPreviewTypeEmbeddedAudioPlayer", { thumbnail: { sizes: [size(4, 90)] } }, { imageWidth: 90 }],
    ["linkPreviewTypeBackground", { document: { thumbnail: thumbnail(3) } }, { image: { id: 3 } }],
    ["linkPreviewTypeTheme", { documents: [{ thumbnail: thumbnail(4) }] }, { image: { id: 4 } }],
  ])("%s shows whatever picture there is: %j", (type, fields, expected) => {
    expect(TDParse.linkPreviewMedia(asTd({ "@type": type, ...fields }))).toMatchObject(expected);
  });

  // The number isn't an object and the photo has no sizes, so both are passed over. The video has
  // no picture, but counts as usable by its file.
  it("take the first usable element of an album", () => {
    const type = {
      "@type": "linkPreviewTypeAlbum",
      media: [
        5,
        { "@type": "linkPreviewAlbumMediaPhoto", photo: { sizes: [] } },
        { "@type": "linkPreviewAlbumMediaVideo", video: { video: { id: 8 }, width: 30 } },
      ],
    };
    expect(preview({ type })).toMatchObject({ video: { id: 8 }, imageWidth: 30 });
  });
});

// The order names option 2 twice and an option 7 that doesn't exist; both extras are ignored, and
// option 1, which it leaves out, comes last. Each id remains the index in the original options,
// which is also what correct_option_ids refers to.
it("keeps the order that a poll's options are shown in apart from what a vote names them by", () => {
  const poll = {
    question: { text: "Which?" },
    options: ["a", "b", "c"].map((text) => ({ text: { text } })),
    option_order: [2, 0, 2, 7],
    type: { "@type": "pollTypeQuiz", correct_option_ids: [2] },
  };
  const parsed = TDParse.message(asTd({ id: 1, content: { "@type": "messagePoll", poll } }))?.poll;
  expect(parsed?.options.map(({ id, text, isCorrect }) => [id, text.text, isCorrect])).toEqual([
    [2, "c", true],
    [0, "a", false],
    [1, "b", false],
  ]);
});
