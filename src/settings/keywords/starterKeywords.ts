/** Rules to begin with: what unwanted advertising says most. */
export const starterKeywords: readonly string[] = [
  "广告",
  "優惠",
  "优惠",
  "加微信",
  "加V",
  "免费领取",
  "点击领取",
  "限时优惠",
  "代刷",
  "赌场",
  "博彩",
  "crypto giveaway",
  "airdrop",
  "free money",
  "click here",
];
