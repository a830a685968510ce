import { useQueryClient } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { PROJECT_ID, testId, testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import { ListedWarnings } from './ListedWarnings.tsx';
import { RemainingWorkList } from './RemainingWorkList.tsx';

const closure = testObject('M4', { kind: 'Muffe', planNeedsReview: true });
const planReview = 'Freigegebenen Spleißplan prüfen';

const mendedClosure = { ...closure, planNeedsReview: false };

it.each([
  ['from the list, if the list is newer than the device’s copy', '2026-03-02T08:00:00Z', [mendedClosure], 1],
  ['not any more, if the device’s copy is newer', '2026-02-01T08:00:00Z', [mendedClosure], 0],
  ['from the list, if the device lacks the object', '2026-02-01T08:00:00Z', [], 1],
])('shows in an object’s header why the object needs attention: %s', async (_, issuedAt, prepared, told) => {
  const listed = testPackage([[closure, {}]], { issuedAt });
  const atHand = testPackage(prepared.map((object) => [object, {}]));
  const { show } = renderWithServer(<RemainingWorkList projectId={PROJECT_ID} kind="Muffe" />, () => listed);
  await expect.element(page.getByText(planReview).first()).toBeInTheDocument();
  show(<Head atHand={atHand} />);
  await expect.element(page.getByText('M4', { exact: true })).toBeVisible();
  expect(page.getByText(planReview).elements()).toHaveLength(told);
});

it('refetches only the shown object once a write has invalidated the list', async () => {
  let isMended = false;
  const asked: string[] = [];
  const { show } = renderWithServer(<RemainingWorkList projectId={PROJECT_ID} kind="Muffe" />, (to) => {
    asked.push(to.split(PROJECT_ID)[1] ?? '');
    const issuedAt = isMended ? '2026-03-02T09:00:00Z' : '2026-03-02T08:00:00Z';
    return testPackage([[isMended ? mendedClosure : closure, {}]], { issuedAt });
  });
  await expect.element(page.getByText(planReview).first()).toBeInTheDocument();
  // The device's copy is from before the review was requested.
  const atHand = testPackage([[mendedClosure, {}]], { issuedAt: '2026-02-01T08:00:00Z' });
  show(<Head atHand={atHand} />);
  await expect.element(page.getByText(planReview)).toBeVisible();
  expect(asked).toEqual(['/work/remaining']);

  isMended = true;
  await page.getByText('write').click();
  await expect.element(page.getByText(planReview)).not.toBeInTheDocument();
  expect(asked).toEqual(['/work/remaining', `/offline/package?ids=${closure.id}`]);
});

it('shows a cabinet’s issues from its own record and the rest from the device’s copy, without a request', async () => {
  const cabinet = testObject('KVz', { planNeedsReview: true });
  const issue = { id: testId('i'), code: 'CABLE_LABEL_MISSING', active: true } as const;
  const mended = { id: testId('j'), code: 'PIPES_MISSING', active: true };
  const asked: string[] = [];
  renderWithServer(
    <OfflineDataContext value={dataOf(testPackage([[cabinet, { issues: [mended] }]]))}>
      <ListedWarnings projectId={PROJECT_ID} objectId={cabinet.id} issues={[issue]} />
    </OfflineDataContext>,
    (to) => asked.push(to),
  );
  await expect.element(page.getByText(planReview)).toBeVisible();
  expect([...document.querySelectorAll('.issue')].map(({ textContent }) => textContent)).toEqual([
    'Kabellängenmarkierung fehlt',
    planReview,
  ]);
  expect(asked).toEqual([]);
});

function Head({ atHand }: { readonly atHand: StoredPackage }) {
  const cache = useQueryClient();
  return (
    <OfflineDataContext value={dataOf(atHand)}>
      <h1>M4</h1>
      <ListedWarnings projectId={PROJECT_ID} objectId={closure.id} />
      <button
        type="button"
        onClick={() => cache.invalidateQueries({ queryKey: queryFamily('remaining-work') })}
      >
        write
      </button>
    </OfflineDataContext>
  );
}

function dataOf(stored: StoredPackage) {
  return { localOnly: false, ready: true, packages: [stored], operations: [] };
}
