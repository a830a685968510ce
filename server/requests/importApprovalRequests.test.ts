/*
 * Tests the way from a workbook to a finished project: addConcept stores an import draft, approve
 * confirms the model whose hash it has just read, and apply creates the project. Most steps are
 * requests by the office user, while drafts are added and results inspected directly in the
 * records of the running server. Each test starts its own server, so project names and counts
 * don't carry over. The concepts are soundConcept or changed copies of it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { OfflinePackage } from '../../src/core/contracts/offlinePackage.ts';
import { type ApplyResult, ImportSession } from '../../src/core/contracts/projectImports.ts';
import { RouteTrace } from '../../src/core/contracts/routeTrace.ts';
import { estimateAutoTasks } from '../../src/project-import/shared/estimateAutoTasks.ts';
import { findDarkEnd } from '../../src/views/trace/findDarkEnd.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { isTopologyFresh } from '../plans/isTopologyFresh.ts';
import { applyImport } from '../project-imports/applyImport.ts';
import { approveImport } from '../project-imports/approveImport.ts';
import { addImport } from '../project-imports/changeImport.ts';
import { hashModel } from '../project-imports/describeSession.ts';
import { isFullImport, modelOf } from '../project-imports/modelOf.ts';
import { type Concept, changeCell, toWorkbook } from '../project-imports/samples/Concept.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { type TestAnswer, TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
beforeEach(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterEach(() => server.close());

it('creates a project in which crews can work immediately', async () => {
  const draft = addConcept(soundConcept);
  expect(await codeOf(approve(draft))).toBe('APPROVED');
  // Read before the import is applied, so that the counts shown to the user in advance can be
  // compared with the result.
  const promised = ImportSession.parse((await office.get(`/project-imports/${draft.id}`)).body).summary
    .counts;
  const { metrics } = (await office.get(`/project-imports/${draft.id}/engineering-review`)).body;
  const { body } = await apply(draft);
  expect(body).toMatchObject({ applied: true, idempotent: false });
  const project = projectOf(body);
  const tasks = (await office.get(`/projects/${project.id}/planning/tasks`)).body.total;
  const { muffeAssignments, popAssignments } = body.counts;
  // Three figures must agree: the splices estimated from the promised counts, the assignments
  // counted on applying, and the tasks planned in the new project.
  expect([estimateAutoTasks(promised).splices, muffeAssignments + popAssignments]).toEqual([tasks, tasks]);
  expect(metrics).toMatchObject({
    activeSplicesCount: tasks,
    reservesCount: promised.muffeReserves + promised.popReserves,
  });
  // Three Muffen and one PoP have a plan each, which makes four.
  const plans = [...project.plans.values()];
  expect(plans.map((plan) => [plan.status, isTopologyFresh(project, plan)])).toEqual(
    Array.from({ length: 4 }, () => ['APPROVED', true]),
  );

  const crew = await TestClient.signedIn(server.address, 'crew1');
  const packed = OfflinePackage.parse((await crew.get(`/projects/${project.id}/offline/package`)).body);
  // Gives source tube, target (a tube, or else the EVS) and completion for each assignment of the
  // object. It's undefined if no label matches, so the comparison fails instead of throwing.
  const statesOf = (label: string) => {
    const object = packed.objects.find((candidate) => candidate.label.includes(label));
    return object?.assignments?.map(({ sourceTube, targetTube, evs, progress }) => [
      ...[sourceTube, targetTube ?? evs, progress.completed],
    ]);
  };
  // Tubes 1 to 4 each go to the tube of the same number, and none is done: [1, 1, false] to [4, 4,
  // false].
  expect(statesOf('M2')).toEqual([1, 2, 3, 4].map((tube) => [tube, tube, false]));
  // This would also hold for an empty package, which the check of M2 above rules out.
  expect(packed.objects.map(({ status }) => status)).toEqual(packed.objects.map(() => 'NOT_STARTED'));

  // Writes each route as status, EVS number, cassette and position, such as "NOT_STARTED 1 1 A".
  // Missing parts become empty text.
  const pathsOf = async (number: string) => {
    const { id } = findDemoRecord(project.kvz, 'number', number);
    const { routes } = (await crew.get(`/projects/${project.id}/trace/Kvz/${id}`)).body;
    return routes.map(({ status, evs }: { status: string; evs: Record<string, unknown> }) =>
      [status, evs?.number, evs?.cassette, evs?.position].join(' '),
    );
  };
  expect(await pathsOf('KVz 201')).toEqual(['NOT_STARTED 1 1 A', 'NOT_STARTED 1 1 B']);
  expect(await pathsOf('KVz 202')).toEqual(['NOT_STARTED 2 1 A', 'NOT_STARTED 2 1 B']);
});

it('imports the houses, reserves, ducts, loops and warnings of a concept', async () => {
  const draft = addConcept(soundConcept);
  await approve(draft, { targetPlanStatus: 'DRAFT' });
  const project = projectOf((await apply(draft)).body);
  // The set shrinks to one status only if all plans have it.
  expect(new Set([...project.plans.values()].map(({ status }) => status))).toEqual(new Set(['DRAFT']));
  const muffe = findDemoRecord(project.muffen, 'designation', 'M3');
  expect(muffe.houseDrops.map(({ targetLabel }) => targetLabel)).toEqual(['Ahornweg 3', 'Ahornweg 5']);
  const plan = found([...project.plans.values()].find(({ ownerId }) => ownerId === muffe.id));
  // A house is named in the note of its reserve, after "HA: ". The other two reserves of M3 have
  // no house and so no note.
  expect(plan.reserves.map(({ note }) => note)).toEqual(['HA: Ahornweg 3', 'HA: Ahornweg 5', null, null]);
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'HK 2');
  // The duct and the planned length share the one note of the cable, separated by a middle dot.
  expect(cable.cableNote).toBe('Mikrorohr: 7x14 grün · Planlänge: 260 m');
  // Continuities hold only ids, so they are turned into designations to be readable in the
  // expectation.
  const nameOf = (id: string) => project.cables.get(id)?.cableDesignation;
  expect(
    project.continuities.map(({ sourceCableId, targetCableId }) => [
      nameOf(sourceCableId),
      nameOf(targetCableId),
    ]),
  ).toEqual([['VK 201', 'VK 203']]);
  const warnings = await office.get(`/projects/${project.id}/import-warnings?kvzNumber=KVz%20202`);
  expect(warnings.body.warnings).toMatchObject([
    { code: 'CONDUIT_NO_MICRODUCT_COLOR', message: expect.stringContaining('Blatt Cables, Zeile 6') },
  ]);
});

it('ends signal paths at the houses of a Muffe, even if the Muffe also serves KVz', async () => {
  // A whole row of the SpliceMap sheet, in the order of its columns. It takes the place of the row
  // for tube 7 at M-1 and makes it a house drop.
  const house = ['M-1', 'K-1', 7, '', '', 'HOUSE_DROP', '', 'Lindenweg 2', '', 'CONFIRMED', ''];
  const isReserve = (row: readonly unknown[]) => row.includes('M-1') && row.includes(7);
  // Builds a new sheet, because soundConcept is shared by the tests and must stay as it is.
  const SpliceMap = soundConcept.SpliceMap.map((row) => (isReserve(row) ? house : row));
  const draft = addConcept({ ...soundConcept, SpliceMap });
  await approve(draft);
  const project = projectOf((await apply(draft)).body);
  const [pop] = project.pops.keys();
  const trace = RouteTrace.parse((await office.get(`/projects/${project.id}/trace/Pop/${pop}`)).body);
  // Keeps only routes that begin at a house of a Muffe; flatMap drops the others, which return an
  // empty list. Each is described by its dark end, or by its EVS if it has none.
  const ends = trace.routes.flatMap((route) => {
    const [first] = route.steps;
    if (first?.type !== 'MUFFE' || !first.house) return [];
    return `${first.house}: ${findDarkEnd(route)?.label ?? `EVS ${route.evs?.number}`}`;
  });
  // Sorted, because the order of the routes doesn't matter here. Lindenweg 2 ends dark at the PoP,
  // while the houses in Ahornweg reach EVS 1.
  expect(ends.toSorted()).toEqual(['Ahornweg 3: EVS 1', 'Ahornweg 5: EVS 1', 'Lindenweg 2: PoP-01']);
  expect(findDemoRecord(project.muffen, 'designation', 'M1').isHouseDistribution).toBe(false);
});

it('keeps the notes and additional details of each row', async () => {
  // Rows are numbered as in the messages of the import: the change in row 4 of Cables is reported
  // as "Zeile 4" at the end of this test.
  const cells = [
    ['SpliceMap', 14, 'Note', 'Schlüssel im Café'],
    ['SpliceMap', 16, 'HouseDrop', 'Ahornweg 7'],
    ['SpliceMap', 16, 'Note', 'erst 2027'],
    ['EVSSpliceMap', 8, 'EvsId', 'E-2'],
    ['Cables', 3, 'MicroductSpec', ''],
    ['Cables', 4, 'MicroductColor', 'rosa'],
    ['Cables', 6, 'MicroductColor', 'gelb'],
  ] as const;
  // Each change is applied to the result of the one before, so all of them end up in one concept.
  const concept = cells.reduce<Concept>(
    (changed, [sheet, row, column, value]) => changeCell(changed, sheet, row, column, value),
    soundConcept,
  );
  const draft = addConcept(concept);
  await approve(draft);
  const project = projectOf((await apply(draft)).body);
  // Works for Muffen and PoPs alike, since a plan knows its owner only by id.
  const reservesOf = ({ id }: { readonly id: string }) =>
    found([...project.plans.values()].find(({ ownerId }) => ownerId === id)).reserves;
  // If a row has both a house and a note, they are joined by a line break. The third reserve had
  // neither before; with both cells filled it becomes "HA: Ahornweg 7", followed by "erst 2027" on
  // the next line.
  expect(reservesOf(findDemoRecord(project.muffen, 'designation', 'M3')).map(({ note }) => note)).toEqual([
    'HA: Ahornweg 3\nSchlüssel im Café',
    'HA: Ahornweg 5',
    'HA: Ahornweg 7\nerst 2027',
    null,
  ]);
  const [pop] = project.pops.values();
  // The "E-2" entered above arrives as the number 2; the other reserve has no EVS.
  expect(reservesOf(found(pop)).map(({ evsNumber }) => evsNumber)).toEqual([2, null]);
  // Only the part before the first middle dot is compared, which leaves out the planned length.
  const ducts = [...project.cables.values()].map(({ cableNote }) => cableNote?.split(' · ')[0]);
  // A colour that contradicts the duct's specification isn't dropped: "rosa" is listed beside
  // "7x14 blau", and the import reports the mismatch as an issue.
  expect(ducts.slice(1, 5)).toEqual([
    'Mikrorohr: 7x14 grün',
    'Mikrorohr: 7x14 blau, 7x14 rosa',
    'Mikrorohr: 12x7 gelb',
    'Mikrorohr: DN50, gelb',
  ]);
  const contradiction = modelOf(draft, 'de').issues.find(({ code }) => code === 'MICRODUCT_MISMATCH');
  expect(contradiction?.message).toMatch('Blatt Cables, Zeile 4, MicroductColor: „rosa“');
});

it('creates only one project from an import, even if the request is repeated with another key', async () => {
  const draft = addConcept(soundConcept);
  expect(await codeOf(apply(draft))).toBe('IMPORT_APPROVAL_REQUIRED');
  await approve(draft);
  const projectCount = server.store.records.projects.size;
  // Sent together, twice with one key and once with another, so the requests can overlap. Which of
  // them creates the project isn't fixed, so the flags are sorted; false comes first and must
  // occur exactly once.
  const answers = await Promise.all([apply(draft, 'a'), apply(draft, 'a'), apply(draft, 'b')]);
  expect(answers.map(({ body }) => body.idempotent).sort()).toEqual([false, true, true]);
  expect(new Set(answers.map(({ body }) => body.projectId)).size).toBe(1);
  expect(server.store.records.projects.size).toBe(projectCount + 1);
  const session = ImportSession.parse((await office.get(`/project-imports/${draft.id}`)).body);
  // The comparison ignores the project that was created from this import.
  expect(session).toMatchObject({ status: 'APPLIED', diff: { canApply: true } });
  expect(session.summary.appliedCounts).toEqual(answers[0]?.body.counts);
  // An import that has been applied can't be approved again.
  expect(await codeOf(approve(draft))).toBe('REVIEW_REVISION_STALE');
});

it('creates nothing if a record is refused, and reports the row of that record', async () => {
  const draft = addConcept(soundConcept);
  const { records } = server.store;
  const change = server.store.changeBy(findDemoRecord(records.users, 'login', 'office'));
  const sound = modelOf(draft, 'de');
  // Gives every KVz the same number, so that the records refuse one of them. The workbook doesn't
  // contain this model, so approveImport and applyImport are called directly with it, and the hash
  // has to be that of the changed model.
  const model = { ...sound, kvzs: sound.kvzs.map((kvz) => ({ ...kvz, number: 'KVz 201' })) };
  approveImport(records, draft, model, change, {
    warningsAcknowledged: true,
    normalizedModelHash: hashModel(model),
    targetPlanStatus: 'APPROVED',
  });
  const projectCount = records.projects.size;
  expect(() => applyImport(records, draft, model, change, 'de')).toThrow('IMPORT_VALIDATION_FAILED');
  // Nothing of the attempt may remain, although the failure itself is kept in the import and names
  // the sheet and row.
  expect(records.projects.size).toBe(projectCount);
  expect((await office.get(`/project-imports/${draft.id}`)).body).toMatchObject({
    status: 'FAILED',
    failureReason: expect.stringMatching(/^Blatt KVz, Zeile 3: .*CONFLICT/),
  });
  // A failed import can be approved and applied again. These requests work with the sound
  // workbook, so they succeed. The answer to apply has neither a code nor a status, which is why
  // codeOf gives 200.
  expect(await codeOf(approve(draft))).toBe('APPROVED');
  expect(await codeOf(apply(draft))).toBe(200);
});

it('approves only the state that the user saw, with acknowledged warnings and without an existing project', async () => {
  const draft = addConcept(soundConcept);
  // Leaves out the first row of the Schacht sheet, which makes the import invalid.
  const faulty = addConcept({ ...soundConcept, Schacht: soundConcept.Schacht.slice(1) });
  expect(await codeOf(approve(faulty))).toBe('IMPORT_VALIDATION_FAILED');
  // Each of these calls spoils one part of an otherwise valid approval. The refusals must leave
  // the draft usable, as it's approved further down.
  expect(await codeOf(approve(draft, { normalizedModelHash: 'other' }))).toBe('REVIEW_REVISION_STALE');
  expect(await codeOf(approve(draft, { expectedReviewRevision: 1 }))).toBe('REVIEW_REVISION_STALE');
  expect(await codeOf(approve(draft, { warningsAcknowledged: false }))).toBe(
    'WARNINGS_ACKNOWLEDGEMENT_REQUIRED',
  );

  // Both drafts are approved while no project with their name exists. Applying one of them then
  // makes the approval of the other outdated.
  const colleague = addConcept(soundConcept);
  await approve(colleague);
  await approve(draft);
  const first = projectOf((await apply(colleague)).body);
  expect(await codeOf(apply(draft))).toBe('EXISTING_PROJECT_REQUIRES_REVIEW');
  // The refused attempt also withdraws the approval, so the user has to decide again with the
  // existing project in view.
  expect(draft).toMatchObject({ status: 'REVIEW', approval: null });
  // The project must still be matched with a leading space and in capitals.
  first.name = ' LINDENHOF';
  expect((await office.get(`/project-imports/${draft.id}/diff`)).body.diff).toMatchObject({
    canApply: false,
    blockingReasons: ['EXISTING_PROJECT_REQUIRES_REVIEW'],
    matchedProjects: [{ projectId: first.id, existingCounts: { kvzs: 3, muffes: 3, pops: 1, cables: 6 } }],
  });

  // A second project needs both the explicit permission and a name that isn't taken: "lindenhof"
  // is refused despite the permission, because it differs from the existing name only in case.
  const copy = (projectName: string) => approve(draft, { allowSeparateProjectCopy: true, projectName });
  expect(await codeOf(approve(draft))).toBe('EXISTING_PROJECT_REQUIRES_REVIEW');
  expect(await codeOf(copy('lindenhof'))).toBe('EXISTING_PROJECT_REQUIRES_REVIEW');
  expect((await copy('Lindenhof 2')).body.previewModel.project.name).toBe('Lindenhof 2');
  // Repeating the approval with the same name is accepted, but another name no longer fits what
  // was approved.
  expect(await codeOf(copy('Lindenhof 2'))).toBe('APPROVED');
  expect(await codeOf(copy('Lindenhof 3'))).toBe('REVIEW_REVISION_STALE');
  expect(projectOf((await apply(draft)).body).name).toBe('Lindenhof 2');
});

it('ignores projects in the trash when it compares an import', async () => {
  const draft = addConcept(soundConcept);
  await approve(draft);
  const { id } = projectOf((await apply(draft)).body);
  // Uses a draft that is declared further down, which works because the function is first called
  // after that declaration.
  const isFree = async () => {
    return (await office.get(`/project-imports/${again.id}/diff`)).body.diff.canApply;
  };
  // Added after the first import was applied, so the existing project blocks it until that project
  // is in the trash.
  const again = addConcept(soundConcept);
  expect(await isFree()).toBe(false);
  server.testControls.trashProject(id);
  expect(await isFree()).toBe(true);
});

function addConcept(concept: Concept) {
  const { records } = server.store;
  const user = findDemoRecord(records.users, 'login', 'office');
  const draft = addImport(records, user.companyId, server.store.changeBy(user), toWorkbook(concept));
  // Narrows the type to a whole import, which the functions for approving and applying need.
  if (!isFullImport(draft)) throw new Error('A workbook is a whole import');
  return draft;
}

interface Draft {
  readonly id: string;
}

async function approve({ id }: Draft, input: object = {}): Promise<TestAnswer> {
  // The hash is read right before the approval, so it fits the current state unless a test
  // overrides it. The input is spread last and therefore wins over the defaults.
  const { normalizedModelHash } = (await office.get(`/project-imports/${id}`)).body;
  return office.send('POST', `/project-imports/${id}/approve`, {
    ...{ warningsAcknowledged: true, normalizedModelHash, targetPlanStatus: 'APPROVED' },
    ...input,
  });
}

/**
 * The default key is the same for all drafts; a test about repeated requests passes its own.
 */
function apply({ id }: Draft, idempotencyKey = 'key'): Promise<TestAnswer> {
  return office.send('POST', `/project-imports/${id}/apply`, { idempotencyKey });
}

/**
 * The order matters: a refusal is known by its code and an approved import by its status, such as
 * "APPROVED". An answer with neither gives the HTTP status.
 */
async function codeOf(answer: Promise<TestAnswer>): Promise<unknown> {
  const { status, body } = await answer;
  return body.code ?? body.status ?? status;
}

/**
 * Returns the server's own record rather than an answer, so a test can also change the project, as
 * the one that renames it does.
 */
function projectOf({ projectId }: ApplyResult): ProjectRecord {
  return found(server.store.records.projects.get(projectId));
}
