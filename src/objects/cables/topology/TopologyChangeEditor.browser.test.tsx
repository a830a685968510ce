import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer, type SentRequest } from '../../../core/ui/renderWithServer.tsx';
import { makeCable, projectId } from '../../../editing/editingFixtures.ts';
import { TopologyChangeEditor } from './TopologyChangeEditor.tsx';

const cable = makeCable();
const [endA, endB] = cable.ends;
const otherMuffe = { id: 'bbbbbbbb-0000-4000-8000-000000000007', label: 'M7 · S7 · Uferweg 9' };
const otherKvzId = 'bbbbbbbb-0000-4000-8000-000000000008';
const planId = 'ffffffff-0000-4000-8000-000000000001';
const changeId = 'ffffffff-0000-4000-8000-000000000009';

const review = page.getByRole('button', { name: 'Änderungen prüfen' });
const stage = page.getByRole('button', { name: 'Änderung und Revisionen vorbereiten' });
const alert = page.getByRole('alert');

it('shows the former and the new object of each end, and stages exactly the previewed change', async () => {
  const { sent } = await openForm({});
  await page.getByRole('combobox', { name: 'Objekt am Kabelende' }).first().selectOptions(otherMuffe.label);
  await fillIn();
  await review.click();
  await expect.element(page.getByText(`M1 · Hauptstraße 3 → ${otherMuffe.label}`)).toBeVisible();
  await expect.element(page.getByText('1 genehmigte Pläne · 2 Ausführungen')).toBeVisible();
  await expect.element(page.getByText(planId)).not.toBeInTheDocument();

  await stage.click();
  await expect
    .element(page.getByRole('link', { name: 'Technische Änderung öffnen' }))
    .toHaveAttribute('href', `/projects/${projectId}?tab=technicalChanges&change=${changeId}`);
  const [previewed, staged] = sent;
  expect(previewed).toEqual({
    to: `POST /api/projects/${projectId}/cables/${cable.id}/topology/preview`,
    body: {
      version: 1,
      mode: 'CORRECT',
      a: { type: 'MUFFE', id: otherMuffe.id, microductId: null },
      b: { type: 'KVZ', id: endB?.endpoint.id, microductId: null },
      reason: 'Plan 3',
      newRole: 'INCOMING',
      reserveNewEnds: true,
      swapSides: false,
      orientationConfirmed: false,
    },
  });
  expect(staged?.body).toEqual({ ...(previewed?.body as object), token: 'T', confirmed: true });
});

it('previews a change only once the user has confirmed the reserve at its new ends, and stages none with conflicts', async () => {
  const { sent } = await openForm({ conflicts: ['DUCT_LOCATION_MISSING', 'TECHNICAL_CHANGE_EXISTS'] });
  await page.getByLabelText('Grund der Korrektur').fill('Plan 3');
  await page.getByLabelText('Rolle').selectOptions('Ankommend');
  await review.click();
  await expect.element(page.getByText('Bitte prüfen Sie Ihre Eingaben.')).toBeVisible();
  expect(sent).toEqual([]);

  await page.getByLabelText(/zunächst in Reserve/).click();
  await review.click();
  await expect.element(alert.first()).toHaveTextContent(/führt nicht zum Zielschacht/);
  await expect
    .element(alert.last())
    .toHaveTextContent(/hat schon jemand eine technische Änderung vorbereitet/);
  await expect
    .element(page.getByRole('link', { name: 'Technische Änderung öffnen' }))
    .toHaveAttribute('href', `/projects/${projectId}?tab=technicalChanges`);
  await expect.element(stage).toBeDisabled();
});

it('names all tubes in reserve, and offers a retry if their names can’t be loaded', async () => {
  const tubes = Array.from({ length: 36 }, (_, at) => ({
    id: `dddddddd-0000-4000-8000-0000000000${at + 10}`,
    connectionId: cable.id,
    ...{ number: at + 1, rezizCount: 12, designation: null, origin: 'POP' },
  }));
  let isAway = true;
  const reserves = tubes.slice(24, 26).map(({ id }) => ({ id, tubeId: id, note: 'Nord' }));
  await openForm({
    reserves,
    onTubes: (page) =>
      isAway ? refuseStale() : { ...listOf(tubes.slice(page * 25 - 25, page * 25)), total: tubes.length },
  });
  await fillIn();
  await review.click();
  await page.getByText('Reserve · 2').click();
  const retry = page.getByRole('button', { name: 'Erneut versuchen' });
  await expect.element(retry).toBeVisible();
  isAway = false;
  await retry.click();
  await expect.element(page.getByText('Bd 25 · 12F · Nord')).toBeVisible();
  await expect.element(page.getByText('Bd 26 · 12F · Nord')).toBeVisible();
});

it('links to the staged change even if the answer is lost', async () => {
  const changes: unknown[] = [];
  const { sent } = await openForm({
    changes,
    onStage() {
      changes.push(stagedChange);
      return new Response('', { status: 502 });
    },
  });
  await fillIn();
  await review.click();
  await stage.click();
  await expect.element(page.getByRole('link', { name: 'Technische Änderung öffnen' })).toBeVisible();
  expect(sent.filter(({ to }) => to.endsWith('/stage'))).toHaveLength(1);
});

it('reloads the cable after a colleague has moved its other end, and keeps the user’s choice', async () => {
  const current = { version: 1 };
  const { sent, show } = await openForm({ current, onStage: refuseStale });
  await page.getByRole('combobox', { name: 'Objekt am Kabelende' }).first().selectOptions(otherMuffe.label);
  await fillIn();
  await review.click();
  await expect.element(stage).toBeVisible();
  current.version = 2;
  await stage.click();
  await expect.element(alert).toHaveTextContent(/inzwischen geändert/);
  const ends = cable.ends.map((end) =>
    end.side === 'A' ? end : { ...end, endpoint: { ...end.endpoint, id: otherKvzId } },
  );
  show(<TopologyChangeEditor projectId={projectId} cable={{ ...cable, version: 2, ends }} />);

  const reload = page.getByRole('button', { name: 'Aktuelle Daten laden' });
  await reload.click();
  await expect.element(page.getByLabelText('Rolle')).toBeVisible();
  await reload.click();
  await review.click();
  await expect.element(stage).toBeVisible();
  expect(sent.at(-1)?.body).toMatchObject({
    version: 2,
    a: { id: otherMuffe.id },
    b: { id: otherKvzId },
    reason: 'Plan 3',
  });
});

it('asks for a closure as long as neither end is one', async () => {
  const ends = cable.ends.map((end) => ({ ...end, endpoint: { ...end.endpoint, type: 'KVZ' as const } }));
  renderWithServer(<TopologyChangeEditor projectId={projectId} cable={{ ...cable, ends }} />, () =>
    listOf([]),
  );
  await page.getByRole('button', { name: 'Physisches Kabel ersetzen' }).click();
  const needed = page.getByText('Mindestens ein Ende muss eine Muffe sein');
  await expect.element(needed).toBeVisible();
  await page.getByLabelText('Bauwerkstyp').last().selectOptions('Muffe');
  await expect.element(needed).not.toBeInTheDocument();
});

const stagedChange = {
  id: changeId,
  version: 0,
  mode: 'CORRECT',
  state: 'DRAFT',
  reason: 'Plan 3',
  connection: { cableDesignation: cable.cableDesignation, lineIdentifier: cable.lineIdentifier },
  plans: [],
};

interface Server {
  readonly current?: { readonly version: number };
  readonly conflicts?: readonly string[];
  readonly onStage?: () => unknown;
  readonly changes?: readonly unknown[];
  readonly reserves?: readonly unknown[];
  /** Answers the request for a page of the cable's tubes. */
  readonly onTubes?: (page: number) => unknown;
}

/** Opens the form. The server refuses to preview a change that is based on an older version of the cable. */
async function openForm({
  current = cable,
  conflicts = [],
  onStage,
  changes = [],
  reserves = [],
  onTubes,
}: Server) {
  const shown = renderWithServer(<TopologyChangeEditor projectId={projectId} cable={cable} />, (to) => {
    if (to.endsWith('/topology/preview')) {
      const { a, b, version } = previewedLast(shown.sent);
      if (version !== current.version) return refuseStale();
      return {
        a: { ...a, label: 'A' },
        b: { ...b, label: 'B' },
        plans: [{ id: planId, revision: 2, muffeId: endA?.endpoint.id }],
        completed: 2,
        reserves,
        comments: 0,
        conflicts,
        token: 'T',
      };
    }
    if (to.endsWith('/stage')) return onStage?.() ?? { id: changeId };
    if (onTubes && to.includes('/tubes')) return onTubes(Number(/page=(\d+)/.exec(to)?.[1]));
    if (to.includes('/technical-changes')) return listOf(changes);
    return listOf(to.includes('/Muffe') ? [otherMuffe] : []);
  });
  await page.getByRole('button', { name: 'Verbindung korrigieren' }).click();
  return shown;
}

function previewedLast(sent: readonly SentRequest[]): Previewed {
  return (sent.at(-1) as { readonly body: Previewed }).body;
}

interface Previewed {
  readonly a: object;
  readonly b: object;
  readonly version: number;
}

async function fillIn() {
  await page.getByLabelText('Grund der Korrektur').fill('Plan 3');
  await page.getByLabelText('Rolle').selectOptions('Ankommend');
  await page.getByLabelText(/zunächst in Reserve/).click();
}

function refuseStale() {
  return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
}

function listOf(items: readonly unknown[]) {
  return { items, total: items.length, page: 1, pageSize: 25 };
}
