import { expect, test } from 'vitest';
import { testCable, testId, testObject } from '../../offline/testing/workFixtures.ts';
import type { RemainingWorkItem } from '../../offline/work/remainingWork.ts';
import { groupWarnings } from './groupWarnings.ts';

const warn = (label: string, category = 'OTHER', more: Partial<RemainingWorkItem> = {}) => ({
  id: label,
  category,
  label,
  completed: false,
  warning: true,
  ...more,
});

test('omits an issue of the object if a warning about a cable covers it', () => {
  const warnings = [
    warn('issueCodes.CABLE_LENGTH_MISSING'),
    warn('issueCodes.CABLE_LABEL_MISSING'),
    warn('remaining.markerData', 'MARKERS', { context: 'VK 1', missingSides: ['A', 'B'] }),
    warn('remaining.dependency', 'OTHER', { reason: 'WORK_KVZ_NOT_READY' }),
    warn('remaining.dependency', 'OTHER', { reason: 'WORK_KVZ_NOT_READY' }),
    warn('remaining.dependency', 'OTHER', { reason: 'NEW_CODE' }),
    warn('remaining.incomplete'),
  ];
  expect(groupWarnings({ warnings, object: testObject('k'), cables: [] })).toEqual({
    blocking: ['Das zugehörige KVz ist noch nicht spleißbereit.', 'Warten auf KVz-Vorbereitung'],
    others: ['Daten unvollständig oder nicht im Paket enthalten'],
    cables: ['Kabellängenmarkierung fehlt', 'VK 1 · Anfangsmarkierung · Ende A, Endmarkierung · Ende B'],
  });
});

test('lists two unnamed cables separately', () => {
  const object = testObject('k');
  const cables = ['a', 'b'].map((name) =>
    testCable(name, {
      label: crypto.randomUUID(),
      endpoints: [{ id: object.id }, { id: testId('m'), label: 'M1' }],
    }),
  );
  const warnings = cables.map(({ id }) => warn('remaining.markerData', 'MARKERS', { cableId: id }));
  expect(groupWarnings({ warnings, object, cables }).cables.toSorted()).toEqual([
    'Kabel 6100 · M1 · Kabelmarkierungen unvollständig',
    'Kabel 6200 · M1 · Kabelmarkierungen unvollständig',
  ]);
});
