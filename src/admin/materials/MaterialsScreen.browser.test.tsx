import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import type { CableDrum, CassetteReceipt, MaterialsSummary } from '../../core/contracts/materials.ts';
import { crewUser, officeUser } from '../../core/contracts/userFixtures.ts';
import { LeftOutNote } from '../../core/ui/LeftOutNote.tsx';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { type OfflineData, OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { testPackage } from '../../offline/testing/workFixtures.ts';
import '../../core/ui/look.css';
import { MaterialsScreen } from './MaterialsScreen.tsx';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const heldDrums = (...drums: CableDrum[]) => ({ ...testPackage([]), cableDrums: drums });

it('after a conflict with a colleague’s change, the next attempt sends the current version', async () => {
  const stock = stockOf({ drums: [drumOf('DR-1', { version: 3 })] });
  const { sent } = showStock(stock, (to) => {
    if (!to.startsWith('PATCH')) return undefined;
    if (stock.drums[0]?.version === 4) return {};
    stock.drums = [drumOf('DR-1', { version: 4 })];
    return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
  });
  await button('Als leer markieren').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await button('Als leer markieren').click();
  // The alert disappears with the click, but the request follows a moment later.
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toEqual([
      { version: 3, status: 'EMPTY' },
      { version: 4, status: 'EMPTY' },
    ]);
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

it('disables only the drum whose change is still pending', async () => {
  const drums = [drumOf('DR-1'), drumOf('DR-2')];
  showStock(stockOf({ drums }), (to) => {
    if (!to.startsWith('PATCH')) return undefined;
    return to.endsWith(drums[0]?.id ?? '') ? new Promise(() => {}) : {};
  });
  const change = button('Als leer markieren');
  await change.first().click();
  await expect.element(page.getByText('Wird gespeichert')).toBeVisible();
  await change.last().click();
  await expect.element(change.last()).toBeEnabled();
  await expect.element(change.first()).toBeDisabled();
});

it('keeps a drum in place after the user has changed its state', async () => {
  const [first, second] = [drumOf('DR-1'), drumOf('DR-2')];
  const stock = stockOf({ drums: [first, second] });
  showStock(stock, (to) => {
    if (!to.startsWith('PATCH')) return undefined;
    stock.drums = [second, { ...first, status: 'EMPTY' }];
    return {};
  });
  await button('Als leer markieren').first().click();
  await expect.element(button('Als aktiv markieren')).toBeVisible();
  await expect.element(page.getByRole('listitem').first()).toHaveTextContent('DR-1');
});

it('keeps the chosen number of fibres as a filter that can be switched off after its last active drum is gone', async () => {
  const [first, second] = [drumOf('DR-1', { rezizCount: 24 }), drumOf('DR-2')];
  const counts = { remainingMeters: 400, activeDrumCount: 1, usedMeters: 0 };
  const stock = stockOf({ drums: [first, second], byRezizCount: [{ rezizCount: 24, ...counts }] });
  showStock(stock, (to) => {
    if (!to.startsWith('PATCH')) return undefined;
    Object.assign(stock, { drums: [second, { ...first, status: 'EMPTY' }], byRezizCount: [] });
    return {};
  });
  await button('24F (400 m)').click();
  await button('Als leer markieren').click();
  await expect.element(button('24F')).toHaveAttribute('aria-pressed', 'true');
  await button('24F').click();
  await expect.element(page.getByText('DR-2')).toBeVisible();
});

it('hides the error of a refused drum change with the next one, even if a colleague has returned the first drum', async () => {
  const [first, second] = [drumOf('DR-1'), drumOf('DR-2')];
  const stock = stockOf({ drums: [first, second] });
  showStock(stock, (to) => {
    if (!to.startsWith('PATCH')) return undefined;
    const isRefused = to.endsWith(first.id);
    if (isRefused) stock.drums = [{ ...first, status: 'RETURNED', version: 1 }, second];
    return isRefused ? Response.json({ code: 'STALE_WRITE' }, { status: 409 }) : {};
  });
  await button('Als leer markieren').first().click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await button('Als leer markieren').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

it('hides the message “saved” when the next action is refused', async () => {
  showStock(stockOf({ drums: [drumOf('DR-1')] }), (to) => {
    if (to.startsWith('POST')) return {};
    return to.startsWith('PATCH') ? Response.json({ code: 'STALE_WRITE' }, { status: 409 }) : undefined;
  });
  await button('Kabeltrommel hinzufügen').click();
  await userEvent.fill(page.getByLabelText('Trommel-Nr.'), 'DR-9');
  await userEvent.fill(page.getByLabelText('Anfangslänge (m)'), '400');
  await button('Speichern').click();
  await expect.element(page.getByText('Änderungen gespeichert.')).toBeVisible();
  await button('Als leer markieren').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(page.getByText('Änderungen gespeichert.')).not.toBeInTheDocument();
});

it('after a lost answer, accepts only the user’s own receipt as the lost one', async () => {
  const receipts: CassetteReceipt[] = [];
  const empty = stockOf({});
  const stock = { ...empty, cassettes: { ...empty.cassettes, receipts } };
  const { sent } = showStock(stock, (to) => {
    if (!to.startsWith('POST')) return undefined;
    receipts.push(receiptOf(receipts.length === 0 ? officeUser : crewUser));
    throw new TypeError('Failed to fetch');
  });
  await page.getByRole('tab', { name: 'Kassetten' }).click();
  await button('Kassetteneingang hinzufügen').click();
  await userEvent.fill(page.getByLabelText('Anzahl erhaltener Kassetten'), '50');
  await button('Speichern').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(sent).toHaveLength(1);
  await button('Speichern').click();
  await expect.element(page.getByText('Änderungen gespeichert.')).toBeVisible();
  expect(sent).toHaveLength(2);
});

it('keeps typed input while the form is closed, another tab is open, or the server is unreachable', async () => {
  const { show } = showStock(stockOf({ drums: [drumOf('DR-1')] }));
  await button('Kabeltrommel hinzufügen').click();
  await userEvent.fill(page.getByLabelText('Trommel-Nr.'), 'DR-9');
  await userEvent.fill(page.getByLabelText('Anfangslänge (m)'), '12,5');
  await expect.element(button('Speichern')).toBeDisabled();
  await button('Abbrechen').click();
  await page.getByRole('tab', { name: 'Kassetten' }).click();
  await page.getByRole('tab', { name: 'Kabeltrommeln' }).click();
  await button('Kabeltrommel hinzufügen').click();
  await expect.element(page.getByLabelText('Trommel-Nr.')).toHaveValue('DR-9');

  show(screenFor(crewUser, { localOnly: true, ready: false }));
  await expect.element(page.getByText('Wird geladen')).toBeVisible();
  await expect.element(page.getByText('Keine Kabeltrommeln vorhanden')).not.toBeInTheDocument();
  const held = heldDrums(drumOf('DR-1'), drumOf('DR-2', { status: 'EMPTY' }));
  show(screenFor(crewUser, { localOnly: true, packages: [held, heldDrums(drumOf('DR-1'))] }));
  await expect.element(page.getByRole('heading', { name: 'Kabeltrommeln (1)' })).toBeVisible();
  await expect.element(page.getByLabelText('Trommel-Nr.')).not.toBeVisible();
  show(screenFor(crewUser));
  await expect.element(page.getByLabelText('Trommel-Nr.')).toHaveValue('DR-9');
});

it('shows how much cable was laid from a drum before the drum is removed', async () => {
  const ids = { projectId: officeUser.id, cableId: officeUser.id };
  const cable = { ...ids, projectName: 'Auenviertel', cableName: 'VK 1', inFilteredProject: false };
  const usages = [{ ...cable, markerA: 20, markerB: 170.5, meters: 150.5 }];
  const drums = [drumOf('DR-1', { usedMeters: 150.5, usages }), drumOf('DR-2')];
  const { show } = showStock(stockOf({ drums }));
  show(screenFor(officeUser));
  const question = page.getByRole('dialog');
  await button('Löschen').first().click();
  await expect.element(question).toHaveTextContent('Verlegt: 150,5 m · Abschnitte von dieser Trommel (1)');
  await question.getByRole('button', { name: 'Abbrechen' }).click();
  await button('Löschen').last().click();
  await expect.element(question).toHaveTextContent('Trommel DR-2 aus dem Bestand entfernen?');
  await expect.element(question).not.toHaveTextContent('Verlegt');
});

it('skips only the malformed parts of the stock, and shows how many entries are missing', async () => {
  const ids = { projectId: officeUser.id, cableId: officeUser.id };
  const usage = { ...ids, cableName: 'VK 1', markerA: 20, markerB: 170, meters: 150 };
  const usages = [{ ...usage, meters: 'unknown' }, usage];
  const counts = { kvzCassettes: 7, muffeCassettes: 2, totalProjectCassettes: 9 };
  const { createdAt: _untold, ...odd } = receiptOf(officeUser);
  const stock = {
    drums: [{ ...drumOf('DR-1'), usages }, { drumNumber: 'DR-2' }],
    byRezizCount: [{ rezizCount: 288 }],
    cassettes: {
      ...stockOf({}).cassettes,
      usageByProject: [{ projectId: officeUser.id, projectName: null, ...counts }],
      receipts: [odd, receiptOf(crewUser)],
    },
  };
  renderWithServer(
    <>
      {screenFor(crewUser)}
      <LeftOutNote />
    </>,
    (to) => (to.includes('/materials/') ? stock : { items: [], total: 0 }),
  );
  await page.getByText('Abschnitte von dieser Trommel (1)').click();
  await expect.element(page.getByText('20 — 170 (150 m)')).toBeVisible();
  await expect.element(page.getByText(/Hier fehlen Einträge.*: 4$/)).toBeVisible();
  await page.getByRole('tab', { name: 'Kassetten' }).click();
  await expect.element(page.getByText('KVz: 7')).toBeVisible();
  await expect.element(page.getByText('+50')).toBeVisible();
});

it('lets only administrators return or delete drums', async () => {
  const drums = [drumOf('DR-1', { status: 'RETURNED' }), drumOf('DR-2')];
  const receipts = [receiptOf(crewUser)];
  const stock = stockOf({ drums, cassettes: { ...stockOf({}).cassettes, receipts } });
  const offered = () =>
    [...document.querySelectorAll('.stock-drums button')]
      .map((element) => element.ariaLabel ?? element.textContent)
      .sort();
  const { show } = showStock(stock);
  await expect.poll(offered).toEqual(['Als aktiv markieren', 'Als leer markieren']);
  show(screenFor({ ...crewUser, role: 'ADMIN' }));
  await expect
    .poll(offered)
    .toEqual([
      'Als aktiv markieren',
      'Als leer markieren',
      'Als zurückgegeben markieren',
      'Löschen',
      'Löschen',
    ]);
});

function showStock(stock: MaterialsSummary, answer: (to: string) => unknown = () => undefined) {
  return renderWithServer(screenFor(crewUser), (to) => answer(to) ?? stock);
}

function screenFor(viewer: User, device: Partial<OfflineData> = {}) {
  return (
    <OfflineDataContext value={{ localOnly: false, ready: true, packages: [], operations: [], ...device }}>
      <MaterialsScreen user={viewer} />
    </OfflineDataContext>
  );
}

function stockOf(members: Partial<MaterialsSummary>): MaterialsSummary {
  const none = { totalReceived: 0, usedInKvz: 0, usedInMuffen: 0, remainingCassettes: 0 };
  const cassettes = { ...none, isOverdrawn: false, usageByProject: [], receipts: [] };
  return { drums: [], byRezizCount: [], cassettes, ...members };
}

function drumOf(drumNumber: string, members: Partial<CableDrum> = {}): CableDrum {
  return {
    id: `00000000-0000-4000-8000-0000000000${drumNumber.replace('DR-', '1')}`,
    drumNumber,
    ...{ rezizCount: 288, status: 'ACTIVE', version: 0 },
    ...{ initialMeters: 400, usedMeters: 0, remainingMeters: 400, isLowStock: false, isOverdrawn: false },
    ...{ supplier: null, note: null, usages: [] },
    ...members,
  };
}

function receiptOf({ id, name }: User): CassetteReceipt {
  const createdAt = '2026-03-02T08:00:00Z';
  return { id: crypto.randomUUID(), quantity: 50, note: null, createdAt, createdBy: { id, name } };
}
