import { expect, it } from 'vitest';
import type { z } from 'zod';
import { AuthSession } from './accounts.ts';
import { CloudJobAnswer, hasSucceeded } from './cloudStorage.ts';
import { EvsOccupancy, ListedProposal } from './documentPlanning.ts';
import { ProjectDocument } from './documents.ts';
import { EngineeringAnswer, EngineeringGroup } from './engineeringReview.ts';
import { ImportEntry } from './importEntries.ts';
import { ConflictSet } from './importWorkbook.ts';
import { PeriodReport } from './periodReport.ts';
import { ImportAnswer, isFullSession, ProjectImportDraft } from './projectImports.ts';
import { AnalysisJob, ProposedEdge } from './recognition.ts';
import { SourceRegion } from './sourceRegions.ts';
import { SpliceTaskPage } from './spliceTasks.ts';
import { crewUser } from './userFixtures.ts';
import { WorkFigures, WorkObject } from './work.ts';

// The service sends no more than it has to tell.

const tube = (number: number) => ({ number, rezizCount: 12, connection: { lineIdentifier: 'L-1' } });
const progress = { completed: false, version: 1 };
const id = '3f1c9a52-0000-4000-8000-1234567890ab';
const cabinet = { id, kind: 'Kvz', label: 'KVz 7', status: 'ACTIVE' };
const splice = { id, progress };
const plan = { id, version: 1, signature: 's'.repeat(64), approvedAt: 'today' };
const failedUpload = { job: { status: 'FAILED', remotePath: '', lastError: '' } };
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
    'a project without cabinets, whose progress nobody knows',
    WorkFigures,
    { overall: null, counts: { ON_HOLD: 1 }, objectCounts: { Muffe: { total: 1 } } },
    { overall: { percent: null }, counts: { ON_HOLD: 1 }, objectCounts: { Muffe: { total: 1 } } },
  ],
  [
    'work in a state that is new, whose plan says more than an operation may',
    WorkObject,
    { ...cabinet, status: 'ON_HOLD', assignments: [{ ...splice, offline: { objectId: id, plan } }] },
    { status: 'ON_HOLD', assignments: [{ offline: { plan: { id, version: 1 } } }] },
  ],
  [
    'a splice whose plan can’t be carried out',
    WorkObject,
    { ...cabinet, assignments: [{ ...splice, offline: { objectId: id, plan: { id, version: 1 } } }] },
    { progress: { percent: null }, assignments: [{ offline: { plan: null } }] },
  ],
  [
    'a user whom no device has asked for',
    AuthSession,
    { user: { ...crewUser, offlineVerifiedAt: null }, csrfToken: null },
    { user: { id: crewUser.id, offlineVerifiedAt: undefined }, csrfToken: '' },
  ],
  ['an upload that only tells how it ended', CloudJobAnswer, { job: { status: 'FAILED' } }, failedUpload],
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
])('reads %s', (_, contract, answer, expected) => {
  expect(contract.parse(answer)).toMatchObject(expected as object);
});

it('tells an import that was read in part by the comparison that it lacks', () => {
  const partly = ImportAnswer.parse({ sessionId: 's', modelHash: 'h', pageCount: 2 });
  expect(isFullSession(partly)).toBe(false);
  expect(partly).toMatchObject({ popNodes: [], connections: [] });
  expect(isFullSession(ImportAnswer.parse(session))).toBe(true);
});

it.each([
  [{ status: 'SUCCEEDED', remotePath: 'a.zip', lastError: '' }, true],
  [{ status: 'PENDING', remotePath: '', lastError: '' }, false],
  [{ status: '', remotePath: '', lastError: '' }, true],
  [{ status: '', remotePath: '', lastError: 'No room' }, false],
])('an upload with %o has succeeded: %s', (job, succeeded) => expect(hasSucceeded(job)).toBe(succeeded));
