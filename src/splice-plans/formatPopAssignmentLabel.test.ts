import { expect, it } from 'vitest';
import { formatPopAssignmentLabel } from './formatPopAssignmentLabel.ts';

const id = 'cccccccc-0000-4000-8000-000000000001';
const cable = { id, cableDesignation: 'HK 7', lineIdentifier: id, rezizCount: 144 };
const assignment = {
  cable,
  sourceTube: { id, number: 3, connectionId: id, rezizCount: 12 },
  evs: { id, number: 12 },
  cassette: { id, number: 2 },
  position: { id, code: 'B' as const },
};

it.each([
  [{}, 'HK 7 · HK-Bd 3 → EVS 12 / Kassette 2 / B'],
  [{ evs: null, cassette: null, position: null }, 'HK 7 · HK-Bd 3 → EVS ? / Kassette ? / ?'],
  [{ cable: { ...cable, cableDesignation: null } }, 'Kabel cccc · HK-Bd 3 → EVS 12 / Kassette 2 / B'],
])('names a splice at a POP whose data differs by %o', (lacking, label) => {
  expect(formatPopAssignmentLabel({ ...assignment, ...lacking }, 'Kassette', [])).toBe(label);
});
