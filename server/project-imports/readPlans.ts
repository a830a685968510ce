import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { Reading } from './Reading.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { PopReading } from './readPop.ts';

export type PlanReading = Pick<ImportModel, 'muffePlans' | 'popPlans' | 'spliceMapRows'>;

/** The splice plans of the closures and of the POP, and whatever tube they leave out. */
export function readPlans(_reading: Reading, _pop: PopReading, _network: NetworkReading): PlanReading {
  return { muffePlans: [], popPlans: [], spliceMapRows: [] };
}
