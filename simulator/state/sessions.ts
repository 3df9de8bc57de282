/*
 * Builds the signed-in sessions that a simulated account starts with. One function lays given
 * fields over shared defaults, and the other calls it for three devices, with all times counted
 * back from one moment.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";

/**
 * The given fields are spread last, so they win over the defaults: the Firefox session replaces
 * application name, location and address this way.
 */
export const sessionOf = (fields: Partial<td.session> & Pick<td.session, "id" | "device_type">): td.session =>
  make<td.session>({
    "@type": "session",
    can_accept_calls: true,
    can_accept_secret_chats: true,
    api_id: 1,
    application_name: "Zelk",
    application_version: "1.0",
    ip_address: "192.0.2.14",
    location: "Gothenburg, Sweden",
    ...fields,
  });

/**
 * Takes seconds, not milliseconds: 86_400 * 40 puts the first login forty days back. Only the
 * first entry sets is_current.
 */
export const initialSessions = (now: number): td.session[] => [
  sessionOf({
    id: "1",
    device_type: { "@type": "sessionDeviceTypeLinux" },
    is_current: true,
    device_model: "This computer",
    platform: "Linux",
    log_in_date: now - 86_400 * 40,
    last_active_date: now,
  }),
  sessionOf({
    id: "7300112233445566778",
    device_type: { "@type": "sessionDeviceTypeAndroid" },
    device_model: "Phone in the kitchen",
    platform: "Android",
    system_version: "14",
    log_in_date: now - 86_400 * 210,
    last_active_date: now - 900,
  }),
  sessionOf({
    id: "7300112233445566901",
    device_type: { "@type": "sessionDeviceTypeFirefox" },
    application_name: "Web",
    device_model: "Firefox",
    platform: "Windows",
    system_version: "11",
    location: "Porto, Portugal",
    ip_address: "198.51.100.7",
    log_in_date: now - 86_400 * 12,
    last_active_date: now - 86_400 * 9,
  }),
];
