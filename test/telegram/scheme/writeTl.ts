/*
 * Turns a value into bytes by following its type downwards. writeTl starts one list of buffers,
 * write and writeObject add to it in order by calling each other, and the list is joined at the
 * end. Lists and plain types are done in write; other type names go to writeObject, where `_`
 * names the constructor whose definition gives the fields.
 */
import { encodeTlString } from "../../../host/tdlib/binlog/tlString.ts";
import { definitions, falseId, trueId, vectorId } from "./definitions.ts";
import { float64, int32, int64 } from "./tlValues.ts";

type Json = { readonly [name: string]: unknown };

/** A value in the language of Telegram's servers. */
export function writeTl(type: string, value: unknown): Buffer {
  const parts: Buffer[] = [];
  write(type, value, parts);
  return Buffer.concat(parts);
}

/**
 * A plain false leaves a field of type true out, while a false Bool is a value of its own and gets
 * written.
 */
const isAbsent = (value: unknown, type: string) =>
  value === undefined || value === null || (value === false && type !== "Bool");

function write(type: string, value: unknown, out: Buffer[]): void {
  const element = /^([Vv])ector<(.*)>$/.exec(type);
  if (element) {
    const list = (value ?? []) as readonly unknown[];
    // With a capital V the id comes ahead of the length; a small v begins with the length.
    if (element[1] === "V") out.push(int32(vectorId));
    out.push(int32(list.length));
    for (const one of list) write(element[2]!, one, out);
    return;
  }
  switch (type) {
    case "int":
      out.push(int32(value as number));
      return;
    case "long":
      out.push(int64(value as number | bigint));
      return;
    case "double":
      out.push(float64(value as number));
      return;
    case "string":
    case "bytes":
      out.push(encodeTlString(value as string | Buffer));
      return;
    case "int128":
    case "int256":
      out.push(value as Buffer);
      return;
    case "Bool":
      out.push(int32(value ? trueId : falseId));
      return;
  }
  writeObject(type, value as Json, out);
}

function writeObject(type: string, value: Json, out: Buffer[]): void {
  const definition = definitions.get(String(value?._));
  if (definition?.type !== type) throw new Error(`${value?._} is no ${type}`);
  out.push(int32(definition.id));
  for (const field of definition.fields) {
    if (field.type === "#") {
      // One bit for each present field that depends on this number: bits 0 and 3 give 1 + 8 = 9. A
      // field of type true has nothing but its bit.
      let bits = 0;
      for (const { flags, bit, name, type } of definition.fields)
        if (flags === field.name && !isAbsent(value[name], type)) bits |= 1 << bit;
      out.push(int32(bits));
    } else if (!field.flags) write(field.type, value[field.name], out);
    else if (!isAbsent(value[field.name], field.type) && field.type !== "true")
      write(field.type, value[field.name], out);
  }
}
