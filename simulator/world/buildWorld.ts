import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import type { SimulatorOptions } from "../SimulatorOptions.ts";
import type { World } from "../state/World.ts";

export interface Owner {
  readonly phone: string;
  readonly name?: readonly [first: string, last: string];
}

export function buildWorld(world: World, _options: SimulatorOptions, owner: Owner): void {
  world.users.add(
    make<td.user>({
      "@type": "user",
      id: world.users.me,
      first_name: owner.name?.[0] ?? "Mara",
      last_name: owner.name?.[1] ?? "Lindqvist",
      phone_number: owner.phone,
      status: { "@type": "userStatusOnline", expires: world.now() + 300 },
      type: { "@type": "userTypeRegular" },
      have_access: true,
    }),
  );
}
