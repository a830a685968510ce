/*
 * Tests the decisions that settle conflicts in an imported workbook. Each test damages a sound
 * sample workbook in one or two places, imports it, sends a decision, and checks the answer and
 * the recorded changes of cells. `decide` expects success, while `send` returns the raw answer and
 * is used for refusals. The server is shared, but each test decides on an import of its own.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import {
  ConflictAnswer,
  ConflictSet,
  type DecisionKind,
  RevisionHistory,
} from '../../src/core/contracts/importWorkbook.ts';
import { type Concept, changeCell } from '../project-imports/samples/Concept.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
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

type Conflict = ConflictSet['conflicts'][number];

/** Imports a workbook. `send` and `decide` take the first conflict that allows the given decision. */
async function importConcept(concept: Concept) {
  const own = new TestImport(server, office, concept);
  // This is the state right after the import. It is not read again, so tests can compare it with
  // the conflicts in a later answer.
  const conflicts = ConflictSet.parse(await own.get('conflicts'));
  const [conflict] = conflicts.conflicts;
  if (conflict === undefined) throw new Error('There is nothing to decide.');
  const send = (actionKind: DecisionKind, members: object = {}) => {
    const isOpen = ({ allowedActions }: Conflict) => allowedActions.includes(actionKind);
    // If no conflict allows the decision, the first one is sent anyway, and the server has to
    // answer it.
    const { conflictId, objectLabel } = conflicts.conflicts.find(isOpen) ?? conflict;
    const decision = { conflictId, objectLabel, reason: 'Laut Plan', actionKind, ...members };
    return own.send('resolve-conflict', decision);
  };
  return {
    ...{ conflict, conflicts, send },
    // The contract is applied to the body, so an answer without the expected members fails the
    // test here.
    decide: async (actionKind: DecisionKind, members?: object) =>
      ConflictAnswer.parse((await send(actionKind, members)).body),
    /** The cells that the last decision changed. */
    changes: async () => {
      // The newest entry comes first. Without a recorded decision there is none, and the result is
      // undefined.
      const [entry] = RevisionHistory.parse(await own.get('history')).entries;
      return entry?.changes.map(({ sheet, row, field, newValue }) => `${sheet}!${row} ${field}: ${newValue}`);
    },
  };
}

/**
 * Rows are counted as in the sheet, where row 1 is the header and the first data row is row 2.
 * Removing row 8 therefore drops the entry with index 6.
 */
const without = (sheet: 'SpliceMap' | 'EVSSpliceMap', row: number): Concept => ({
  ...soundConcept,
  [sheet]: soundConcept[sheet].filter((_, index) => index + 2 !== row),
});
/**
 * Exactly one error is gone, no new one has appeared, and the import can be applied.
 */
const settled = { revalidationResult: { canApply: true, resolvedErrorsCount: 1, newErrorsCount: 0 } };

it('confirms the existing values, and records the decision', async () => {
  const waiting = changeCell(soundConcept, 'SpliceMap', 3, 'ReviewStatus', 'REVIEW_REQUIRED');
  const { conflict, decide, changes } = await importConcept(waiting);
  // Only the position of each cell is sent back, without the other members of the source rows.
  const targets = conflict.sourceRows.map(({ sheet, row, column }) => ({ sheet, row, column }));
  const answer = await decide('CONFIRM_EXISTING', { targets });
  expect(answer).toMatchObject({ ...settled, conflicts: { conflicts: [] }, session: { errors: [] } });
  expect(await changes()).toEqual(['SpliceMap!3 ReviewStatus: CONFIRMED']);
});

it('defers a decision without changing any cell', async () => {
  const { conflict, decide } = await importConcept(without('SpliceMap', 8));
  const { conflicts, revalidationResult } = await decide('DEFER_REVIEW');
  // The conflict is still in the list and differs only by the added reason. Deferring resolves no
  // error, so the import still cannot be applied.
  expect(conflicts.conflicts).toMatchObject([{ ...conflict, deferred: { reason: 'Laut Plan' } }]);
  expect(revalidationResult).toMatchObject({ canApply: false, resolvedErrorsCount: 0 });
});

describe('keeps tubes in reserve', () => {
  const keep = ({ cableId, tubes }: Conflict) => ({ cableId, tubes, spliceMapRows: [] });

  it.each([
    ['the splices of a Muffe', without('SpliceMap', 8)],
    ['the splices of the POP', without('EVSSpliceMap', 8)],
  ])('that are missing in %s', async (_, concept) => {
    const { conflict, decide } = await importConcept(concept);
    // Tube 1 is in row 2, so the missing row 8 belongs to tube 7.
    expect(conflict.tubes).toEqual([7]);
    expect(await decide('SET_RESERVE_NO_POP', keep(conflict))).toMatchObject(settled);
  });

  it('that were planned as splices, and frees their positions', async () => {
    const waiting = changeCell(soundConcept, 'EVSSpliceMap', 7, 'ReviewStatus', 'REVIEW_REQUIRED');
    const { conflict, conflicts, decide } = await importConcept(waiting);
    const answer = await decide('SET_RESERVE_NO_POP', keep(conflict));
    expect(answer).toMatchObject(settled);
    const { freeEvsSlotCount } = conflicts.summary;
    // The tube had a position at the POP. Once it is in reserve, that position counts as free,
    // which makes one more than before the decision.
    expect(answer.conflicts.summary.freeEvsSlotCount).toBe(freeEvsSlotCount + 1);
  });
});

it('refuses to reserve a tube that is spliced in another row', async () => {
  // Row 9 normally holds tube 8. With tube 1 in it, tube 1 appears twice, in rows 2 and 9, and
  // only row 9 is waiting for a decision.
  const twice = changeCell(soundConcept, 'EVSSpliceMap', 9, 'HkBd', 1);
  const { send, changes } = await importConcept(
    changeCell(twice, 'EVSSpliceMap', 9, 'ReviewStatus', 'REVIEW_REQUIRED'),
  );
  const members = { cableId: 'Cables-2', tubes: [1], spliceMapRows: [] };
  const { status, body } = await send('SET_RESERVE_NO_POP', members);
  expect([status, body.message]).toEqual([
    422,
    'HK 1 HK-Bd 1 ist in PoP-01 zweimal vergeben: EVS 1, Kassette 1, A · Reserve',
  ]);
  // A refused decision leaves no entry in the history.
  expect(await changes()).toBeUndefined();
});

describe('corrects a splice', () => {
  // Column C of this sheet is `IncomingHkBd`, as the recorded changes show. The POP's rows are to
  // be corrected along with it where they depend on the same tube.
  const edit = (row: number, value: string) => ({
    edits: [{ sheet: 'SpliceMap', row, column: 'C', value }],
    syncDependentPopEvs: true,
  });

  it('and the POP’s row of the same tube', async () => {
    // Both sheets have the same wrong tube 9 in row 2, so one edit has to correct both to 1.
    const beyond = changeCell(soundConcept, 'SpliceMap', 2, 'IncomingHkBd', 9);
    const { decide, changes } = await importConcept(changeCell(beyond, 'EVSSpliceMap', 2, 'HkBd', 9));
    expect(await decide('EDIT_VALUES', edit(2, '1'))).toMatchObject({ session: { errors: [] } });
    expect(await changes()).toEqual(['SpliceMap!2 IncomingHkBd: 1', 'EVSSpliceMap!2 HkBd: 1']);
  });

  it('whose tube was used twice, and leaves the POP’s rows unchanged', async () => {
    // Row 3 now repeats tube 1 of row 2. The POP's row for tube 1 is correct and belongs to the
    // other splice, so changing it along with row 3 would break it.
    const { decide, changes } = await importConcept(
      changeCell(soundConcept, 'SpliceMap', 3, 'IncomingHkBd', 1),
    );
    expect(await decide('EDIT_VALUES', edit(3, '2'))).toMatchObject({ session: { errors: [] } });
    expect(await changes()).toEqual(['SpliceMap!3 IncomingHkBd: 2']);
  });

  it('but refuses a tube that another splice uses', async () => {
    const { send } = await importConcept(changeCell(soundConcept, 'SpliceMap', 3, 'IncomingHkBd', 9));
    // Tube 4 is already used in row 5, so the edit would replace one error with another.
    const { status, body } = await send('EDIT_VALUES', edit(3, '4'));
    expect([status, body.code]).toEqual([422, 'PHYSICAL_VALIDATION_REJECTED']);
    expect(body.message).toBe('HK 1 HK-Bd 4 ist in S-101 · M1 zweimal vergeben: VK 201 Bd 2 · HK 2 HK-Bd 2');
  });
});

describe('splices a tube at the POP', () => {
  /** The last tube of the cable has no row in this sheet. */
  const loose = without('EVSSpliceMap', 9);
  // A complete assignment for tube 8 at a free position. The tests below change single members of
  // it, so that each refusal has one cause.
  const chosen = {
    ...{ popId: 'PoP-2', evsId: 'EVS-3', cassetteNumber: 2, rezizStart: 25, rezizEnd: 36 },
    ...{ cableId: 'Cables-2', hkBd: 8, reserveStatus: 'ACTIVE' },
  };

  it('at a free position, which may belong to another cable if the user confirms it', async () => {
    const { send, decide, changes } = await importConcept(loose);
    // Without the confirmation the server refuses. The same assignment succeeds afterwards, so the
    // refusal has not changed the import.
    const refusal = await send('ASSIGN_POP_SPLICE', { assignments: [chosen] });
    expect(refusal.body.code).toBe('EVS_PHYSICAL_COMPATIBILITY_UNVERIFIED');
    const confirmed = { assignments: [chosen], confirmUnverifiedEvsChange: true };
    expect(await decide('ASSIGN_POP_SPLICE', confirmed)).toMatchObject(settled);
    // The splice is added as a new row with several cells, of which only one is checked.
    expect(await changes()).toContain('EVSSpliceMap!11 CassetteNumber: 2');
  });

  // Each case replaces only the members shown. Cassette 1, for example, does not match the range
  // 25 to 36, while with the range 1 to 12 the position is valid but taken.
  it.each<[code: string, members: object]>([
    ['INVALID_POP_REFERENCE', { popId: '' }],
    ['EVS_NOT_FOUND', { evsId: 'EVS-9' }],
    ['INVALID_EVS_REZIZ_RANGE', { cassetteNumber: 1 }],
    ['EVS_POSITION_OCCUPIED', { cassetteNumber: 1, rezizStart: 1, rezizEnd: 12 }],
    ['CABLE_NOT_FOUND', { cableId: 'Cables-99' }],
    ['INCOMPATIBLE_POP_CABLE', { cableId: 'Cables-3' }],
    ['INVALID_TUBE_RANGE', { hkBd: 9 }],
  ])('but refuses invalid input with %s', async (code, members) => {
    const { send } = await importConcept(loose);
    // The confirmation is given in advance, so its absence cannot be the reason for a refusal.
    const confirmed = { confirmUnverifiedEvsChange: true };
    const answer = await send('ASSIGN_POP_SPLICE', {
      assignments: [{ ...chosen, ...members }],
      ...confirmed,
    });
    expect([answer.status, answer.body.code]).toEqual([422, code]);
  });

  it('but not while the workbook has two POPs', async () => {
    const [pop = []] = soundConcept.PoP;
    const { send } = await importConcept({ ...loose, PoP: [pop, ['P-2', 'PoP-02', 'POP', 'Am Ring 1']] });
    const codeOf = async (popId: string) =>
      (await send('ASSIGN_POP_SPLICE', { assignments: [{ ...chosen, popId }] })).body.code;
    // `PoP-3` is refused because it does not match the EVS. `PoP-2` passes that check and is
    // refused only by the physical validation.
    expect(await codeOf('PoP-3')).toBe('EVS_POP_MISMATCH');
    expect(await codeOf('PoP-2')).toBe('PHYSICAL_VALIDATION_REJECTED');
  });

  it('but refuses to use a tube or a position twice', async () => {
    const { send } = await importConcept(loose);
    const codeOf = async (...assignments: object[]) =>
      (await send('ASSIGN_POP_SPLICE', { assignments, confirmUnverifiedEvsChange: true })).body.code;
    // This is another free position, so in the first call only tube 8 is used twice. The second
    // call has different tubes, 8 and 7, but the same position.
    const next = { cassetteNumber: 3, rezizStart: 49, rezizEnd: 60 };
    expect(await codeOf(chosen, { ...chosen, ...next })).toBe('DUPLICATE_POP_HK_BD');
    expect(await codeOf(chosen, { ...chosen, hkBd: 7 })).toBe('EVS_POSITION_OCCUPIED');
  });
});
