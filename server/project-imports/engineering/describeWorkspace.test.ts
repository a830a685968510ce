/*
 * Runs describeWorkspace on sample concepts, often the sound one with a single cell or row
 * altered, and checks the properties that the alteration should affect. The concepts pass through
 * toImport first, so the tests cover the path from sheet rows to the editors' records. With
 * toMatchObject, unlisted properties go unchecked, but an array must have exactly the listed
 * number of elements.
 */
import { describe, expect, it } from 'vitest';
import { type Concept, changeCell } from '../samples/Concept.ts';
import { faultyConcept } from '../samples/faultyConcept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { twoPopsConcept } from '../samples/twoPopsConcept.ts';
import { correctImport } from '../workbook/correctImport.ts';
import { describeWorkspace } from './describeWorkspace.ts';

const read = (concept: Concept) => describeWorkspace(toImport(concept), 'de');
/**
 * Undefined if no cable has the designation, which makes the toMatchObject checks below fail.
 */
const cableOf = (concept: Concept, designation: string) =>
  read(concept).cables.find((cable) => cable.designation === designation);

describe('the records of the engineering editors', () => {
  it('include rows that can’t become part of the model', () => {
    const { pops, muffes, evsByCable, reserves } = read(faultyConcept);
    expect(pops).toMatchObject([{ number: 'PoP-04', address: '', isProvisional: false }]);
    expect(muffes[0]).toMatchObject({
      label: 'S-401 · M1',
      unallocatedTubes: [{ cableLabel: 'HK 1', tubePrefix: 'HK-Bd', tubes: [11, 12] }],
    });
    expect(muffes[3]?.spliceRows[1]).toMatchObject({
      spliceType: 'SPLEISS',
      reviewStatus: 'REVIEW_REQUIRED',
    });
    // The expected array has one element, so a conflict in another row of this cable would fail
    // the test too.
    expect(evsByCable[0]?.rows.filter(({ conflictReason }) => conflictReason !== '')).toMatchObject([
      { hkBd: 6 },
    ]);
    expect(reserves.unassigned.map(({ sheet, tubeNumber }) => `${sheet} ${tubeNumber}`)).toEqual([
      'SpliceMap 9',
      'SpliceMap 10',
      'EVSSpliceMap 11',
      'EVSSpliceMap 12',
    ]);
  });

  it('keep the type that a missing end should have', () => {
    const missing = { hasMissingFrom: false, hasMissingTo: true, toId: '', toLabel: '' };
    expect(cableOf(changeCell(soundConcept, 'Connections', 5, 'ToId', ''), 'VK 201')).toMatchObject({
      ...{ fromType: 'MUFFE', fromId: 'Muffe-2', toType: 'KVZ' },
      ...missing,
    });
    // Without its connection, VK 203 has nothing to tell the type of its ends from, unlike the
    // cable above, whose row still states it.
    const unconnected = { ...soundConcept, Connections: soundConcept.Connections.slice(0, -1) };
    expect(cableOf(unconnected, 'VK 203')).toMatchObject({ fromType: '', hasMissingFrom: true, toType: '' });
    // Either change deprives VK 201 of its stated start, yet the record should still say that a
    // closure is missing there.
    for (const [column, value] of [
      ['CableId', 'K4'],
      ['FromType', 'PoP'],
    ] as const) {
      const spliced = changeCell(soundConcept, 'Connections', 5, column, value);
      expect(cableOf(spliced, 'VK 201')).toMatchObject({ fromType: 'MUFFE', hasMissingFrom: true });
    }
  });

  it('allow splices of a cable at the POP only if the POP and the start of the cable are known', () => {
    const distributionOf = (concept: Concept) => read(concept).evsByCable[0];
    expect(distributionOf(soundConcept)).toMatchObject({ cableDesignation: 'HK 1', isPopDefined: true });
    // Undefined isn't false, so this also checks that the distribution stays listed without a POP.
    expect(distributionOf({ ...soundConcept, PoP: [] })?.isPopDefined).toBe(false);
    const withoutStart = changeCell(soundConcept, 'Connections', 2, 'FromId', '');
    expect(distributionOf(withoutStart)).toMatchObject({ cableDesignation: 'HK 1', isPopDefined: false });
    // An empty object matches any object, so this checks just the number of POPs.
    expect(read(twoPopsConcept)).toMatchObject({ multiPopBlocked: true, pops: [{}, {}] });
  });

  it('don’t treat the EVS number of a reserve as a position', () => {
    const concept = changeCell(soundConcept, 'EVSSpliceMap', 8, 'EvsNumber', 2);
    expect(read(concept).evsByCable[0]?.rows[6]).toMatchObject({ evsNumber: null, reserveStatus: 'RESERVE' });
  });

  it('name all tubes that claim the same position', () => {
    // Row 3 now claims position A as well, so the first slot names both tubes, while the second
    // one is free and keeps its range from 13 to 24.
    const { evsUnits } = read(changeCell(soundConcept, 'EVSSpliceMap', 3, 'PositionCode', 'A'));
    expect(evsUnits[0]?.slots.slice(0, 2)).toMatchObject([
      { conflictCount: 2, unavailableReason: 'HK 1 #1, HK 1 #2' },
      { occupied: false, rezizStart: 13, rezizEnd: 24 },
    ]);
  });

  it('contain the previous route of a cable', () => {
    const draft = toImport(soundConcept);
    const cells = [{ sheet: 'Connections', row: 5, column: 'E', value: 'KVz-3' }] as const;
    // Changes the draft in place, so the same draft has to be described afterwards.
    correctImport(draft, { userId: '', at: '', newId: () => '' }, 'de', {
      ...{ panel: 'ENGINEERING', action: '', objectLabel: null, reason: null, deferred: [] },
      summary: { code: 'CELL_CORRECTED' },
      edits: { cells, addedRows: [], removedRows: [] },
    });
    const routes = describeWorkspace(draft, 'de').cables.map(({ previousRouteLabel }) => previousRouteLabel);
    // Cables that weren't rerouted have an empty label. A single remaining route, with the old end
    // KVz 201, shows that no other cable gained one.
    expect(routes.filter(Boolean)).toEqual(['S-101 · M1 → KVz 201']);
  });
});
