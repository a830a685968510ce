import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { CableConnection } from '../../core/contracts/cables.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeCable, makeEnd, projectId } from '../../editing/editingFixtures.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { GuardForTest } from '../../editing/forms/GuardForTest.tsx';
import { CableConstruction } from './CableConstruction.tsx';
import { MuffeCableForm } from './MuffeCableForm.tsx';
import { PopCableForm } from './PopCableForm.tsx';
import { TransferToPop } from './TransferToPop.tsx';

const muffeId = 'bbbbbbbb-0000-4000-8000-000000000001';
const otherMuffeId = 'bbbbbbbb-0000-4000-8000-000000000002';
const popId = 'bbbbbbbb-0000-4000-8000-000000000009';
const common = { projectId, diameter: 7, note: null, version: 1 };
const bundle = {
  ...{ ...common, id: 'aaaaaaaa-0000-4000-8000-000000000002', designation: 'Nord', ductCount: 12 },
  ...{ createdAt: '', updatedAt: '', locations: [] },
};
const duct = {
  ...{ ...common, id: 'dddddddd-0000-4000-8000-000000000001', bundleId: bundle.id },
  ...{ number: 3, color: 'BLUE', identifier: null },
};
const save = page.getByRole('button', { name: 'Speichern' });
const saved = page.getByText('Änderungen gespeichert.');
const bundles = page.getByRole('combobox', { name: 'Mikrorohrverband', exact: true });
const ducts = page.getByRole('combobox', { name: 'Mikrorohr', exact: true });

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

it('never ignores a chosen bundle, although it is optional: its duct is required, and both are shown again when the form is', async () => {
  const { sent, show } = await openPopCable();
  const atPop = bundles.last();
  await expect.element(atPop).not.toBeRequired();
  await expect.element(bundles.first()).not.toBeRequired();
  await atPop.selectOptions(bundle.id);
  async function showAgain() {
    show(<DraftStoreProvider>{null}</DraftStoreProvider>);
    await expect.element(save).not.toBeInTheDocument();
    show(popCable);
    await page.getByText('PoP↔Muffe-Kabel anlegen').click();
    await expect.element(atPop).toHaveValue(bundle.id);
  }
  await showAgain();
  await expect.element(save).toBeDisabled();
  await ducts.selectOptions(duct.id);
  await showAgain();
  await expect.element(ducts).toHaveValue(duct.id);
  await atPop.selectOptions('');
  await save.click();
  await expect.poll(() => sent).toMatchObject([{ body: { muffeDuctId: null, popDuctId: null } }]);
});

it('can’t repeat the failed save of a closure’s cable once one of its ducts is missing', async () => {
  renderWithServer(<MuffeCableForm muffe={{ projectId, id: muffeId, schachtId: popId }} />, (to) => {
    if (to.startsWith('POST')) return new Response('', { status: 500 });
    if (to.includes('/object-search/')) return listOf([{ id: otherMuffeId, label: 'KVz 1' }]);
    return listOf(to.includes('/ducts?') ? [duct] : to.includes('/bundles?') ? [bundle] : []);
  });
  await page.getByText('Kabel hinzufügen').click();
  await page.getByRole('combobox', { name: 'KVz' }).selectOptions('KVz 1');
  for (const end of [0, 1]) {
    await bundles.nth(end).selectOptions(bundle.id);
    await ducts.nth(end).selectOptions(duct.id);
  }
  await save.click();
  const repeat = page.getByRole('button', { name: 'Erneut versuchen' });
  await expect.element(repeat).toBeVisible();
  await bundles.first().selectOptions('');
  await expect.element(repeat).not.toBeInTheDocument();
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

const popCable = (
  <DraftStoreProvider>
    <PopCableForm pop={{ projectId, id: popId }} />
  </DraftStoreProvider>
);

it.each([
  ['Kabelaufbau festlegen', CableConstruction, 'Bezeichnung', { rezizCount: null }, { rezizCount: 144 }],
  ['Kabelende manuell zum PoP übertragen', TransferToPop, 'Grund und bestätigte Topologie', {}, { popId }],
])(
  '“%s” keeps what was typed if a colleague is first, until the user loads the current data',
  async (title, Form, label, before, after) => {
    const formOf = (change: Partial<CableConnection>) => (
      <GuardForTest>
        <Form cable={makeCable(change)} />
        Version {change.version}
      </GuardForTest>
    );
    const { show } = renderWithServer(formOf(before), (to) =>
      to.startsWith('GET') ? listOf([{ id: popId, label: 'PoP 1' }]) : refuse('STALE_WRITE'),
    );
    await page.getByText(title).first().click();
    const field = page.getByLabelText(label);
    await field.fill('Neu');
    if (Form === TransferToPop) {
      await page.getByRole('combobox', { name: 'PoP' }).selectOptions('PoP 1');
      await page.getByRole('checkbox').click();
    }
    show(formOf({ ...after, version: 2 }));
    await expect.element(page.getByText('Version 2')).toBeVisible();
    await expect.element(field).toHaveValue('Neu');
    await page.getByRole('button', { name: /^(Speichern|Kabelende)/ }).click();
    await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
    await expect.element(field).not.toBeInTheDocument();
  },
);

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
  const shown = renderWithServer(popCable, (to) => {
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
    if (to.includes('/ducts?')) return listOf([duct]);
    if (to.includes('/bundles?')) return listOf([bundle]);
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
