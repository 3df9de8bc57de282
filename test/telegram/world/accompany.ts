import { definitions } from "../scheme/definitions.ts";

type Json = { readonly [name: string]: unknown };

interface Everybody {
  users(ids: ReadonlySet<number>): unknown;
  chats(ids: ReadonlySet<number>): unknown;
}

/** Whom an answer names, by the names of its fields. */
const userFields = /^(user_id|inviter_id|kicked_by|promoted_by|actor_id)$/;
const chatFields = /^(chat_id|channel_id)$/;

/** Telegram sends with each answer whom it names, and nobody else. */
export function accompany(answer: unknown, everybody: Everybody): unknown {
  if (!isObject(answer)) return answer;
  // Some answers have others in them.
  if (isObject(answer.updates)) return { ...answer, updates: accompany(answer.updates, everybody) };
  if (!wantsCompany.has(String(answer._))) return answer;
  const { users, chats } = everybody;
  const userIds = new Set<number>();
  const chatIds = new Set<number>();
  const visit = (value: unknown) => {
    if (Array.isArray(value)) for (const one of value) visit(one);
    else if (isObject(value)) {
      for (const [name, field] of Object.entries(value)) {
        if (typeof field !== "number") visit(field);
        else if (userFields.test(name)) userIds.add(field);
        else if (chatFields.test(name)) chatIds.add(field);
      }
    }
  };
  visit(answer);
  return { ...answer, users: answer.users ?? users(userIds), chats: answer.chats ?? chats(chatIds) };
}

const isObject = (value: unknown): value is Json =>
  typeof value === "object" && value !== null && !Array.isArray(value) && !Buffer.isBuffer(value);

const wantsCompany = new Set(
  [...definitions.values()]
    .filter(({ fields }) => fields.some(({ name, type }) => name === "users" && type === "Vector<User>"))
    .map(({ name }) => name),
);
