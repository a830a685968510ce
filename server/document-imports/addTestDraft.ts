/*
 * Builds the starting point for import tests, with data that reads like the content of a small
 * plan. The typed entries refer to one another by name: the splices name closure M9, which in turn
 * names S40. For each of them a region is made first, because the entry needs its id, and the
 * region is then pointed back at the entry.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import type { Change } from '../Change.ts';
import { addDocument } from '../changes/changeDocument.ts';
import { addRegion } from '../changes/changeRegion.ts';
import { createEntry } from '../changes/createEntry.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, DocumentRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';

export type TypedEntry = readonly [kind: ImportEntryKind, fields: FieldValues];

/**
 * The entries keep the order of the input, so a test can pick one by its position.
 */
export interface TestDraft {
  readonly document: DocumentRecord;
  readonly analysis: AnalysisRecord;
  readonly entries: readonly EntryRecord[];
}

/** A POP, a closure and a cabinet with the cables between them, and the splices at the closure and the POP. */
export const smallNetwork: readonly TypedEntry[] = [
  ['Pop', { designation: 'PoP Nord', address: 'Nordring 1' }],
  ['Evs', { number: 70, popDesignation: 'PoP Nord' }],
  ['Schacht', { number: 'S40', address: 'Uferweg 40' }],
  ['Muffe', { designation: 'M9', schachtNumber: 'S40' }],
  ['Kvz', { number: 'KVz 301', address: 'Lindenweg 4' }],
  ['CableConnection', cable('HK 9', 'PoP Nord – M9')],
  ['CableConnection', cable('VK 9', 'M9 – KVz 301')],
  [
    'SpliceAssignment',
    {
      ...{ ownerType: 'MUFFE', ownerDesignation: 'M9', schachtNumber: 'S40' },
      ...{ cableDesignation: 'HK 9', sourceTubeRange: '1–2' },
      ...{ targetCableDesignation: 'VK 9', targetTubeRange: '3–4' },
    },
  ],
  [
    'SpliceAssignment',
    { ownerDesignation: 'M9', cableDesignation: 'HK 9', tubeNumber: 8, allocationKind: 'RESERVE' },
  ],
  [
    'SpliceAssignment',
    {
      ownerType: 'POP',
      ownerDesignation: 'PoP Nord',
      cableDesignation: 'HK 9',
      tubeNumber: 1,
      evsNumber: 70,
    },
  ],
];

/**
 * 96 divided by 12 is 8, the highest tube number that smallNetwork uses.
 */
function cable(cableDesignation: string, lineIdentifier: string): FieldValues {
  return { cableDesignation, lineIdentifier, rezizCount: 96, fibersPerTube: 12 };
}

/** For tests: adds a document with these import entries, a region for each, and an empty recognition run. */
export function addTestDraft(
  project: ProjectRecord,
  change: Change,
  entries: readonly TypedEntry[] = smallNetwork,
): TestDraft {
  const input = { title: 'Plan', documentVersion: '1', originalName: 'plan.pdf' };
  // The document has one page without any lines, which is the page that the regions below refer
  // to.
  const document = addDocument(project, change, input, { bytes: Buffer.from(''), pages: [[]] });
  // The run is created at the epoch but published at the time of the change. Its entryIds stay
  // empty here, since createEntry isn't handed the run.
  const analysis: AnalysisRecord = {
    ...{ id: change.newId(), documentId: document.id, createdAt: new Date(0).toISOString() },
    ...{ startedById: change.userId, duration: 0, publishedAt: change.at },
    ...{ ocr: false, version: 0, cancelRequestedAt: null, isReviewed: false, errorCode: null },
    ...{ entryIds: [], evidence: [], edges: [], topology: [], warnings: [] },
  };
  project.analyses.set(analysis.id, analysis);
  return {
    document,
    analysis,
    entries: entries.map(([objectType, fields], row) => {
      // Spreads the regions down the page. With the ten entries of smallNetwork they are 0.09
      // apart, from 0 to 0.81, so regions of height 0.01 don't overlap.
      const place = { x: 0.1, y: (0.9 * row) / entries.length, width: 0.2, height: 0.01, pageNumber: 1 };
      const described = { ...place, note: '', selectionType: 'OBJECT' } as const;
      const { id } = addRegion(project, document, change, described);
      const region = found(project.regions.get(id));
      // The parse puts the typed fields through the contract for entries, so malformed test data
      // fails here.
      const entry = createEntry(
        project,
        document,
        change,
        ImportEntryInput.parse({ objectType, fields, regionIds: [id] }),
      );
      // The entry already lists the region's id. This sets the other direction of the link.
      region.entryId = entry.id;
      return entry;
    }),
  };
}
