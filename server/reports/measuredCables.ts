import type { MeasuredCable } from '../../src/core/contracts/periodReport.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { nameCable } from '../records/nameCable.ts';
import { newNumber, type ObjectWork, type PeriodWork } from './readWork.ts';

/** The work at one object, with the function that calculates the lengths of its cables. */
export interface WorkHere extends Pick<PeriodWork, 'measureThen'> {
  readonly work: ObjectWork;
}

/**
 * Lists the cables whose marker was recorded here in the period. `told` adds cables whose length was entered
 * directly.
 */
export function measuredCables(
  { work, measureThen }: WorkHere,
  told: readonly MeasuredCable[] = [],
): MeasuredCable[] {
  const marked = [...work.cableByEnd]
    .filter(([endId]) => newNumber(work, `${endId}marker`) !== undefined)
    .map(([, cable]) => ({
      cableId: cable.id,
      cableName: nameCable(cable),
      lengthMeters: measureThen(cable),
    }));
  return [...marked, ...told].sort((a, b) => naturalCompare(a.cableName, b.cableName));
}

/** The open issues of `remainingWork`: cables without a length by name, all others by code. */
export function openAtCables(
  withoutLength: readonly string[],
  issues: readonly { readonly code: string; readonly active: boolean }[],
) {
  const names = [...withoutLength].sort(naturalCompare);
  const others = issues.filter(({ code, active }) => active && code !== 'CABLE_LENGTH_MISSING');
  return {
    cablesMissingLengthCount: names.length,
    cablesMissingLength: names.map((cableName) => ({ cableName })),
    issueCodes: [...new Set(others.map(({ code }) => code))],
  };
}
