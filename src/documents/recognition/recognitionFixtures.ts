import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import type { AnalysisJob, FieldEvidence, ProposedEdge } from '../../core/contracts/recognition.ts';

export const rectangle = { x: 0.1, y: 0.1, width: 0.2, height: 0.1 };

export function makeId(number: number): string {
  return `de000000-0000-4000-8000-${String(number).padStart(12, '0')}`;
}

export const plan = { id: makeId(2), version: 7, pageCount: 3 } as ProjectDocument;

export function makeRun(number: number, fields: Partial<AnalysisJob> = {}): AnalysisJob {
  return {
    id: makeId(100 + number),
    version: 4,
    createdAt: '2026-03-02T08:00:00Z',
    algorithmVersion: `v${number}`,
    state: 'REVIEW_REQUIRED',
    stage: 'DONE',
    progress: 100,
    processedPages: 3,
    objectCount: 2,
    conflictCount: 0,
    reviewCount: 1,
    cancelRequested: false,
    ...fields,
  };
}

export function makeEntry(number: number, fields: Partial<ImportEntry> = {}): ImportEntry {
  return {
    id: makeId(200 + number),
    revisionId: makeId(3),
    objectType: 'Kvz',
    fields: { number: String(300 + number) },
    status: 'NEW',
    proposedAction: 'CREATE',
    regions: [],
    version: 1,
    recognitionMeta: { category: 'EXACT', reasons: ['EXPLICIT_TEXT'], duplicateKeys: [] },
    ...fields,
  };
}

export function makeEvidence(entryId: string): FieldEvidence {
  return {
    id: makeId(400),
    entryId,
    regionId: makeId(401),
    fieldCode: 'number',
    normalized: '301',
    rawText: 'KVz 301, Lindenweg 4',
    method: 'EMBEDDED',
    source: { pageNumber: 2, rectangle },
  };
}

export function makeEdge(number: number, fields: Partial<ProposedEdge> = {}): ProposedEdge {
  return {
    id: makeId(500 + number),
    version: 2,
    relationType: 'SPLICE',
    sourceEntryId: makeId(201),
    targetEntryId: null,
    sourceEntry: makeEntry(1),
    targetEntry: null,
    status: 'NEW',
    reason: 'EXPLICIT_TEXT',
    data: { regionId: makeId(600), pageNumber: 1, rectangle },
    ...fields,
  };
}
