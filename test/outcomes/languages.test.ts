/*
 * Switches the running program from one language to the next and checks that the chat list, the
 * date divider, the service messages and a notification follow. The cases share one page and build
 * on each other: speak finds its way through the settings by the labels of the current language,
 * then replaces t for the next case. Each case also leaves one more message in Ana's chat, so
 * their order matters.
 */
import { expect, it } from "vitest";
import { AppLocalizations } from "../../src/l10n/AppLocalizations.ts";
import { loadStringTable } from "../../src/l10n/stringTables.ts";
import { appLocaleOptions } from "../../src/l10n/supportedLocales.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

const lately = new Date(Date.now() - 20 * 86_400_000);
/**
 * These stay strings with their leading zeros, as the expected dates need them: "05", not "5".
 */
const [year, month, day] = lately.toISOString().slice(0, 10).split("-");
const isThisYear = lately.getFullYear() === new Date().getFullYear();

describeOutcomes("a language chosen while the program runs", ({ ben, group, chat, write }) => {
  write(group, "Long ago", { date: Math.floor(lately.getTime() / 1000) });
  write(group, "", { action: { _: "messageActionChatEditTitle", title: "Picnic" } });
  write(group, "", { action: { _: "messageActionChatJoinedByLink", inviter_id: 1001 } });
  write(chat, "How are you?");

  // Holds the translations of the language that is on the screen now, and has to change together
  // with it, or the buttons are no longer found.
  let { t } = new AppLocalizations({ language: "en" });
  const button = (name: string) => ben.user.page.getByRole("button", { name, exact: true });

  async function speak(language: string) {
    const { page } = ben.user;
    await button("Ben Bauer").first().click();
    await button(t("profileSettings")).click();
    await button(t("languageTitle")).click();
    await page
      .getByRole("button", { name: t("languageZelkLanguage") })
      .first()
      .click();
    await page.getByRole("radio", { name: language }).click();
    // The label is looked up with the old t, the one whose names were on the screen when the
    // language was clicked.
    const { key, locale } = appLocaleOptions.find(({ label }) => t(label) === language)!;
    await loadStringTable(key);
    ({ t } = new AppLocalizations(locale));
    // From here on the buttons bear their names in the new language, so t must have been replaced
    // before.
    await button(t("commonBack")).last().click();
    await button(t("commonBack")).first().click();
    await button(t("commonClose")).click();
  }

  /** The program asks at its start whether it may tell of messages. */
  async function allowNotifications() {
    const { page } = ben.user;
    // A script added this way runs at the next load of the page, hence the reload below.
    await page.addInitScript(() => {
      const told: string[] = [];
      class Recorded {
        static readonly permission = "granted";
        static readonly requestPermission = async () => "granted";
        constructor(_: string, { body = "" }: NotificationOptions) {
          told.push(body);
        }
        close() {}
      }
      // Puts the list on the window, where the test reads its last entry by name.
      Object.assign(window, { told, Notification: Recorded });
    });
    await page.reload();
    await ben.user.comeIn();
    await ben.user.open("Picnic");
  }

  it.each([
    ["繁體中文", "2 則未讀訊息", `${month}/${day}`, "群組名稱已改為 Picnic", "Ana Lima 加入了群組", "[位置]"],
    [
      "한국어",
      "읽지 않은 메시지 3개",
      `${month}. ${day}.`,
      "그룹 이름 변경: Picnic",
      "Ana Lima님이 그룹에 참여했어요",
      "[위치]",
    ],
    [
      "Deutsch",
      "4 ungelesene Nachrichten",
      `${day}.${month}.`,
      "Die Gruppe heißt jetzt Picnic",
      "Neu in der Gruppe: Ana Lima",
      "[Standort]",
    ],
  ])(
    "is that of everything on the screen, and of notifications: %s",
    async (language, unread, date, ...said) => {
      const { page } = ben.user;
      // Once is enough: the page isn't loaded again after the first case, so the recorder stays
      // for the others.
      if (language === "繁體中文") await allowNotifications();
      await speak(language);
      // A date of another year is expected in the same form for all languages, with the year in
      // front.
      const divider = page.getByRole("main").getByText(isThisYear ? date : `${year}/${month}/${day}`);
      await divider.first().waitFor();
      const row = page.getByRole("option", { name: /^Ana Lima/ });
      // The second part of the row's label is the unread count. The pattern splits at Western and
      // East Asian commas alike.
      const seen = async () => [
        (await row.getAttribute("aria-label"))?.split(/, |、|，/)[1],
        ...(await ben.user.texts()).slice(-2),
      ];
      await expect.poll(seen).toEqual([unread, ...said.slice(0, 2)]);
      await ben.user.turnTo(false);
      const geo = { _: "geoPoint", lat: 38.7, long: -9.1, access_hash: 1 } as const;
      // This also raises the unread count for the next case, from 2 to 3 and then to 4, as nobody
      // opens that chat.
      write(chat, "", { media: { _: "messageMediaGeo", geo } });
      await expect.poll(() => page.evaluate("told.at(-1)")).toBe(said[2]);
      await ben.user.turnTo(true);
    },
  );
});
