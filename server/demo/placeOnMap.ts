import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';

/** Coordinates in the demo company's town. Higher numbers are further out. */
export function placeOnMap(number: number) {
  return { latitude: 52.5 + number / 2000, longitude: Number((13.4 + number / 1500).toFixed(6)) };
}

/**
 * Coordinates in a project outside that town. These projects are side by side. In each of them, higher numbers are
 * further from its centre.
 */
export function placeInProject(
  { projects }: Pick<Records, 'projects'>,
  { id }: ProjectRecord,
  number: number,
) {
  const index = [...projects.keys()].indexOf(id);
  const distance = 0.0005 * Math.sqrt(number);
  // An angle of 2.4 spreads any number of places evenly.
  const latitude = 52.4 + 0.012 * Math.floor(index / 6) + distance * Math.cos(2.4 * number);
  const longitude = 13.06 + 0.02 * (index % 6) + 1.6 * distance * Math.sin(2.4 * number);
  return { latitude: Number(latitude.toFixed(6)), longitude: Number(longitude.toFixed(6)) };
}

export const nowhere = { latitude: null, longitude: null };
