import type { MapObject } from '../../core/contracts/mapModel.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { toSearchText } from '../../core/display/toSearchText.ts';
import { hasCoordinates } from './mapModelFromPackage.ts';
import { nameMapObject } from './nameMapObject.ts';

export type MapFilter = 'ALL' | 'MISSING' | MapObject['kind'];

/** Finds the objects that match the filter and have the search text in their name, address or newest comments. */
export function findMapObjects(
  objects: readonly MapObject[],
  filter: MapFilter,
  search: string,
): readonly MapObject[] {
  const sought = toSearchText(search).trim();
  return objects.filter((object) => isAdmitted(object, filter) && describe(object).includes(sought));
}

function isAdmitted(object: MapObject, filter: MapFilter): boolean {
  if (filter === 'MISSING') return !hasCoordinates(object);
  return filter === 'ALL' || object.kind === filter;
}

// Cached, since each typed letter searches the same objects again.
const descriptions = new WeakMap<MapObject, string>();

function describe(object: MapObject): string {
  const known = descriptions.get(object);
  if (known !== undefined) return known;
  const texts = [
    nameMapObject(object),
    cleanLabel(object.address, ''),
    ...object.comments.map(({ text }) => text),
  ];
  const description = toSearchText(texts.join(' '));
  descriptions.set(object, description);
  return description;
}
