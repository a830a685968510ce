/*
 * Runs the editors of the engineering review in a browser against a simulated server, to check
 * what happens to typed input when the import is left while a save is in flight. `open` renders a
 * form, holds back the answer to its save and returns the controls for leaving, coming back and
 * answering. The tests share one sequence: type, save, wait until the request is out, leave, and
 * then answer and come back in varying order. The draft store outlives the form, so it shows
 * whether the input was kept or discarded.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { EngineeringInput } from '../../core/contracts/engineeringActions.ts';
import type { EditorKind, EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { testSession } from '../sessionFixture.ts';
import { ImportInputScope } from '../shared/ImportInputScope.tsx';
import { TestCorrector } from '../wizard/TestCorrector.tsx';
import { DeferForm } from './DeferForm.tsx';
import { EditorSwitch } from './EditorSwitch.tsx';
import { EngineeringImportReview } from './EngineeringImportReview.tsx';
import { testGroup, testImpact, testReview } from './reviewFixtures.ts';

const props = { session: testSession, review: testReview, online: true, onApplied() {}, onClose() {} };
/**
 * Allows both the POP editor and a deferral, so that one task serves the tests of either.
 */
const task: EngineeringGroup = {
  ...testGroup,
  allowedEditor: 'POP_EDITOR',
  allowedActions: ['DEFER_GROUP'],
};
const deferral = <DeferForm {...props} group={task} onDeferred={() => {}} />;
const review = <EngineeringImportReview {...props} onUpdated={() => {}} onOpenRows={() => {}} />;
/**
 * Leaves `target` out when none is given, instead of passing it as undefined.
 */
const editor = (kind: EditorKind, target?: string) => (
  <EditorSwitch
    {...props}
    editor={target === undefined ? { kind } : { kind, target }}
    onOpenEditor={() => {}}
  />
);

/**
 * `testReview`, which the forms start from, has an empty history. This entry is therefore new to
 * them, which lets a save be recognized as stored although its answer was lost.
 */
const change = {
  ...{ id: 'change-1', version: 2, summary: 'Zurückgestellt', timestamp: '', objectLabel: '' },
  ...{ previousErrorCount: 0, nextErrorCount: 0 },
};

const press = (name: string | RegExp) => userEvent.click(page.getByRole('button', { name }));
/**
 * Matches the whole label, so that a longer label containing the same words isn't hit, and takes
 * the first field if several rows repeat it.
 */
const fill = (label: string, text: string) =>
  userEvent.fill(page.getByLabelText(label, { exact: true }).first(), text);
const reason = page.getByLabelText('Grund für die Zurückstellung');

/**
 * The first button requests the impact, the second sends the real save. This resolves without
 * waiting for the answer to that save, which is still held back.
 */
async function save() {
  await press('Auswirkungen prüfen');
  await press('Bestätigen und speichern');
}

async function defer() {
  await userEvent.fill(reason, 'Planer fragen');
  await press('Zurückstellung speichern');
}

type Outcome = 'STORED' | 'REFUSED' | 'ANSWER_LOST';

/** Shows a form of an import. Its save isn't answered until `answer` is called. */
function open(form: ReactNode) {
  // Created once per call and outside `visit`, so the drafts survive when the form is removed and
  // shown again.
  const drafts = { store: new Map<string, unknown>(), dirty: new Map<string, boolean>(), shown: new Map() };
  let lostRequests = 0;
  // One promise for the whole test: a save waits until `answer` is called, and a later save would
  // get the same outcome at once.
  const answering = Promise.withResolvers<Outcome>();
  const visit = (content: ReactNode) => (
    <DraftStoreContext value={drafts}>
      {content && (
        <ImportInputScope sessionId="import-1">
          <TestCorrector>{content}</TestCorrector>
        </ImportInputScope>
      )}
    </DraftStoreContext>
  );
  const { sent, show } = renderWithServer(visit(form), async (to) => {
    if (to.startsWith('GET')) {
      // Fails as many GET requests as the counter says. With 1, the next one fails and the
      // following ones succeed; the counter then runs below zero, which has no effect.
      if (lostRequests-- > 0) throw new TypeError('Failed to fetch');
      // Adds the task and the history entry that `testReview` lacks.
      return to.endsWith('/engineering-review')
        ? { ...testReview, groups: [task], history: [change] }
        : testSession;
    }
    // Parsing the body with the contract's schema makes a malformed request fail the test.
    const { dryRun } = EngineeringInput.parse(sent.at(-1)?.body);
    // Checks are answered at once; only real saves are held back.
    if (dryRun) return { dryRun, impact: testImpact };
    const outcome = await answering.promise;
    if (outcome === 'REFUSED') return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    if (outcome === 'STORED') {
      return { dryRun, impact: testImpact, session: testSession, review: testReview };
    }
    // The first search for the lost write fails, too.
    lostRequests = 1;
    // `fetch` rejects with a TypeError when the network fails, so this looks like a lost
    // connection rather than a refusal.
    throw new TypeError('Failed to fetch');
  });
  return {
    answer: answering.resolve,
    // True while at least one form in the store is marked as having unsaved input.
    holdsInput: () => [...drafts.dirty.values()].includes(true),
    isSaving: () => sent.some(({ body }) => !EngineeringInput.parse(body).dryRun),
    // Removes the form but keeps the store around it. Waiting until no button is left ensures that
    // the form is gone before the test goes on.
    async leave() {
      show(visit(null));
      await expect.element(page.getByRole('button')).not.toBeInTheDocument();
    },
    comeBack: () => show(visit(form)),
  };
}

test.each<[string, ReactNode, () => Promise<void>]>([
  ['the reason of a deferral', deferral, defer],
  [
    'an object',
    editor('OBJECT_EDITOR'),
    async () => {
      await press('KVz 201');
      await fill('Straße *', 'Ahornweg');
      await save();
    },
  ],
  [
    'a cable',
    editor('CABLE_EDITOR', 'Cables-2'),
    async () => {
      // Typed with a decimal comma, as the German interface expects; the fixture's length is
      // 420.5.
      await fill('Länge (m)', '431,5');
      await save();
    },
  ],
  [
    'the POP and its cables',
    editor('POP_EDITOR'),
    async () => {
      await fill('Adresse *', 'Ahornweg 1');
      await userEvent.click(page.getByRole('checkbox').first());
      await save();
    },
  ],
  [
    'the positions of tubes',
    editor('EVS_EDITOR', 'Cables-2'),
    async () => {
      await userEvent.selectOptions(page.getByLabelText('Position').first(), 'B');
      await save();
    },
  ],
  [
    'a new EVS',
    editor('EVS_EDITOR', 'Cables-2'),
    async () => {
      // The count in this heading comes from the two units in the fixture, so the new EVS gets the
      // number 3.
      await userEvent.click(page.getByText('Vorhandene EVS (2)'));
      await fill('Nummer des neuen EVS', '3');
      await press('EVS hinzufügen');
    },
  ],
  [
    'the splices of a closure',
    editor('MUFFE_SPLICE_EDITOR', 'Muffe-2'),
    async () => {
      await press('Korrigieren #1');
      await fill('HK-Bd', '4');
      // The buttons that request the impact have their own labels in this editor, so `save` can't
      // be used here.
      await press(/bestätigen \(2\)$/);
      await press('Bestätigen und speichern');
    },
  ],
  [
    'the free tubes of a closure',
    editor('MUFFE_SPLICE_EDITOR', 'Muffe-2'),
    async () => {
      await userEvent.click(page.getByRole('checkbox', { name: /^HK-Bd/ }).first());
      await press(/^Als lokale Muffen-Reserve/);
      await press('Bestätigen und speichern');
    },
  ],
  [
    'a spliced reserve',
    editor('RESERVE_EDITOR'),
    async () => {
      await press('In aktiven Spleiß umwandeln');
      await fill('HK-Bd', '4');
      await save();
    },
  ],
])(
  'discards %s once that is stored, even if the import was left while it was being saved',
  async (...row) => {
    const [, form, typeAndSave] = row;
    const { answer, holdsInput, isSaving, leave } = open(form);
    await typeAndSave();
    // Leaving earlier could remove the form before its request was sent, and the test would no
    // longer cover a save in flight.
    await expect.poll(isSaving).toBe(true);
    await leave();
    // The input has to survive leaving, because the save could still be refused.
    expect(holdsInput()).toBe(true);
    answer('STORED');
    await expect.poll(holdsInput).toBe(false);
  },
);

test('keeps an editor open in which the user has typed since the import was opened again', async () => {
  const { answer, holdsInput, isSaving, leave, comeBack } = open(review);
  const address = page.getByLabelText('Adresse *');
  await press('PoP / MFG festlegen');
  await userEvent.fill(address, 'Ahornweg 1');
  await save();
  await expect.poll(isSaving).toBe(true);
  await leave();
  comeBack();
  // Shows that the draft was restored before it is changed; otherwise the next step would prove
  // nothing about typing over it.
  await expect.element(address).toHaveValue('Ahornweg 1');
  await userEvent.fill(address, 'Ahornweg 11');
  answer('STORED');
  // The expected state is the same as before the answer, so there is no change to poll for. The
  // pause gives a wrong reset time to happen.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(address).toHaveValue('Ahornweg 11');
  expect(holdsInput()).toBe(true);
});

test('keeps the reason of a deferral that is refused after the import was left', async () => {
  const { answer, isSaving, leave, comeBack } = open(deferral);
  await defer();
  await expect.poll(isSaving).toBe(true);
  await leave();
  answer('REFUSED');
  // Nothing visible marks the refusal while the import is closed, so the test waits a fixed time
  // before opening it again.
  await new Promise((resolve) => setTimeout(resolve, 300));
  comeBack();
  await expect.element(reason).toHaveValue('Planer fragen');
});

test('discards the reason of a deferral that is found to be stored after the import was left', async () => {
  const { answer, holdsInput, isSaving, leave } = open(deferral);
  await defer();
  await expect.poll(isSaving).toBe(true);
  await leave();
  // The save fails and so does the first request after it. The input can be discarded only once a
  // later request returns the history with the new entry.
  answer('ANSWER_LOST');
  await expect.poll(holdsInput).toBe(false);
});

test('doesn’t open a form again whose input was stored after the import was left', async () => {
  const { answer, holdsInput, isSaving, leave, comeBack } = open(review);
  await press('Zurückstellen');
  await defer();
  await expect.poll(isSaving).toBe(true);
  await leave();
  answer('STORED');
  // Coming back before the input is discarded would test a different case, in which the draft is
  // still there to be restored.
  await expect.poll(holdsInput).toBe(false);
  comeBack();
  // Waiting for this button first ensures that the review has been rendered. On a page that is
  // still loading, the check for the absent field would pass without meaning anything.
  await expect.element(page.getByRole('button', { name: 'Zurückstellen' })).toBeVisible();
  await expect.element(reason).not.toBeInTheDocument();
});
