import type { callServer } from "../../../protocol/generated/td.ts";

/**
 * The servers that a browser can use, out of those that TDLib names. One entry that it doesn't understand would be
 * enough for it to refuse the call, and Telegram's own reflectors are such.
 */
export function iceServersOf(servers: readonly callServer[]): RTCIceServer[] {
  return servers.flatMap(({ type, port, ip_address, ipv6_address }) => {
    if (type["@type"] !== "callServerTypeWebrtc" || !port) return [];
    const { username, password: credential } = type;
    const hosts = [ip_address, ipv6_address && `[${ipv6_address}]`]
      .filter(Boolean)
      .map((address) => `${address}:${port}`);
    const stun = type.supports_stun ? hosts.map((host) => ({ urls: `stun:${host}` })) : [];
    if (!type.supports_turn || !username || !credential) return stun;
    return [...stun, ...hosts.map((host) => ({ urls: `turn:${host}?transport=udp`, username, credential }))];
  });
}

/** A relay of the build's own: "turn:HOST:PORT|USERNAME|PASSWORD". */
export function ownRelay(setting: string): RTCIceServer[] {
  const [urls, username, credential] = setting.split("|");
  return urls && username && credential ? [{ urls, username, credential }] : [];
}

export const isRelay = ({ urls }: RTCIceServer): boolean => String(urls).startsWith("turn");
