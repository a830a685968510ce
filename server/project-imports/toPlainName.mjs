/**
 * A name of a sheet or column as it is compared: Excel users write "KVZ" or "Cable ID" for the template's own.
 * @param {string} name
 */
export function toPlainName(name) {
  return name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}
