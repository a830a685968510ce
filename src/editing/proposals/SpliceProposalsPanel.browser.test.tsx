/*
 * Runs the proposals panel in a browser against a fake server that shares its list of proposals
 * with the test. Each POST is stored but answered with 502, so the form can learn of its success
 * only by reading the list. The Line object lets a test break and restore the connection while the
 * panel is shown.
 */
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { SpliceProposal } from '../../core/contracts/editing.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../editingFixtures.ts';
import { SpliceProposalsPanel } from './SpliceProposalsPanel.tsx';

const planId = 'bbbbbbbb-0000-4000-8000-000000000001';
const tubeId = 'bbbbbbbb-0000-4000-8000-000000000002';
/**
 * The panel's button and the form's submit button have the same name. The panel hides its own
 * while the form is open, so this finds one button at a time: the first click opens the form, the
 * next one saves.
 */
const add = page.getByRole('button', { name: 'Quellvorschlag speichern' });

it('shows conflicts and allows editing only for open proposals', async () => {
  // Both proposals get the same conflict, so only their state can explain why the second card
  // doesn't show it.
  const conflicts = ['EVS_POSITION_OR_TUBE_OCCUPIED'];
  showPanel([makeProposal(1, { conflicts }), makeProposal(2, { state: 'RESOLVED', conflicts })]);
  const [open, resolved] = [page.getByRole('article').first(), page.getByRole('article').last()];
  await expect.element(open).toHaveTextContent('EVS 2 · Kassette 1 · A');
  await expect.element(open).toHaveTextContent('Die EVS-Position oder die Tube ist bereits belegt.');
  await expect.element(open).toHaveTextContent('Bearbeiten');
  await expect.element(resolved).toHaveTextContent('Übernommen');
  await expect.element(resolved).not.toHaveTextContent(/belegt|Bearbeiten/);
});

it('keeps the input when closed, and adds a proposal only once although the answer is lost', async () => {
  // This one is at EVS 2, so the search can't mistake it for the proposal sent with EVS 3.
  const proposals = [makeProposal(1)];
  const { sent } = showPanel(proposals);
  await add.click();
  await page.getByRole('combobox', { name: 'Quelltube' }).selectOptions('HK 1 · 7');
  await page.getByLabelText('EVS-Nummer').fill('3');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await expect.element(add).toHaveFocus();

  await add.click();
  await expect.element(page.getByLabelText('EVS-Nummer')).toHaveValue('3');
  await add.click();
  await expect.element(page.getByLabelText('EVS-Nummer')).not.toBeInTheDocument();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // Cassette 1 and position A are the form's initial values. The sourceKey was left empty and
  // therefore isn't expected in the body.
  const place = { sourceTubeId: tubeId, evsNumber: 3, cassetteNumber: 1, positionCode: 'A' };
  expect(sent.map(({ body }) => body)).toEqual([{ ...place, version: 4 }]);
});

it('reports a proposal that turns out to be stored while the user is typing the next one', async () => {
  const line: Line = { state: 'WEAK' };
  showPanel([], line);
  await add.click();
  await page.getByRole('combobox', { name: 'Quelltube' }).selectOptions('HK 1 · 7');
  await page.getByLabelText('EVS-Nummer').fill('3');
  await add.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Makes the form differ from what was sent, so that the late success must not close it or clear
  // the field.
  await page.getByLabelText('EVS-Nummer').fill('4');
  // The server reads this same object, so its next answers succeed. The event below announces the
  // connection.
  line.state = 'GOOD';
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('Schon angelegt: „EVS 3 · Kassette 1 · A“.')).toBeVisible();
  await expect.element(page.getByLabelText('EVS-Nummer')).toHaveValue('4');
});

/** If the connection is 'WEAK', it breaks during the next write. */
interface Line {
  state: 'GOOD' | 'WEAK' | 'CUT';
}

/** The server stores every proposal, but its answer is lost. */
function showPanel(proposals: SpliceProposal[], line: Line = { state: 'GOOD' }) {
  return renderWithServer(
    <SpliceProposalsPanel projectId={projectId} planId={planId} version={4} />,
    (to) => {
      // Handled before the check for 'CUT': the write that breaks the line is still stored, and
      // only the reads after it fail. The stored row is at EVS 3 whatever the body says, so tests
      // have to send 3.
      if (to.startsWith('POST')) {
        proposals.push(makeProposal(9, { evsNumber: 3 }));
        if (line.state === 'WEAK') line.state = 'CUT';
        return new Response('', { status: 502 });
      }
      if (line.state === 'CUT') throw new TypeError('Failed to fetch');
      if (to.includes('/edit/')) {
        return { row: {}, fields: [], choices: {}, canEdit: true, manual: null, history: [] };
      }
      if (to.includes('/documents')) return { total: 0 };
      const items = to.includes('/object-search/') ? [{ id: tubeId, label: 'HK 1 · 7' }] : proposals;
      return { items, total: items.length };
    },
  );
}

/**
 * The number completes the id, so it must be a single digit and differ within a list.
 */
function makeProposal(number: number, fields: Partial<SpliceProposal> = {}): SpliceProposal {
  return {
    id: `cccccccc-0000-4000-8000-00000000000${number}`,
    state: 'OPEN',
    sourceLabel: `HK 1 · ${number}`,
    evsNumber: 2,
    cassetteNumber: 1,
    positionCode: 'A',
    conflicts: [],
    ...fields,
  };
}
