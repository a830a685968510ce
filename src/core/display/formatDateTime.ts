/**
 * Formats a time as a short date and time. Returns an empty string if the time is missing, and the original text if
 * it can't be read. Uses the device's time zone by default.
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

// Cached, since creating a formatter takes far longer than using it, and a list formats hundreds of times.
const formatters = new Map<string, Intl.DateTimeFormat>();

function formatterOf(locale: string, timeZone: string | undefined): Intl.DateTimeFormat {
  // The device may move to another time zone.
  const key = `${locale} ${timeZone ?? new Date().getTimezoneOffset()}`;
  const known = formatters.get(key);
  if (known) return known;
  const made = new Intl.DateTimeFormat(locale, { dateStyle: 'short', timeStyle: 'short', timeZone });
  formatters.set(key, made);
  return made;
}
