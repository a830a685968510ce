import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { apiPath } from '../../core/api/apiPath.ts';
import type { ReserveAllocation } from '../../core/contracts/planning.ts';
import { renderWithServer, type SentRequest } from '../../core/ui/renderWithServer.tsx';
import { AllocationForm } from './AllocationForm.tsx';

const tubes = (name: string, ...numbers: readonly number[]) =>
  numbers.map((number) => ({ tubeId: `${name}/${number}`, number }));

function makeView(changes: Partial<ReserveAllocation> = {}): ReserveAllocation {
  return {
    projectVersion: 3,
    planVersion: 8,
    kvz: { number: 'KVz 7', address: null },
    muffe: { designation: 'M1' },
    targetCable: { designation: 'VK', rezizCount: 24, tubes: tubes('VK', 1, 2) },
    sourceCables: [{ id: 'HK', designation: 'HK', rezizCount: 36, reserves: tubes('HK', 7, 8) }],
    currentAssignments: [],
    ...changes,
  };
}

function form(changes?: Partial<ReserveAllocation>, onDone = () => {}) {
  const ids = { kvzId: 'k', targetConnectionId: 'c' };
  const place = { path: apiPath`/allocation`, ids, cables: [] };
  return <AllocationForm {...place} view={makeView(changes)} onDone={onDone} />;
}

const press = (name: string) => page.getByRole('button', { name });
const ask = press('Spleißplan prüfen');
const bodyOf = (request: SentRequest | undefined) => request?.body as Record<string, unknown>;
const preview = { token: 'x'.repeat(64), planRevision: 2, proposed: [], remainingReserves: 1 };

it('keeps the request id until the user cancels, and requests a preview only with valid choices and a reason', async () => {
  const { sent } = renderWithServer(form(), () => preview);
  await page.getByLabelText('HK HK-Bd 7').selectOptions('Bd 2');
  await page.getByLabelText('Grund für').fill(' ab ');
  await expect.element(ask).toBeDisabled();
  await page.getByLabelText('Grund für').fill('Neu');
  await page.getByLabelText('HK HK-Bd 8').selectOptions('Bd 2');
  await expect.element(ask).toBeDisabled();
  await page.getByLabelText('HK HK-Bd 8').selectOptions('Nicht zuweisen');
  await ask.click();
  await press('Bearbeiten').click();
  await ask.click();
  await press('Abbrechen').click();
  await expect.element(ask).toBeDisabled();
  await page.getByLabelText('HK HK-Bd 8').selectOptions('Bd 1');
  await ask.click();
  await expect.poll(() => sent).toHaveLength(3);
  const [first, second, third] = sent.map(bodyOf);
  expect(second).toEqual(first);
  expect(third?.requestId).not.toBe(first?.requestId);
  expect(first?.pairs).toEqual([{ sourceTubeId: 'HK/7', targetTubeId: 'VK/2' }]);
});

it('lists the reserves even if the cabinet’s cable has no free tube', async () => {
  renderWithServer(form({ targetCable: { designation: 'VK', rezizCount: 24, tubes: [] } }), () => preview);
  await expect.element(page.getByLabelText('HK HK-Bd 7')).toHaveTextContent(/^Nicht zuweisen$/);
});

it('continues with the remaining choices and a new request id after another user’s change', async () => {
  const { sent, show } = renderWithServer(form(), (to) =>
    to.endsWith('/confirm') ? Response.json({ code: 'STALE_WRITE' }, { status: 409 }) : preview,
  );
  await page.getByLabelText('HK HK-Bd 7').selectOptions('Bd 1');
  await page.getByLabelText('HK HK-Bd 8').selectOptions('Bd 2');
  await page.getByLabelText('Grund für').fill('Neuer KVz');
  await ask.click();
  await press('Änderungen bestätigen').click();
  await expect.element(page.getByRole('alert')).toBeVisible();

  const targetCable = { designation: 'VK', rezizCount: 24, tubes: tubes('VK', 2) };
  show(form({ planVersion: 9, targetCable }));
  await expect.element(page.getByRole('alert')).toBeVisible();
  await ask.click();
  await expect.poll(() => sent).toHaveLength(3);
  const [first, , last] = sent.map(bodyOf);
  expect(last).toMatchObject({
    planVersion: 9,
    pairs: [{ sourceTubeId: 'HK/8', targetTubeId: 'VK/2' }],
  });
  expect(last?.requestId).not.toBe(first?.requestId);
});

it('keeps input typed after a lost answer when the confirmation turns out to be stored', async () => {
  const onDone = vi.fn();
  let isAway = false;
  const { sent } = renderWithServer(form({}, onDone), (to) => {
    isAway ||= to.endsWith('/confirm');
    if (isAway) throw new TypeError('Failed to fetch');
    const targetCable = { designation: 'VK', rezizCount: 24, tubes: [] };
    return to.startsWith('POST') ? preview : makeView({ targetCable, sourceCables: [] });
  });
  const reason = page.getByLabelText('Grund für');
  await page.getByLabelText('HK HK-Bd 7').selectOptions('Bd 1');
  await reason.fill('Neuer KVz');
  await ask.click();
  await press('Änderungen bestätigen').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await reason.fill('Neuer KVz, zweites Rohr');
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(reason).toHaveValue('Neuer KVz, zweites Rohr');
  expect(onDone).not.toHaveBeenCalled();
  expect(sent).toHaveLength(2);
});
