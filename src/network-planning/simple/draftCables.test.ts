import { expect, it } from 'vitest';
import { keepRole } from './draftCables.ts';

it.each([
  ['that the plan lacks, from the POP', { id: 'new', kvzId: null }, 'INCOMING'],
  ['that the plan lacks, to a cabinet', { id: 'new', kvzId: 'kvz' }, 'OUTGOING'],
  ['that the plan leads on to another closure', { id: 'planned', kvzId: null }, 'OUTGOING'],
])('determines the role of a cable in a draft: %s', (_, cable, role) => {
  expect(keepRole([{ connectionId: 'planned', role: 'OUTGOING' }], cable).role).toBe(role);
});
