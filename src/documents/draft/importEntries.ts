import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { holds, searchAllIn, searchAnswer } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery, readQuery } from '../../core/api/readQuery.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  ImportEntry,
  type ImportEntryInput,
  ImportEntryPage,
  type ImportEntryUpdateInput,
} from '../../core/contracts/importEntries.ts';
import { readProposal } from './entryForm.ts';

/** The import draft that contains the entries. */
export interface DraftPlace {
  readonly projectId: string;
  readonly revisionId: string;
}

function entriesPath({ projectId, revisionId }: DraftPlace) {
  return apiPath`/projects/${projectId}/import-drafts/${revisionId}/entries`;
}

export function entryPath(place: DraftPlace, entryId: string) {
  return joinPaths(entriesPath(place), apiPath`/${entryId}`);
}

export function entryQuery(place: DraftPlace, entryId: string) {
  const path = entryPath(place, entryId);
  return readQuery(queryKeys.importEntries(place.projectId, path), path, ImportEntry);
}

interface EntryFilter {
  readonly status: string;
  readonly objectType: string;
  readonly search: string;
}

export function entriesQuery(place: DraftPlace, page: number, { status, objectType, search }: EntryFilter) {
  const path = withQuery(entriesPath(place), {
    page,
    search,
    status: status || undefined,
    objectType: objectType || undefined,
  });
  return readQuery(queryKeys.importEntries(place.projectId, path), path, ImportEntryPage);
}

export function createEntry(place: DraftPlace, input: ImportEntryInput): ServerWrite {
  const path = entriesPath(place);
  const { objectType } = input;
  const alike = withQuery(path, { status: 'NEW', objectType });
  const search = searchAllIn(
    readAllQuery(queryKeys.importEntries(place.projectId, alike), alike, ImportEntry),
    (entry) => entry.regions.length === 0 && holds(readProposal(entry), input),
  );
  return serverWrite<ImportEntryInput>('POST', path, input, search);
}

export function updateEntry(place: DraftPlace, entryId: string, input: ImportEntryUpdateInput): ServerWrite {
  const search = searchAnswer(entryQuery(place, entryId), (now) =>
    holds(readProposal(now), input) ? now : undefined,
  );
  return serverWrite<ImportEntryUpdateInput>('PATCH', entryPath(place, entryId), input, search);
}
