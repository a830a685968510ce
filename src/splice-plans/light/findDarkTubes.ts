import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { Light, Surroundings } from './followLight.ts';
import { createTubeWalk } from './followTube.ts';
import { judgeTubes } from './judgeTubes.ts';
import { listLitFrom } from './listLitFrom.ts';
import { measureDistances } from './measureDistances.ts';
import { indexUse, type UsedTube } from './PlanUse.ts';

export type TubeLight = Pick<Light, 'darkSources' | 'lacksPop'>;

/** Which of these tubes would bring a closure no light by the plans in force, its own among them. */
export function findDarkTubes(
  ownerId: string,
  tubes: readonly UsedTube[],
  network: readonly PlanningCable[],
  paths: Surroundings['paths'],
): TubeLight {
  const cables = network.filter(({ ends }) => ends.some(({ endpoint }) => endpoint.id === ownerId));
  const distances = measureDistances(network);
  const use = indexUse({ ownerId, cables, tubes, reserved: new Set(), splices: [] });
  const litFromHere = listLitFrom(ownerId, cables, network, distances);
  const { darkSources } = judgeTubes(use, createTubeWalk([], paths), litFromHere);
  return { darkSources, lacksPop: !distances.has(ownerId) };
}
