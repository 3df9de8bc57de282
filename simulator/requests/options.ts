import { local, mixed, ok, refuse } from "../core/requests.ts";
import { storm } from "../life/storm.ts";
import { findEntities } from "../text/findEntities.ts";

/** Options that the program may set, besides those of its own, which begin with "x". */
const writable =
  /^(x|always_parse_markdown|disable_|ignore_|language_pack_|localization_target|message_unload_delay|notification_group_|online|prefer_ipv6|process_pinned|reuse_uploaded|storage_max|store_all_files|use_|utc_time_offset|connection_parameters)/i;
const isWritable = (name: string) => writable.test(name);

export const optionRequests = {
  ...local({
    getOption(account, { name }) {
      if (name === "unix_time") return { "@type": "optionValueInteger", value: String(account.now()) };
      return account.settings.get(name) ?? { "@type": "optionValueEmpty" };
    },

    setOption(account, { name, value }) {
      if (!name) refuse(400, "Option name must be non-empty");
      if (!isWritable(name)) refuse(400, "Option can't be set");
      account.setOption(name, value ?? { "@type": "optionValueEmpty" });
      return ok;
    },

    setNetworkType(account, { type }) {
      account.setOnline(type?.["@type"] !== "networkTypeNone");
      return ok;
    },
    setLogVerbosityLevel: () => ok,
    getTextEntities: (_, { text }) => ({ "@type": "textEntities", entities: findEntities(text) }),
  }),

  ...mixed({
    async testGetDifference(account) {
      if (account.options.storm) await storm(account, account.options.storm);
      return ok;
    },
  }),
};
