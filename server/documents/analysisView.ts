/*
 * Turns a stored analysis run and its proposed edges into the shapes that the contracts define. A
 * run holds only the ids of its entries, so they are looked up in the project first and then feed
 * both the counts and the summary. The summary stays null until the run has a publication time,
 * while progress and counts are given before that too.
 */
import type { AnalysisJob, ProposedEdge } from '../../src/core/contracts/recognition.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { entryView } from '../views/entryView.ts';
import { analysisProgress } from './analysisProgress.ts';
import { countTopology } from './topologyProblems.ts';

export function analysisView(project: ProjectRecord, run: AnalysisRecord, now: number): AnalysisJob {
  const { id, version, createdAt, errorCode, cancelRequestedAt } = run;
  const { pages } = found(project.documents.get(run.documentId));
  const entries = entriesOf(project, run);
  // An entry without a recognition counts as REVIEW, so it raises reviewCount instead of being
  // missed by both counts.
  const categories = entries.map(({ recognition }) => recognition?.category ?? 'REVIEW');
  return {
    ...{ id, version, createdAt, errorCode, algorithmVersion: HANDLER_VERSION },
    ...analysisProgress(run, pages.length, now),
    objectCount: entries.length,
    conflictCount: categories.filter((category) => category === 'CONFLICT').length,
    reviewCount: categories.filter((category) => category === 'REVIEW' || category === 'UNRECOGNIZED').length,
    cancelRequested: cancelRequestedAt !== null,
    summary: run.publishedAt === null ? null : summarize(run, entries),
  };
}

const HANDLER_VERSION = '1.0';

function summarize(
  run: AnalysisRecord,
  entries: readonly EntryRecord[],
): NonNullable<AnalysisJob['summary']> {
  const counts: Record<string, number> = {};
  for (const { objectType } of entries) counts[objectType] = (counts[objectType] ?? 0) + 1;
  const topologyCounts = countTopology(run.topology);
  // One cable end without an owner is enough to lack the route proof. A run without entries lacks
  // it whatever its topology says.
  const missing = [
    ...(topologyCounts.cableEndsWithoutOwner > 0 || entries.length === 0 ? ['VECTOR_ROUTE_PROOF'] : []),
    ...(topologyCounts.candidateCableSegments === 0 ? ['FULL_CABLE_LABEL'] : []),
  ];
  // The empty run has to be tested first: its `missing` isn't empty either, so it would otherwise
  // be reported as PARTIALLY_SUPPORTED.
  const status =
    entries.length === 0 ? 'UNSUPPORTED' : missing.length > 0 ? 'PARTIALLY_SUPPORTED' : 'SUPPORTED';
  return {
    compatibility: { handlerId: 'network-labels', handlerVersion: HANDLER_VERSION, status, missing },
    ...{ topologyCounts, counts, warnings: [...run.warnings] },
  };
}

export function edgeView(project: ProjectRecord, edge: AnalysisRecord['edges'][number]): ProposedEdge {
  const viewOf = (id: string | null) => {
    const entry = project.importEntries.get(id ?? '');
    // An end without a matching entry gives null, so an edge can be shown with one side open.
    return entry ? entryView(project, entry) : null;
  };
  return { ...edge, sourceEntry: viewOf(edge.sourceEntryId), targetEntry: viewOf(edge.targetEntryId) };
}

export function entriesOf({ importEntries }: ProjectRecord, { entryIds }: AnalysisRecord): EntryRecord[] {
  return entryIds.map((id) => found(importEntries.get(id)));
}
