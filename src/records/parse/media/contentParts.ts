import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { MessageChecklist, MessageChecklistTask } from "../../MessageChecklist.ts";
import type { MessageLocation, MessageVoice } from "../../MessageMedia.ts";
import { readText, readType } from "../readText.ts";
import { fileRef } from "./fileRef.ts";

export function voiceAttachment(content: TdObject | undefined): MessageVoice | undefined {
  if (!content || readType(content) !== "messageVoiceNote") return undefined;
  const note = TdJson.obj(content, "voice_note");
  return (
    note && { file: fileRef(TdJson.obj(note, "voice")), duration: TdJson.integer(note, "duration") ?? 0 }
  );
}

export function locationAttachment(content: TdObject | undefined): MessageLocation | undefined {
  if (!content) return undefined;
  switch (readType(content)) {
    case "messageLocation":
    case "messageLiveLocation":
      return coordinates(content);
    case "messageVenue": {
      const venue = TdJson.obj(content, "venue");
      const place = venue && coordinates(venue);
      return place && { ...place, title: readText(venue, "title"), address: readText(venue, "address") };
    }
    default:
      return undefined;
  }
}

function coordinates(holder: TdObject): MessageLocation | undefined {
  const location = TdJson.obj(holder, "location");
  const latitude = location && TdJson.dbl(location, "latitude");
  const longitude = location && TdJson.dbl(location, "longitude");
  return latitude !== undefined && longitude !== undefined ? { latitude, longitude } : undefined;
}

export function checklistAttachment(content: TdObject | undefined): MessageChecklist | undefined {
  if (!content || readType(content) !== "messageChecklist") return undefined;
  const list = TdJson.obj(content, "list");
  if (!list) return undefined;
  return {
    title: readText(TdJson.obj(list, "title"), "text") ?? "",
    tasks: (TdJson.objects(list, "tasks") ?? []).map(checklistTask).filter((task) => task !== undefined),
    canMarkTasksAsDone: TdJson.boolean(list, "can_mark_tasks_as_done") ?? true,
  };
}

function checklistTask(task: TdObject): MessageChecklistTask | undefined {
  const id = TdJson.integer(task, "id");
  if (id === undefined) return undefined;
  const isCompleted =
    TdJson.obj(task, "completed_by") !== undefined ||
    (TdJson.integer(task, "completion_date") ?? 0) > 0 ||
    (TdJson.boolean(task, "is_completed") ?? false);
  return { id, text: readText(TdJson.obj(task, "text"), "text") ?? "", isCompleted };
}
