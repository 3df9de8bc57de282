/*
 * Answers requests about files, storage and map pictures from the account's `world.files`, which
 * holds the state behind them. Lookups and cancelling answer at once, downloads and deletions wait
 * for the file store, and map thumbnails are registered there as files of their own. Both storage
 * requests and the cache clearing take their numbers from one helper, so they count alike.
 */
import type * as td from "../../protocol/generated/td.ts";
import { local, mixed, ok, refuse, server } from "../core/requests.ts";
import { jpegFile, jpegSize } from "../media/bytes.ts";
import { paintMap } from "../media/map.ts";
import type { World } from "../state/World.ts";

/**
 * Adds up the bytes that are really downloaded, not the full file sizes. With nothing downloaded,
 * the sum starts from 0 and both numbers are 0.
 */
function statistics(world: World): td.storageStatistics {
  const files = world.files.downloaded();
  const size = files.reduce((sum, file) => sum + file.local.downloaded_size, 0);
  return { "@type": "storageStatistics", size, count: files.length, by_chat: [] };
}

export const fileRequests = {
  ...local({
    getFile: (account, { file_id }) => account.world.files.find(file_id) ?? refuse(404, "Not Found"),

    cancelDownloadFile(account, { file_id }) {
      account.world.files.cancel(file_id);
      return ok;
    },

    getRemoteFile: (account, { remote_file_id }) =>
      account.world.files.byRemoteId(remote_file_id) ?? refuse(400, "Wrong remote file identifier specified"),

    getFileDownloadedPrefixSize(account, { file_id, offset }) {
      return { "@type": "fileDownloadedPrefixSize", size: account.world.files.readable(file_id, offset) };
    },

    getStorageStatisticsFast(account) {
      const { size, count } = statistics(account.world);
      return {
        "@type": "storageStatisticsFast",
        files_size: size,
        file_count: count,
        database_size: 48_300_000,
        language_pack_database_size: 1_200_000,
        log_size: 64_000,
      };
    },
  }),

  ...mixed({
    async downloadFile(account, { file_id, priority, offset, limit, synchronous }) {
      if (priority < 1 || priority > 32) refuse(400, "Priority must be between 1 and 32");
      const { files } = account.world;
      const file = files.get(file_id);
      await files.noticeLoss(file_id);
      const download = files.download(file_id, offset, limit);
      // The download is already under way here. Only a synchronous request waits for its end;
      // others get the file at once, as it stands.
      if (synchronous) await download;
      return file;
    },

    async deleteFile(account, { file_id }) {
      await account.world.files.forget(file_id);
      return ok;
    },

    async optimizeStorage(account, { return_deleted_file_statistics }) {
      // Must be taken before the cache is cleared, because afterwards the deleted files could no
      // longer be counted.
      const before = statistics(account.world);
      await account.world.files.clearCache();
      return return_deleted_file_statistics ? before : statistics(account.world);
    },
  }),

  ...server({
    getMapThumbnailFile(account, { location, zoom, width, height, scale }) {
      if (!location) return refuse(400, "Location must be non-empty");
      if (zoom < 13 || zoom > 20) refuse(400, "Wrong zoom");
      // Real pixels: 200 by 100 at scale 2 gives a picture of 400 by 200.
      const [w, h] = [width * scale, height * scale];
      const { latitude, longitude } = location;
      // Doubles as the key, so it carries place, zoom and pixel size. Coordinates that agree to
      // four decimals give the same key.
      const name = `map ${latitude.toFixed(4)} ${longitude.toFixed(4)} ${zoom} ${w}x${h}.jpg`;
      return account.world.files.add({
        key: name,
        folder: "thumbnails",
        name,
        size: jpegSize(w, h),
        // Painted only when the bytes are asked for, while the size is stated beforehand. So
        // `jpegSize` and `jpegFile` have to agree for the same width and height.
        bytes: () => jpegFile(paintMap(latitude, longitude, w, h)),
      });
    },
  }),
};
