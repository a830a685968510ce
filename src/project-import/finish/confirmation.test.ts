import { expect, it } from 'vitest';
import { testSession } from '../sessionFixture.ts';
import { canApprove, canCreate } from './confirmation.ts';

const open = {
  session: testSession,
  diff: testSession.diff,
  warningsAcknowledged: false,
  separateCopy: { isChosen: false, name: '' },
  isOnline: true,
  isBusy: false,
  isApplyInDoubt: false,
};
const approved = { ...testSession, status: 'APPROVED' };
const matched = { ...testSession.diff, canApply: false };
const { summary } = testSession;

it.each<[string, Partial<typeof open>, string]>([
  ['a clean import', {}, 'approve'],
  ['an approved one', { session: approved }, 'create'],
  ['one that failed', { session: { ...testSession, status: 'FAILED' } }, 'approve'],
  ['no network', { session: approved, isOnline: false }, ''],
  ['another write', { session: approved, isBusy: true }, ''],
  ['a creation without an answer', { session: approved, isApplyInDoubt: true }, ''],
  [
    'open assignments',
    { session: { ...approved, summary: { ...summary, unresolvedAssignments: [{}] } } },
    '',
  ],
  ['a project that exists', { diff: matched }, ''],
  ['a copy beside it', { diff: matched, separateCopy: { isChosen: true, name: 'Lindenhof 2' } }, 'approve'],
  ['an approved copy, whose name is settled', { diff: matched, session: approved }, 'create'],
])('with %s, allows the user to: %s', (_, changes, expected) => {
  const situation = { ...open, ...changes };
  expect([canApprove(situation) && 'approve', canCreate(situation) && 'create'].filter(Boolean).join()).toBe(
    expected,
  );
});
