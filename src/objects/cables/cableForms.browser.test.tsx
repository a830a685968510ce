import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { CableConnection } from '../../core/contracts/cables.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeCable, makeEnd, projectId } from '../../editing/editingFixtures.ts';
import { PopCableForm } from './PopCableForm.tsx';
import { TransferToPop } from './TransferToPop.tsx';

const muffeId = 'bbbbbbbb-0000-4000-8000-000000000001';
const otherMuffeId = 'bbbbbbbb-0000-4000-8000-000000000002';
const popId = 'bbbbbbbb-0000-4000-8000-000000000009';
const save = page.getByRole('button', { name: 'Speichern' });
const saved = page.getByText('Änderungen gespeichert.');

it('creates only one cable however many answers are lost, and a second one for other values', async () => {
  const unanswered = () => new Response('', { status: 502 });
  const lists = [unanswered(), unanswered()];
  const { sent } = await openPopCable(
    (attempt) => (attempt === 1 ? unanswered() : {}),
    (laid) => lists.shift() ?? listOf([listedCable(laid)]),
  );
  await save.click();
  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  await expect.element(saved).toBeVisible();
  await expect.element(save).toBeDisabled();
  await page.getByLabelText('Bezeichnung').fill('HK 9');
  await save.click();
  await expect.poll(() => sent.length).toBe(2);
  const [first, other] = sent.map(({ body }) => body as { lineIdentifier: string });
  expect(first).toEqual({
    muffeId,
    rezizCount: 288,
    fibersPerTube: 12,
    cableDesignation: null,
    muffeDuctId: null,
    popDuctId: null,
    lineIdentifier: expect.stringMatching(/^[\da-f-]{36}$/),
  });
  expect(other?.lineIdentifier).not.toBe(first?.lineIdentifier);
});

it('shows why the server has refused a new cable, and lets the user try again', async () => {
  await openPopCable(() => refuse('DUCT_WRONG_LOCATION'));
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(save).toBeEnabled();
});

it('explains how to distinguish a second cable between the same two points, but only if there is one', async () => {
  const ends = [popId, muffeId].map((id) => makeEnd({ endpoint: { ...makeEnd().endpoint, id } }));
  await openPopCable(undefined, undefined, [makeCable({ ends })]);
  const note = page.getByText(/ein festes Kennzeichen wie/);
  await expect.element(note).toBeVisible();
  await page.getByRole('combobox', { name: 'Muffe' }).selectOptions('M2');
  await expect.element(note).not.toBeInTheDocument();
});

it('doesn’t send a number of fibres that would leave a tube incomplete', async () => {
  const { sent } = await openPopCable(() => ({}));
  const count = page.getByLabelText('Faserzahl');
  await count.fill('30');
  await save.click();
  await expect.element(count).toHaveAttribute('aria-invalid', 'true');
  expect(sent).toEqual([]);
});

it.each([
  ['the new version of the cable if a tube was renamed', { version: 2 }, 2],
  ['the old version if a colleague has moved the end', { version: 2, ends: [makeEnd(), movedEnd()] }, 1],
])('the confirmed transfer of a cable’s end to a POP sends %s', async (_what, change, version) => {
  const cable = makeCable();
  const { sent, show } = renderWithServer(<TransferToPop cable={cable} />, () =>
    listOf([{ id: popId, label: 'PoP 1' }]),
  );
  await page.getByText('Kabelende manuell zum PoP übertragen').first().click();
  await page.getByRole('combobox', { name: 'PoP' }).selectOptions('PoP 1');
  await page.getByLabelText('Grund und bestätigte Topologie').fill('Plan 3');
  await page.getByRole('checkbox').click();
  show(<TransferToPop cable={{ ...cable, ...change }} />);
  await page.getByRole('button', { name: 'Kabelende manuell zum PoP übertragen' }).click();
  const choice = { popId, side: 'B', reason: 'Plan 3', confirmed: true, acknowledgeCompletedWork: false };
  await expect.poll(() => sent.map(({ body }) => body)).toEqual([{ ...choice, version }]);
});

function movedEnd(): CableConnection['ends'][number] {
  const end = makeEnd({ side: 'B' });
  return { ...end, endpoint: { ...end.endpoint, id: popId } };
}

/**
 * Opens the form and selects a closure. `list` receives the last body that was sent, and returns the project's
 * cables.
 */
async function openPopCable(
  answer: (attempt: number) => unknown = () => ({}),
  list = (_sent: unknown): unknown => listOf([]),
  atPop: readonly CableConnection[] = [],
) {
  let attempts = 0;
  const shown = renderWithServer(<PopCableForm pop={{ projectId, id: popId }} />, (to) => {
    if (to.startsWith('POST')) {
      attempts += 1;
      return answer(attempts);
    }
    if (to.includes('/object-search/')) {
      return listOf([
        { id: muffeId, label: 'M1' },
        { id: otherMuffeId, label: 'M2' },
      ]);
    }
    if (to.includes('/muffen/')) return { schachtId: popId };
    if (to.includes(`/pops/${popId}/cables?`)) return listOf(atPop);
    return to.includes('/cables?') ? list(shown.sent.at(-1)?.body) : listOf([]);
  });
  await page.getByText('PoP↔Muffe-Kabel anlegen').click();
  await page.getByRole('combobox', { name: 'Muffe' }).selectOptions('M1');
  return shown;
}

function listedCable(sent: unknown) {
  const end = { label: '' };
  return { id: popId, calculatedLength: null, endA: end, endB: end, ...Object(sent) };
}

function refuse(code: string) {
  return Response.json({ code }, { status: 409 });
}

function listOf(items: readonly unknown[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}
