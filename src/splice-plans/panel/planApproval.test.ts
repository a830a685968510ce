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
  ['all is agreed to', plan, {}, true],
  ['it belongs to a technical change', { ...plan, technicalChangeId: plan.id }, {}, false],
  ['nothing was validated', plan, { validation: undefined }, false],
  ['something is missing', plan, { validation: makeValidation({ valid: false }) }, false],
  ['nobody has agreed to the replacement', plan, { confirmsReplacement: false }, false],
  ['nobody has agreed to the new start', plan, { acknowledgesReset: false }, false],
  ['work is carried over without a reason', plan, { carriesUnchanged: true, carryReason: ' ab ' }, false],
  ['work is carried over with one', plan, { carriesUnchanged: true, carryReason: 'abc' }, true],
  [
    'it replaces nothing',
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
  ['the next validation', () => showValidation(agreed, makeValidation()), false],
  ['carrying, so that less starts anew', () => chooseCarrying(agreed, true), true],
  [
    'no longer carrying, so that more does',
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
