import { expect, test } from 'vitest';
import { testAssignment, testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { describeSpliceBlock } from './describeSpliceBlock.ts';

const kvz = testObject('kvz', { label: 'KVz 7' });
const feeder = testCable('feeder', { kvzId: kvz.id, endpoints: [{ id: kvz.id, label: 'KVz 7' }] });
const anonymous = 'Das zugehörige KVz ist noch nicht spleißbereit.';
const named = 'KVz 7 ist noch nicht spleißbereit — Ausführung bleibt bis zur KVz-Freigabe gesperrt.';

test.each([
  [
    'the one named by the splice',
    [kvz],
    { offline: { objectId: testId('pop'), dependencyKvzIds: [kvz.id] } },
    named,
  ],
  [
    'the one at its cable, even if the device has no copy of the cabinet',
    [],
    { targetCableId: feeder.id },
    named,
  ],
  ['none if the device doesn’t know it', [kvz], {}, anonymous],
])('names the cabinet that a splice waits for: %s', (_, others, members, text) => {
  const pop = testObject('pop', { kind: 'Pop', assignments: [testAssignment('splice', members)] });
  const stored = testPackage(
    [pop, ...others].map((object) => [object, {}]),
    { cables: [feeder] },
  );
  expect(describeSpliceBlock('WORK_KVZ_NOT_READY', stored, testId('splice'))).toBe(text);
});
