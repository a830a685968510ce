import type { ImportCableEnd, ImportModel } from '../../src/core/contracts/importModel.ts';
import { joinMuffe } from '../../src/core/display/joinMuffe.ts';

type Records = Pick<ImportModel, 'pops' | 'schachts' | 'muffes' | 'kvzs' | 'cables' | 'evsUnits'>;

/** Returns the names that users know, by the keys of the records. */
export function labelRecords(records: Records): ReadonlyMap<string, string> {
  const { pops, schachts, muffes, kvzs, cables, evsUnits } = records;
  return new Map([
    ...pops.map(({ key, designation }) => [key, designation] as const),
    ...schachts.map(({ key, number }) => [key, number] as const),
    ...muffes.map((muffe) => [muffe.key, joinMuffe(muffe.schachtNumber, muffe.designation)] as const),
    ...kvzs.map(({ key, number }) => [key, number] as const),
    ...cables.map(({ key, cableDesignation }) => [key, cableDesignation] as const),
    ...evsUnits.map(({ key, number }) => [key, `EVS ${number}`] as const),
  ]);
}

/** Returns the name of the place at a cable's end. A POP that isn't linked yet is named by its id in the source. */
export function labelPlaces(records: Records): (end: ImportCableEnd) => string {
  const labels = labelRecords(records);
  return ({ key }) => labels.get(key) ?? key.slice(key.indexOf(':') + 1);
}
