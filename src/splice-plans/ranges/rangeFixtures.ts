import type { PlanCableRole } from '../../core/contracts/enumerations.ts';
import type { PlanningContext } from '../../core/contracts/planning.ts';

export const planId = 'bbbbbbbb-0000-4000-8000-000000000001';
export const trunkId = 'cccccccc-0000-4000-8000-000000000001';
export const branchId = 'cccccccc-0000-4000-8000-000000000002';

type Cable = PlanningContext['cables'][number];

/** A cable that has tubes with these numbers. Each tube's id ends with its number. */
export function makeContextCable(
  id: string,
  cableDesignation: string,
  numbers: readonly number[],
  rezizCount = 12,
): Cable {
  const tubes = numbers.map((number) => ({ id: tubeIdOf(id, number), number, rezizCount }));
  return { id, cableDesignation, lineIdentifier: id, tubes };
}

export function tubeIdOf(cableId: string, number: number): string {
  return `${cableId.slice(-8)}-0000-4000-8000-${String(number).padStart(12, '0')}`;
}

export function numbersTo(last: number): number[] {
  return Array.from({ length: last }, (_, index) => index + 1);
}

/** The planning context of a draft with these cables. */
export function makeContext(
  cables: readonly (readonly [Cable, PlanCableRole])[],
  plan: Partial<PlanningContext['plan']> = {},
): PlanningContext {
  return {
    plan: { status: 'DRAFT', version: 1, ...plan },
    cables: cables.map(([cable]) => cable),
    roles: cables.map(([{ id }, role]) => ({ connectionId: id, role })),
    reserves: [],
  };
}
