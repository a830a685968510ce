import { expect, it } from 'vitest';
import type { z } from 'zod';
import { EvsOccupancy, ListedProposal, ProposalContext } from './documentPlanning.ts';
import { ProjectDocument } from './documents.ts';
import { EngineeringAnswer, EngineeringGroup } from './engineeringReview.ts';
import { ApplicationPreview } from './importApplication.ts';
import { EntryComparison, ImportEntry } from './importEntries.ts';
import { ConflictSet } from './importWorkbook.ts';
import { AuditBatch, AuditFinding } from './projectAudit.ts';
import { ImportAnswer, isFullSession, ProjectImportDraft } from './projectImports.ts';
import { AnalysisJob, FieldEvidence, ProposedEdge } from './recognition.ts';
import { ReferenceRecord } from './referenceData.ts';
import { SourceRegion } from './sourceRegions.ts';
import { SpliceTaskPage } from './spliceTasks.ts';

// The service sends no more than it has to tell.

const tube = (number: number) => ({ number, rezizCount: 12, connection: { lineIdentifier: 'L-1' } });
const progress = { completed: false, version: 1 };
const session = { sessionId: 's', version: 3, normalizedModelHash: 'h', sourceType: 'EXCEL', diff: {} };

it.each<[string, z.ZodType, unknown, unknown]>([
  [
    'splices of both kinds',
    SpliceTaskPage,
    {
      items: [
        { id: 'a', plan: { muffeId: 'm' }, sourceTube: tube(1), targetTube: tube(2), progress },
        {
          ...{ id: 'b', plan: {}, popId: 'p', sourceTube: tube(3), progress },
          ...{ evs: { number: 2 }, cassette: { number: 1 }, position: { code: 'B' } },
        },
      ],
      total: 2,
    },
    {
      items: [
        {
          targetTube: { number: 2 },
          evs: null,
          cassette: null,
          position: null,
          progress: { startedAt: null },
        },
        { targetTube: null, evs: { number: 2 }, position: { code: 'B' } },
      ],
      completed: 0,
    },
  ],
  [
    'a proposal whose closure is only an id',
    ListedProposal,
    { id: 'a', proposalKind: 'EVS', plan: { status: 'DRAFT', muffeId: 'm' }, sourceTube: tube(1) },
    { plan: { pop: null, muffe: { id: 'm' } } },
  ],
  [
    'an EVS that nobody has looked at',
    EvsOccupancy,
    { id: 'e', number: 4, positions: [{ id: 'p', code: 'A', state: 'BEING_BUILT' }] },
    { occupancyConfirmedAt: null, positions: [{ state: 'UNKNOWN', proposalIds: [], assignments: [] }] },
  ],
  [
    'a sound import',
    ImportAnswer,
    { ...session, status: 'CHECKED_TWICE' },
    { errors: [], warnings: [], infos: [], status: 'CHECKED_TWICE', diff: { matchedProjects: [] } },
  ],
  [
    'an issue without a place',
    ImportAnswer,
    { ...session, errors: [{ code: 'X', message: 'Y', objectKey: null, lineage: null }] },
    { errors: [{ code: 'X', objectKey: undefined, lineage: undefined }] },
  ],
  [
    'a draft in a stage that is new',
    ProjectImportDraft,
    { sessionId: 's', displayStage: 'ON_HOLD' },
    { displayStage: 'ON_HOLD', counts: { kvzs: 0 }, canResume: false },
  ],
  [
    'a task of a kind that is new',
    EngineeringGroup,
    {
      id: 'g',
      severity: 'URGENT',
      resolutionState: 'ASKED',
      allowedEditor: 'MAP_EDITOR',
      titleParams: { cable: null },
    },
    {
      ...{ severity: 'REVIEW_REQUIRED', resolutionState: 'OPEN', allowedEditor: 'INFO_ONLY' },
      ...{ titleParams: {}, relatedObjects: [], childIssues: [], sourceTrace: [], objectRef: { label: '' } },
    },
  ],
  [
    'a saved action that leaves out that it was no dry run',
    EngineeringAnswer,
    { impact: { summary: 'Done' }, session, review: { modelHash: 'h' } },
    { dryRun: false, review: { groups: [], workspace: { cables: [], reserves: { unassigned: [] } } } },
  ],
  [
    'a workbook without conflicts',
    ConflictSet,
    {},
    { conflicts: [], freeEvsSlots: [], summary: { totalConflicts: 0 } },
  ],
  [
    'a document in a state that is new',
    ProjectDocument,
    { id: 'd', title: 'Plan', status: 'ARCHIVED' },
    { status: 'ARCHIVED', description: null, uploadedBy: { name: '' } },
  ],
  [
    'a bare region',
    SourceRegion,
    { id: 'r', x: 0.1, y: 0.1 },
    { note: null, pageNumber: 1, selectionType: 'OBJECT' },
  ],
  [
    'an entry that was typed by hand',
    ImportEntry,
    { id: 'e', objectType: 'Kvz', fields: { number: 'K1' } },
    { regions: [], status: 'NEW', fields: { number: 'K1' } },
  ],
  [
    'a connection with an open end',
    ProposedEdge,
    { id: 'e', sourceEntryId: '', targetEntryId: 't' },
    { sourceEntryId: null, targetEntryId: 't' },
  ],
  [
    'a run that has just begun',
    AnalysisJob,
    { id: 'j', state: 'QUEUED' },
    { progress: 0, cancelRequested: false },
  ],
  [
    'a comparison with an object that lacks a field',
    EntryComparison,
    {
      entry: { id: 'e' },
      comparison: {
        token: 't',
        candidates: [
          { id: 'c', differences: [{ field: 'address', proposed: 'Ring 1' }, { field: 'number' }] },
        ],
      },
    },
    { comparison: { candidates: [{ differences: [{ proposed: 'Ring 1' }, { field: 'number' }] }] } },
  ],
  [
    'every difference that an import would make',
    ApplicationPreview,
    {
      token: 't',
      items: [{ id: 'i', objectType: 'Kvz', differences: { address: { proposed: 'Ring 1' }, number: null } }],
    },
    { items: [{ differences: { address: { proposed: 'Ring 1' }, number: {} } }] },
  ],
  [
    'a batch without a next step',
    AuditBatch,
    { batchId: 'b', status: 'CANCELLED' },
    { batchId: 'b', status: 'CANCELLED' },
  ],
  [
    'a contradiction of which one side is empty',
    AuditFinding,
    { id: 'f', conflictEvidence: { valueA: { value: 4 }, valueB: {} } },
    { conflictEvidence: { valueA: { value: 4 }, valueB: {} } },
  ],
  [
    'what was observed in words of its own',
    ReferenceRecord,
    { id: 'r', observed: { text: 'M1' }, related: ['K1', 2] },
    { observed: { text: 'M1' }, related: ['K1', '2'] },
  ],
  ['evidence of an empty field', FieldEvidence, { id: 'e', fieldCode: 'note' }, { fieldCode: 'note' }],
  [
    'the tubes that a proposal can join',
    ProposalContext,
    { plan: { version: 3 }, cables: [{ cableDesignation: 'C1', tubes: [{ id: 't', number: 1 }] }] },
    { plan: { version: 3 }, cables: [{ lineIdentifier: '', tubes: [{ id: 't', number: 1 }] }] },
  ],
  [
    'an import with an EVS position that nobody has named',
    ImportAnswer,
    { ...session, previewModel: { evsUnits: [{ number: 1, slots: [{ cassetteNumber: 1 }] }] } },
    { previewModel: { evsUnits: [{ number: 1, slots: [{ cassetteNumber: 1, positionCode: '' }] }] } },
  ],
])('reads %s', (_, contract, answer, expected) => {
  expect(contract.parse(answer)).toMatchObject(expected as object);
});

it('tells an import that was read in part by the comparison that it lacks', () => {
  const partly = ImportAnswer.parse({ sessionId: 's', modelHash: 'h', pageCount: 2 });
  expect(isFullSession(partly)).toBe(false);
  expect(partly).toMatchObject({ popNodes: [], connections: [] });
  expect(isFullSession(ImportAnswer.parse(session))).toBe(true);
  expect(ImportAnswer.safeParse({ ...session, errors: 'unreadable' }).success).toBe(false);
});
