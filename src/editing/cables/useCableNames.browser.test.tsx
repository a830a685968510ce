import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { MentionedCable } from '../../core/display/nameMentionedCable.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { PROJECT_ID, testCable, testId, testPackage } from '../../offline/testing/workFixtures.ts';
import { makeCable } from '../editingFixtures.ts';
import { useCableNames } from './useCableNames.ts';

function Names({ cables }: { readonly cables: readonly MentionedCable[] }) {
  const nameCable = useCableNames(PROJECT_ID, cables);
  return <output>{cables.map(nameCable).join(', ')}</output>;
}

const line = crypto.randomUUID();
const mentioned = [{ cableDesignation: null, lineIdentifier: line }];

it('finds a cable in the project’s list by its line identifier, and names it', async () => {
  const cable = makeCable({ id: testId('a'), ...mentioned[0] });
  const listed = { ...cable, endA: { label: 'M1' }, endB: { label: '12A07' } };
  const asked: string[] = [];
  const { show } = renderWithServer(<Names cables={[]} />, (to) => {
    asked.push(to);
    return { items: [listed], total: 1 };
  });
  expect(asked).toEqual([]);
  show(<Names cables={mentioned} />);
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Kabel 6100/);
});

it('finds the cable in the device’s copy if there is no connection', async () => {
  const packages = [testPackage([], { cables: [testCable('a', { label: line })] })];
  const offline = { localOnly: true, ready: true, packages, operations: [] };
  renderWithServer(
    <OfflineDataContext value={offline}>
      <Names cables={mentioned} />
    </OfflineDataContext>,
    () => new Response('', { status: 503 }),
  );
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Kabel 6100/);
});
