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
  return formatterOf(locale, timeZone).format(date);
}

// Making one takes far longer than using it, and a list has hundreds of times.
const formatters = new Map<string, Intl.DateTimeFormat>();

function formatterOf(locale: string, timeZone: string | undefined): Intl.DateTimeFormat {
  // The device may be carried to another zone.
  const key = `${locale} ${timeZone ?? new Date().getTimezoneOffset()}`;
  const known = formatters.get(key);
  if (known) return known;
  const made = new Intl.DateTimeFormat(locale, { dateStyle: 'short', timeStyle: 'short', timeZone });
  formatters.set(key, made);
  return made;
}
