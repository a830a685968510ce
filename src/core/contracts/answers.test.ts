import { expect, it } from 'vitest';
import type { z } from 'zod';
import { CableAllocations, ListedCable } from './cables.ts';
import { EvsOccupancy, ListedProposal } from './documentPlanning.ts';
import { ProjectDocument } from './documents.ts';
import { EngineeringAnswer, EngineeringGroup } from './engineeringReview.ts';
import { ActivityEntry } from './history.ts';
import { ImportEntry } from './importEntries.ts';
import { ConflictSet } from './importWorkbook.ts';
import { MapObject } from './mapModel.ts';
import { AutoAssignPreview, ListedPop, MuffeWorkspace, PlacementPreview } from './networkPlanning.ts';
import { AllocationPreview } from './planning.ts';
import { ImportAnswer, isFullSession, ProjectImportDraft } from './projectImports.ts';
import { AnalysisJob, ProposedEdge } from './recognition.ts';
import { SourceRegion } from './sourceRegions.ts';
import { SpliceTaskPage } from './spliceTasks.ts';
import { ServerPhotoPage } from './workPhotos.ts';

// The service sends no more than it has to tell.

const tube = (number: number) => ({ number, rezizCount: 12, connection: { lineIdentifier: 'L-1' } });
const ids = {
  cable: 'cccccccc-0000-4000-8000-000000000001',
  plan: 'cccccccc-0000-4000-8000-000000000002',
  pop: 'cccccccc-0000-4000-8000-000000000003',
  tube: 'cccccccc-0000-4000-8000-000000000004',
};
const end = (type: string) => ({ endpoint: { id: ids.pop, type } });
const progress = { completed: false, version: 1 };
const anId = 'a0000000-0000-4000-8000-000000000000';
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
    'a closure’s workspace with no more than one plans by',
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
    'a place on an EVS that is still to be created',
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
    'a check of reserves with a token of any length',
    AllocationPreview,
    { token: 't'.repeat(65), planRevision: 2, proposed: [{ hkBd: 1, bd: 2 }], remainingReserves: 0 },
    { proposed: [{ sourceCable: '', kvz: '' }] },
    'a change of an object that goes by its entity',
    ActivityEntry,
    {
      ...{ id: 'a', action: 'X', createdAt: '', actor: { id: anId, name: 'Ada' } },
      object: { entityType: 'Kvz', entityId: anId, label: 'KVz 1' },
    },
    { object: { kind: 'Kvz', id: anId } },
  ],
  [
    'photos without the number of their page',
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
    'a cable with an end that is nowhere',
    ListedCable,
    {
      ...{ id: anId, lineIdentifier: 'L-1', cableDesignation: null, rezizCount: 12, calculatedLength: null },
      endA: { label: 'M1' },
    },
    { endB: { label: '' } },
  ],
  [
    'tubes in use by something new',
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
    'an object of the map whose place is no number',
    MapObject,
    {
      ...{ kind: 'Kvz', id: 'k', coordKind: 'Kvz', coordTargetId: 'k', label: 'KVz 1', version: 2 },
      ...{ latitude: '51.5', longitude: 'unknown' },
    },
    { latitude: 51.5, longitude: null, address: '', comments: [] },
  ],
  [
    'a splice whose tube has no number',
    SpliceTaskPage,
    { items: [{ id: 'a', sourceTube: { number: '7' }, targetTube: { number: 'left' } }], total: 1 },
    { items: [{ sourceTube: { number: 7 }, targetTube: { number: null } }] },
  ],
])('reads %s', (_, contract, answer, expected) => {
  expect(contract.parse(answer)).toMatchObject(expected as object);
});

it('tells an import that was read in part by the comparison that it lacks', () => {
  const partly = ImportAnswer.parse({ sessionId: 's', modelHash: 'h', pageCount: 2 });
  expect(isFullSession(partly)).toBe(false);
  expect(partly).toMatchObject({ popNodes: [], connections: [] });
  expect(isFullSession(ImportAnswer.parse(session))).toBe(true);
});
