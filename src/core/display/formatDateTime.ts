/**
 * A time as a short date and time in the reader's form; nothing when it is missing, and unchanged when it can't be
 * read. Without a time zone it is the device's.
 */
export function formatDateTime(
  time: string | number | null | undefined,
  locale: string,
  timeZone?: string,
): string {
  if (time === null || time === undefined || time === '') return '';
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return String(time);
  return date.toLocaleString(locale, { dateStyle: 'short', timeStyle: 'short', timeZone });
}
