import { expect, test } from 'vitest';
import { testId, testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import { describeRemainingWork } from '../../offline/work/describeRemainingWork.ts';
import { selectListed } from './selectListed.ts';

const me = { id: testId('me'), name: 'Me' };
const schachtId = testId('pit');
const stored = testPackage([
  [testObject('kvz', { assignee: me }), {}],
  [testObject('muffe', { kind: 'Muffe' }), { schachtId }],
  [testObject('house', { kind: 'Muffe', isHouseDistribution: true, assignee: me }), { schachtId }],
  [testObject('pop', { kind: 'Pop' }), {}],
]);
const descriptions = stored.objects.map((object) => describeRemainingWork(stored, object));

test.each([
  [{ kind: 'Kvz' }, ['kvz', 'house']],
  [{ kind: 'Muffe' }, ['muffe']],
  [{ kind: 'Muffe', schachtId }, ['muffe', 'house']],
  [{ kind: 'Muffe', schachtId: testId('other') }, []],
  [{ kind: 'Pop' }, ['pop']],
  [{ kind: 'Kvz', assigneeId: me.id }, ['kvz', 'house']],
  [{ kind: 'Pop', assigneeId: me.id }, []],
] as const)('the selection %j lists %j', (selection, names) => {
  const listed = selectListed(descriptions, selection);
  expect(listed.map(({ object }) => object.label)).toEqual(names);
});
