import { expect, it } from 'vitest';
import { makeMuffePlan, makeValidation } from '../planFixtures.ts';
import {
  type Approval,
  chooseCarrying,
  nothingApproved,
  prepareApproval,
  showValidation,
} from './planApproval.ts';

const plan = makeMuffePlan();
const agreed: Approval = {
  ...nothingApproved,
  validation: makeValidation(),
  confirmsReplacement: true,
  acknowledgesReset: true,
};

it.each([
  ['everything is confirmed', plan, {}, true],
  ['the draft belongs to a technical change', { ...plan, technicalChangeId: plan.id }, {}, false],
  ['the draft wasn’t validated', plan, { validation: undefined }, false],
  ['the validation has failed', plan, { validation: makeValidation({ valid: false }) }, false],
  ['the replacement isn’t confirmed', plan, { confirmsReplacement: false }, false],
  ['the reopening of completed splices isn’t confirmed', plan, { acknowledgesReset: false }, false],
  ['splices are carried over without a reason', plan, { carriesUnchanged: true, carryReason: ' ab ' }, false],
  ['splices are carried over with a reason', plan, { carriesUnchanged: true, carryReason: 'abc' }, true],
  [
    'the draft replaces no plan',
    plan,
    {
      validation: makeValidation({ replacement: false, completedResetCount: 0 }),
      confirmsReplacement: false,
      acknowledgesReset: false,
    },
    true,
  ],
])('decides whether a draft can be approved: %s', (_when, draft, part, mayBeApproved) => {
  expect(prepareApproval(draft, { ...agreed, ...part }) !== undefined).toBe(mayBeApproved);
});

it('sends the reason only if completed splices are carried over', () => {
  const typed = { ...agreed, carryReason: 'Same pairs' };
  expect(prepareApproval(plan, typed)).not.toHaveProperty('carryReason');
  expect(prepareApproval(plan, { ...typed, carriesUnchanged: true })).toMatchObject({
    version: 4,
    carryUnchanged: true,
    carryReason: 'Same pairs',
  });
});

it.each([
  ['a new validation', () => showValidation(agreed, makeValidation()), false],
  ['the choice to carry splices over, which reopens fewer of them', () => chooseCarrying(agreed, true), true],
  [
    'the choice to no longer carry splices over, which reopens more of them',
    () => chooseCarrying({ ...agreed, carriesUnchanged: true }, false),
    false,
  ],
])('decides whether earlier confirmations still apply after %s', (_what, step, staysAgreed) => {
  const { confirmsReplacement, acknowledgesReset } = step();
  expect([confirmsReplacement, acknowledgesReset]).toEqual([staysAgreed, staysAgreed]);
});

it('stops carrying splices over if the next validation finds none that can be', () => {
  const carrying = chooseCarrying(agreed, true);
  expect(showValidation(carrying, makeValidation()).carriesUnchanged).toBe(true);
  expect(showValidation(carrying, makeValidation({ comparison: undefined })).carriesUnchanged).toBe(false);
});
