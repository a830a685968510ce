/*
 * Checks the history of the engineering review and its undo, over HTTP and on a workbook with
 * faults. Each test makes its own import, stores one action on it and then tries to take it back,
 * once successfully and once in states where that must be refused. The stored draft is also read
 * and set directly, where the answers don't show enough.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ActionOf } from '../../src/core/contracts/engineeringActions.ts';
import {
  EngineeringAnswer,
  EngineeringReview,
  UndoAnswer,
} from '../../src/core/contracts/engineeringReview.ts';
import { faultyConcept } from '../project-imports/samples/faultyConcept.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';
import { TestImport } from '../TestImport.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/**
 * Gives a shaft the address that it lacks in the faulty workbook, so storing it removes one
 * blocker from the review.
 */
const newAddress: ActionOf<'UPDATE_OBJECT_METADATA'> = {
  ...{
    kind: 'UPDATE_OBJECT_METADATA',
    confirmOverwrite: false,
    objectKind: 'SCHACHT',
    objectId: 'Schacht-4',
  },
  ...{ number: 'S-403', address: 'Lerchenweg 1', city: 'Musterstadt', note: '' },
};

it('lists each change with its author, and undoes exactly the last one', async () => {
  const draft = new TestImport(server, office, faultyConcept);
  const read = async () => EngineeringReview.parse(await draft.get('engineering-review'));
  // The whole review is kept, because the undo must lead back to it.
  const before = await read();
  expect(before).toMatchObject({ canApply: false, canUndo: false, history: [] });

  const saved = await draft.send('engineering-review/action', { dryRun: false, action: newAddress });
  const answer = EngineeringAnswer.parse(saved.body);
  const summary = 'Angaben zu S-403 geändert';
  // The version rises from 1 to 2, and the summary appears both as the text for the undo and in
  // the history. The number of blockers is compared with the former one, so the test doesn't
  // depend on how many faults the sample has.
  expect(answer).toMatchObject({
    session: { version: 2 },
    review: {
      version: 2,
      canUndo: true,
      lastUndoSummary: summary,
      history: [{ summary, version: 2, objectLabel: 'S-403', actorName: expect.any(String) }],
      metrics: { blockerCount: before.metrics.blockerCount - 1 },
    },
  });

  // The undo changes what was approved, so the approval must end.
  draft.draft.status = 'APPROVED';
  const undone = UndoAnswer.parse((await draft.send('engineering-review/undo', {})).body);
  expect(undone.undoneSummary).toBe(summary);
  expect(undone.session.normalizedModelHash).toBe(before.modelHash);
  // Everything is as before except the version, which goes on to 3 and not back to 1. A client
  // that still holds version 1 or 2 is thus recognised as stale.
  expect(undone.review).toEqual({ ...before, version: 3 });
  expect(draft.draft).toMatchObject({ status: 'REVIEW', changes: [] });
});

it('refuses to undo a change from another screen or in a stale state, and explains why', async () => {
  const draft = new TestImport(server, office, faultyConcept);
  await draft.send('engineering-review/action', { dryRun: false, action: newAddress });
  // The action has raised the version to 2, so 1 is what a screen would send that was loaded
  // before it.
  const stale = await draft.send('engineering-review/undo', { expectedVersion: 1 });
  expect(stale.body.message).toContain('Der Entwurf wurde zwischenzeitlich geändert.');

  // A correction of a single cell goes through another request and becomes the last change of the
  // draft.
  const edit = { sheet: 'Cables', row: 5, column: 'I', value: 'gelb', reason: 'Laut Plan' };
  expect((await draft.send('excel-correction', edit)).status).toBe(200);
  // The engineering action is now second to last. Undo must not skip the newer change to reach it,
  // nor take back the change of the other screen.
  const undo = await draft.send('engineering-review/undo', {});
  expect(undo).toMatchObject({ status: 409, body: { message: expect.stringContaining('letzte Änderung') } });
  // Both the action and the cell correction are still there after the refusal.
  expect(draft.draft.changes).toHaveLength(2);
});
