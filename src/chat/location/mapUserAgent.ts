/** Public map services want to know who asks. */
export const mapUserAgent = "Zelk/1.0";
