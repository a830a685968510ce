import { expect, it } from 'vitest';
import { canStartPlan, chooseRevision } from './chooseRevision.ts';

const draft = { id: 'draft', status: 'DRAFT', active: false } as const;
const active = { id: 'active', status: 'APPROVED', active: true } as const;
const former = { id: 'former', status: 'SUPERSEDED', active: false } as const;

it.each([
  ['the one in force', undefined, [draft, active, former], 'active'],
  ['the newest of a page without it', undefined, [draft, former], 'draft'],
  ['the one that was asked for', 'former', [draft, active], 'former'],
  ['none where there is none', undefined, [], undefined],
])('shows %s', (_what, asked, revisions, shown) => {
  expect(chooseRevision(asked, revisions)).toBe(shown);
});

it.each([
  ['where there is no plan', 'ADMIN', 1, [], true],
  ['after the last one was withdrawn', 'ADMIN', 1, [former], true],
  ['beside a draft', 'ADMIN', 1, [draft, former], false],
  ['beside a plan in force', 'ADMIN', 1, [active], false],
  ['on a later page, which doesn’t tell', 'ADMIN', 2, [former], false],
  ['before the list is there', 'ADMIN', 1, undefined, false],
  ['by an employee', 'EMPLOYEE', 1, [], false],
] as const)(
  'decides whether a plan can be started %s: %s on page %d: %o → %s',
  (_where, role, page, revisions, can) => {
    expect(canStartPlan({ role, page, revisions })).toBe(can);
  },
);
