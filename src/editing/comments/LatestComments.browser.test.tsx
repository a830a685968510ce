import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { WorkComment, WorkObject } from '../../core/contracts/work.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { LatestComments } from './LatestComments.tsx';

const idOf = (number: number) => `de000000-0000-4000-8000-00000000000${number}`;

it('links each comment to its object, even if neither the list nor the device contains the object', async () => {
  const author = { id: idOf(9), name: 'Oleg' };
  const makeComment = (number: number): WorkComment => ({
    ...{ id: idOf(number), objectId: idOf(number), text: `Nr. ${number}`, author },
    createdAt: '2026-03-01T10:00:00.000Z',
  });
  const listed: WorkObject[] = [
    {
      ...{ id: idOf(1), kind: 'Kvz', label: 'KVz 1', address: 'Ring 3' },
      ...{ status: 'NOT_STARTED', progress: { percent: 0 } },
    },
  ];
  const logged = { kind: 'Muffe', id: idOf(2), label: 'S1 · M1' };
  const entry = { id: 'a', action: 'COMMENT_CREATED', createdAt: '', actor: author, object: logged };
  const asked: string[] = [];
  const show = (comments: readonly WorkComment[]) => (
    <OfflineDataContext value={{ localOnly: false, ready: true, packages: [], operations: [] }}>
      <LatestComments projectId="P" comments={comments} listed={listed} />
    </OfflineDataContext>
  );
  const shown = renderWithServer(show([makeComment(1)]), (to) => {
    asked.push(to);
    return { items: [entry], total: 1 };
  });
  const placeOf = (text: string) => page.getByRole('listitem').filter({ hasText: text }).getByRole('link');
  await expect.element(placeOf('Nr. 1')).toHaveTextContent('KVz 1 · Ring 3');
  await expect.element(placeOf('Nr. 1')).toHaveAttribute('href', `/projects/P/kvz/${idOf(1)}`);
  expect(asked).toEqual([]);

  shown.show(show([makeComment(1), makeComment(2)]));
  await expect.element(placeOf('Nr. 2')).toHaveTextContent('S1 · M1');
  await expect.element(placeOf('Nr. 2')).toHaveAttribute('href', `/projects/P/muffen/${idOf(2)}`);
});
