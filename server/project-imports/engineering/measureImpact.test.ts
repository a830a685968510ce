/*
 * Checks the impact that `checkAction` reports for actions on small sample concepts. A test alters
 * the sound concept, turns it into an import and compares the summary, the details or the reasons
 * for a refusal. Detail lines that begin with "Danach" tell what remains to be clarified after the
 * action, so the tests filter by that word.
 */
import { expect, it } from 'vitest';
import type { EngineeringAction } from '../../../src/core/contracts/engineeringActions.ts';
import { type Concept, changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { checkAction } from './runAction.ts';

const confirmOverwrite = false;

/**
 * Four of these splices are impossible: one tube is spliced twice, the cable lacks another, one cable ends
 * elsewhere, and one reserve is named twice.
 */
const halfWrong: Concept = {
  ...soundConcept,
  SpliceMap: [
    ['M-1', 'K-1', 1, 'K-4', 1, 'SPLICE', 'KVz-1', '', '', 'REVIEW_REQUIRED'],
    ['M-1', 'K-1', 1, 'K-4', 2, 'SPLICE', 'KVz-1', '', '', 'REVIEW_REQUIRED'],
    ['M-1', 'K-1', 3, 'K-2', 1, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED'],
    ['M-1', 'K-1', 14, 'K-2', 2, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED'],
    ['M-1', 'K-1', 5, 'K-2', 3, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED'],
    ['M-1', 'K-1', 6, 'K-3', 4, 'TRANSIT', '', '', '', 'REVIEW_REQUIRED'],
    ['M-1', '', '', 'K-1', 7, 'RESERVE', '', '', '', 'REVIEW_REQUIRED'],
    ['M-1', '', '', 'K-1', 7, 'RESERVE', '', '', '', 'REVIEW_REQUIRED'],
    ...soundConcept.SpliceMap.slice(8),
  ],
};
/**
 * Actions name a cable by its sheet and row instead of its own id. Row 1 holds the headers, so the
 * first cable, K-1, is `Cables-2`.
 */
const cables: Readonly<Record<string, string>> = {
  'K-1': 'Cables-2',
  'K-2': 'Cables-3',
  'K-3': 'Cables-4',
  'K-4': 'Cables-5',
};
/** The splices of the first closure as its editor sends them. */
function confirm(...rows: readonly number[]): EngineeringAction {
  return {
    ...{ kind: 'UPDATE_MUFFE_SPLICES', confirmOverwrite, muffeId: 'Muffe-2' },
    updates: rows.map((row) => {
      // Sheet rows count from 1 and include the header, while the array starts at 0 with the first
      // splice. Row 5 is therefore index 3, the splice of K-1 tube 14.
      const [, from = '', tube, to = '', bd, type] = halfWrong.SpliceMap[row - 2] ?? [];
      const outgoing = { row, outgoingCableId: cables[to] ?? '', outgoingBd: Number(bd) };
      // A reserve has just one tube, which the sample keeps in the outgoing columns.
      if (type === 'RESERVE') return { operation: 'SET_RESERVE', ...outgoing };
      const incoming = { incomingCableId: cables[from] ?? '', incomingHkBd: Number(tube) };
      return {
        operation: 'EDIT',
        ...incoming,
        ...outgoing,
        spliceType: type === 'SPLICE' ? type : 'TRANSIT',
      };
    }),
  };
}

it('counts only the splices that an action confirms, and lists the remaining mistakes', () => {
  // Eight rows are sent and four are impossible, so the summary counts 4. The action is still
  // valid, because some of its rows can be confirmed.
  const impact = checkAction(toImport(halfWrong), confirm(2, 3, 4, 5, 6, 7, 8, 9), 'de');
  expect(impact).toMatchObject({ valid: true, summary: 'M1: Spleiße bestätigt: 4' });
  expect(impact.details.filter((line) => line.startsWith('Danach'))).toEqual([
    'Danach noch zu klären: HK 1 HK-Bd 1 ist in S-101 · M1 zweimal vergeben: VK 201 Bd 1 · VK 201 Bd 2',
    'Danach noch zu klären: HK 1 hat nur 8 Bündel, HK-Bd 14 gibt es nicht.',
    'Danach noch zu klären: HK 3 beginnt und endet nicht an S-101 · M1.',
    'Danach noch zu klären: HK 1 HK-Bd 7 ist in S-101 · M1 zweimal vergeben: Reserve · Reserve',
  ]);
  const isRefused = {
    valid: false,
    validationErrors: [expect.stringMatching(/genügt hier nicht.*HK-Bd 14 gibt es nicht/)],
  };
  // Row 5 alone holds the tube that the cable lacks, so nothing can be confirmed and the mistake
  // becomes the reason for the refusal.
  expect(checkAction(toImport(halfWrong), confirm(5), 'de')).toMatchObject(isRefused);
  // With the four possible rows confirmed beforehand, the same action has only impossible ones
  // left to confirm and is refused too.
  const confirmed = [2, 4, 6, 8].reduce(
    (concept, row) => changeCell(concept, 'SpliceMap', row, 'ReviewStatus', 'CONFIRMED'),
    halfWrong,
  );
  expect(checkAction(toImport(confirmed), confirm(2, 3, 4, 5, 6, 7, 8, 9), 'de')).toMatchObject(isRefused);
});

it('keeps tubes in reserve that no row of the POP mentions', () => {
  // Index 1 is row 3 of the sheet. Without it, no row mentions tube 2 of K-1.
  const EVSSpliceMap = soundConcept.EVSSpliceMap.filter((_, index) => index !== 1);
  // Has the form that `nameTask` gives to types without a case of their own: the type, then the id
  // of the object.
  const groupId = 'group:POP_UNALLOCATED_TUBES:Cables-2';
  const keep: EngineeringAction = { kind: 'CONFIRM_REVIEW_GROUP', groupId };
  expect(checkAction(toImport({ ...soundConcept, EVSSpliceMap }), keep, 'de')).toMatchObject({
    valid: true,
    details: ['HK 1 HK-Bd 2: Reserve'],
    resolvedBlockers: 1,
  });
});

it('doesn’t report the rest of a partly resolved issue as a new one', () => {
  // Gives three cabinets a date as their number, such as 02.03.2026 in row 2. The action below
  // corrects only that row, so the finding about the others changes but isn't new.
  const dated = [2, 3, 4].reduce(
    (concept, row) => changeCell(concept, 'KVz', row, 'Number', `0${row}.03.2026`),
    soundConcept,
  );
  const name: EngineeringAction = {
    ...{ kind: 'UPDATE_OBJECT_METADATA', confirmOverwrite },
    ...{ objectKind: 'KVZ', objectId: 'KVz-2', number: '2-3', note: '' },
  };
  const { valid, details } = checkAction(toImport(dated), name, 'de');
  expect(valid).toBe(true);
  expect(details.filter((line) => line.startsWith('Danach'))).toEqual([]);
});
