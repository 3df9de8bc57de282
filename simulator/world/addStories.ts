/*
 * Turns a fixed table of plans into stories and puts them in the world's story store. Each plan
 * names a person, an age and optional content; the age is subtracted from the world's clock, the
 * person's key becomes the poster's chat id, and the content is chosen by which optional fields
 * are set. Story ids follow the position in the table, so moving a row changes the ids of the rows
 * after it.
 */
import type * as td from "../../protocol/generated/td.ts";
import { miniature, photoOf } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { sampleFile } from "../state/sampleFile.ts";
import type { World } from "../state/World.ts";
import { formatted } from "../text/markup.ts";
import { idOf, type PersonKey } from "./people.ts";

interface StoryPlan {
  readonly by: PersonKey;
  /**
   * Counted back from the world's current time, so the stories keep their age whenever the world
   * is built.
   */
  readonly minutesAgo: number;
  /** A scene and its seed; a film or an unknown kind without one. */
  readonly photo?: readonly [scene: string, seed: number];
  readonly isFilm?: boolean;
  /**
   * Passes through the markup formatter, which is why a plan may write **high**. Without a caption
   * an empty text is formatted instead.
   */
  readonly caption?: string;
}

/** Those of one person in their order. */
const plans: readonly StoryPlan[] = [
  { by: "oscar", minutesAgo: 190, photo: ["harbour", 1], caption: "Low tide, **high** spirits." },
  { by: "oscar", minutesAgo: 95, isFilm: true, caption: "And off we go ⛵" },
  { by: "oscar", minutesAgo: 24, photo: ["beach", 5] },
  { by: "elif", minutesAgo: 140, photo: ["cat", 1], caption: "The new colleague doesn't answer mails." },
  {
    by: "ulla",
    minutesAgo: 300,
    photo: ["garden", 5],
    caption:
      "Forty years of patience, three of roses, and one neighbour with a very loud hedge trimmer. The recipe for the rose jam is at https://example.org/jam. Come by on Sunday, bring a jar, and please don't park in front of the greenhouse again.",
  },
  { by: "ulla", minutesAgo: 290, photo: ["flowers", 0] },
  { by: "hiro", minutesAgo: 410, photo: ["mountain", 1], caption: "今朝の山" },
  { by: "farid", minutesAgo: 520, photo: ["coffee", 1], caption: "قهوة الصباح" },
  { by: "quentin", minutesAgo: 700, photo: ["bread", 5] },
  { by: "zoe", minutesAgo: 800 },
];

export function addStories(world: World): void {
  plans.forEach((plan, index) => {
    // Ids start at 1 and the dates of one person's stories rise with them: Oscar's plans of 190,
    // 95 and 24 minutes become ids 1, 2 and 3, the first dated 190 * 60 = 11,400 seconds ago.
    world.stories.add(
      make<td.story>({
        "@type": "story",
        id: index + 1,
        poster_chat_id: idOf(plan.by),
        date: world.now() - plan.minutesAgo * 60,
        can_be_forwarded: true,
        can_be_replied: true,
        privacy_settings: { "@type": "storyPrivacySettingsContacts", except_user_ids: [] },
        content: contentOf(world, plan),
        caption: formatted(plan.caption ?? ""),
      }),
    );
  });
}

/**
 * A photo wins over isFilm when a plan has both.
 */
function contentOf({ files }: World, { photo, isFilm }: StoryPlan): td.StoryContent {
  // The pair spreads into scene and seed, so its order must match the parameters of photoOf.
  if (photo) return { "@type": "storyContentPhoto", photo: photoOf(files, ...photo) };
  // Zoe's plan has neither photo nor film, which gives the viewer a story of a kind it can't show.
  if (!isFilm) return { "@type": "storyContentUnsupported" };
  const video = make<td.storyVideo>({
    "@type": "storyVideo",
    duration: 8,
    width: 640,
    height: 360,
    minithumbnail: miniature("videos/sailing.mp4"),
    video: sampleFile(files, "videos/sailing.mp4"),
  });
  return { "@type": "storyContentVideo", video };
}
