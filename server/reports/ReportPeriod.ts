import { z } from 'zod';
import { ReportUploadInput } from '../../src/core/contracts/periodReport.ts';
import { addDays, formatBerlinDate, REPORT_TIME_ZONE } from '../../src/core/display/berlinDay.ts';

/** Whole days in Berlin. `start` is the first instant of the period, `end` the first one after it. */
export interface ReportPeriod {
  readonly dateFrom: string;
  readonly dateTo: string;
  readonly start: string;
  readonly end: string;
}

const Day = z.string().refine(isDay);

/** Validates the requested days. Refuses days that don't exist, and a last day before the first. */
export const ReportPeriod = ReportUploadInput.extend({
  dateFrom: Day,
  dateTo: Day,
  tz: z.literal(REPORT_TIME_ZONE),
})
  .refine(({ dateFrom, dateTo }) => dateFrom <= dateTo)
  .transform(
    ({ dateFrom, dateTo }): ReportPeriod => ({
      dateFrom,
      dateTo,
      start: startOfDay(dateFrom),
      end: startOfDay(addDays(dateTo, 1)),
    }),
  );

/** Both times have the same format as all times in the records, so they can be compared as texts. */
export function isWithin(time: string | null, { start, end }: ReportPeriod): time is string {
  return time !== null && time >= start && time < end;
}

function isDay(text: string): boolean {
  return /^\d{4}-\d\d-\d\d$/.test(text) && addDays(text, 0) === text;
}

/** Midnight in Berlin is 23:00 UTC in winter, and 22:00 UTC in summer. */
function startOfDay(day: string): string {
  const summer = `${addDays(day, -1)}T22:00:00.000Z`;
  return formatBerlinDate(summer) === day ? summer : `${addDays(day, -1)}T23:00:00.000Z`;
}
