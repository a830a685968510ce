/*
 * Sends a sample concept through buildModel and compares the result with short lines of text. The
 * first test leaves the concept as it is and follows its tubes through the preview, the plans and
 * the counts. The table of cases changes cells before the concept becomes a workbook and then
 * compares the issues, and the last test checks how a reserve shows in both the POP plan and the
 * cabinet groups. The functions read, change and listIssues carry this path: edit the concept,
 * build the model, shorten its issues.
 */
import { expect, it } from 'vitest';
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import { found } from '../Refusal.ts';
import { type AnyColumn, sheetColumns, sheetNames } from '../records/sheets.ts';
import { buildModel } from './buildModel.ts';
import { countModel } from './countModel.ts';
import { previewOf } from './previewOf.ts';
import { type Concept, changeCell, toWorkbook } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';

/**
 * Passes no review changes, so the model depends on the sheets alone. The language must stay 'de',
 * because listIssues takes the messages apart by their German wording.
 */
const read = (concept: Concept) => buildModel(toWorkbook(concept), [], 'de');

it('follows the splices of a concept from the POP to the houses', () => {
  const model = read(soundConcept);
  const { muffePlans, popPlans, evsUnits, muffes, kvzs, cables } = previewOf(model);
  // Flattens each plan to a list of text: its heading, its cables, its splices and its reserves.
  // The order within each part is compared too, so a plan that sorts its rows differently fails
  // here.
  const closures = muffePlans.map(({ schachtNumber, muffeDesignation, assignments, reserves, ...plan }) => [
    `${schachtNumber} · ${muffeDesignation}, ${plan.schachtAddress}`,
    plan.cables.map(({ role, cableDesignation }) => `${role} ${cableDesignation}`).join(', '),
    ...assignments.map((splice) => {
      // A transit is written with "HK-Bd" and another splice with "Bd", which makes a wrong
      // isTransit visible in the compared text.
      const target = splice.isTransit ? 'HK-Bd' : 'Bd';
      // A house drop has no target cable or tube, so its description stands in their place. Its
      // targetLabel is null as well, hence the "→ null" at the end of the two lines for Ahornweg.
      const end =
        splice.houseDropDescription ?? `${splice.targetCableDesignation} ${target} ${splice.targetTube}`;
      return `${splice.sourceCableDesignation} ${splice.sourceTube} → ${end} → ${splice.targetLabel}`;
    }),
    ...reserves.map(({ cableDesignation, tube }) => `${cableDesignation} ${tube} RESERVE`),
  ]);
  // The last part of a line is the far end of the next cable, not the final destination. Tube 3 of
  // HK 1 therefore shows S-102 · M2 here, while the EVS slots below name the house that it finally
  // reaches.
  expect(closures).toEqual([
    [
      'S-101 · M1, Lindenweg 2, Musterstadt',
      'INCOMING HK 1, OUTGOING HK 2, OUTGOING VK 201',
      'HK 1 1 → VK 201 Bd 1 → KVz 201',
      'HK 1 2 → VK 201 Bd 2 → KVz 201',
      'HK 1 3 → HK 2 HK-Bd 1 → S-102 · M2',
      'HK 1 4 → HK 2 HK-Bd 2 → S-102 · M2',
      'HK 1 5 → HK 2 HK-Bd 3 → S-102 · M2',
      'HK 1 6 → HK 2 HK-Bd 4 → S-102 · M2',
      'HK 1 7 RESERVE',
      'HK 1 8 RESERVE',
    ],
    [
      'S-102 · M2, Lindenweg 20, Musterstadt',
      'INCOMING HK 2, OUTGOING HK 3',
      'HK 2 1 → HK 3 HK-Bd 1 → S-103 · M3',
      'HK 2 2 → HK 3 HK-Bd 2 → S-103 · M3',
      'HK 2 3 → HK 3 HK-Bd 3 → S-103 · M3',
      'HK 2 4 → HK 3 HK-Bd 4 → S-103 · M3',
    ],
    [
      'S-103 · M3, Ahornweg 1, Musterstadt',
      'INCOMING HK 3',
      'HK 3 1 → Ahornweg 3 → null',
      'HK 3 2 → Ahornweg 5 → null',
      'HK 3 3 RESERVE',
      'HK 3 4 RESERVE',
    ],
  ]);

  const slots = evsUnits.flatMap(({ number, slots }) =>
    slots.map((slot) => {
      // The label of a slot is where the whole route ends. Tube 3 of HK 1 continues as tube 1 of
      // HK 2 and tube 1 of HK 3, which goes to Ahornweg 3. Tube 5 arrives as tube 3 of HK 3, a
      // reserve, so the slot is marked as such.
      const end = `${slot.downstreamLabel}${slot.isReserveDownstream ? ' (reserve)' : ''}`;
      const use = slot.occupied ? `${slot.cableDesignation} ${slot.tubeNumber} → ${end}` : 'free';
      return `EVS ${number} ${slot.cassetteNumber}${slot.positionCode}: ${use}`;
    }),
  );
  // Unoccupied positions are part of the preview: EVS 2 uses two of its six, and the other four
  // must still be listed as free.
  expect(slots).toEqual([
    'EVS 1 1A: HK 1 1 → KVz 201',
    'EVS 1 1B: HK 1 2 → KVz 201',
    'EVS 1 2A: HK 1 3 → Ahornweg 3',
    'EVS 1 2B: HK 1 4 → Ahornweg 5',
    'EVS 1 3A: HK 1 5 → S-103 · M3 (reserve)',
    'EVS 1 3B: HK 1 6 → S-103 · M3 (reserve)',
    'EVS 2 1A: VK 202 1 → KVz 202',
    'EVS 2 1B: VK 202 2 → KVz 202',
    ...['2A', '2B', '3A', '3B'].map((position) => `EVS 2 ${position}: free`),
  ]);
  // toMatchObject ignores properties that aren't named, but compares the length of arrays. There
  // must be exactly one POP plan with exactly these two reserves.
  expect(popPlans).toMatchObject([
    {
      popDesignation: 'PoP-01',
      popAddress: 'Bahnhofstraße 1, Musterstadt',
      reserves: [{ tube: 7 }, { tube: 8 }],
    },
  ]);

  expect(muffes[1]).toMatchObject({ role: 'TRANSIT_1_TO_1', cableDesignations: ['HK 2', 'HK 3'] });
  // KVz 203 isn't direct, because its cable starts at KVz 201. Only the cable of KVz 202 starts at
  // the POP.
  expect(kvzs.map((kvz) => [kvz.number, kvz.incomingCableDesignation, kvz.isDirectFromPop])).toEqual([
    ['KVz 201', 'VK 201', false],
    ['KVz 202', 'VK 202', true],
    ['KVz 203', 'VK 203', false],
  ]);
  expect(cables.map(({ endALabel, endBLabel }) => `${endALabel} → ${endBLabel}`)).toEqual([
    'PoP-01 → S-101 · M1',
    'S-101 · M1 → S-102 · M2',
    'S-102 · M2 → S-103 · M3',
    'S-101 · M1 → KVz 201',
    'PoP-01 → KVz 202',
    'KVz 201 → KVz 203',
  ]);
  // The counts agree with the lists above: 8 transits are four at S-101 and four at S-102, and 8
  // assignments at the POP are six slots of EVS 1 and two of EVS 2.
  expect(countModel(model)).toMatchObject({
    ...{ errorCount: 0, cableTubes: 21, muffeSpliceAssignments: 2, muffeTransitAssignments: 8 },
    ...{ muffeHouseDropAssignments: 0, popConfirmedAssignments: 8, muffeReserves: 6, popReserves: 2 },
  });
});

/** Changes one cell of the concept: "SpliceMap 2 MuffeId: M-9". */
function change(concept: Concept, cell: string): Concept {
  // The text after the colon may be missing, as in "SpliceMap 14 HouseDrop:", which empties the
  // cell. If the pattern doesn't match at all, the sheet name stays undefined and no known sheet
  // is found for it.
  const [, name, row, heading, value = ''] = /^(\w+) (\d+) (\w+): ?(.*)$/.exec(cell) ?? [];
  const sheet = found(sheetNames.find((known) => known === name));
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  const column = found(columns.find((known) => known === heading));
  return changeCell(concept, sheet, Number(row), column, value);
}

/** Lists the issues, each as the place in its message and its code. */
function listIssues({ issues }: ImportModel): string[] {
  // Turns a message that starts with "Blatt SpliceMap, Zeilen 6–9, IncomingHkBd:" into "SpliceMap
  // 6–9 IncomingHkBd: " and the code. A message that fits neither pattern stays whole, so a change
  // of the wording makes the comparisons fail.
  return issues.map(({ code, message }) =>
    message
      .replace(/^Blatt (\w+), Zeilen? ([\d–, ]+), (\w+): .*/, `$1 $2 $3: ${code}`)
      // An issue about missing rows names only their sheet.
      .replace(/^Für .* fehlt, .* im Blatt (\w+), .*/, `$1: ${code}`),
  );
}

/**
 * The unchanged concept already causes these issues. They are filtered out by their exact text, so
 * a change that altered the rows of one of them would make it appear among the others.
 */
const soundIssues = [
  'Muffe 3 MuffeType: TRANSIT_MUFFE_DETECTED',
  'Cables 6 MicroductColor: CONDUIT_NO_MICRODUCT_COLOR',
  'SpliceMap 14–15 OutgoingCableId: HOUSE_DROP_NO_OUTGOING_CABLE',
];

// Each case holds the change and then the further issues it must cause; with none listed, the
// value must be accepted. With a RezizCount of 48, tubes 5 to 8 of K-1 no longer exist, so rows
// 6–9 fail in both splice sheets. With K-2 as incoming cable in row 2, both cables of the row lead
// away from the closure, and row 4 finds tube 1 of K-2 already taken.
it.each([
  ['SpliceMap 2 SpliceType: splice'],
  ['SpliceMap 2 MuffeId: M-9', 'SpliceMap 2 MuffeId: REFERENCE_NOT_FOUND'],
  ['SpliceMap 2 MuffeId: M-2', 'SpliceMap 2 IncomingCableId: CABLE_NOT_AT_PLACE'],
  ['SpliceMap 2 IncomingCableId: K-9', 'SpliceMap 2 IncomingCableId: REFERENCE_NOT_FOUND'],
  ['SpliceMap 2 IncomingCableId: K-5', 'SpliceMap 2 IncomingCableId: CABLE_NOT_AT_PLACE'],
  [
    'SpliceMap 2 IncomingCableId: K-2',
    'SpliceMap 2 IncomingCableId: SPLICE_LEADS_NOWHERE',
    'SpliceMap 4 OutgoingBd: TUBE_USED_TWICE',
  ],
  ['SpliceMap 9 OutgoingBd: 9', 'SpliceMap 9 OutgoingBd: EVS_HK_BD_OUT_OF_RANGE'],
  ['SpliceMap 9 OutgoingBd: acht', 'SpliceMap 9 OutgoingBd: NUMBER_UNREADABLE'],
  ['SpliceMap 9 OutgoingBd: 7', 'SpliceMap 9 OutgoingBd: TUBE_USED_TWICE'],
  ['SpliceMap 2 SpliceType: Spleiß', 'SpliceMap 2 SpliceType: UNKNOWN_SPLICE_STATUS'],
  ['SpliceMap 2 TargetKvzId: KVz-2', 'SpliceMap 2 TargetKvzId: SPLICE_KVZ_MISMATCH'],
  ['SpliceMap 2 TargetKvzId: KVz-3'],
  ['SpliceMap 2 ReviewStatus: REVIEW_REQUIRED', 'SpliceMap 2 ReviewStatus: SOURCE_SPLICE_REVIEW_REQUIRED'],
  ['SpliceMap 14 HouseDrop:', 'SpliceMap 14 HouseDrop: VALUE_MISSING'],
  ['SpliceMap 9 ReferenceEvs: 15'],
  [
    'Cables 2 RezizCount: 48',
    'SpliceMap 6–9 IncomingHkBd: EVS_HK_BD_OUT_OF_RANGE',
    'EVSSpliceMap 6–9 HkBd: EVS_HK_BD_OUT_OF_RANGE',
  ],
  ['Cables 2 RezizCount: 120', 'SpliceMap: UNALLOCATED_TUBE', 'EVSSpliceMap: UNALLOCATED_TUBE'],
  ['Cables 2 RezizCount: ?', 'Cables 2 RezizCount: REZIZ_COUNT_UNREADABLE'],
  [
    'Cables 2 CableId: K-7',
    'Connections 2 CableId: REFERENCE_NOT_FOUND',
    'SpliceMap 2–9 IncomingCableId: REFERENCE_NOT_FOUND',
    'EVSSpliceMap 2–9 CableId: REFERENCE_NOT_FOUND',
  ],
  [
    'Muffe 2 MuffeId: M-7',
    'Connections 2–3, 5 ToId: REFERENCE_NOT_FOUND',
    'SpliceMap 2–9 MuffeId: REFERENCE_NOT_FOUND',
  ],
  ['Connections 2 ToId: M-9', 'Connections 2 ToId: REFERENCE_NOT_FOUND'],
  ['EVSSpliceMap 3 PositionCode: A', 'EVSSpliceMap 3 PositionCode: DUPLICATE_EVS_POSITION'],
  ['EVSSpliceMap 3 PositionCode:', 'EVSSpliceMap 3 PositionCode: ACTIVE_SPLICE_MISSING_POP_EVS'],
  ['EVSSpliceMap 3 CassetteNumber: 4', 'EVSSpliceMap 3 CassetteNumber: VALUE_UNKNOWN'],
  ['EVSSpliceMap 3 EvsId: E-9', 'EVSSpliceMap 3 EvsId: REFERENCE_NOT_FOUND'],
  ['EVSSpliceMap 3 EvsNumber: 2', 'EVSSpliceMap 3 EvsNumber: AMBIGUOUS_EVS_VALUE'],
  ['EVS 2 EvsNumber:', 'EVS 2 EvsNumber: VALUE_MISSING'],
  ['EVSSpliceMap 4 FiberRange: 1-12', 'EVSSpliceMap 4 FiberRange: EVS_LOCAL_CASSETTE_FIBERS'],
  ['EVSSpliceMap 4 FiberRange: 25 - 36'],
  ['EVSSpliceMap 4 FiberRange: 37–48', 'EVSSpliceMap 4 FiberRange: AMBIGUOUS_EVS_VALUE'],
  ['EVSSpliceMap 4 CableId: K-4', 'EVSSpliceMap 4 CableId: CABLE_NOT_AT_PLACE'],
  ['EVSSpliceMap 4 ReserveStatus: frei', 'EVSSpliceMap 4 ReserveStatus: UNKNOWN_SPLICE_STATUS'],
  ['EVSSpliceMap 8 ReserveStatus: ACTIVE', 'EVSSpliceMap 8 EvsNumber: ACTIVE_SPLICE_MISSING_POP_EVS'],
  ['EVSSpliceMap 8 ReserveStatus: UNASSIGNED'],
  [
    'EVSSpliceMap 8 ReserveStatus: UNASSIGNED | EVSSpliceMap 8 ReviewStatus: REVIEW_REQUIRED',
    'EVSSpliceMap 8 ReviewStatus: SOURCE_UNASSIGNED_TUBE',
  ],
  ['EVSSpliceMap 4 ReviewStatus: REVIEW_REQUIRED', 'EVSSpliceMap 4 ReviewStatus: SOURCE_EVS_REVIEW_REQUIRED'],
  ['PoP 2 PopId: P-7', 'Connections 2, 6 FromId: POP_REFERENCE_NOT_FOUND'],
])('reports the right issues after the change "%s"', (cells, ...issues) => {
  // Several changes in one case are separated by " | " and applied from left to right, each to the
  // result of the one before.
  const concept = cells.split(' | ').reduce(change, soundConcept);
  const others = listIssues(read(concept)).filter((issue) => !soundIssues.includes(issue));
  // toEqual also fixes the order of the issues and fails on an unexpected one.
  expect(others).toEqual(issues);
});

it('keeps a tube in reserve, at the POP and for the cabinet, if its row names an EVS without a position', () => {
  const cells = ['CassetteNumber:', 'PositionCode:', 'ReserveStatus: RESERVE'];
  // The first two entries empty their cells, while the EVS named in the row stays. That leaves a
  // reference without a position.
  const { cables, popPlans, issues } = read(
    cells.map((cell) => `EVSSpliceMap 2 ${cell}`).reduce(change, soundConcept),
  );
  expect(issues.filter(({ severity }) => severity === 'ERROR')).toEqual([]);
  // Row 2 describes tube 1 and comes before the rows of tubes 7 and 8, so the new reserve is the
  // first. Its reference to EVS 1 makes it confirmed by the owner.
  expect(popPlans[0]?.reserves[0]).toMatchObject({
    ...{ cableKey: 'cable:K-1', tube: 1, referenceEvsNumber: 1 },
    reserveStatus: 'OWNER_CONFIRMED_RESERVE',
  });
  // K-4 is fed at S-101 by tubes 1 and 2 of HK 1. Tube 1 has lost its position at the POP, so
  // group 1 becomes an unwired reserve while group 2 stays active.
  expect(cables.find(({ key }) => key === 'cable:K-4')).toMatchObject({
    kvzActiveGroups: [2],
    kvzReserveUnwiredGroups: [1],
  });
});
