import { Reader } from "../base/Reader.ts";
import { Unfinished } from "../tdlib/Unfinished.ts";

/** Who was chosen for a group or channel and isn't added yet. */
export const unfinishedMembers = Unfinished.kind("members", Reader.list(Reader.number));
