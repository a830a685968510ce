import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { searchAllIn, searchAnswer } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery, readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import {
  QualityReport,
  type ReferenceInput,
  type ReferenceList,
  ReferenceRecord,
  ReferenceRecordPage,
} from '../../core/contracts/referenceData.ts';
import { documentPath } from '../documentPaths.ts';

export interface DocumentPlace {
  readonly projectId: string;
  readonly documentId: string;
}

/** Empty values don't filter the list. */
export interface ReferenceFilter {
  readonly objectType: string;
  readonly pageNumber: string;
  readonly status: string;
  readonly code: string;
}

export const noFilter: ReferenceFilter = { objectType: '', pageNumber: '', status: '', code: '' };

function referencePath({ projectId, documentId }: DocumentPlace, list: ReferenceList | 'quality') {
  return joinPaths(documentPath(projectId, documentId), apiPath`/reference/${list}`);
}

export function referencesQuery(
  place: DocumentPlace,
  list: ReferenceList,
  page: number,
  { objectType, pageNumber, status, code }: ReferenceFilter,
  runId: string | undefined,
) {
  const isIssue = list === 'issues';
  const path = withQuery(referencePath(place, list), {
    page,
    objectType: objectType || undefined,
    pageNumber: pageNumber || undefined,
    status: status || undefined,
    code: (isIssue && code) || undefined,
    jobId: isIssue ? runId : undefined,
  });
  return readQuery(queryKeys.referenceData(place.projectId, path), path, ReferenceRecordPage);
}

export function qualityQuery(
  place: DocumentPlace,
  page: number,
  { objectType, pageNumber, status }: ReferenceFilter,
  runId: string | undefined,
) {
  const path = withQuery(referencePath(place, 'quality'), {
    page,
    objectType: objectType || undefined,
    pageNumber: pageNumber || undefined,
    kind: status || undefined,
    jobId: runId,
  });
  return readQuery(queryKeys.referenceData(place.projectId, path), path, QualityReport, {
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
}

/** All items of a list, regardless of the filter. */
export function allReferencesQuery(place: DocumentPlace, list: ReferenceList) {
  const path = referencePath(place, list);
  return readAllQuery(queryKeys.referenceData(place.projectId, path), path, ReferenceRecord);
}

export function createReference(
  place: DocumentPlace,
  list: ReferenceList,
  input: ReferenceInput,
): ServerWrite {
  const path = referencePath(place, list);
  const search = searchAllIn(allReferencesQuery(place, list), (row) => holds(row, input));
  // `versionOf` has no effect here, since a new item has no version. Only the type asks for it.
  return serverWrite<ReferenceInput>('POST', path, input, search, { versionOf: path });
}

export function updateReference(
  place: DocumentPlace,
  list: ReferenceList,
  { id }: ReferenceRecord,
  input: ReferenceInput,
): ServerWrite {
  const path = joinPaths(referencePath(place, list), apiPath`/${id}`);
  const search = searchAnswer(allReferencesQuery(place, list), (rows) =>
    rows.find((row) => row.id === id && holds(row, input)),
  );
  return serverWrite<ReferenceInput>('PATCH', path, input, search);
}

function holds(record: ReferenceRecord, { version, ...input }: ReferenceInput): boolean {
  const stored = new Map<string, unknown>(Object.entries(record));
  return Object.entries(input).every(
    ([name, value]) => canonicalJson(stored.get(name)) === canonicalJson(value),
  );
}
