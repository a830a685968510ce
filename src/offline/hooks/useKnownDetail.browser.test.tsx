import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { WorkObject } from '../../core/contracts/work.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { testCable, testId, testObject, testPackage } from '../testing/workFixtures.ts';
import { ObjectState } from '../ui/ObjectState.tsx';
import { useKnownDetail } from './useKnownDetail.ts';
import { OfflineDataContext } from './useOfflineData.ts';

const done = testObject('kvz', { status: 'COMPLETED' });
const end = { id: testId('end'), side: 'A', marker: 1, version: 0 };
const cable = testCable('cable', { kvzId: done.id, ends: [{ ...end, markerIssue: 'falsch' }] });
const stored = testPackage([[done, { status: 'COMPLETED_WITH_ISSUES' }]], { cables: [cable] });

function Listed({ object }: { readonly object: WorkObject }) {
  return <ObjectState object={object} {...useKnownDetail(stored.project.id, object)} />;
}

test.each<[string, WorkObject, string]>([
  [
    'details from the device’s copy',
    { ...done, assignee: { id: testId('crew'), name: 'Jonas' } },
    'Abgeschlossen mit offenen Punkten Aufmerksamkeit erforderlich',
  ],
  ['the listed state if that is newer', { ...done, status: 'ACTIVE' }, 'In Bearbeitung'],
])('an object listed by the server shows %s', async (_, object, text) => {
  const data = { localOnly: false, ready: true, packages: [stored], operations: [] };
  renderForTest(
    <OfflineDataContext value={data}>
      <Listed object={object} />
    </OfflineDataContext>,
  );
  await expect.element(page.elementLocator(document.body)).toHaveTextContent(text);
});
