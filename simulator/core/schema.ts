/*
 * Completes and checks JSON objects against the generated TDLib schema. Requests go through
 * `readRequest`, which builds a new object with the empty values filled in; results go through
 * `checkResult`, which reports but changes nothing. Both descend along the declared type texts,
 * with `classesOf` turning a type into the classes allowed there, and both tell faults to the
 * caller's `Findings` instead of throwing. Resolved types, blanks and the kinds of id fields are
 * cached for the whole module, which relies on the schema staying as loaded.
 */
import data from "../../protocol/generated/tdSchema.json";

interface Field {
  readonly type: string;
  readonly optional: boolean;
}
interface Schema {
  readonly functions: Readonly<Record<string, string>>;
  readonly classes: Readonly<Record<string, Readonly<Record<string, Field>>>>;
  readonly unions: Readonly<Record<string, readonly string[]>>;
}

const schema = data as Schema;

export type Json = { [key: string]: unknown };

export type Mention = "user" | "chat" | "basicGroup" | "supergroup" | "secretChat";

/** What a check found: faults in words, and the users and chats that the object names. */
interface Findings {
  fault(text: string): void;
  /**
   * Without this, `checkResult` doesn't look for ids at all.
   */
  mention?(kind: Mention, id: number): void;
}

export const isFunction = (name: string) => Object.hasOwn(schema.functions, name);

/**
 * A name that the schema lacks gives "Ok" too, so this can't tell whether a request exists;
 * `isFunction` can.
 */
export const resultTypeOf = (functionName: string) => schema.functions[functionName] ?? "Ok";

const isObject = (value: unknown): value is Json =>
  typeof value === "object" && value !== null && !Array.isArray(value);

const baseName = (name: string) => name.replace(/\$Input$/, "");

const decimal = /^-?\d+$/;

const plain: Record<string, { accepts: (value: unknown) => boolean; empty: unknown }> = {
  string: { accepts: (value) => typeof value === "string", empty: "" },
  bytes: { accepts: (value) => typeof value === "string", empty: "" },
  number: { accepts: (value) => typeof value === "number", empty: 0 },
  boolean: { accepts: (value) => typeof value === "boolean", empty: false },
  int64: {
    // A number must be a safe integer, because a larger one may have lost digits before it got
    // here. Larger values have to come as decimal text.
    accepts: (value) => (typeof value === "string" && decimal.test(value)) || Number.isSafeInteger(value),
    empty: "0",
  },
};

interface ResolvedClass {
  readonly name: string;
  readonly fields: readonly (readonly [string, Field])[];
  readonly byName: ReadonlyMap<string, Field>;
}

const resolved = new Map<string, ReadonlyMap<string, ResolvedClass>>();

/** The classes that may stand where `type` is declared, by "@type". */
function classesOf(type: string): ReadonlyMap<string, ResolvedClass> {
  const known = resolved.get(type);
  if (known) return known;
  const result = new Map<string, ResolvedClass>();
  const visit = (name: string) => {
    const members = schema.unions[name] ?? schema.unions[baseName(name)];
    const fields = schema.classes[name] ?? schema.classes[baseName(name)];
    // If `name` has no class entry of its own but a union with members is found, the union wins
    // over fields found under the base name. Otherwise the fields make it a class. Unions may hold
    // unions, hence the recursion.
    if (fields && !(members && members.length > 0 && !schema.classes[name])) {
      const entries = Object.entries(fields);
      result.set(baseName(name), { name: baseName(name), fields: entries, byName: new Map(entries) });
    } else for (const member of members ?? []) visit(member);
  };
  // "null" stands for no class: "a | b | null" gives the classes of a and b.
  for (const alternative of type.split(" | ")) if (alternative !== "null") visit(alternative);
  resolved.set(type, result);
  return result;
}

/**
 * Takes off one level only: "Array<Array<number>>" gives "Array<number>", and `readValue` and
 * `checkResult` come back here for the next.
 */
const elementOf = (type: string) => (type.startsWith("Array<") ? type.slice(6, -1) : undefined);

/**
 * Reads a request as TDLib does, where absent fields have their empty value, but reports what TDLib
 * would silently swallow: unknown fields and values of another type.
 */
export function readRequest(request: Json, findings: Findings): Json {
  const name = String(request["@type"]);
  // A name without a class entry has no fields, so each field given with it is reported as
  // unknown.
  const fields = Object.entries(schema.classes[name] ?? {});
  return readFields(request, { name, fields, byName: new Map(fields) }, name, findings);
}

function readFields(value: Json, into: ResolvedClass, path: string, findings: Findings): Json {
  const result: Json = { "@type": into.name };
  for (const key of Object.keys(value)) {
    if (!key.startsWith("@") && !into.byName.has(key)) findings.fault(`${path}: no field "${key}"`);
  }
  for (const [key, field] of into.fields) {
    result[key] = readValue(value[key], field.type, `${path}.${key}`, findings);
  }
  return result;
}

function readValue(value: unknown, type: string, path: string, findings: Findings): unknown {
  const simple = plain[type];
  const element = elementOf(type);
  // Absent and null are the same here: a number becomes 0, a list a new empty one, and an object
  // stays undefined, since it has no empty value.
  if (value === undefined || value === null) return simple ? simple.empty : element ? [] : undefined;
  if (simple) {
    // A wrong plain value is reported yet passed on as it came, whereas a wrong list becomes empty
    // and a wrong object undefined.
    if (!simple.accepts(value)) findings.fault(`${path}: ${JSON.stringify(value)} is not of type ${type}`);
    // Both accepted forms of a 64-bit number end as text, so 5 and "5" both reach the handler as
    // "5".
    return type === "int64" ? String(value) : value;
  }
  if (element) {
    if (!Array.isArray(value)) {
      findings.fault(`${path}: not a list`);
      return [];
    }
    return value.map((item, index) => readValue(item, element, `${path}[${index}]`, findings));
  }
  if (!isObject(value)) {
    findings.fault(`${path}: not an object of type ${type}`);
    return undefined;
  }
  const choices = classesOf(type);
  const named = value["@type"];
  const chosen =
    named === undefined && choices.size === 1 ? [...choices.values()][0] : choices.get(String(named));
  if (!chosen) {
    findings.fault(`${path}: "${named}" is not a ${baseName(type)}`);
    return undefined;
  }
  return readFields(value, chosen, path, findings);
}

const mentions: readonly (readonly [RegExp, Mention])[] = [
  [/(^|_)user_ids?$/, "user"],
  [/(^|_)chat_ids?$/, "chat"],
  [/(^|_)basic_group_id$/, "basicGroup"],
  [/(^|_)supergroup_id$/, "supergroup"],
  [/^secret_chat_id$/, "secretChat"],
];
/** Classes that are themselves announced by an update before anybody sees them. */
const owners: Readonly<Record<string, Mention | undefined>> = {
  user: "user",
  chat: "chat",
  basicGroup: "basicGroup",
  supergroup: "supergroup",
  secretChat: "secretChat",
};
const mentionByKey = new Map<string, Mention | undefined>();

function mentionOf(key: string): Mention | undefined {
  // Asks `has` rather than looking at the value, because undefined is a result too and must not be
  // searched for again.
  if (!mentionByKey.has(key)) mentionByKey.set(key, mentions.find(([pattern]) => pattern.test(key))?.[1]);
  return mentionByKey.get(key);
}

/** Checks something that leaves the simulator against the declared type. */
export function checkResult(value: unknown, type: string, findings: Findings, path = type): void {
  const simple = plain[type];
  if (simple) {
    if (!simple.accepts(value)) findings.fault(`${path}: ${JSON.stringify(value)} is not of type ${type}`);
    return;
  }
  const element = elementOf(type);
  if (element) {
    // Null items pass unchecked. The others are reported under the path of the list, without their
    // index.
    if (!Array.isArray(value)) findings.fault(`${path}: not a list`);
    else for (const item of value) if (item !== null) checkResult(item, element, findings, path);
    return;
  }
  if (!isObject(value)) {
    findings.fault(`${path}: not an object of type ${type}`);
    return;
  }
  const declared = classesOf(type).get(String(value["@type"]));
  if (!declared) {
    findings.fault(`${path}: "${value["@type"]}" is not a ${type}`);
    return;
  }
  // An object of an owner class names itself by its `id`; this is told before anything inside it.
  const own = findings.mention && owners[declared.name];
  if (own) findings.mention?.(own, value.id as number);
  for (const key in value) {
    if (!declared.byName.has(key) && !key.startsWith("@")) findings.fault(`${path}: no field "${key}"`);
  }
  for (const [key, field] of declared.fields) {
    const item = value[key];
    if (item === undefined) {
      if (!field.optional) findings.fault(`${path}: "${key}" is missing`);
      continue;
    }
    checkResult(item, field.type, findings, `${path}.${key}`);
    const kind = findings.mention && mentionOf(key);
    if (!kind) continue;
    // A field such as `chat_ids` holds a list, whose ids are told one by one.
    if (typeof item === "number") findings.mention?.(kind, item);
    else if (Array.isArray(item)) for (const id of item) findings.mention?.(kind, id);
  }
}

const blanks = new Map<string, Json>();

/** An object of the class with the empty value in each field that can have one. */
export function blank(name: string): Json {
  // Callers share this one object and must copy it before changing anything, as `make` does by
  // spreading it.
  let found = blanks.get(name);
  if (!found) {
    found = { "@type": name };
    for (const [key, field] of Object.entries(schema.classes[name] ?? {})) {
      // Optional fields are left out, and so are required object fields, for which there is no
      // empty value.
      if (field.optional) continue;
      if (plain[field.type]) found[key] = plain[field.type]?.empty;
      else if (elementOf(field.type)) found[key] = Object.freeze([]);
    }
    blanks.set(name, found);
  }
  return found;
}
