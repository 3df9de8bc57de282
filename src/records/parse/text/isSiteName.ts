/** Endings of sites besides those of countries. The rare ones aren't worth it: Telegram marks addresses itself. */
const common = new Set(
  (
    "com net org edu gov mil int info biz name pro mobi asia cat jobs travel museum aero arpa onion app dev page web " +
    "cloud host site website online store shop blog news media press live video film music radio art design photo " +
    "gallery studio games game fun lol wiki space world earth global life today one top xyz club social chat email " +
    "link click zone network digital tech software systems solutions services support agency company business group " +
    "team work academy school education science bank finance money cash credit fund capital trade exchange tax legal " +
    "law health care clinic dental fitness sport bike cars taxi hotel tours house garden cafe pizza coffee food " +
    "wine fashion gold beauty style love dating family pet church foundation ngo report review guide tips events city " +
    "berlin hamburg wien london paris nyc tokyo amsterdam istanbul scot africa swiss guru expert center direct " +
    "express market sale deals promo gift codes download tools energy green icu vip win bet casino cyou sbs bond " +
    "monster quest buzz example test invalid localhost local lan " +
    "рф рус укр бел срб мкд қаз бг ею онлайн сайт орг ком москва 中国 中國 香港 台湾 台灣 公司 网络 網絡 网址 在线 " +
    "한국 닷컴 みんな भारत ไทย مصر السعودية امارات ایران"
  ).split(" "),
);

/** Endings that a sentence doesn't begin with: "It ends here.It" and "Dr.No" name no site, "Bank.Com" does. */
const never = /^(?:com|net|org|edu|gov|example|test|ru|ua|uk|eu|fr|ch|cn|jp|kr|br|nl|pl|cz|io)$/i;

const countries = new Intl.DisplayNames("en", { type: "region", fallback: "none" });

/** Whether a name with dots is that of a site, and not a forgotten blank between two sentences, "Mr.Smith" or "e.g.". */
export function isSiteName(host: string): boolean {
  const ending = host.slice(host.lastIndexOf(".") + 1);
  if (ending.length === host.length) return false;
  if (/^\p{Lu}\p{Ll}+$/u.test(ending) && !never.test(ending)) return false;
  if (/^xn--/i.test(ending) || common.has(ending.toLowerCase())) return true;
  return /^[a-z]{2}$/i.test(ending) && countries.of(ending.toUpperCase()) !== undefined;
}
