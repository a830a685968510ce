/*
 * Turns the connections recognized in a document into findings for an audit. Undecided items are
 * selected by kind, and each can then be shown with its priority, its evidence and what is still
 * missing. Whether an item is in conflict or unconnected decides most of these values, so the
 * helpers test the conflict first and share one check for the missing end.
 */
import type { AuditFinding, FindingKind } from '../../src/core/contracts/projectAudit.ts';
import type { TopologyItem } from '../../src/core/contracts/recognition.ts';
import { settledFields } from '../documents/topologyProblems.ts';
import type { AnalysisRecord } from '../records/documents.ts';

/** Lists the document's connections of one kind of finding that nobody has decided on yet. */
export function listFindings({ topology }: AnalysisRecord, kind: FindingKind): TopologyItem[] {
  return topology.filter((item) => item.type && item.status === 'NEW' && kindOf(item) === kind);
}

/**
 * The order of the checks matters: a conflict that also lacks an end is listed under 'conflicts'
 * only, and an EXACT item without an end still counts as 'missing'. An EXACT item with its ends
 * known gives undefined, which equals no kind, so it is left out of every list.
 */
function kindOf(item: TopologyItem): FindingKind | undefined {
  if (item.category === 'CONFLICT') return 'conflicts';
  if (isUnconnected(item)) return 'missing';
  return item.category === 'EXACT' ? undefined : 'open';
}

/** Whether it is unknown where the cable ends, or which cable continues it. */
function isUnconnected(item: TopologyItem): boolean {
  // A continuity needs the segment that continues the cable. Any other item needs an owner, but
  // only if it names a cable at all; without a designation it isn't unconnected.
  const { ownerKey, targetSegmentKey } = settledFields(item);
  return item.type === 'CABLE_CONTINUITY' ? !targetSegmentKey : !!item.fields.cableDesignation && !ownerKey;
}

export function findingView({ id: jobId, documentId }: AnalysisRecord, item: TopologyItem): AuditFinding {
  const { id, version, type, category, status, sources } = item;
  const fields = settledFields(item);
  const { cableDesignation, targetCableDesignation } = fields;
  return {
    ...{ id, version, type, category, status, fields, jobId, documentId },
    priority: priorityOf(item),
    evidenceClass: evidenceOf(item),
    sourceCable: nameOf(cableDesignation),
    targetCable: nameOf(targetCableDesignation),
    resolution: targetCableDesignation ? { documentStatus: category } : null,
    missing: listMissing(item),
    conflictEvidence: type === 'SOURCE_CONTRADICTION' ? compareReadings(item) : null,
    sources: sources.map(({ pageNumber, rectangle }) => ({ pageNumber, rectangle })),
  };
}

/**
 * A contradiction within the sources ranks above every category, so it is a BLOCKER even when its
 * category is CONFLICT.
 */
function priorityOf(item: TopologyItem): AuditFinding['priority'] {
  if (item.type === 'SOURCE_CONTRADICTION') return 'BLOCKER';
  if (item.category === 'CONFLICT') return 'HIGH';
  return isUnconnected(item) ? 'MEDIUM' : 'LOW';
}

function evidenceOf(item: TopologyItem): AuditFinding['evidenceClass'] {
  const { type, category } = item;
  // This comes first because an item without a known end proves no connection, whatever its type
  // says.
  if (category === 'CONFLICT' || isUnconnected(item)) return 'UNRESOLVED';
  if (type?.startsWith('SPLICE_') || type?.startsWith('EVS_')) return 'PLANNED_CONNECTION';
  return type === 'CABLE_CONTINUITY' ? 'GRAPHICAL_PROXIMITY' : 'PHYSICAL_CONNECTION';
}

/** Codes for what is still needed to decide on the finding. */
function listMissing(item: TopologyItem): string[] {
  const { type, category } = item;
  if (type === 'SOURCE_CONTRADICTION') return ['DOCUMENTED_VALUE_DECISION'];
  if (category === 'CONFLICT') return ['SOURCE_CONFLICT_DECISION'];
  if (type === 'CABLE_CONTINUITY') return ['SEGMENT_BOUNDARY_OR_EXPLICIT_ROUTE_PROOF'];
  // An unconnected item needs both codes, the physical end and then the confirmation. A connected
  // one needs only the confirmation.
  return [...(isUnconnected(item) ? ['PHYSICAL_END_CONTEXT'] : []), 'ADMIN_CONFIRMATION'];
}

/**
 * The two contradicting values: one from the first source, the other from the next source with a different text.
 */
function compareReadings({ fields, sources }: TopologyItem): AuditFinding['conflictEvidence'] {
  const [text] = sources;
  // With source texts A, A, B this picks the third source. If all texts are equal, or there are no
  // sources, nothing is found and value B is shown without a place.
  const drawing = sources.find(({ rawText }) => rawText !== text?.rawText);
  return {
    valueA: { value: fields.textValue, source: text && placeOf(text) },
    valueB: { value: fields.graphicValue, source: drawing && placeOf(drawing) },
  };
}

function placeOf({ pageNumber, rectangle }: TopologyItem['sources'][number]) {
  return { pageNumber, rectangle };
}

/**
 * The settled fields are untyped here, so anything but a string is shown as null.
 */
function nameOf(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
