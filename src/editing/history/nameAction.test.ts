import { expect, it } from 'vitest';
import german from '../../translations/de.json';
import { nameAction } from './nameAction.ts';

it.each([
  ['TOPOLOGY_CHANGE_STAGED', german.editing.actions.TOPOLOGY_CHANGE_STAGED],
  ['KVZ_CREATED', german.auditActions.KVZ_CREATED],
  ['WORK_ASSIGNED', german.work.actions.WORK_ASSIGNED],
  ['NO_SUCH_ACTION', 'fallback'],
])('names the action %s', (action, text) => {
  expect(nameAction(action, 'fallback')).toBe(text);
});
