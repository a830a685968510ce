/*
 * Checks that the contracts read an answer alike whether its empty values are sent or omitted.
 * Both tests share one server and one office session and send nothing but GET requests. For each
 * path, a helper fetches the answer, parses it as it came, then strips the empty values, parses
 * again and compares the two results. The ids needed in the paths come from earlier answers or
 * directly from the server's demo records.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { z } from 'zod';
import {
  EvsOccupancyPage,
  ListedProposalPage,
  PlanningOwners,
  PlanningSourcePage,
} from '../../src/core/contracts/documentPlanning.ts';
import {
  DocumentComparison,
  ProjectDocument,
  ProjectDocumentPage,
} from '../../src/core/contracts/documents.ts';
import { EngineeringReview } from '../../src/core/contracts/engineeringReview.ts';
import { ImportApplication, PastApplicationPage } from '../../src/core/contracts/importApplication.ts';
import { ImportDraftAnswer, ImportEntryPage } from '../../src/core/contracts/importEntries.ts';
import { ConflictSet, ExcelRowPage, RevisionHistory } from '../../src/core/contracts/importWorkbook.ts';
import { AuditFindingPage, AuditSummary, InventoryPage } from '../../src/core/contracts/projectAudit.ts';
import { ImportAnswer, ImportDiffAnswer, ImportDraftList } from '../../src/core/contracts/projectImports.ts';
import {
  AnalysisJob,
  AnalysisJobPage,
  AnalysisTopology,
  FieldEvidencePage,
  ProposedEdgePage,
} from '../../src/core/contracts/recognition.ts';
import { QualityReport, ReferenceRecordPage } from '../../src/core/contracts/referenceData.ts';
import { SourceRegionPage } from '../../src/core/contracts/sourceRegions.ts';
import { SpliceTaskPage } from '../../src/core/contracts/spliceTasks.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { leaveOutEmpty, mapMembers } from '../leaveOutEmpty.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

// The real service may omit empty values from its answers, while the development server sends them. The client must
// read both forms alike.

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/**
 * Fetches the path once and derives both forms from that one body, so differences between two
 * requests can't disturb the comparison.
 */
async function expectTheSame(path: string, contract: z.ZodType) {
  const { status, body } = await office.get(path);
  // The path is passed as the message because this runs in loops, where a bare failure wouldn't
  // tell which request it belongs to.
  expect(status, path).toBe(200);
  const whole = contract.parse(body);
  // Whatever the contract returns must also be in the raw body, so a default filled in for a value
  // the server never sent fails here. Additional members of the body are tolerated, since
  // toMatchObject looks only at the expected ones.
  expect(body, path).toMatchObject(told(whole));
  // The inner parse is a check in itself: it throws if the contract insists on a value that was
  // stripped. Both results are stripped once more before the comparison, so an empty value on one
  // side and an absent one on the other count as equal.
  expect(leaveOutEmpty(contract.parse(leaveOutEmpty(body))), path).toEqual(leaveOutEmpty(whole));
}

/** Removes undefined values, and dashes that stand for missing names. */
function told(value: unknown): object {
  // A dash in the parsed answer may have no counterpart in the body, so expecting it there would
  // fail. Object returns an object unchanged and serves here to give the result the type that
  // toMatchObject needs.
  return Object(
    mapMembers(value, (members) => members.filter(([, member]) => member !== undefined && member !== '—')),
  );
}

it('reads answers about imports in which empty values are omitted', async () => {
  // The list is parsed here for its session ids, and then checked like the other answers on the
  // next line.
  const drafts = ImportDraftList.parse((await office.get('/project-imports')).body).items;
  await expectTheSame('/project-imports', ImportDraftList);
  for (const { sessionId } of drafts) {
    const path = `/project-imports/${sessionId}`;
    await expectTheSame(path, ImportAnswer);
    const { sourceMetadata } = (await office.get(path)).body;
    // An import without source metadata has just its own answer checked. The paths below are
    // requested only for imports that have it.
    if (!sourceMetadata) continue;
    await expectTheSame(`${path}/diff`, ImportDiffAnswer);
    // Conflicts, history, review and rows are requested only where the metadata reports an
    // available Excel source.
    if (!sourceMetadata.excelSourceAvailable) continue;
    await expectTheSame(`${path}/conflicts`, ConflictSet);
    await expectTheSame(`${path}/history`, RevisionHistory);
    await expectTheSame(`${path}/engineering-review`, EngineeringReview);
    for (const sheet of sourceMetadata.sheetNames) {
      // Sheet names may contain characters with a meaning in a query. URLSearchParams escapes
      // them, so a sheet named A & B is sent as sheet=A+%26+B.
      const query = new URLSearchParams({ sheet, offset: '0', limit: '20' });
      await expectTheSame(`${path}/excel-rows?${query}`, ExcelRowPage);
    }
  }
});

it('reads answers about documents and analyses in which empty values are omitted', async () => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const base = `/projects/${project.id}`;
  // The first analysis and the first import application are enough, since the test is about the
  // form of the answers and not about particular records.
  const [run] = project.analyses.values();
  const [application] = project.importApplications.values();
  // Stops with a clear message if the demo project lacks either record, and lets the compiler
  // treat both as present from here on.
  if (!run || !application) throw new Error('Nothing was analysed');
  const document = `${base}/documents/${run.documentId}`;
  const analysis = `${base}/analyses/${run.id}`;
  // The draft's revision and the first entry supply ids for paths in the table below, so both have
  // to be fetched before it is built.
  const { revision } = ImportDraftAnswer.parse((await office.get(`${document}/import-draft`)).body);
  const entries = ImportEntryPage.parse((await office.get(`${analysis}/entries?page=1&search=`)).body).items;
  // Pairs each path with the contract that has to read its answer. The comparison uses the same
  // document on both sides, so no second version is needed. In the mapped rows, "as const" keeps
  // each pair a tuple; without it they would widen to arrays that don't fit the declared type.
  const answers: readonly (readonly [string, z.ZodType])[] = [
    [`${base}/documents?page=1`, ProjectDocumentPage],
    [document, ProjectDocument],
    [`${document}/versions?page=1`, ProjectDocumentPage],
    [`${document}/compare/${run.documentId}`, DocumentComparison],
    [`${document}/regions?pageNumber=1&page=1`, SourceRegionPage],
    [`${document}/import-draft`, ImportDraftAnswer],
    [`${base}/import-drafts/${revision?.id}/entries?page=1&search=`, ImportEntryPage],
    [`${document}/analyses?page=1`, AnalysisJobPage],
    [analysis, AnalysisJob],
    [`${analysis}/entries?page=1&search=`, ImportEntryPage],
    [`${analysis}/evidence?entryId=${entries[0]?.id}&page=1`, FieldEvidencePage],
    [`${analysis}/edges?page=1`, ProposedEdgePage],
    ...['edges', 'nodes', 'evs'].map(
      (section) => [`${analysis}/topology?page=1&section=${section}`, AnalysisTopology] as const,
    ),
    ...['records', 'coverage', 'issues'].map(
      (list) => [`${document}/reference/${list}?page=1`, ReferenceRecordPage] as const,
    ),
    [`${document}/reference/quality?page=1&jobId=${run.id}`, QualityReport],
    [`${document}/import-applications?page=1`, PastApplicationPage],
    [`${base}/import-applications/${application.id}?page=1&status=ALL&section=ALL`, ImportApplication],
    [`${base}/planning/owners?page=1&search=`, PlanningOwners],
    [`${base}/planning/sources?page=1`, PlanningSourcePage],
    [`${base}/planning/proposals?page=1&search=`, ListedProposalPage],
    [`${base}/planning/evs?page=1&search=`, EvsOccupancyPage],
    [`${base}/planning/tasks?page=1&search=`, SpliceTaskPage],
    [`${base}/project-audit/summary`, AuditSummary],
    ...['Schacht', 'Muffe', 'Kvz', 'CableConnection', 'Evs'].map(
      (kind) => [`${base}/project-audit/inventory?kind=${kind}&page=1&search=`, InventoryPage] as const,
    ),
    ...['conflicts', 'missing', 'open'].map(
      (kind) =>
        [
          `${base}/project-audit/findings?jobId=${run.id}&kind=${kind}&page=1&search=`,
          AuditFindingPage,
        ] as const,
    ),
  ];
  // The requests run one after another, and the first answer that differs ends the test with its
  // path in the message.
  for (const [path, contract] of answers) await expectTheSame(path, contract);
});
