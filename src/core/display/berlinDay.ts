/** Reports count days in this time zone, whatever zone the device is in. */
export const REPORT_TIME_ZONE = 'Europe/Berlin';

/** Returns the day in Berlin, such as "2026-12-24"; the day in UTC if the device supports no time zones. */
export function formatBerlinDate(time: Date | number | string): string {
  const date = new Date(time);
  try {
    const { year, month, day } = readBerlinDay(date);
    return `${year}-${month}-${day}`;
  } catch {
    return date.toISOString().slice(0, 10);
  }
}

let berlinDay: Intl.DateTimeFormat | undefined;

function readBerlinDay(date: Date): Partial<Record<Intl.DateTimeFormatPartTypes, string>> {
  berlinDay ??= new Intl.DateTimeFormat('en', {
    timeZone: REPORT_TIME_ZONE,
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
  });
  return Object.fromEntries(berlinDay.formatToParts(date).map(({ type, value }) => [type, value]));
}

export function addDays(day: string, count: number): string {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
  return new Date(Date.UTC(year, month - 1, date + count)).toISOString().slice(0, 10);
}

/** Returns the Monday of the day's week. */
export function toWeekStart(day: string): string {
  const weekday = new Date(`${day}T00:00:00Z`).getUTCDay();
  return addDays(day, weekday === 0 ? -6 : 1 - weekday);
}

export function toMonthStart(day: string): string {
  return `${day.slice(0, 7)}-01`;
}
