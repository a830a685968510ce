import type { ImportCableEnd, ImportModel } from '../../src/core/contracts/importModel.ts';

type Places = Pick<ImportModel, 'pops' | 'muffes' | 'kvzs'>;

/** How the places at the ends of cables are called. A POP that nobody has linked yet goes by the id of its source. */
export function labelPlaces({ pops, muffes, kvzs }: Places): (end: ImportCableEnd) => string {
  const labels = new Map([
    ...pops.map(({ key, designation }) => [key, designation] as const),
    ...muffes.map((muffe) => [muffe.key, labelMuffe(muffe.schachtNumber, muffe.designation)] as const),
    ...kvzs.map(({ key, number }) => [key, number] as const),
  ]);
  return ({ key }) => labels.get(key) ?? key.slice(key.indexOf(':') + 1);
}

export function labelMuffe(schachtNumber: string, designation: string): string {
  return `${schachtNumber} / ${designation}`;
}
