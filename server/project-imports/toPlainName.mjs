/**
 * Normalizes the name of a sheet or column for comparisons: authors also write "KVZ" or "Cable ID".
 * @param {string} name
 */
export function toPlainName(name) {
  return name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}
