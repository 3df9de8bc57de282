const headerSize = 4;
const bytesKey = "$bytes";

/**
 * One message of the services' socket: JSON in which byte arrays may stand anywhere. The bytes follow
 * the text as they are, so a file costs no Base64.
 */
export function packMessage(message: unknown): Uint8Array<ArrayBuffer> {
  const parts: Uint8Array[] = [];
  const json = new TextEncoder().encode(
    JSON.stringify(message, function (this: Record<string, unknown>, key, value) {
      // Node's Buffer turns itself into something else before a replacer sees the value.
      const original = this[key];
      if (!(original instanceof Uint8Array)) return value;
      parts.push(original);
      return { [bytesKey]: original.length };
    }),
  );
  const size = parts.reduce((sum, part) => sum + part.length, headerSize + json.length);
  const packed = new Uint8Array(size);
  new DataView(packed.buffer).setUint32(0, json.length);
  packed.set(json, headerSize);
  let offset = headerSize + json.length;
  for (const part of parts) {
    packed.set(part, offset);
    offset += part.length;
  }
  return packed;
}

export function unpackMessage(packed: Uint8Array): unknown {
  const view = new DataView(packed.buffer, packed.byteOffset, packed.byteLength);
  const jsonEnd = headerSize + view.getUint32(0);
  let offset = jsonEnd;
  const restore = (value: unknown): unknown => {
    if (typeof value !== "object" || value === null) return value;
    if (Array.isArray(value)) return value.map(restore);
    const length = (value as Record<string, unknown>)[bytesKey];
    if (typeof length === "number") {
      offset += length;
      return packed.slice(offset - length, offset);
    }
    return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, restore(member)]));
  };
  return restore(JSON.parse(new TextDecoder().decode(packed.subarray(headerSize, jsonEnd))));
}
