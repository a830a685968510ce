import { z } from 'zod';
import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ServerWrite, sendWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import {
  type ApplicationItem,
  ApplicationItemsInput,
  ApplicationItemsSaved,
  ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { isStaleWrite } from '../../editing/useVersionedForm.ts';

/** An item with the version of its import in which it was so. */
export interface SeenItem {
  readonly item: ApplicationItem;
  readonly version: Version;
}

const MOST_IDS = 100;
const ItemsChange = ApplicationItemsInput.extend({ ids: z.array(z.string()) });

/** Changes any number of items: each request goes on from the version that the one before has led to. */
export async function changeInSlices(write: ServerWrite): Promise<unknown> {
  const { ids, version: first, ...change } = ItemsChange.parse(write.body);
  let version = first;
  for (let start = 0; start < ids.length; start += MOST_IDS) {
    const body = { ...change, version, ids: ids.slice(start, start + MOST_IDS) };
    version = ApplicationItemsSaved.parse(await sendWrite({ ...write, body })).version;
  }
  return { version };
}

/**
 * Changes one item. A colleague's change of any other one raises the version of the import, too: as long as this one is
 * as it was seen, the change goes on from there.
 */
export async function changeItem(write: ServerWrite, path: ApiPath, seen: SeenItem): Promise<unknown> {
  try {
    return await sendWrite(write);
  } catch (error) {
    if (!isStaleWrite(error) || write.body.version !== seen.version) throw error;
    const current = await findItem(path, seen.item);
    if (!current || !isUnchanged(seen.item, current.item)) throw error;
    return await sendWrite({ ...write, body: { ...write.body, version: current.version } });
  }
}

/** The item as it is now, on whichever page and under whichever filter. */
export async function findItem(
  path: ApiPath,
  { id, objectType }: Pick<ApplicationItem, 'id' | 'objectType'>,
  signal?: AbortSignal,
): Promise<SeenItem | null> {
  for (let page = 1; ; page++) {
    const pagePath = withQuery(path, { page, status: 'ALL', section: 'ALL', objectType });
    const { items, total, application } = ImportApplication.parse(await apiFetch(pagePath, { signal }));
    const item = items.find((candidate) => candidate.id === id);
    if (item) return { item, version: application.version };
    if (page * PAGE_SIZE >= total) return null;
  }
}

/** Whether a form for the one overwrites nothing of the other. */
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
