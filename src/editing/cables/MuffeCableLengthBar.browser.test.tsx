import { type ReactNode, useState } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { makeEnd } from '../editingFixtures.ts';
import { DraftStoreProvider } from '../forms/DraftStoreProvider.tsx';
import { UnsavedChangesGuard } from '../forms/UnsavedChangesGuard.tsx';
import type { CableLengthRow } from './cableLengthEntry.ts';
import { MuffeCableLengthBar } from './MuffeCableLengthBar.tsx';

const filled = makeRow('Nord', [makeEnd({ side: 'A', marker: 20 }), makeEnd({ side: 'B', marker: 50 })]);
const empty = makeRow('Süd', [
  makeEnd({ side: 'A', physicalLabelInstalled: true }),
  makeEnd({ side: 'B', marker: 7 }),
]);

const directions = page.getByTestId('muffe-cable-direction-select');
const markerA = page.getByTestId('muffe-cable-marker-a');
const label = page.getByTestId('muffe-cable-label-installed');
const save = page.getByTestId('muffe-cable-length-save');
const notice = page.getByTestId('muffe-cable-length-saved');

it('opens with the first cable without a length, even if the cables load later', async () => {
  const show = renderForTest(<MuffeCableLengthBar rows={[]} drums={[]} loading onSave={vi.fn()} />);
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await expect.element(page.getByTestId('muffe-cable-length-empty')).toBeVisible();
  show(<MuffeCableLengthBar rows={[filled, empty]} drums={[]} onSave={vi.fn()} />);
  await expect.element(directions).toHaveValue('Süd');
  await expect
    .element(page.getByTestId('muffe-checklist-cable-length-status'))
    .toHaveTextContent('Erfasst: 1 von 2');
});

it('shows the number of all cables if only the first ones are loaded', async () => {
  renderForTest(<MuffeCableLengthBar rows={[filled]} total={612} drums={[]} onSave={vi.fn()} />);
  const status = page.getByTestId('muffe-checklist-cable-length-status');
  await expect.element(status).toHaveTextContent('Erfasst: 1 von 612');
  await expect.element(status).not.toHaveClass('completed');
  await expect.element(page.getByText('Angezeigt: 1 von 612')).toBeVisible();
});

it('doesn’t save the label at either end unless the user has changed its checkbox', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  await open([empty], onSave);
  await expect.element(label).toBePartiallyChecked();
  await markerA.fill('3,5');
  await save.click();
  await expect.element(notice).toBeVisible();
  expect(onSave).toHaveBeenCalledOnce();
  expect(onSave.mock.calls[0]?.[0]).toMatchObject({ markerA: 3.5, endAChanged: true, endBChanged: false });
  expect(onSave.mock.calls[0]?.[0]).not.toHaveProperty('labelInstalled');
});

it('lists the cables whose markers are incomplete or were just saved', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  const show = await open([filled, empty], onSave);
  const bar = page.getByTestId('muffe-cable-length-bar');
  await expect.element(bar).toHaveTextContent(/\? → .*7 m/);
  await expect.element(bar).not.toHaveTextContent(/20 m → .*50 m/);
  await directions.selectOptions('Nord');
  await markerA.fill('21');
  await save.click();
  const stored = makeRow('Nord', [makeEnd({ side: 'A', marker: 21 }), makeEnd({ side: 'B', marker: 50 })]);
  show(<MuffeCableLengthBar rows={[stored, empty]} drums={[]} onSave={onSave} />);
  await expect.element(bar).toHaveTextContent(/21 m → .*50 m/);
});

it('keeps a marker that was typed after the dialog was left while it saved', async () => {
  const answer = Promise.withResolvers<void>();
  const onSave = vi.fn(() => answer.promise);
  const bar = <MuffeCableLengthBar rows={[filled]} drums={[]} onSave={onSave} />;
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const show = renderForTest(inStore(bar));
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await markerA.fill('21');
  await save.click();
  await expect.poll(() => onSave.mock.calls).toHaveLength(1);
  show(inStore(null));
  await expect.element(markerA).not.toBeInTheDocument();
  show(inStore(bar));
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await markerA.fill('33');
  answer.resolve();
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(markerA).toHaveValue('33');
});

it('confirms that everything is saved if nothing has changed', async () => {
  const onSave = vi.fn();
  await open([filled], onSave);
  await save.click();
  await expect.element(notice).toBeVisible();
  expect(onSave).not.toHaveBeenCalled();
});

it('reports success once the record contains a save whose answer was lost', async () => {
  const onSave = vi.fn().mockRejectedValue(new ApiError(0, 'NETWORK_ERROR'));
  const show = await open([filled], onSave);
  await markerA.fill('21');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  const stored = makeRow('Nord', [makeEnd({ side: 'A', marker: 21 }), makeEnd({ side: 'B', marker: 50 })]);
  show(<MuffeCableLengthBar rows={[stored]} drums={[]} onSave={onSave} />);
  await expect.element(notice).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

it('doesn’t replace a colleague’s newer marker', async () => {
  const onSave = vi.fn();
  const show = await open([filled], onSave);
  const newer = makeRow('Nord', [makeEnd({ side: 'A', marker: 21 }), makeEnd({ side: 'B', marker: 50 })]);
  await label.click();
  show(<MuffeCableLengthBar rows={[newer]} drums={[]} onSave={onSave} />);
  await expect.element(page.getByText('Die Daten wurden inzwischen geändert')).toBeVisible();
  expect(onSave).not.toHaveBeenCalled();
});

it('only saves a marker at a cable that the office has moved once the user has seen where it leads now', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  const show = await open([filled], onSave);
  await markerA.fill('21');
  const moved = { ...filled, ends: filled.ends.map((end) => ({ ...end, endpointId: 'kvz2' })) };
  show(<MuffeCableLengthBar rows={[moved]} drums={[]} onSave={onSave} />);
  await expect.element(save).toBeDisabled();
  await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  expect(onSave).not.toHaveBeenCalled();
  await save.click();
  await expect.element(notice).toBeVisible();
  expect(onSave.mock.calls).toMatchObject([[{ markerA: 21 }]]);
});

it.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  [
    'the Back gesture of a phone',
    () => markerA.element().closest('dialog')?.dispatchEvent(new Event('cancel')),
  ],
  ['the close button', () => page.getByTestId('muffe-cable-length-close').click()],
  ['the cancel button', () => page.getByRole('button', { name: 'Abbrechen' }).click()],
])('discards the input when the dialog is closed with %s', async (_, close) => {
  renderForTest(
    <DraftStoreProvider owner="crew">
      <MuffeCableLengthBar rows={[filled]} drums={[]} onSave={vi.fn()} />
    </DraftStoreProvider>,
  );
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await markerA.fill('77');
  await close();
  await expect.element(markerA).not.toBeInTheDocument();
  // The browser lets the page be reloaded, since no unsaved input is left.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(true);
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await expect.element(markerA).toHaveValue('20');
});

it('keeps no unsaved input if the page is left before a save ends', async () => {
  const stored = Promise.withResolvers<void>();
  const bar = <MuffeCableLengthBar rows={[filled]} drums={[]} onSave={() => stored.promise} />;
  const show = renderForTest(<DraftStoreProvider owner="crew">{bar}</DraftStoreProvider>);
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await markerA.fill('21');
  await save.click();
  show(<DraftStoreProvider owner="crew">{null}</DraftStoreProvider>);
  const canReload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(canReload()).toBe(false);
  stored.resolve();
  await expect.poll(canReload).toBe(true);
});

it('asks before the typed markers are replaced by those of another cable', async () => {
  const element = (
    <UnsavedChangesGuard>
      <MuffeCableLengthBar rows={[empty, filled]} drums={[]} onSave={vi.fn()} />
    </UnsavedChangesGuard>
  );
  renderForTest(<RouterProvider router={createMemoryRouter([{ path: '*', element }])} />);
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await markerA.fill('3,5');
  await directions.selectOptions('Nord');
  await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  await expect.element(directions).toHaveValue('Süd');
  await expect.element(markerA).toHaveValue('3,5');

  await directions.selectOptions('Nord');
  await page.getByRole('button', { name: 'Änderungen verwerfen' }).click();
  await expect.element(markerA).toHaveValue('20');
});

it('keeps naming the removed cable beside the markers typed for it', async () => {
  const show = await open([filled, empty], vi.fn());
  await markerA.fill('3,5');
  show(<MuffeCableLengthBar rows={[filled]} drums={[]} onSave={vi.fn()} />);
  await expect.element(directions).toHaveDisplayValue('Süd · Kabel nicht mehr verfügbar');
  await expect.element(markerA).toHaveValue('3,5');
});

it('changes to another cable without asking if only another part of the page has unsaved input', async () => {
  const element = (
    <UnsavedChangesGuard>
      <CommentField />
      <MuffeCableLengthBar rows={[empty, filled]} drums={[]} onSave={vi.fn()} />
    </UnsavedChangesGuard>
  );
  renderForTest(<RouterProvider router={createMemoryRouter([{ path: '*', element }])} />);
  await page.getByLabelText('Comment').fill('half');
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  await directions.selectOptions('Nord');
  await expect.element(markerA).toHaveValue('20');
});

function CommentField() {
  const [text, setText] = useState('');
  useDirtyFlag('comment', text !== '');
  return <input aria-label="Comment" value={text} onChange={({ target }) => setText(target.value)} />;
}

async function open(rows: CableLengthRow[], onSave: () => Promise<unknown>) {
  const show = renderForTest(<MuffeCableLengthBar rows={rows} drums={[]} onSave={onSave} />);
  await page.getByTestId('muffe-checklist-cable-length-btn').click();
  return show;
}

function makeRow(id: string, ends: CableLengthRow['ends']): CableLengthRow {
  return { id, directionLabel: id, cableName: id, rezizCount: 96, cableDrumId: null, ends };
}
