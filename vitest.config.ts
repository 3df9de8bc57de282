import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["{src,host,protocol,simulator,test}/**/*.test.{ts,tsx}"],
    env: { TZ: "UTC" },
    testTimeout: 20_000,
    hookTimeout: 60_000,
  },
});
