import { expect, it } from 'vitest';
import { PlanRevision } from '../../core/contracts/planning.ts';
import { canStartPlan, chooseRevision } from './chooseRevision.ts';

const draft = { id: 'draft', status: 'DRAFT', active: false } as const;
const active = { id: 'active', status: 'APPROVED', active: true } as const;
const former = { id: 'former', status: 'SUPERSEDED', active: false } as const;
const unknown = PlanRevision.pick({ status: true, active: true }).parse({
  status: 'IN_REVIEW',
  active: false,
});

it.each([
  ['the active revision', undefined, [draft, active, former], 'active'],
  ['the newest revision on a page without the active one', undefined, [draft, former], 'draft'],
  ['the requested revision', 'former', [draft, active], 'former'],
  ['nothing if there are no revisions', undefined, [], undefined],
])('shows %s', (_what, asked, revisions, shown) => {
  expect(chooseRevision(asked, revisions)).toBe(shown);
});

it.each([
  ['if there is no plan', 'ADMIN', 1, [], true],
  ['after the last plan was withdrawn', 'ADMIN', 1, [former], true],
  ['beside a draft', 'ADMIN', 1, [draft, former], false],
  ['beside a plan in an unknown state', 'ADMIN', 1, [unknown, former], false],
  ['beside an active plan', 'ADMIN', 1, [active], false],
  ['on a later page, where a draft may be missing', 'ADMIN', 2, [former], false],
  ['before the list has loaded', 'ADMIN', 1, undefined, false],
  ['by an employee', 'EMPLOYEE', 1, [], false],
] as const)(
  'decides whether a plan can be started %s: %s on page %d: %o → %s',
  (_where, role, page, revisions, can) => {
    expect(canStartPlan({ role, page, revisions })).toBe(can);
  },
);
