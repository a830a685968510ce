import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { cableDrums, makeEnd } from '../editingFixtures.ts';
import { DraftStoreProvider } from '../forms/DraftStoreProvider.tsx';
import { CableMeterField } from './CableMeterField.tsx';

const endA = makeEnd({ id: 'a', side: 'A', marker: 20 });
const endB = makeEnd({ id: 'b', side: 'B', marker: 120.5 });
const [drum] = cableDrums;
const drumId = drum?.id ?? '';

const markerA = page.getByLabelText('Anfangsmarkierung · Ende A');
const markerB = page.getByLabelText('Endmarkierung · Ende B');
const drums = page.getByTestId('cable-drum-select');
const save = page.getByRole('button', { name: 'Speichern' });
const dialog = page.getByRole('dialog');

it('shows the near marker first, and names the other end', async () => {
  const ends = [
    { ...endA, endpointLabel: 'S1 · M1' },
    { ...endB, endpointLabel: 'KVz 1', isNear: true },
  ];
  renderForTest(<CableMeterField name="K1" ends={ends} onSave={vi.fn()} />);
  await expect.element(page.getByText('S1 · M1')).toHaveTextContent(/120,5 m.*20 m · S1 · M1$/);
});

it('sends each changed end, and a new drum once', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  await open(<CableMeterField name="K1" ends={[endA, endB]} drums={cableDrums} onSave={onSave} />);
  await markerA.fill('21,25');
  await markerB.fill('');
  await page.getByRole('group', { name: 'Kabelende B' }).getByRole('checkbox').click();
  await drums.selectOptions(drumId);
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls).toEqual([
    [endA, 21.25, false, drumId],
    [endB, null, true],
  ]);
});

it('sends a new drum with the last end if no marker has changed', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  await open(<CableMeterField name="K1" ends={[endA, endB]} drums={cableDrums} onSave={onSave} />);
  await drums.selectOptions(drumId);
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls).toEqual([[endB, 120.5, false, drumId]]);
});

it.each(['120.5.1', '12O', '1,1234567', '-3', '1000000001'])(
  'doesn’t save the invalid marker %j as an empty one',
  async (typed) => {
    const onSave = vi.fn();
    await open(<CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />);
    await markerA.fill(typed);
    await expect.element(save).toBeDisabled();
    await markerB.click();
    await expect.element(markerA).toHaveAttribute('aria-invalid', 'true');
    await markerA.fill('20');
    await expect.element(save).toBeEnabled();
  },
);

it('asks which of two possible numbers the user means before it saves', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  await open(<CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />);
  await markerA.fill('1.234');
  await expect.element(save).toBeDisabled();
  await page.getByRole('button', { name: '1,234 m' }).click();
  await expect.element(markerA).toHaveValue('1,234');
  await markerA.fill('1.234');
  await page.getByRole('button', { name: '1234 m' }).click();
  await expect.element(markerA).toHaveValue('1234');
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls).toEqual([[endA, 1234, false]]);
});

it('retries only the ends that were not saved after a partial failure', async () => {
  const onSave = vi
    .fn()
    .mockResolvedValueOnce(undefined)
    .mockRejectedValueOnce(new ApiError(500, 'SERVER_ERROR'))
    .mockResolvedValue(undefined);
  const show = await open(<CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />);
  await markerA.fill('21');
  await markerB.fill('121');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(markerA).toBeDisabled();

  show(<CableMeterField name="K1" ends={[{ ...endA, marker: 21, version: 2 }, endB]} onSave={onSave} />);
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls.map(([end]) => end.id)).toEqual(['a', 'b', 'b']);
});

it('closes once the record contains a save whose answer was lost', async () => {
  const onSave = vi.fn().mockRejectedValue(new ApiError(0, 'NETWORK_ERROR'));
  const show = await open(<CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />);
  await markerA.fill('21');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await markerA.fill('20');
  await expect.element(dialog).toBeVisible();
  await markerA.fill('21');
  show(<CableMeterField name="K1" ends={[{ ...endA, marker: 21, version: 2 }, endB]} onSave={onSave} />);
  await expect.element(dialog).not.toBeInTheDocument();
});

it.each([
  ['replace a colleague’s marker', { marker: 119 }],
  ['store the marker for another cabinet, to which the office has moved the end', { endpointId: 'kvz2' }],
])('sends the current version if only the version has increased, but doesn’t %s', async (_name, change) => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  const show = await open(<CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />);
  const delivered = { ...endA, version: 5 };
  await markerA.fill('21');
  await markerB.fill('121');
  show(<CableMeterField name="K1" ends={[delivered, { ...endB, ...change }]} onSave={onSave} />);
  await save.click();
  await expect.element(page.getByText('Die Daten wurden inzwischen geändert')).toBeVisible();
  expect(onSave.mock.calls).toEqual([[delivered, 21, false]]);
});

it('a reload shows the marker that a colleague has changed, and keeps the one that the user has typed', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  const show = await open(<CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />);
  await markerB.fill('130');
  const [newA, newB] = [
    { ...endA, marker: 25, version: 2 },
    { ...endB, marker: 121, version: 2 },
  ];
  show(<CableMeterField name="K1" ends={[newA, newB]} onSave={onSave} />);
  await save.click();
  await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  await expect.element(markerA).toHaveValue('25');
  await expect.element(markerB).toHaveValue('130');
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls).toEqual([[newB, 130, false]]);
});

it.each([
  ['the marker that was being saved', markerA, [endA, 33, false]],
  ['the other marker', markerB, [endB, 33, false]],
] as const)('keeps a new value for %s, typed after the dialog was left while it saved', async (...row) => {
  const [, marker, sent] = row;
  const answer = Promise.withResolvers<void>();
  const onSave = vi.fn(() => answer.promise);
  const field = <CableMeterField name="K1" ends={[endA, endB]} onSave={onSave} />;
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const show = await open(inStore(field));
  await markerA.fill('21');
  await save.click();
  await expect.poll(() => onSave.mock.calls).toHaveLength(1);
  show(inStore(null));
  await expect.element(dialog).not.toBeInTheDocument();
  show(inStore(field));
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  await marker.fill('33');
  answer.resolve();
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(marker).toHaveValue('33');
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls.slice(1)).toEqual([sent]);
});

it('shows the stored marker, and saves the next one, if the dialog was left and opened again while it saved', async () => {
  const answer = Promise.withResolvers<void>();
  const onSave = vi.fn(() => answer.promise);
  const storedA = { ...endA, marker: 21, version: 2 };
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const fieldOf = (end: typeof endA) =>
    inStore(<CableMeterField name="K1" ends={[end, endB]} onSave={onSave} />);
  const show = await open(fieldOf(endA));
  await markerA.fill('21');
  await save.click();
  await expect.poll(() => onSave.mock.calls).toHaveLength(1);
  show(inStore(null));
  await expect.element(dialog).not.toBeInTheDocument();
  show(fieldOf(endA));
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  show(fieldOf(storedA));
  answer.resolve();
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(markerA).toHaveValue('21');
  await markerA.fill('22');
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls.slice(1)).toEqual([[storedA, 22, false]]);
});

it('doesn’t replace a drum that a colleague has chosen in the meantime', async () => {
  const onSave = vi.fn().mockResolvedValue(undefined);
  const show = await open(
    <CableMeterField name="K1" ends={[endA, endB]} drums={cableDrums} onSave={onSave} />,
  );
  await markerA.fill('21');
  show(
    <CableMeterField
      name="K1"
      ends={[endA, endB]}
      drums={cableDrums}
      currentDrumId={drumId}
      onSave={onSave}
    />,
  );
  await save.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onSave.mock.calls).toEqual([[endA, 21, false]]);
});

async function open(field: Parameters<typeof renderForTest>[0]) {
  const show = renderForTest(field);
  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  return show;
}
