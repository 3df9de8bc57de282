import { unzipSync } from "node:zlib";
import { definitionsById, packedId, trueId } from "./definitions.ts";
import { TlReader } from "./TlReader.ts";

/** Reads a call or any other object. */
export function readTl(bytes: Buffer): { readonly _: string } {
  return readObject(new TlReader(bytes));
}

function readObject(reader: TlReader): { readonly _: string } {
  const id = reader.uint32();
  if (id === packedId) return readTl(unzipSync(reader.string()));
  const definition = definitionsById.get(id);
  if (!definition) throw new Error(`The table lacks #${id.toString(16).padStart(8, "0")}`);
  const value: { _: string; [name: string]: unknown } = { _: definition.name };
  const flags = new Map<string, number>();
  for (const field of definition.fields) {
    if (field.type === "#") flags.set(field.name, reader.uint32());
    else if (!field.flags) value[field.name] = read(field.type, reader);
    else if ((flags.get(field.flags)! >>> field.bit) & 1)
      value[field.name] = field.type === "true" || read(field.type, reader);
  }
  return value;
}

function read(type: string, reader: TlReader): unknown {
  const element = /^([Vv])ector<(.*)>$/.exec(type);
  if (element) {
    if (element[1] === "V") reader.int32();
    return Array.from({ length: reader.int32() }, () => read(element[2]!, reader));
  }
  switch (type) {
    case "int":
      return reader.int32();
    case "long": {
      const value = reader.int64();
      return Number.isSafeInteger(Number(value)) ? Number(value) : value;
    }
    case "double":
      return reader.float64();
    case "string":
      return reader.string().toString();
    case "bytes":
      return Buffer.from(reader.string());
    case "int128":
      return reader.take(16);
    case "int256":
      return reader.take(32);
    case "Bool":
      return reader.uint32() === trueId;
  }
  return readObject(reader);
}
