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

/** The members of a cable that the search needs, both in the server's list and in packages. */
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

/** A possible hit, and the text in which the search looks for it. */
export interface Searchable {
  readonly hit: QuickHit;
  readonly haystack: string;
}

/**
 * Returns the first hits, objects before cables. Objects are found by label, address and EVS number; cables by
 * name, line, ends and the mark on their sheath.
 */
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
    // The label contains "manhole · closure", but users also type "manhole / closure".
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
    // `cleanLabel` drops a random `lineIdentifier`, which isn't written on any cable.
    haystack: toSearchText([label, cleanLabel(lineIdentifier, ''), ends].join(' ')),
  };
}
