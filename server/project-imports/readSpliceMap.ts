import type { ImportMuffe } from '../../src/core/contracts/importModel.ts';
import type { Reading, Row } from './Reading.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { Tube } from './Tube.ts';

/** What a row of the sheet SpliceMap does with the tubes that it names. */
export type SpliceLine = {
  readonly key: string;
  readonly row: Row<'SpliceMap'>;
  readonly muffe: ImportMuffe;
} & (
  | { readonly kind: 'SPLICE'; readonly source: Tube; readonly target: Tube; readonly isTransit: boolean }
  | { readonly kind: 'HOUSE_DROP'; readonly source: Tube }
  | { readonly kind: 'RESERVE'; readonly tubes: readonly Tube[]; readonly referenceEvsNumber: number | null }
);

export function readSpliceMap(reading: Reading, { muffes, cables }: NetworkReading): SpliceLine[] {
  const muffesByKey = new Map(muffes.map((muffe) => [muffe.key, muffe]));
  const cablesByKey = new Map(cables.map((cable) => [cable.key, cable]));
  const findTube = (cableId: string, tube: string): Tube | null => {
    const cable = cablesByKey.get(`cable:${cableId}`);
    const number = Number(tube);
    const isThere = cable && Number.isInteger(number) && number >= 1 && number <= cable.tubeCount;
    return isThere ? { cable, number } : null;
  };
  return reading.rows('SpliceMap').flatMap((row): SpliceLine[] => {
    const muffe = muffesByKey.get(`muffe:${row.text('MuffeId')}`);
    if (muffe === undefined) return [];
    const line = { key: `splice:${row.number}`, row, muffe };
    const source = findTube(row.text('IncomingCableId'), row.text('IncomingHkBd'));
    const target = findTube(row.text('OutgoingCableId'), row.text('OutgoingBd'));
    const type = row.text('SpliceType').toUpperCase();
    if (type === 'RESERVE') {
      const tubes = [target, source].filter((tube) => tube !== null);
      const referenceEvsNumber = Number(row.text('ReferenceEvs')) || null;
      return [{ ...line, kind: 'RESERVE', tubes, referenceEvsNumber }];
    }
    if (source === null) return [];
    if (target === null) return type === 'HOUSE_DROP' ? [{ ...line, kind: 'HOUSE_DROP', source }] : [];
    return [{ ...line, kind: 'SPLICE', source, target, isTransit: type === 'TRANSIT' }];
  });
}
