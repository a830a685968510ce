import { z } from 'zod';
import { listOrEmpty, looseOptional, stringOrEmpty } from '../core/contracts/answerFields.ts';
import type { WorkObject, WorkObjectKind } from '../core/contracts/work.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { isMarkOf } from '../core/display/formatCableMark.ts';
import { nameCableBesideEnds } from '../core/display/nameCable.ts';
import { nameObject } from '../core/display/nameObject.ts';
import { objectPath } from '../core/display/objectPath.ts';
import { sortCables } from '../core/display/sortCables.ts';
import { toSearchText } from '../core/display/toSearchText.ts';

const point = z.object({ id: stringOrEmpty, label: z.string().nullish() });

/** What is read of a cable, from the server's list or from a package. */
export const SearchableCable = z.object({
  id: z.string(),
  cableDesignation: z.string().nullish(),
  label: z.string().nullish(),
  lineIdentifier: z.string().nullish(),
  ends: listOrEmpty(z.object({ side: stringOrEmpty, endpoint: looseOptional(point) })),
  endA: point.nullish(),
  endB: point.nullish(),
  endpoints: z.array(point.nullable()).optional(),
});
export type SearchableCable = z.infer<typeof SearchableCable>;

export interface QuickHit {
  readonly id: string;
  readonly kind: WorkObjectKind | 'Cable';
  readonly label: string;
  readonly detail: string;
  readonly to: string;
}

const hitsShown = 8;

/** A hit with the text that it is found by. */
export interface Searchable {
  readonly hit: QuickHit;
  readonly haystack: string;
}

/** The first objects, then cables, that carry the text in label, address, EVS number or cable ends, or on their sheath. */
export function findQuickHits(search: string, searchables: readonly Searchable[]): QuickHit[] {
  const needle = toSearchText(search).trim();
  const hits: QuickHit[] = [];
  for (const { hit, haystack } of searchables) {
    if (haystack.includes(needle) || (hit.kind === 'Cable' && isMarkOf(needle, hit.id))) hits.push(hit);
    if (hits.length === hitsShown) break;
  }
  return hits;
}

export function listSearchables(
  projectId: string,
  objects: readonly WorkObject[],
  cables: readonly SearchableCable[],
): Searchable[] {
  return [
    ...objects.map((object) => describeObject(projectId, object)),
    ...sortCables(cables).map((cable) => describeCable(projectId, cable, cables)),
  ];
}

function describeObject(projectId: string, object: WorkObject): Searchable {
  const { id, kind } = object;
  const label = nameObject({ label: object.label, kind });
  const address = cleanLabel(object.address, '');
  const evs = (object.assignments ?? []).map(({ evs: number }) => (number ? `evs ${number}` : '')).join(' ');
  return {
    hit: { id, kind, label, detail: address, to: objectPath(projectId, kind, id) },
    // A closure is also written with a slash between its manhole and itself.
    haystack: toSearchText([label, label.replace(' · ', ' / '), address, evs].join(' ')),
  };
}

function describeCable(
  projectId: string,
  cable: SearchableCable,
  cables: readonly SearchableCable[],
): Searchable {
  const { id, lineIdentifier, endA, endB, endpoints = [] } = cable;
  const label = nameCableBesideEnds(cable, cables);
  const points = [endA, endB, ...endpoints].map((point) => cleanLabel(point?.label, ''));
  const ends = [...new Set(points)].filter(Boolean).join(' · ');
  return {
    hit: {
      id,
      kind: 'Cable',
      label,
      detail: ends,
      to: `/projects/${projectId}/cables/${id}`,
    },
    // A random line is written nowhere.
    haystack: toSearchText([label, cleanLabel(lineIdentifier, ''), ends].join(' ')),
  };
}
