import { expect, it } from 'vitest';
import { keepRole } from './draftCables.ts';

it.each([
  ['new, leading to no cabinet', { id: 'new', kvzId: null }, 'INCOMING'],
  ['new, leading to a cabinet', { id: 'new', kvzId: 'kvz' }, 'OUTGOING'],
  ['already outgoing in the plan', { id: 'planned', kvzId: null }, 'OUTGOING'],
])('determines the role of a cable in a draft: %s', (_, cable, role) => {
  expect(keepRole([{ connectionId: 'planned', role: 'OUTGOING' }], cable).role).toBe(role);
});
