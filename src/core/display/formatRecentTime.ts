import { formatDateTime } from './formatDateTime.ts';

/** A time as people speak of it: "Heute, 07:12", "Gestern, 16:40", and with its date when it is longer ago. */
export function formatRecentTime(time: string, locale: string, now = new Date()): string {
  const date = new Date(time);
  const daysAgo = [0, 1].find((days) => isSameDay(date, daysBefore(now, days)));
  if (daysAgo === undefined) return formatDateTime(time, locale);
  const day = new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-daysAgo, 'day');
  const clock = date.toLocaleTimeString(locale, { timeStyle: 'short' });
  return `${day.charAt(0).toLocaleUpperCase(locale)}${day.slice(1)}, ${clock}`;
}

function daysBefore(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - days);
}

function isSameDay(a: Date, b: Date): boolean {
  return a.toDateString() === b.toDateString();
}
