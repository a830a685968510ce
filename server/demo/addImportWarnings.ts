import type { Demo } from './Demo.ts';

/** Adds warnings from the import of the project that still have to be checked. */
export function addImportWarnings({ site }: Demo): void {
  site.importWarnings = [
    {
      code: 'HEADER_DETAIL_REZIZ_MISMATCH',
      message: 'Kopfzeile 144 Fasern, Detailplan 96 Fasern.',
      objectKey: 'KVz 1',
      lineage: { sheet: 'KVz 1', rowNumber: 4 },
    },
    {
      code: 'CONDUIT_NO_MICRODUCT_COLOR',
      message: 'Schutzrohr DN50 ohne Rohrfarbe.',
      objectKey: 'KVz 1',
      lineage: { sheet: 'Trassen', rowNumber: 27 },
    },
    { code: 'HOUSE_DROP_NO_OUTGOING_CABLE', message: 'M3 versorgt nur Hausanschlüsse.' },
  ];
}
