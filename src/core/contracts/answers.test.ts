import { expect, it } from 'vitest';
import type { z } from 'zod';
import { AuthSession } from './accounts.ts';
import { Microduct } from './bundles.ts';
import { CableAllocations, ListedCable } from './cables.ts';
import { CloudJobAnswer, hasSucceeded } from './cloudStorage.ts';
import { EvsOccupancy, ListedProposal, ProposalContext } from './documentPlanning.ts';
import { ProjectDocument } from './documents.ts';
import { EngineeringAnswer, EngineeringGroup } from './engineeringReview.ts';
import { ActivityEntry } from './history.ts';
import { ApplicationPreview } from './importApplication.ts';
import { EntryComparison, ImportEntry } from './importEntries.ts';
import { ConflictSet } from './importWorkbook.ts';
import { MapObject } from './mapModel.ts';
import { MaterialsSummary } from './materials.ts';
import { MuffeCableWork } from './muffe.ts';
import { AutoAssignPreview, ListedPop, MuffeWorkspace, PlacementPreview } from './networkPlanning.ts';
import { PeriodReport } from './periodReport.ts';
import { AllocationPreview } from './planning.ts';
import { AuditBatch, AuditFinding } from './projectAudit.ts';
import { ImportAnswer, isFullSession, ProjectImportDraft } from './projectImports.ts';
import { AnalysisJob, FieldEvidence, ProposedEdge } from './recognition.ts';
import { ReferenceRecord } from './referenceData.ts';
import { SourceRegion } from './sourceRegions.ts';
import { SpliceTaskPage } from './spliceTasks.ts';
import { crewUser } from './userFixtures.ts';
import { WorkFigures, WorkObject } from './work.ts';
import { ServerPhotoPage } from './workPhotos.ts';

// The shortest answers that the server may send: empty values are omitted.
const tube = (number: number) => ({ number, rezizCount: 12, connection: { lineIdentifier: 'L-1' } });
const progress = { completed: false, version: 1 };
const id = '3f1c9a52-0000-4000-8000-1234567890ab';
const cabinet = { id, kind: 'Kvz', label: 'KVz 7', status: 'ACTIVE' };
const splice = { id, progress };
const plan = { id, version: 1, signature: 's'.repeat(64), approvedAt: 'today' };
const failedUpload = { job: { status: 'FAILED', remotePath: '', lastError: '' } };
const session = { sessionId: 's', version: 3, normalizedModelHash: 'h', sourceType: 'EXCEL', diff: {} };
const anId = 'a0000000-0000-4000-8000-000000000000';
const ids = {
  cable: 'cccccccc-0000-4000-8000-000000000001',
  plan: 'cccccccc-0000-4000-8000-000000000002',
  pop: 'cccccccc-0000-4000-8000-000000000003',
  tube: 'cccccccc-0000-4000-8000-000000000004',
};
const drum = {
  ...{ id, drumNumber: 'DR-1', rezizCount: 288, status: 'ACTIVE', version: 0, supplier: null, note: null },
  ...{ initialMeters: 9, usedMeters: 0, remainingMeters: 9, isLowStock: false, isOverdrawn: false },
};
const counts = { totalReceived: 0, usedInKvz: 0, usedInMuffen: 0, remainingCassettes: 0 };
const cassettes = { ...counts, isOverdrawn: false };
const end = (type: string) => ({ endpoint: { id: ids.pop, type } });

it.each<[string, z.ZodType, unknown, unknown]>([
  [
    'splice tasks onto tubes and onto EVS positions',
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
    'a proposal with only the id of its closure',
    ListedProposal,
    { id: 'a', proposalKind: 'EVS', plan: { status: 'DRAFT', muffeId: 'm' }, sourceTube: tube(1) },
    { plan: { pop: null, muffe: { id: 'm' } } },
  ],
  [
    'an EVS with an unconfirmed occupancy and an unknown state of a position',
    EvsOccupancy,
    { id: 'e', number: 4, positions: [{ id: 'p', code: 'A', state: 'BEING_BUILT' }] },
    { occupancyConfirmedAt: null, positions: [{ state: 'UNKNOWN', proposalIds: [], assignments: [] }] },
  ],
  [
    'an import without issues, in an unknown status',
    ImportAnswer,
    { ...session, status: 'CHECKED_TWICE' },
    { errors: [], warnings: [], infos: [], status: 'CHECKED_TWICE', diff: { matchedProjects: [] } },
  ],
  [
    'an import issue without object and lineage',
    ImportAnswer,
    { ...session, errors: [{ code: 'X', message: 'Y', objectKey: null, lineage: null }] },
    { errors: [{ code: 'X', objectKey: undefined, lineage: undefined }] },
  ],
  [
    'an import draft in an unknown stage',
    ProjectImportDraft,
    { sessionId: 's', displayStage: 'ON_HOLD' },
    { displayStage: 'ON_HOLD', counts: { kvzs: 0 }, canResume: false },
  ],
  [
    'a review task with unknown codes',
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
    'the answer to a saved action without `dryRun`',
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
    'a conflict without a suggested reserve status',
    ConflictSet,
    { conflicts: [{ conflictId: 'c' }] },
    { conflicts: [{ suggestedReserveStatus: null }] },
  ],
  [
    'a duct in an unknown colour',
    Microduct,
    {
      ...{ id, bundleId: id, projectId: id, number: 3, color: 'GOLD' },
      ...{ identifier: null, diameter: 7, note: null, version: 0 },
    },
    { color: 'GOLD' },
  ],
  [
    'a document in an unknown state',
    ProjectDocument,
    { id: 'd', title: 'Plan', status: 'ARCHIVED' },
    { status: 'ARCHIVED', description: null, uploadedBy: { name: '' } },
  ],
  [
    'a region with only its id and position',
    SourceRegion,
    { id: 'r', x: 0.1, y: 0.1 },
    { note: null, pageNumber: 1, selectionType: 'OBJECT' },
  ],
  ['a region with its page number as text', SourceRegion, { id: 'r', pageNumber: '3' }, { pageNumber: 3 }],
  [
    'an import entry that a user has typed',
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
    'an analysis that has just been queued',
    AnalysisJob,
    { id: 'j', state: 'QUEUED' },
    { progress: 0, cancelRequested: false },
  ],
  [
    'a project without cabinets and with unknown progress',
    WorkFigures,
    { overall: null, counts: { ON_HOLD: 1 }, objectCounts: { Muffe: { total: 1 } } },
    { overall: { percent: null }, counts: { ON_HOLD: 1 }, objectCounts: { Muffe: { total: 1 } } },
  ],
  [
    'a work object in an unknown status, with a splice plan that has additional fields',
    WorkObject,
    { ...cabinet, status: 'ON_HOLD', assignments: [{ ...splice, offline: { objectId: id, plan } }] },
    { status: 'ON_HOLD', assignments: [{ offline: { plan: { id, version: 1 } } }] },
  ],
  [
    'a splice with an incomplete plan identity',
    WorkObject,
    { ...cabinet, assignments: [{ ...splice, offline: { objectId: id, plan: { id, version: 1 } } }] },
    { progress: { percent: null }, assignments: [{ offline: { plan: null } }] },
  ],
  [
    'a work object with malformed labels, and without its malformed splice',
    WorkObject,
    {
      ...{ ...cabinet, label: null, assignee: { id, name: null } },
      assignments: [
        {
          ...{ ...splice, plan: { status: 'ON_HOLD' }, rezizRange: { from: 1 }, blocked: { code: 'X' } },
          progress: { ...progress, startedAt: 17, updatedBy: { name: null } },
        },
        { ...splice, progress: { completed: true } },
      ],
    },
    {
      ...{ label: '', assignee: { name: '—' } },
      assignments: [
        {
          ...{ plan: { status: 'ON_HOLD' }, rezizRange: null, blocked: 'UNKNOWN' },
          progress: { startedAt: '17', updatedBy: { name: '—' } },
        },
      ],
    },
  ],
  [
    'a user without a verification time for offline work',
    AuthSession,
    { user: { ...crewUser, offlineVerifiedAt: null }, csrfToken: null },
    { user: { id: crewUser.id, offlineVerifiedAt: undefined }, csrfToken: '' },
  ],
  [
    'a user with an unknown role and language',
    AuthSession,
    { user: { ...crewUser, role: 'PLANNER', languageMode: 'pl' }, csrfToken: '' },
    { user: { role: 'EMPLOYEE', languageMode: 'auto' } },
  ],
  [
    'a direction with an unknown issue, whose splices follow an unknown source',
    MuffeCableWork.pick({ splicingSource: true, issues: true }),
    { splicingSource: 'SURVEY', issues: [{ id, code: 'WET', active: true }] },
    { splicingSource: 'PLAN', issues: [{ code: 'WET' }] },
  ],
  ['an upload with only its status', CloudJobAnswer, { job: { status: 'FAILED' } }, failedUpload],
  [
    'a report on a POP without an address',
    PeriodReport,
    { projectName: null, summary: { totalCableMetersInPeriod: '12.5' }, pops: [{ id, address: null }] },
    {
      ...{ projectName: undefined, summary: { activePopCount: 0, totalCableMetersInPeriod: 12.5 }, kvz: [] },
      pops: [
        { address: '', completedWorkOnly: { installationCompleted: false, cablesMeasuredInPeriod: [] } },
      ],
    },
  ],
  [
    'a change of an object given by `entityType` and `entityId`',
    ActivityEntry,
    {
      ...{ id: 'a', action: 'X', createdAt: '', actor: { id: anId, name: 'Ada' } },
      object: { entityType: 'Kvz', entityId: anId, label: 'KVz 1' },
    },
    { object: { kind: 'Kvz', id: anId } },
  ],
  [
    'a list of photos without a page number',
    ServerPhotoPage,
    {
      items: [
        {
          ...{ id: anId, version: 0, scope: { type: 'GENERAL' }, author: { name: 'Ada' }, authorId: anId },
          ...{ capturedAt: null, uploadedAt: '', storageProvider: 'SHELF', comment: null },
          gps: { latitude: null, longitude: null },
        },
      ],
      total: 1,
    },
    { items: [{ comment: '', gps: null }] },
  ],
  [
    'a cable with an unknown end',
    ListedCable,
    {
      ...{ id: anId, lineIdentifier: 'L-1', cableDesignation: null, rezizCount: 12, calculatedLength: null },
      endA: { label: 'M1' },
    },
    { endB: { label: '' } },
  ],
  [
    'tubes in use at an unknown type of object',
    CableAllocations,
    {
      plans: [
        {
          ...{ planId: anId, ownerLabel: 'X', ownerType: 'Cabinet', revision: 1 },
          ...{ assigned: [], reserved: [], unallocated: [] },
        },
      ],
    },
    { plans: [{ ownerType: 'Cabinet' }] },
  ],
  [
    'a map object with a malformed coordinate',
    MapObject,
    {
      ...{ kind: 'Kvz', id: 'k', coordKind: 'Kvz', coordTargetId: 'k', label: 'KVz 1', version: 2 },
      ...{ latitude: '51.5', longitude: 'unknown' },
    },
    { latitude: 51.5, longitude: null, address: '', comments: [] },
  ],
  [
    'a splice task with a malformed tube number',
    SpliceTaskPage,
    { items: [{ id: 'a', sourceTube: { number: '7' }, targetTube: { number: 'left' } }], total: 1 },
    { items: [{ sourceTube: { number: 7 }, targetTube: { number: null } }] },
  ],
  [
    'the planning data of a closure with only the required fields',
    MuffeWorkspace,
    {
      owner: { designation: 'M1' },
      cables: [{ id: ids.cable, version: 3, kvzActiveGroups: [2], ends: [end('KVZ'), end('MUFFE')] }],
      plan: { id: ids.plan, version: 1, status: 'DRAFT' },
      validation: null,
    },
    {
      owner: { schacht: { number: '' } },
      cables: [{ lineIdentifier: '', kvzId: null, ends: [{ side: 'A' }, { side: 'B' }] }],
      assignments: [],
      plan: { status: 'DRAFT' },
    },
  ],
  ['a POP without an address', ListedPop, { id: ids.pop, designation: 'P1' }, { address: null }],
  [
    'a position on an EVS that has yet to be created',
    AutoAssignPreview,
    {
      items: [{ sourceTubeId: ids.tube, group: 1, evsNumber: 2, cassetteNumber: 1, code: 'A' }],
      token: 'short',
    },
    { items: [{ evsNumber: 2 }] },
  ],
  [
    'a placement without a token',
    PlacementPreview,
    { items: [], reserveTubeIds: [ids.tube], token: null },
    { reserveTubeIds: [ids.tube] },
  ],
  [
    'the preview of an allocation, with a token of any length',
    AllocationPreview,
    { token: 't'.repeat(65), planRevision: 2, proposed: [{ hkBd: 1, bd: 2 }], remainingReserves: 0 },
    { proposed: [{ sourceCable: '', kvz: '' }] },
  ],
  [
    'a comparison with an object that lacks a value',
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
    'all differences that an import would make, also without values',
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
    'a contradiction with one empty value',
    AuditFinding,
    { id: 'f', conflictEvidence: { valueA: { value: 4 }, valueB: {} } },
    { conflictEvidence: { valueA: { value: 4 }, valueB: {} } },
  ],
  [
    'an observation in another format',
    ReferenceRecord,
    { id: 'r', observed: { text: 'M1' }, related: ['K1', 2] },
    { observed: { text: 'M1' }, related: ['K1', '2'] },
  ],
  ['evidence of an empty field', FieldEvidence, { id: 'e', fieldCode: 'note' }, { fieldCode: 'note' }],
  [
    'the tubes that can be chosen for a proposal',
    ProposalContext,
    { plan: { version: 3 }, cables: [{ cableDesignation: 'C1', tubes: [{ id: 't', number: 1 }] }] },
    { plan: { version: 3 }, cables: [{ lineIdentifier: '', tubes: [{ id: 't', number: 1 }] }] },
  ],
  [
    'an import with an EVS position without a code',
    ImportAnswer,
    { ...session, previewModel: { evsUnits: [{ number: 1, slots: [{ cassetteNumber: 1 }] }] } },
    { previewModel: { evsUnits: [{ number: 1, slots: [{ cassetteNumber: 1, positionCode: '' }] }] } },
  ],
  [
    'a stock that has not been used yet',
    MaterialsSummary,
    { drums: [{ ...drum, usages: null }], byRezizCount: [], cassettes: { ...cassettes, receipts: null } },
    { drums: [{ usages: [] }], cassettes: { usageByProject: [], receipts: [] } },
  ],
])('reads %s', (_, contract, answer, expected) => {
  expect(contract.parse(answer)).toMatchObject(expected as object);
});

it('tells a partial analysis from a complete import by the missing diff', () => {
  const partly = ImportAnswer.parse({ sessionId: 's', modelHash: 'h', pageCount: 2 });
  expect(isFullSession(partly)).toBe(false);
  expect(partly).toMatchObject({ popNodes: [], connections: [] });
  expect(isFullSession(ImportAnswer.parse(session))).toBe(true);
  expect(ImportAnswer.safeParse({ ...session, errors: 'unreadable' }).success).toBe(false);
});

it.each([
  [{ status: 'SUCCEEDED', remotePath: 'a.zip', lastError: '' }, true],
  [{ status: 'PENDING', remotePath: '', lastError: '' }, false],
  [{ status: '', remotePath: '', lastError: '' }, false],
  [{ status: '', remotePath: '', lastError: 'No room' }, false],
])('for an upload with %o, hasSucceeded returns %s', (job, succeeded) =>
  expect(hasSucceeded(job)).toBe(succeeded),
);
