import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import { TOPOLOGY_REVIEW_FIELDS, type TopologyItem } from '../../src/core/contracts/recognition.ts';
import type { Change } from '../Change.ts';
import { deriveTopology } from '../documents/deriveTopology.ts';
import { isSameObject } from '../documents/isSameObject.ts';
import { isWithin } from '../documents/isWithin.ts';
import { proposeEdges } from '../documents/proposeEdges.ts';
import { type ReadObject, readObjects, readRun } from '../documents/readObjects.ts';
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
 * Brings what stands in the document into its import draft, with the places where it was read. What is there already is
 * found again and keeps what somebody has typed or decided.
 */
export function publishAnalysis(project: ProjectRecord, run: AnalysisRecord, change: Change): void {
  const document = found(project.documents.get(run.documentId));
  document.draftId ??= change.newId();
  const read = readObjects(document);
  const findings: Finding[] = [];
  for (const one of read) {
    const taken = new Set(findings.map(({ entry }) => entry));
    findings.push(placeFinding(project, document, change, one, taken));
  }
  const entries = [...new Set(findings.map(({ entry }) => entry))];
  for (const entry of entries) {
    const first = found(findings.find((finding) => finding.entry === entry));
    updateFields(entry, first.read.fields);
    entry.analysisId = run.id;
  }
  judgeDraft(project, document, entries);
  Object.assign(run, {
    publishedAt: change.at,
    entryIds: entries.map(({ id }) => id),
    evidence: findings.flatMap((finding) => listEvidence(finding, change)),
    edges: keepReviewed(project, run, proposeEdges(findings)),
    topology: keepDecisions(project, run, deriveTopology(run.id, read)),
    warnings: listWarnings(document, run, read),
  });
  logAtDocument(project, change, 'DOCUMENT_ANALYSED', document);
}

/** The entry that a line belongs to, and the region that marks the line. */
function placeFinding(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  read: ReadObject,
  taken: ReadonlySet<EntryRecord>,
): Finding {
  const { objectType, fields, pageNumber, line } = read;
  const entries = [...project.importEntries.values()].filter(
    (entry) => entry.documentId === document.id && entry.objectType === objectType,
  );
  // A merged entry has several lines, also in every later run.
  for (const entry of entries) {
    const region = entry.regionIds
      .map((id) => found(project.regions.get(id)))
      .find((candidate) => candidate.pageNumber === pageNumber && isWithin(line.rectangle, candidate));
    if (region) return { read, region, entry };
  }
  const known = entries.find(
    (entry) => !taken.has(entry) && isSameObject(objectType, entry.foundFields ?? entry.fields, fields),
  );
  const entry =
    known ?? createEntry(project, document, change, ImportEntryInput.parse({ objectType, fields }));
  const region: RegionRecord = {
    ...{ id: change.newId(), documentId: document.id, pageNumber, ...line.rectangle },
    selectionType: objectType === 'CableConnection' ? 'CABLE' : 'OBJECT',
    note: 'EXPLICIT_TEXT',
    origin: null,
    entryId: entry.id,
    version: 0,
  };
  project.regions.set(region.id, region);
  entry.regionIds.push(region.id);
  return { read, region, entry };
}

/** What somebody has edited or reviewed stays; where the document says something else, the entry tells it. */
function updateFields(entry: EntryRecord, read: FieldValues): void {
  const isEdited =
    entry.foundFields === null || canonicalJson(entry.foundFields) !== canonicalJson(entry.fields);
  const isUntouched = !isEdited && (entry.status === 'NEW' || entry.status === 'CONFLICT');
  if (isUntouched && canonicalJson(entry.fields) !== canonicalJson(read)) {
    Object.assign(entry, { fields: read, version: entry.version + 1, comparisonToken: null });
  }
  entry.foundFields = read;
}

/** Concluded from a line, and not read in it. */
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
  return pages.flatMap((lines, index) => {
    const pageNumber = index + 1;
    if (lines.length === 0) return { pageNumber, code: ocr ? 'OCR_FAILED' : 'OCR_DISABLED' };
    const isTold = read.some((one) => one.pageNumber === pageNumber);
    return isTold ? [] : { pageNumber, code: 'NO_TECHNICAL_LABELS' };
  });
}

/** What a reviewer has said of a proposed connection in an earlier run holds on, here and in the topology. */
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

/** All of the same document, the newest first. */
function listRuns({ analyses }: ProjectRecord, { documentId }: AnalysisRecord): AnalysisRecord[] {
  return [...analyses.values()].reverse().filter((run) => run.documentId === documentId);
}
