import { formatDateTime } from './formatDateTime.ts';

/** Formats a time relative to today: "Heute, 07:12" or "Gestern, 16:40". Earlier times get their date. */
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
