import type { MeasuredCable } from '../../src/core/contracts/periodReport.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { nameCable } from '../records/nameCable.ts';
import { newNumber, type ObjectWork, type PeriodWork } from './readWork.ts';

/** The work at one object, and what it takes to measure its cables. */
export interface WorkHere extends Pick<PeriodWork, 'measureThen'> {
  readonly work: ObjectWork;
}

/** Cables whose marker was read here in the period, and those whose length was told otherwise. */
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

/** As `remainingWork` lists it: the cables without a length by name, other issues by their codes. */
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
