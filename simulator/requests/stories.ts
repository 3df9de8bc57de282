/*
 * Hands out active stories in batches as updates, finds single stories and marks them as read, all
 * on the state in world.stories.
 */
import { local, ok, refuse, server } from "../core/requests.ts";

const chatsAtOnce = 4;

export const storyRequests = {
  ...server({
    loadActiveStories({ world }, { story_list }) {
      const more = story_list?.["@type"] === "storyListMain" ? world.stories.tellMore(chatsAtOnce) : [];
      // A 404 is how the client learns that the list has ended; lists other than the main one end
      // at once.
      if (more.length === 0) refuse(404, "Not Found");
      for (const active_stories of more) world.emit({ "@type": "updateChatActiveStories", active_stories });
      return ok;
    },

    getStory: ({ world }, { story_poster_chat_id, story_id }) =>
      world.stories.find(story_poster_chat_id, story_id) ?? refuse(404, "Story not found"),
  }),

  ...local({
    openStory({ world }, { story_poster_chat_id, story_id }) {
      if (world.stories.read(story_poster_chat_id, story_id)) {
        const active_stories = world.stories.of(story_poster_chat_id);
        world.emit({ "@type": "updateChatActiveStories", active_stories });
      }
      return ok;
    },
    closeStory: () => ok,
  }),
};
