import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { type ObjectSources, ObjectSourcesAnswer } from '../../core/contracts/objectSearch.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';

interface Lookup {
  readonly objectId: string;
  readonly answer: (sources: ObjectSources) => void;
  readonly fail: (error: unknown) => void;
}

const GATHER_MS = 15;
const MOST_LOOKUPS = 50;
const noSources: ObjectSources = { regions: [], total: 0 };

/** Lookups that wait for the next request, by project, kind and page. */
const objectSourceBatches = new Map<string, Lookup[]>();

/**
 * Fetches one page of the places in documents that an object was taken from. Lookups that a screen starts at the
 * same time share a request.
 */
export function loadObjectSources(
  projectId: string,
  kind: EntityKind,
  objectId: string,
  page: number,
): Promise<ObjectSources> {
  return new Promise((answer, fail) => {
    const batch = [projectId, kind, page].join('/');
    const waiting = objectSourceBatches.get(batch);
    const lookups = waiting ?? [];
    lookups.push({ objectId, answer, fail });
    if (waiting) return;
    objectSourceBatches.set(batch, lookups);
    setTimeout(async () => {
      objectSourceBatches.delete(batch);
      const path = apiPath`/projects/${projectId}/object-sources/${kind}`;
      for (let first = 0; first < lookups.length; first += MOST_LOOKUPS) {
        await answerTogether(lookups.slice(first, first + MOST_LOOKUPS), (ids) =>
          apiFetch(withQuery(path, { ids, page })),
        );
      }
    }, GATHER_MS);
  });
}

async function answerTogether(lookups: readonly Lookup[], ask: (ids: string) => Promise<unknown>) {
  try {
    const ids = [...new Set(lookups.map(({ objectId }) => objectId))].join(',');
    const { items } = readAnswer(ObjectSourcesAnswer, await ask(ids));
    for (const { objectId, answer } of lookups) answer(items[objectId] ?? noSources);
  } catch (error) {
    for (const { fail } of lookups) fail(error);
  }
}
