/*
 * Builds cables, tubes and saved splices for the tests, with ids derived from cable and tube
 * numbers, so that separately built objects refer to each other without a lookup.
 */
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { makeCable } from '../../editing/editingFixtures.ts';

export const muffeId = 'bbbbbbbb-0000-4000-8000-000000000001';

/**
 * Use a single digit as the number: it becomes the last character of the id, the only part that
 * `tubeId` reads.
 */
export function makePlanningCable(number: number, fields: Partial<PlanningCable> = {}): PlanningCable {
  return {
    ...makeCable({ id: `cccccccc-0000-4000-8000-00000000000${number}` }),
    kvzId: null,
    muffeAId: null,
    muffeBId: null,
    kvzPlanConfigured: false,
    kvzActiveGroups: [],
    ends: [],
    cableDesignation: `K${number}`,
    ...fields,
  };
}

export function makeTubes(cable: PlanningCable, count = cable.tubeCount ?? 0): PlanningTube[] {
  return Array.from({ length: count }, (_, index) => ({
    id: tubeId(cable, index + 1),
    connectionId: cable.id,
    number: index + 1,
    rezizCount: cable.fibersPerTube ?? 12,
  }));
}

export function tubeId(cable: PlanningCable, number: number): string {
  // Tube 3 of cable 2 gets dddddddd-0000-4000-8002-000000000003.
  return `dddddddd-0000-4000-800${cable.id.at(-1)}-${String(number).padStart(12, '0')}`;
}

/** A saved splice. */
export function makeSplice(
  source: readonly [PlanningCable, number],
  target: readonly [PlanningCable, number],
) {
  // The id follows from the source tube alone, so two splices from the same tube share it.
  return {
    id: tubeId(...source).replace('dddddddd', 'eeeeeeee'),
    sourceTubeId: tubeId(...source),
    targetTubeId: tubeId(...target),
    sourceTube: { connectionId: source[0].id, number: source[1] },
    targetTube: { number: target[1] },
  };
}
