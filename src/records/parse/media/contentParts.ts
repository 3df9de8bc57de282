/*
 * Reads the message contents that are more than a picture or a file: voice notes, places,
 * checklists and contacts. Each exported function takes any content and returns undefined for a
 * kind that isn't its own, so a caller can try them all on the same message. Missing texts and
 * numbers mostly become empty or 0, but a place without both coordinates is dropped.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { MessageChecklist, MessageChecklistTask } from "../../MessageChecklist.ts";
import type { MessageContact } from "../../MessageContact.ts";
import type { MessageLocation, MessageVoice } from "../../MessageMedia.ts";
import { formatPhone } from "../formatPhone.ts";
import { readName, readText } from "../readText.ts";
import { fileRef } from "./fileRef.ts";

export function voiceAttachment(content: td.MessageContent | undefined): MessageVoice | undefined {
  if (content?.["@type"] !== "messageVoiceNote") return undefined;
  const note = TdJson.obj(content, "voice_note");
  // The note can exist without a usable file; the duration is then still given.
  return (
    note && { file: fileRef(TdJson.obj(note, "voice")), duration: TdJson.integer(note, "duration") ?? 0 }
  );
}

export function locationAttachment(content: td.MessageContent | undefined): MessageLocation | undefined {
  switch (content?.["@type"]) {
    case "messageLocation":
      return coordinates(TdJson.obj(content, "location"));
    case "messageLiveLocation":
      // The outer object describes the sharing, the inner one holds the point, hence the two
      // lookups.
      return coordinates(TdJson.obj(TdJson.obj(content, "location"), "location"));
    case "messageVenue": {
      const venue = TdJson.obj(content, "venue");
      const point = coordinates(TdJson.obj(venue, "location"));
      // Title and address are added only to a point that could be read; a venue without one is
      // nothing.
      return point && { ...point, title: readText(venue, "title"), address: readText(venue, "address") };
    }
    default:
      return undefined;
  }
}

function coordinates(location: td.location | undefined): MessageLocation | undefined {
  const latitude = TdJson.dbl(location, "latitude");
  const longitude = TdJson.dbl(location, "longitude");
  // Compared with undefined and not by truth, since 0 is a valid latitude and longitude.
  return latitude !== undefined && longitude !== undefined ? { latitude, longitude } : undefined;
}

export function checklistAttachment(content: td.MessageContent | undefined): MessageChecklist | undefined {
  if (content?.["@type"] !== "messageChecklist") return undefined;
  const list = TdJson.obj(content, "list");
  if (!list) return undefined;
  // Tasks without an id are dropped, the others keep their order. A missing permission counts as
  // given.
  return {
    title: readText(TdJson.obj(list, "title"), "text") ?? "",
    tasks: (TdJson.objects(list, "tasks") ?? []).map(checklistTask).filter((task) => task !== undefined),
    canMarkTasksAsDone: TdJson.boolean(list, "can_mark_tasks_as_done") ?? true,
  };
}

function checklistTask(task: td.checklistTask): MessageChecklistTask | undefined {
  const id = TdJson.integer(task, "id");
  if (id === undefined) return undefined;
  // Either sign is enough: a date of 9 without a person counts as completed, a date of 0 without
  // one doesn't.
  const isCompleted =
    TdJson.obj(task, "completed_by") !== undefined || (TdJson.integer(task, "completion_date") ?? 0) > 0;
  return { id, text: readText(TdJson.obj(task, "text"), "text") ?? "", isCompleted };
}

export function contactAttachment(content: td.MessageContent | undefined): MessageContact | undefined {
  if (content?.["@type"] !== "messageContact") return undefined;
  const contact = TdJson.obj(content, "contact");
  const phone = readText(contact, "phone_number") ?? "";
  const names = [readName(contact, "first_name"), readName(contact, "last_name")];
  // An empty first or last name leaves no stray space. With neither, the formatted number serves
  // as the name, while the phone field keeps the number as it was received. A user id of 0 stands
  // for none.
  return {
    name: names.filter(Boolean).join(" ").trim() || formatPhone(phone),
    phone,
    userId: TdJson.integer(contact, "user_id") ?? 0,
  };
}
