import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { Reading } from './Reading.ts';
import type { PopReading } from './readPop.ts';

/**
 * Places, cables and EVS. A record's key is its kind and the id that its sheet gives it, so "muffe:M-1" for the row
 * with the MuffeId "M-1".
 */
export type NetworkReading = Pick<ImportModel, 'schachts' | 'muffes' | 'kvzs' | 'cables' | 'evsUnits'>;

export function readNetwork(_reading: Reading, _pop: PopReading): NetworkReading {
  return { schachts: [], muffes: [], kvzs: [], cables: [], evsUnits: [] };
}
