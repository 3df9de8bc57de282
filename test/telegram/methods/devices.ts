import { TelegramError } from "../line/TelegramSession.ts";
import { now } from "../world/time.ts";
import type { Methods } from "./Methods.ts";

const salt = Buffer.alloc(8);

/** Where the account is signed in, and what more it takes to sign in. */
export const devices: Methods = {
  "account.getAuthorizations": ({ settings }) => ({
    _: "account.authorizations",
    authorization_ttl_days: settings.inactiveDeviceDays,
    authorizations: [
      {
        _: "authorization",
        current: true,
        hash: 0,
        device_model: "PC",
        platform: "Linux",
        system_version: "1",
        api_id: 1,
        app_name: "Zelk",
        app_version: "1",
        date_created: now(),
        date_active: now(),
        ip: "192.0.2.1",
        country: "Germany",
        region: "",
      },
      ...settings.devices,
    ],
  }),
  "account.resetAuthorization": ({ settings }, { hash }) => {
    const left = settings.devices.filter((device) => device.hash !== hash);
    if (left.length === settings.devices.length) throw new TelegramError(400, "HASH_INVALID");
    settings.devices = left;
    return true;
  },
  "auth.resetAuthorizations": ({ settings }) => {
    settings.devices = [];
    return true;
  },
  "account.setAuthorizationTTL": ({ settings }, { authorization_ttl_days }) => {
    settings.inactiveDeviceDays = authorization_ttl_days;
    return true;
  },
  // There is none, and these are the ways to make one.
  "account.getPassword": () => ({
    _: "account.password",
    new_algo: {
      _: "passwordKdfAlgoSHA256SHA256PBKDF2HMACSHA512iter100000SHA256ModPow",
      salt1: salt,
      salt2: salt,
      g: 3,
      p: Buffer.alloc(256),
    },
    new_secure_algo: { _: "securePasswordKdfAlgoPBKDF2HMACSHA512iter100000", salt },
    secure_random: salt,
  }),
};
