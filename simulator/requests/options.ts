import { local, ok, refuse } from "../core/requests.ts";

export const optionRequests = local({
  getOption: (account, { name }) => account.settings.get(name) ?? { "@type": "optionValueEmpty" },

  setOption(account, { name, value }) {
    if (!name) refuse(400, "Option name must be non-empty");
    account.setOption(name, value ?? { "@type": "optionValueEmpty" });
    return ok;
  },

  setNetworkType: () => ok,
  setLogVerbosityLevel: () => ok,
});
