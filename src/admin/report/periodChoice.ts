import { addDays, formatBerlinDate, toMonthStart, toWeekStart } from '../../core/display/berlinDay.ts';

/** The first and the last day, such as "2026-12-24"; empty if the user has cleared the field. */
export interface Period {
  readonly from: string;
  readonly to: string;
}

/** The values of the fields. For a single date, `from` and `to` are the same. */
export interface PeriodChoice extends Period {
  readonly mode: 'single' | 'range';
}

export const presets = ['today', 'yesterday', 'week', 'month'] as const;

export function choosePreset(
  preset: (typeof presets)[number],
  today = formatBerlinDate(Date.now()),
): PeriodChoice {
  switch (preset) {
    case 'today':
      return chooseDay(today);
    case 'yesterday':
      return chooseDay(addDays(today, -1));
    case 'week':
      return { mode: 'range', from: toWeekStart(today), to: today };
    case 'month':
      return { mode: 'range', from: toMonthStart(today), to: today };
  }
}

function chooseDay(day: string): PeriodChoice {
  return { mode: 'single', from: day, to: day };
}

export function chooseMode({ from, to }: Period, mode: PeriodChoice['mode']): PeriodChoice {
  return { mode, from, to: mode === 'single' || to < from ? from : to };
}

export function chooseFrom({ mode, to }: PeriodChoice, from: string): PeriodChoice {
  return { mode, from, to: mode === 'single' ? from : to };
}

export function isInverted({ from, to }: Period): boolean {
  return to !== '' && from > to;
}

/** Formats the period for the name of a file. */
export function nameDays({ from, to }: Period): string {
  return from === to ? from : `${from}_${to}`;
}

/** Formats the period for users: "24.12.2026" or "01.12.2026 – 24.12.2026". */
export function describeDays({ from, to }: Period, locale: string): string {
  const format = new Intl.DateTimeFormat(locale, {
    timeZone: 'UTC',
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
  });
  const days = [...new Set([from, to])].map((day) => {
    const date = new Date(day);
    return Number.isNaN(date.getTime()) ? day : format.format(date);
  });
  return days.filter(Boolean).join(' – ');
}
