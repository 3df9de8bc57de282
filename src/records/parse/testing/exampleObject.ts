import schema from "../../../../protocol/generated/tdSchema.json";

type Fields = Record<string, { type: string; optional: boolean }>;
const classes: Record<string, Fields | undefined> = schema.classes;
const unions: Record<string, string[] | undefined> = schema.unions;

export const messageContentTypes: readonly string[] = schema.unions.MessageContent;

export const exampleNumber = 4242424242;
export const exampleId = "5312345678901234567";
export const exampleBytes = "/9j/4AAQSkZJRgABAQEASABIAAD/2wBDAAEBAQ==";

/** Fields that hold words for people. Every other text is an id, a name for machines or a private detail. */
const words = /^(text|title|description|name|first_name|invoice_name|button_text|domain_name|comment)$/;

/** An object of a TDLib class with every field filled in, down to the depth where a class repeats itself. */
export function exampleObject(className: string, above: readonly string[] = []): Record<string, unknown> {
  const path = [...above, className];
  const fields = Object.entries(classes[className] ?? {});
  return {
    "@type": className,
    ...Object.fromEntries(fields.map(([key, { type }]) => [key, exampleValue(type, key, path)])),
  };
}

function exampleValue(type: string, key: string, path: readonly string[]): unknown {
  const element = /^Array<(.*)>$/.exec(type)?.[1];
  if (element) return [exampleValue(element, key, path)];
  switch (type) {
    case "number":
      return exampleNumber;
    case "boolean":
      return true;
    case "int64":
      return exampleId;
    case "bytes":
      return exampleBytes;
    case "string":
      if (key === "emoji") return "🙂";
      if (key === "currency") return "USD";
      return words.test(key) ? "Some words" : exampleId;
    default: {
      const className = classes[type] ? type : unions[type]?.[0];
      return className && !path.includes(className) ? exampleObject(className, path) : undefined;
    }
  }
}
