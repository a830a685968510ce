import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import type {
  MuffeSpliceAssignment,
  MuffeSplicePlan,
  PlanValidation,
} from '../../core/contracts/splicePlans.ts';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeAssignment, makeMuffePlan, makeValidation } from '../planFixtures.ts';
import { MuffePlanPanel } from './MuffePlanPanel.tsx';

const button = (name: string) => page.getByRole('button', { name });
const box = (name: string | RegExp) => page.getByRole('checkbox', { name });
const approve = button('Plan freigeben');
const replacement = box(/^Den bisherigen aktiven Plan/);
const reset = box(/^Ich habe die erledigten Arbeiten/);

afterEach(() => vi.useRealTimers());

it('asks for confirmation again after each validation, and for a new validation after a refused approval', async () => {
  const server = showPanel();
  await button('Plan prüfen').click();
  await replacement.click();
  await expect.element(approve).toBeDisabled();
  await reset.click();
  await expect.element(approve).toBeEnabled();

  server.validation = makeValidation({ completedResetCount: 10 });
  await button('Plan prüfen').click();
  await expect.element(page.getByText(/^10 erledigte Aufgaben/)).toBeVisible();
  await expect.element(replacement).not.toBeChecked();
  await expect.element(reset).not.toBeChecked();

  await replacement.click();
  await reset.click();
  await approve.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await expect.element(approve).not.toBeInTheDocument();
  expect(server.sent).toHaveLength(1);
});

it('offers no validation while any part of the draft is being saved', async () => {
  showPanel();
  await page
    .getByRole('button', { name: /^Details anzeigen/ })
    .first()
    .click();
  await box(/^KVz-Vorbereitung/).click();
  await expect.element(button('Plan prüfen')).toHaveAttribute('aria-disabled', 'true');
});

it('keeps typed text, the focus and confirmations when the plan is refetched', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const server = showPanel();
  const note = page.getByLabelText('Beschreibung').first();
  await button('Plan prüfen').click();
  await replacement.click();
  await note.fill('Tube 3 is bent');
  server.plan = { ...server.plan, version: 9, required: 12 };
  await vi.advanceTimersByTimeAsync(7_000);
  await expect.element(page.getByRole('heading', { name: '0 / 12' })).toBeVisible();
  await expect.element(note).toHaveValue('Tube 3 is bent');
  await expect.element(note).toHaveFocus();
  await expect.element(replacement).toBeChecked();
});

it.each(['during', 'after'])('validates a draft again if the answer arrives %s a change', async (moment) => {
  const server = showPanel();
  const answered = Promise.withResolvers<PlanValidation>();
  const stored = Promise.withResolvers<void>();
  Object.assign(server, { validation: answered.promise, storing: stored.promise });
  await button('Plan prüfen').click();
  await box(/^Alle enthaltenen Kabel/).click();
  await page.getByRole('button', { name: 'Speichern', exact: true }).click();
  if (moment === 'after') {
    stored.resolve();
    await expect.element(page.getByText('Gespeichert')).toBeVisible();
  }
  server.validation = makeValidation({ required: 7 });
  answered.resolve(makeValidation());
  stored.resolve();
  await expect.element(approve).toBeVisible();
  await expect.element(page.getByText(/^7 Spleißaufgaben/)).toBeVisible();
});

it('shows a new draft even if the address names an older revision', async () => {
  const old = makeMuffePlan({ status: 'SUPERSEDED' });
  showPanel({ plan: old, address: `/?plan=${old.id}` });
  await expect.element(page.getByText('Abgelöst / zurückgezogen · Revision 1')).toBeVisible();
  await button('Planentwurf anlegen').click();
  await expect.element(page.getByText('Entwurf · Revision 2')).toBeVisible();
});

it('withdraws the active plan only after confirmation', async () => {
  const server = showPanel({ plan: makeMuffePlan({ status: 'APPROVED', active: true }) });
  await button('Aktiven Plan zurückziehen').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Sein Verlauf bleibt erhalten');
  await button('Abbrechen').click();
  await button('Aktiven Plan zurückziehen').click();
  await button('Bestätigen').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(server.sent.map(({ body }) => body)).toEqual([{ version: 4, confirmed: true }]);
});

it('keeps a completed splice in position among the open ones, so that it can be reopened', async () => {
  const server = showPanel({ plan: makeMuffePlan({ status: 'APPROVED', active: true }), role: 'EMPLOYEE' });
  await box('Nur offene Spleißaufgaben').click();
  const first = box('Spleißung ausgeführt').first();
  await first.click();
  await expect.element(first).toBeEnabled();
  await expect.element(first).toBeChecked();
  await first.click();
  await expect
    .poll(() => server.sent.map(({ body }) => body))
    .toEqual([
      { version: 3, completed: true },
      { version: 4, completed: false },
    ]);
  await expect.element(button('Aktiven Plan zurückziehen')).not.toBeInTheDocument();
});

it('shows a splice as completed only if the server does, even when open splices move to another page', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const numbers = Array.from({ length: 60 }, (_, index) => index + 1);
  const server = showPanel({
    plan: makeMuffePlan({ status: 'APPROVED', active: true }),
    assignments: numbers.map((number) => makeAssignment(number)),
  });
  await box('Nur offene Spleißaufgaben').click();
  await button('Weiter').click();
  await expect.poll(listedTubes).toEqual(numbers.slice(25, 50).map(String));

  // A crew completes three splices on the first page and one on this page.
  const finished = [1, 2, 3, 27];
  server.assignments = numbers.map((number) => makeAssignment(number, finished.includes(number)));
  await vi.advanceTimersByTimeAsync(7_000);
  await expect.poll(listedTubes).toEqual(numbers.slice(25, 50).map((n) => (n === 27 ? '27 done' : `${n}`)));
  await box('Nur offene Spleißaufgaben').click();
  await expect.poll(() => document.querySelector('[aria-busy="true"]')).toBeNull();
  await box('Nur offene Spleißaufgaben').click();
  await expect.poll(() => listedTubes().slice(0, 2)).toEqual(['4', '5']);
});

it('skips a malformed splice in the full list, but shows an error instead of an incomplete list of open ones', async () => {
  const odd = { ...makeAssignment(2), source: 'C1 / 2' } as unknown as MuffeSpliceAssignment;
  showPanel({
    plan: makeMuffePlan({ status: 'APPROVED', active: true }),
    assignments: [makeAssignment(1), odd, makeAssignment(3)],
  });
  await expect.poll(listedTubes).toEqual(['1', '3']);
  await box('Nur offene Spleißaufgaben').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
});

/** Returns the number of each row's target tube, and whether the splice is completed. */
function listedTubes(): string[] {
  return [...document.querySelectorAll('.splice-table tbody tr')].map((row) => {
    const number = /\d+/.exec(row.querySelectorAll('td')[1]?.textContent ?? '')?.[0];
    return `${number}${row.querySelector('input')?.checked ? ' done' : ''}`;
  });
}

interface Server {
  plan: MuffeSplicePlan;
  /** The revisions before `plan`. */
  former: MuffeSplicePlan[];
  assignments: MuffeSpliceAssignment[];
  validation: PlanValidation | Promise<PlanValidation>;
  /** Changes of the draft are only stored once this has resolved. */
  storing?: Promise<void>;
}

/** Renders the panel with a server that refuses every approval as outdated. */
function showPanel({
  plan = makeMuffePlan(),
  role = 'ADMIN' as User['role'],
  assignments = [makeAssignment(1), makeAssignment(2)],
  address = '/',
} = {}) {
  const server: Server = { plan, former: [], assignments, validation: makeValidation() };
  const { sent } = renderWithServer(
    <MuffePlanPanel
      projectId={plan.projectId}
      muffeId={plan.muffeId}
      user={{ role }}
      comment={() => undefined}
      hasPlans
    />,
    (to) => answer(server, to),
    address,
  );
  return Object.assign(server, { sent });
}

function answer(server: Server, to: string): unknown {
  const { plan, assignments, validation } = server;
  if (to.endsWith('/approve')) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
  if (to.startsWith('PATCH') && to.endsWith(plan.id)) {
    return Promise.resolve(server.storing).then(() => {
      server.plan = { ...plan, version: plan.version + 1 };
      return server.plan;
    });
  }
  if (to.startsWith('POST') && to.endsWith('/splice-plans')) {
    server.former = [plan];
    server.plan = makeMuffePlan({ id: crypto.randomUUID(), revision: plan.revision + 1 });
    return server.plan;
  }
  if (to.includes('/work/dependencies/')) return new Promise(() => {});
  if (to.endsWith('/withdraw')) return { ...plan, status: 'SUPERSEDED', active: false };
  if (to.endsWith('/progress')) {
    server.assignments = assignments.map((assignment) =>
      to.includes(assignment.id) ? makeAssignment(1, !assignment.progress.completed) : assignment,
    );
    return {};
  }
  if (to.endsWith('/validation')) return validation;
  if (to.includes('/assignments')) {
    const isShown = ({ progress }: MuffeSpliceAssignment) =>
      !to.includes('remaining=true') || !progress.completed;
    const page = Number(/page=(\d+)/.exec(to)?.[1]);
    return { ...listed([]), ...cutPage(assignments.filter(isShown), page), planVersion: plan.version };
  }
  if (to.includes('/edit/'))
    return { row: {}, fields: [], choices: {}, canEdit: true, manual: null, history: [] };
  const plans = [plan, ...server.former];
  const asked = plans.find(({ id }) => to.endsWith(id));
  return asked ?? listed(to.includes('/muffen/') ? plans : []);
}

function listed<Row>(items: readonly Row[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}
