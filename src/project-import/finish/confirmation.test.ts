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
  ['an import without errors', {}, 'approve'],
  ['an approved import', { session: approved }, 'create'],
  ['a failed import', { session: { ...testSession, status: 'FAILED' } }, 'approve'],
  ['no network', { session: approved, isOnline: false }, ''],
  ['another write in flight', { session: approved, isBusy: true }, ''],
  ['an unanswered creation', { session: approved, isApplyInDoubt: true }, ''],
  [
    'open assignments',
    { session: { ...approved, summary: { ...summary, unresolvedAssignments: [{}] } } },
    '',
  ],
  ['a matching project', { diff: matched }, ''],
  [
    'a separate project beside a matching one',
    { diff: matched, separateCopy: { isChosen: true, name: 'Lindenhof 2' } },
    'approve',
  ],
  ['an approved separate project', { diff: matched, session: approved }, 'create'],
])('allows the approval, the creation or neither for %s', (_, changes, expected) => {
  const situation = { ...open, ...changes };
  expect([canApprove(situation) && 'approve', canCreate(situation) && 'create'].filter(Boolean).join()).toBe(
    expected,
  );
});
