/*
 * Turns a picked picture into a chat's photo, then announces it with a message in that chat.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { ok, type Received } from "../core/requests.ts";
import { sayOwn } from "./arrive.ts";
import type { Chat } from "./Chat.ts";
import { photoOfInput } from "./photoOfInput.ts";
import type { World } from "./World.ts";

/** Gives a group or channel a picture that the user picked. */
export async function setGroupPhoto(
  world: World,
  chat: Chat,
  input: Received<td.InputChatPhoto$Input>,
): Promise<td.ok> {
  // Awaited before anything changes, so input that fails here leaves the chat as it was.
  const picture = await photoOfInput(world, input);
  // Needs at least one size; the first serves as both the small and the big file.
  const file = picture.sizes[0]!.photo;
  const photo = make<td.chatPhotoInfo>({
    "@type": "chatPhotoInfo",
    small: file,
    big: file,
    has_animation: picture.animation !== undefined,
  });
  chat.picture = undefined;
  world.chats.change(chat, { photo }, { "@type": "updateChatPhoto", chat_id: chat.id, photo });
  sayOwn(world, chat, { "@type": "messageChatChangePhoto", photo: picture });
  return ok;
}
