import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { Reading } from './Reading.ts';
import { type CableReading, readCables } from './readCables.ts';
import { readEvsUnits } from './readEvs.ts';
import { readKvzs, readMuffes, readSchachts } from './readPlaces.ts';
import type { PopReading } from './readPop.ts';

/**
 * Places, cables and EVS. The key of a record consists of its kind and its id in the sheet: "muffe:M-1" for the row
 * with the MuffeId "M-1".
 */
export type NetworkReading = Pick<ImportModel, 'schachts' | 'muffes' | 'kvzs' | 'cables' | 'evsUnits'> &
  Pick<CableReading, 'withoutEnds' | 'withoutTubes'>;

export function readNetwork(reading: Reading, pop: PopReading): NetworkReading {
  const muffes = readMuffes(reading);
  const schachts = readSchachts(reading, muffes);
  const cableReading = readCables(reading, pop);
  const kvzs = readKvzs(reading, cableReading);
  return { schachts, muffes, kvzs, evsUnits: readEvsUnits(reading, pop), ...cableReading };
}
