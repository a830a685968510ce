/*
 * Fills the planning project with recognition runs by calling the same change functions one after
 * another, with dates that move from 29 to 24 days ago. Each step passes on the version that its
 * record has at that moment, so the steps can't be reordered freely. The runs share one primary
 * document, while reviewFirst and addRegions add the decisions and marked regions.
 */
import type { Change } from '../Change.ts';
import { completeAnalysis, startAnalysis } from '../changes/changeAnalysis.ts';
import { reviewEntry, startComparison, updateEntry } from '../changes/changeEntry.ts';
import { decideTopology } from '../changes/decideTopology.ts';
import { publishAnalysis } from '../changes/publishAnalysis.ts';
import { nameOf } from '../document-imports/nameOf.ts';
import { editObject } from '../editing/editObject.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, DocumentRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { addReadSplices } from './addReadSplices.ts';
import type { Demo } from './Demo.ts';
import { markLine } from './markLine.ts';

/**
 * Adds three recognition runs for the plan of Birkenpark: the first has been reviewed, the second has failed, and
 * the last is waiting for its review. The last also gets splices and ducts, which the development server can't
 * recognise itself.
 */
export function addAnalyses(demo: Demo): void {
  const { planning: project, by, office } = demo;
  const document = found([...project.documents.values()].find(({ isPrimary }) => isPrimary));
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 105');
  // The address is corrected a day before the first run, so the project already differs from the
  // plan when the runs start.
  editObject(project, { kind: 'Kvz', objectId: kvz.id }, by(office, 29), {
    ...{ version: kvz.version, changes: { address: 'Birkenring 107' } },
    ...{ sourceCorrection: true, reason: 'Der Schrank steht am Nachbarhaus.' },
  });

  // The document's version is read on each call, not once for all runs.
  const run = (daysAgo: number) =>
    startAnalysis(demo, project, document, by(office, daysAgo), { version: document.version, ocr: true });
  const first = run(28);
  publishAnalysis(project, first, by(office, 27.9));
  reviewFirst(demo, project, first);
  // This run only gets an error code and is never published.
  run(26).errorCode = 'RECOGNITION_TIMEOUT';
  const last = run(25);
  publishAnalysis(project, last, by(office, 24.9));
  addReadSplices(project, document, last, by(office, 24.9));
  // Warnings come in two forms: a code with its page, or a bare code for the run as a whole.
  last.warnings = [
    { pageNumber: 2, code: 'TEXT_TRUNCATED' },
    { pageNumber: 3, code: 'OCR_UNVERIFIED' },
    'DIFFERENT_SOURCE_NO_AUTO_MATCH',
  ];
  addRegions(project, document, kvz.id, by(office, 24));
}

/**
 * Takes the run through a whole review: three entries are confirmed, a cable and a cable end are
 * corrected, and the run is completed last.
 */
function reviewFirst({ by, office }: Demo, project: ProjectRecord, run: AnalysisRecord): void {
  const entries = run.entryIds.map((id) => found(project.importEntries.get(id)));
  const named = (name: string) => found(entries.find(({ fields }) => nameOf(fields) === name));
  for (const name of ['PoP Nord', 'S40', 'M9']) {
    const entry = named(name);
    // The comparison has to start first, since reviewEntry takes its token. The decision then
    // reads the entry's version afresh.
    const comparisonToken = startComparison(entry, by(office, 27), entry.version);
    const decision = { version: entry.version, status: 'CONFIRMED', reason: 'Am Plan geprüft.' } as const;
    reviewEntry(project, entry, by(office, 27), { ...decision, comparisonToken });
  }
  const cable = named('VK 10');
  // The read fields are spread first, so only rezizCount differs. The cable is proposed as a new
  // object and therefore names no existing one.
  updateEntry(project, cable, by(office, 27), {
    ...{ version: cable.version, fields: { ...cable.fields, rezizCount: 96 } },
    ...{ proposedAction: 'CREATE', existingObjectId: null },
  });
  // The cable end is found by the owner as read from the plan, KVz 305, and the decision below
  // assigns it to KVz 105.
  const end = found(
    run.topology.find(
      ({ type, fields }) => type === 'CABLE_TERMINATION' && fields.ownerDesignation === 'KVz 305',
    ),
  );
  decideTopology(project, run, end, by(office, 27), {
    ...{ version: end.version, action: 'CONFIRM', fields: { ownerKey: 'KVz 105' } },
    comment: 'Den KVz 305 gibt es nicht; das Kabel endet im KVz 105.',
  });
  // The run's version is read after the decisions above, in case they have raised it.
  completeAnalysis(project, run, by(office, 26.5), run.version);
}

function addRegions(project: ProjectRecord, document: DocumentRecord, kvzId: string, change: Change): void {
  const note = markLine(project, document, 'Legende', change);
  Object.assign(note, { selectionType: 'NOTE', note: 'POSSIBLE_DUPLICATE' });
  const isOfKvz = ({ entryId }: RegionRecord) =>
    project.importEntries.get(entryId ?? '')?.fields.number === 'KVz 105';
  // If several regions belong to entries with this number, the first one in the map is linked.
  const linked = found([...project.regions.values()].find(isOfKvz));
  linked.origin = { objectType: 'Kvz', objectId: kvzId };
  const former = findDemoRecord(project.documents, 'documentVersion', 'B');
  // Both regions hold the same origin object, so changing it in place would affect both. This one
  // lies in version B of the document.
  markLine(project, former, 'KVz 105, Birkenring 105', change).origin = linked.origin;
}
