import type * as td from "../../protocol/generated/td.ts";
import { fileOfInput } from "../content/contentOfInput.ts";
import { make } from "../core/make.ts";
import { ok, type Received, refuse } from "../core/requests.ts";
import { sayOwn } from "./arrive.ts";
import type { Chat } from "./Chat.ts";
import type { World } from "./World.ts";

/** Gives a group or channel a picture that the user picked. */
export async function setGroupPhoto(
  world: World,
  chat: Chat,
  input: Received<td.InputChatPhoto$Input>,
): Promise<td.ok> {
  if (input["@type"] !== "inputChatPhotoStatic") return refuse(400, "Only still pictures are simulated");
  const file = await fileOfInput(world, input.photo);
  file.remote = { ...file.remote, is_uploading_completed: true, uploaded_size: file.size };
  const photo = make<td.chatPhotoInfo>({ "@type": "chatPhotoInfo", small: file, big: file });
  chat.picture = undefined;
  world.chats.change(chat, { photo }, { "@type": "updateChatPhoto", chat_id: chat.id, photo });
  sayOwn(world, chat, { "@type": "messageChatChangePhoto", photo: photoOfFile(file, world.now()) });
  return ok;
}

export const photoOfFile = (photo: td.file, added_date: number): td.chatPhoto =>
  make<td.chatPhoto>({
    "@type": "chatPhoto",
    id: String(photo.id),
    added_date,
    sizes: [{ "@type": "photoSize", type: "c", photo, width: 640, height: 640, progressive_sizes: [] }],
  });
