import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeCable, makeEnd, projectId } from '../../editing/editingFixtures.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { InlineCableForm } from './InlineCableForm.tsx';
import type { NetworkPoint } from './useNetworkCable.ts';

const idOf = (last: number) => `bbbbbbbb-0000-4000-8000-00000000000${last}`;
const kvz = { type: 'KVZ', id: idOf(1) } as const;
const otherKvz = { type: 'KVZ', id: idOf(2) } as const;
const muffe = { type: 'MUFFE', id: idOf(3) } as const;
const newId = idOf(9);

const save = page.getByRole('button', { name: 'Kabel speichern' });
const from = page.getByLabelText('Startpunkt');
const to = page.getByLabelText('Zielpunkt');

it('lays a separate cable to another cabinet after the answer for the first cable was lost', async () => {
  const { sent, open, onDone } = openForm({ answer: (attempt) => (attempt === 1 ? lost() : { id: newId }) });
  open({ target: kvz });
  await page.getByLabelText('Bezeichnung').fill(' HK 1 ');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();

  open({ target: otherKvz });
  await expect.element(to).toHaveValue(`KVZ:${otherKvz.id}`);
  await save.click();
  await expect.poll(() => onDone.mock.calls.length).toBe(1);
  const [first, second] = sent.map(({ body }) => body as Record<string, string>);
  expect(first).toMatchObject({ sourceMuffeId: muffe.id, targetId: kvz.id, cableDesignation: 'HK 1' });
  expect(second).toMatchObject({ targetId: otherKvz.id });
  expect(second?.lineIdentifier).not.toBe(first?.lineIdentifier);
});

it('resends the same cable after a lost answer, even if the form was closed in between', async () => {
  const { sent, open, close } = openForm({ answer: (attempt) => (attempt === 1 ? lost() : { id: newId }) });
  open({ target: kvz });
  await page.getByLabelText('Kabelfarbe').selectOptions('Rot');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await close();
  open({ target: kvz });
  await save.click();
  await expect.poll(() => sent.length).toBe(2);
  expect(sent[1]).toEqual(sent[0]);
});

it('reports a cable that turns out to be stored while the user describes another one, and lays the other one at the next click', async () => {
  const cables: object[] = [];
  let isAway = false;
  const { sent, open, onDone } = openForm({
    cables,
    answer(attempt) {
      const { lineIdentifier } = Object(sent.at(-1)).body;
      cables.push({
        ...joining(muffe, kvz),
        id: idOf(9 - attempt),
        lineIdentifier,
        cableDesignation: 'HK 1',
        endA: { label: 'M1' },
        endB: { label: 'KVz 1' },
      });
      isAway = attempt === 1;
      return { id: idOf(9 - attempt) };
    },
    isAway: () => isAway,
  });
  open({ target: kvz });
  await page.getByLabelText('Bezeichnung').fill('HK 1');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByLabelText('Bezeichnung').fill('HK 2');
  isAway = false;
  await save.click();
  await expect.element(page.getByText('Schon angelegt: „HK 1')).toBeVisible();
  await expect.element(page.getByLabelText('Bezeichnung')).toHaveValue('HK 2');
  expect(sent).toHaveLength(1);
  expect(onDone).not.toHaveBeenCalled();

  await page.getByRole('button', { name: 'Zusätzlich anlegen' }).click();
  await expect.poll(() => onDone.mock.calls).toMatchObject([[{ id: idOf(7) }]]);
  expect(sent.map(({ body }) => body)).toMatchObject([
    { cableDesignation: 'HK 1' },
    { cableDesignation: 'HK 2' },
  ]);
});

it('offers an existing cable between both points first, and a new one on request', async () => {
  const { sent, open, close, onDone } = openForm({ cables: [joining(muffe, kvz)] });
  open({ target: kvz });
  await expect.element(save).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Weitere physische Leitung hinzufügen' }).click();
  await expect.element(save).toBeEnabled();
  await close();
  open({ target: kvz });
  await page.getByRole('button', { name: 'Dieses Kabel verwenden' }).click();
  expect(onDone).toHaveBeenCalledOnce();
  expect(sent).toEqual([]);
});

it('offers a cable that was laid since the form was open last', async () => {
  const cables: object[] = [];
  const { open, close } = openForm({ cables });
  open({ target: kvz });
  await expect.element(save).toBeEnabled();
  await close();
  cables.push(joining(muffe, kvz));
  open({ target: kvz });
  await expect.element(page.getByRole('button', { name: 'Dieses Kabel verwenden' })).toBeVisible();
});

it('offers no cable if both ends are the same point', async () => {
  const { open } = openForm({ cables: [joining(muffe, kvz)] });
  open({ source: undefined });
  await from.selectOptions('M1');
  await to.selectOptions('KVz 1');
  const offer = page.getByRole('button', { name: 'Dieses Kabel verwenden' });
  await expect.element(offer).toBeVisible();
  await to.selectOptions('M1');
  await expect.element(offer).not.toBeInTheDocument();
  await expect.element(save).toBeDisabled();
});

it('accepts only points that a cable can join, and only whole tubes', async () => {
  const { sent, open } = openForm({});
  open({ source: undefined });
  await from.selectOptions('KVz 1');
  await to.selectOptions('KVz 2');
  await expect.element(save).toBeDisabled();
  await to.selectOptions('M1');
  await expect.element(save).toBeEnabled();
  await page.getByLabelText('Kabelkapazität').selectOptions('Andere Kapazität');
  const count = page.getByLabelText('Faserzahl');
  await count.fill('30');
  await save.click();
  await expect.element(count).toHaveAttribute('aria-invalid', 'true');
  expect(sent).toEqual([]);
  await count.fill('36');
  await save.click();
  await expect.poll(() => sent.map(({ body }) => body)).toMatchObject([{ rezizCount: 36 }]);
});

interface Server {
  readonly answer?: (attempt: number) => unknown;
  readonly cables?: readonly unknown[];
  readonly isAway?: () => boolean;
}

/** Returns functions that open the form at a closure and close it again. */
function openForm({ answer = () => ({ id: newId }), cables = [], isAway = () => false }: Server) {
  const onDone = vi.fn();
  let attempts = 0;
  const element = (points: { source?: NetworkPoint | undefined; target?: NetworkPoint } | undefined) => (
    <DraftStoreProvider owner="office">
      {points && (
        <InlineCableForm
          key={points.target?.id}
          projectId={projectId}
          context="muffe"
          source={muffe}
          {...points}
          onDone={onDone}
          onCancel={() => {}}
        />
      )}
    </DraftStoreProvider>
  );
  const { sent, show } = renderWithServer(element(undefined), (path) => {
    if (path.startsWith('POST')) {
      attempts += 1;
      const answered = answer(attempts);
      return isAway() ? Promise.reject(new TypeError('Failed to fetch')) : answered;
    }
    if (isAway()) throw new TypeError('Failed to fetch');
    if (path.includes('/kvz?')) return listOf([kvz, otherKvz].map(({ id }, at) => makeKvz(id, at + 1)));
    if (path.includes('/muffen?')) return listOf([makeMuffe()]);
    return listOf(path.includes('/cables?') ? cables : []);
  });
  return {
    sent,
    onDone,
    open: (points: Parameters<typeof element>[0]) => show(element(points)),
    async close() {
      show(element(undefined));
      await expect.element(from).not.toBeInTheDocument();
    },
  };
}

const makeKvz = (id: string, number: number) => ({ id, number: `KVz ${number}`, address: '' });
const makeMuffe = () => ({ id: muffe.id, designation: 'M1', schacht: { number: 'INTERNAL-1', address: '' } });

function joining(...points: readonly NetworkPoint[]) {
  const ends = points.map((point) => makeEnd({ endpoint: { ...point, label: 'Ende', address: '' } }));
  return makeCable({ ends });
}

function listOf(items: readonly unknown[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}

function lost() {
  return new Response('', { status: 502 });
}
