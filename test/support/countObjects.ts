import type { CDPSession } from "playwright-core";

/** How many objects of each class a page holds that aren't garbage. Plain ones bear the names of their first fields. */
export async function countObjects(session: CDPSession): Promise<Readonly<Record<string, number>>> {
  const objectGroup = "counted";
  const { result } = await session.send("Runtime.evaluate", { expression: "Object.prototype", objectGroup });
  const { objects } = await session.send("Runtime.queryObjects", {
    prototypeObjectId: result.objectId!,
    objectGroup,
  });
  const counted = await session.send("Runtime.callFunctionOn", {
    objectId: objects.objectId!,
    functionDeclaration: String(countByClass),
    returnByValue: true,
  });
  await session.send("Runtime.releaseObjectGroup", { objectGroup });
  return counted.result.value;
}

/** Runs in the page, on its own. */
function countByClass(this: readonly object[]): Record<string, number> {
  const counts: Record<string, number> = Object.create(null);
  for (const one of this) {
    const prototype = Object.getPrototypeOf(one);
    let name = prototype?.constructor?.name ?? "";
    if (prototype === Object.prototype) name = `{${Object.keys(one).slice(0, 6).join()}}`;
    if (typeof one === "function") name = `function ${one.name}`;
    counts[name] = (counts[name] ?? 0) + 1;
  }
  return counts;
}
