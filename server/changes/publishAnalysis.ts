import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import { TOPOLOGY_REVIEW_FIELDS, type TopologyItem } from '../../src/core/contracts/recognition.ts';
import type { Change } from '../Change.ts';
import { deriveTopology } from '../documents/deriveTopology.ts';
import { isSameObject, ObjectIndex } from '../documents/isSameObject.ts';
import { distanceBetween, isWithin } from '../documents/isWithin.ts';
import { MOST_LABELS } from '../documents/lineChooser.ts';
import { proposeEdges } from '../documents/proposeEdges.ts';
import { isPieced, type ReadObject, readObjects, readRun } from '../documents/readObjects.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, DocumentRecord, EntryRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logAtDocument } from './changeDocument.ts';
import { createEntry } from './createEntry.ts';
import { judgeDraft } from './judgeDraft.ts';

interface Finding {
  readonly read: ReadObject;
  readonly region: RegionRecord;
  readonly entry: EntryRecord;
}

/**
 * Adds the objects read in a document to its import draft, with the regions where they were read. Entries that are
 * already in the draft are recognized, and keep what users have entered or decided.
 */
export function publishAnalysis(project: ProjectRecord, run: AnalysisRecord, change: Change): void {
  const document = found(project.documents.get(run.documentId));
  document.draftId ??= change.newId();
  const read = readObjects(document);
  const former = surveyFormer(project, document);
  const findings = read.map((one) => placeFinding(project, document, change, one, former));
  const entries = new Set<EntryRecord>();
  for (const { entry, read } of findings) {
    if (entries.has(entry)) continue;
    entries.add(entry);
    updateFields(entry, read.fields);
    entry.analysisId = run.id;
  }
  judgeDraft(project, document, [...entries]);
  Object.assign(run, {
    publishedAt: change.at,
    entryIds: [...entries].map(({ id }) => id),
    evidence: findings.flatMap((finding) => listEvidence(finding, change)),
    edges: keepReviewed(project, run, proposeEdges(findings)),
    topology: keepDecisions(project, run, deriveTopology(run.id, read)),
    warnings: listWarnings(document, run, read),
  });
  logAtDocument(project, change, 'DOCUMENT_ANALYSED', document);
}

/**
 * Regions and entries that are already in the draft. A run matches each region at most once, and each entry at most
 * once by its name.
 */
interface Former {
  readonly marks: { readonly region: RegionRecord; readonly entry: EntryRecord }[];
  readonly byIdentity: ObjectIndex<EntryRecord>;
  readonly taken: Set<EntryRecord>;
}

function surveyFormer(project: ProjectRecord, { id }: DocumentRecord): Former {
  const entries = [...project.importEntries.values()].filter(({ documentId }) => documentId === id);
  const byIdentity = new ObjectIndex<EntryRecord>();
  for (const entry of entries) byIdentity.add(entry, foundObject(entry));
  return {
    marks: entries.flatMap((entry) =>
      entry.regionIds.map((regionId) => ({ region: found(project.regions.get(regionId)), entry })),
    ),
    byIdentity,
    taken: new Set(),
  };
}

function foundObject({ objectType, foundFields, fields }: EntryRecord) {
  return { objectType, fields: foundFields ?? fields };
}

/** Finds or creates the entry for a line, and the region that marks the line. */
function placeFinding(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  read: ReadObject,
  { marks, byIdentity, taken }: Former,
): Finding {
  const { objectType, fields, pageNumber, line } = read;
  // Regions are matched first, since a merged entry has several and must be found by each of its lines.
  const mark = takeMark(marks, read);
  if (mark) {
    taken.add(mark.entry);
    return { read, ...mark };
  }
  const known = byIdentity
    .findSimilar(read)
    .find((entry) => !taken.has(entry) && isSameObject(objectType, foundObject(entry).fields, fields));
  const entry =
    known ?? createEntry(project, document, change, ImportEntryInput.parse({ objectType, fields }));
  taken.add(entry);
  const region: RegionRecord = {
    ...{ id: change.newId(), documentId: document.id, pageNumber, ...line.rectangle },
    selectionType: objectType === 'CableConnection' ? 'CABLE' : 'OBJECT',
    note: isPieced(line.text) ? 'SAME_ENCLOSING_BLOCK' : 'EXPLICIT_TEXT',
    origin: null,
    entryId: entry.id,
    version: 0,
  };
  project.regions.set(region.id, region);
  entry.regionIds.push(region.id);
  return { read, region, entry };
}

/**
 * Takes the region nearest to a line among those around it. There may be several, since the frames of slanted lines
 * overlap.
 */
function takeMark(marks: Former['marks'], { objectType, pageNumber, line }: ReadObject) {
  let nearest = -1;
  let least = Number.POSITIVE_INFINITY;
  // The search ends at an exact match, which usually is the first region.
  for (let at = 0; at < marks.length && least > 0; at += 1) {
    const { region, entry } = found(marks[at]);
    if (entry.objectType !== objectType || region.pageNumber !== pageNumber) continue;
    if (!isWithin(line.rectangle, region)) continue;
    const distance = distanceBetween(line.rectangle, region);
    if (distance >= least) continue;
    nearest = at;
    least = distance;
  }
  return nearest < 0 ? undefined : marks.splice(nearest, 1)[0];
}

/**
 * Updates an entry, unless a user has edited or reviewed it. `foundFields` always keeps the document's values, so
 * that differences can be shown.
 */
function updateFields(entry: EntryRecord, read: FieldValues): void {
  const isEdited =
    entry.foundFields === null || canonicalJson(entry.foundFields) !== canonicalJson(entry.fields);
  const isUntouched = !isEdited && (entry.status === 'NEW' || entry.status === 'CONFLICT');
  if (isUntouched && canonicalJson(entry.fields) !== canonicalJson(read)) {
    Object.assign(entry, { fields: read, version: entry.version + 1, comparisonToken: null });
  }
  entry.foundFields = read;
}

/** These fields are derived from a line, not read in it, so they have no evidence. */
const concludedFields = ['fibersPerTube', 'endAType', 'endBType'];

function listEvidence({ read, region, entry }: Finding, change: Change): AnalysisRecord['evidence'] {
  const { line, pageNumber, fields } = read;
  const told = Object.entries(fields).filter(([field]) => !concludedFields.includes(field));
  return told.map(([fieldCode, value]) => {
    const [from, to] = fieldCode === 'lineIdentifier' ? readRun(fields) : [];
    return {
      ...{ id: change.newId(), entryId: entry.id, regionId: region.id, fieldCode },
      normalized: from ? { from, to } : value,
      rawText: line.text,
      method: 'EMBEDDED',
      source: { pageNumber, rectangle: line.rectangle },
    };
  });
}

function listWarnings(
  { pages }: DocumentRecord,
  { ocr }: AnalysisRecord,
  read: readonly ReadObject[],
): AnalysisRecord['warnings'] {
  const toldPages = new Set(read.map(({ pageNumber }) => pageNumber));
  const ofPages = pages.flatMap((lines, index) => {
    const pageNumber = index + 1;
    if (lines.length === 0) return { pageNumber, code: ocr ? 'OCR_FAILED' : 'OCR_DISABLED' };
    return toldPages.has(pageNumber) ? [] : { pageNumber, code: 'NO_TECHNICAL_LABELS' };
  });
  // The limit was reached, so the document may contain more labels.
  return read.length < MOST_LABELS ? ofPages : ['TEXT_TRUNCATED', ...ofPages];
}

/**
 * Keeps what reviewers decided on proposed connections in earlier runs. `keepDecisions` does this for the topology.
 */
function keepReviewed(
  project: ProjectRecord,
  run: AnalysisRecord,
  edges: AnalysisRecord['edges'],
): AnalysisRecord['edges'] {
  const reviewed = listRuns(project, run).flatMap((earlier) =>
    earlier.edges.filter(({ version }) => version > 0),
  );
  return edges.map((edge) => ({ ...(reviewed.find(({ id }) => id === edge.id) ?? edge) }));
}

function keepDecisions(
  project: ProjectRecord,
  run: AnalysisRecord,
  topology: readonly TopologyItem[],
): TopologyItem[] {
  const decided = listRuns(project, run).flatMap((earlier) =>
    earlier.topology.filter(({ decision }) => decision),
  );
  return topology.map((item) => {
    const former = decided.find(({ key, type }) => key === item.key && type === item.type);
    if (!former?.decision) return item;
    const { status, decision } = former;
    const reviewed = TOPOLOGY_REVIEW_FIELDS[item.type ?? ''] ?? [];
    const manualNotice = reviewed.some((field) => decision.fields[field] !== item.fields[field]);
    return { ...item, status, decision, manualNotice };
  });
}

/** Lists all analyses of the run's document, newest first. */
function listRuns({ analyses }: ProjectRecord, { documentId }: AnalysisRecord): AnalysisRecord[] {
  return [...analyses.values()].reverse().filter((run) => run.documentId === documentId);
}
