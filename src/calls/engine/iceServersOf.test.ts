/*
 * Feeds `iceServersOf` one usable TURN server among entries that it must leave out, and compares
 * the whole result, so an extra entry fails the test as much as a missing one.
 */
import { expect, it } from "vitest";
import type { callServer } from "../../../protocol/generated/td.ts";
import { iceServersOf } from "./iceServersOf.ts";

it("hands the browser nothing that would make it refuse the call", () => {
  const server = { "@type": "callServer", id: "9007199254740993", port: 3478 } as const;
  const turn = {
    "@type": "callServerTypeWebrtc",
    username: "ann",
    password: "secret",
    supports_turn: true,
    supports_stun: false,
  } as const;
  const reflector = { "@type": "callServerTypeTelegramReflector", peer_tag: "", is_tcp: false } as const;
  // Only the first entry yields anything: one URL per address, with the IPv6 one in brackets. The
  // others fail on their type, login, port or address.
  const servers: callServer[] = [
    { ...server, ip_address: "192.0.2.1", ipv6_address: "2001:db8::1", type: turn },
    { ...server, ip_address: "192.0.2.2", ipv6_address: "", type: reflector },
    { ...server, ip_address: "192.0.2.3", ipv6_address: "", type: { ...turn, username: "" } },
    { ...server, ip_address: "192.0.2.4", ipv6_address: "", port: 0, type: turn },
    { ...server, ip_address: "", ipv6_address: "", type: turn },
  ];
  // The browser's name for the password is `credential`.
  const login = { username: "ann", credential: "secret" };
  expect(iceServersOf(servers)).toEqual([
    { urls: "turn:192.0.2.1:3478?transport=udp", ...login },
    { urls: "turn:[2001:db8::1]:3478?transport=udp", ...login },
  ]);
});
