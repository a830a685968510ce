import { type QueryClient, queryOptions, skipToken } from '@tanstack/react-query';
import { z } from 'zod';
import { type ApiPath, apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchAnswer, searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { Post } from '../../core/api/settleWrite.ts';
import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../core/contracts/editing.ts';
import type { Version } from '../../core/contracts/fields.ts';
import {
  ApplicationItem,
  ApplicationItemsInput,
  ApplicationItemsSaved,
  ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { readAnswer, readListing } from '../../core/contracts/readAnswer.ts';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { isStaleWrite } from '../../editing/forms/useVersionedForm.ts';
import { sendStep } from '../sendStep.ts';

/** An item with the version that its import had when the item was loaded. */
export interface SeenItem {
  readonly item: ApplicationItem;
  readonly version: Version;
}

/** An import's project and its path on the server. */
interface ImportPlace {
  readonly projectId: string;
  readonly path: ApiPath;
}

const MOST_IDS = 100;
const ItemsChange = ApplicationItemsInput.extend({ ids: z.array(z.string()) });
type ItemsChange = z.infer<typeof ItemsChange>;

/** Describes the confirmation of any number of items. Send it with `confirmInSlices`. */
export function confirmItems(place: ImportPlace, seen: Pick<ItemsChange, 'version' | 'ids' | 'reason'>) {
  const change = { ...seen, selected: true, confirmed: true };
  const search = searchConfirmed(place, seen);
  return serverWrite<ItemsChange>('PATCH', joinPaths(place.path, apiPath`/items`), change, search, {
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
    versionOf: place.path,
    readVersion: (answer) => readAnswer(ApplicationItemsSaved, answer).version,
  });
}

/**
 * Sends the items in slices, since the server limits their number per request. Each request contains the version
 * that the previous one has returned.
 */
export async function confirmInSlices(
  cache: QueryClient,
  post: Post,
  place: ImportPlace,
  write: ServerWrite,
) {
  const { ids, version: first, reason } = ItemsChange.parse(write.body);
  let version = first;
  for (let start = 0; start < ids.length; start += MOST_IDS) {
    const slice = confirmItems(place, { version, ids: ids.slice(start, start + MOST_IDS), reason });
    version = readAnswer(ApplicationItemsSaved, await sendStep(cache, post, slice)).version;
  }
  return { version };
}

function searchConfirmed(
  { projectId, path }: ImportPlace,
  { version, ids }: Pick<ItemsChange, 'version' | 'ids'>,
): PrepareSearch {
  const lastVersion = version + Math.ceil(ids.length / MOST_IDS);
  const confirmed = withQuery(path, { status: 'CONFIRMED', section: 'ALL' });
  const query = readAllQuery(queryKeys.importApplication(projectId, confirmed), confirmed, ApplicationItem);
  return searchAnswer(query, (rows) => {
    const done = new Set(rows.filter(({ selected }) => selected).map(({ id }) => id));
    return ids.every((id) => done.has(id)) ? { version: lastVersion } : undefined;
  });
}

/** Describes a change of one item. Send it with `changeItem`. */
export function describeChange(place: ImportPlace, item: ApplicationItem, change: ApplicationItemsInput) {
  const search = searchChange(itemQuery(place, item), (now) => now !== null && holds(now.item, change));
  return serverWrite<ApplicationItemsInput>('PATCH', joinPaths(place.path, apiPath`/items`), change, search, {
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
    versionOf: place.path,
  });
}

/**
 * Changes one item. Changes of other items also increment the import's version. As long as only other items have
 * changed, the write is sent again with the new version.
 */
export async function changeItem(
  write: ServerWrite,
  post: Post,
  path: ApiPath,
  seen: SeenItem,
): Promise<unknown> {
  try {
    return await post(write);
  } catch (error) {
    const { version } = write.body;
    if (!isStaleWrite(error) || Number(version) < seen.version) throw error;
    const current = await findItem(path, seen.item);
    if (!current || current.version === version) throw error;
    // The item may already contain the change: users confirm it again while the list shows it as unconfirmed.
    const isMade = holds(current.item, ApplicationItemsInput.parse(write.body));
    if (!isMade && !isUnchanged(seen.item, current.item)) throw error;
    const next = { ...write, body: { ...write.body, version: current.version } };
    return await changeItem(next, post, path, seen);
  }
}

/** Finds the current state of an item, whichever page and filter the list shows. */
export function itemQuery({ projectId, path }: ImportPlace, item: ApplicationItem | undefined) {
  return queryOptions({
    queryKey: queryKeys.importApplication(projectId, path, item?.id ?? 'none'),
    queryFn: item ? ({ signal }) => findItem(path, item, signal) : skipToken,
  });
}

async function findItem(
  path: ApiPath,
  { id, objectType }: ApplicationItem,
  signal?: AbortSignal,
): Promise<SeenItem | null> {
  for (let page = 1; ; page++) {
    const pagePath = withQuery(path, { page, status: 'ALL', section: 'ALL', objectType });
    const answer = await apiFetch(pagePath, { signal, timeoutMs: LONG_REQUEST_TIMEOUT_MS });
    const { items, total, application } = readListing(ImportApplication, answer).data;
    const item = items.find((candidate) => candidate.id === id);
    if (item) return { item, version: application.version };
    if (page * PAGE_SIZE >= total) return null;
  }
}

function holds(item: ApplicationItem, change: ApplicationItemsInput): boolean {
  const { fields = item.fields, targetId, action, confirmed, selected } = change;
  return (
    canonicalJson(pickFilled(fields)) === canonicalJson(pickFilled(item.fields)) &&
    [undefined, null, item.targetId].includes(targetId) &&
    [undefined, item.action].includes(action) &&
    [undefined, item.confirmed].includes(confirmed) &&
    [undefined, item.selected].includes(selected)
  );
}

function pickFilled(fields: FieldValues): FieldValues {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null && value !== ''));
}

/**
 * Whether the current item has the values that the user has seen, so that a write overwrites no colleague's change.
 */
function isUnchanged(seen: ApplicationItem, current: ApplicationItem): boolean {
  return JSON.stringify(writtenPart(seen)) === JSON.stringify(writtenPart(current));
}

function writtenPart({ fields, action, targetId, confirmed, selected }: ApplicationItem) {
  return [
    Object.entries(fields).sort(([a], [b]) => (a < b ? -1 : 1)),
    action,
    targetId ?? null,
    confirmed,
    selected,
  ];
}
