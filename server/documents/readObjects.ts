import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { EndpointType, ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { IMPORT_ENTRY_FIELDS } from '../../src/core/contracts/importEntries.ts';
import type { DocumentRecord, TextLine } from '../records/documents.ts';

/** What one line of a document says of one object. */
export interface ReadObject {
  readonly objectType: ImportEntryKind;
  readonly fields: FieldValues;
  readonly pageNumber: number;
  readonly line: TextLine;
}

interface Form {
  readonly objectType: ImportEntryKind;
  readonly pattern: RegExp;
  readonly read: (parts: Readonly<Record<string, string>>) => FieldValues;
}

/** As in "Muffe M9, Schacht S40". */
const forms: readonly Form[] = [
  {
    objectType: 'Pop',
    pattern: /^PoP (?<name>[^,]+), (?<address>.+)$/i,
    read: ({ name, address }) => ({ designation: `PoP ${name}`, address }),
  },
  {
    objectType: 'Evs',
    pattern: /^EVS (?<number>\d+), PoP (?<name>[^,]+)$/i,
    read: ({ number, name }) => ({ number: Number(number), popDesignation: `PoP ${name}` }),
  },
  {
    objectType: 'Schacht',
    pattern: /^Schacht (?<number>[^,]+), (?<address>.+)$/i,
    read: ({ number, address }) => ({ number, address }),
  },
  {
    objectType: 'Muffe',
    pattern: /^Muffe (?<designation>[^,]+), Schacht (?<schachtNumber>[^,]+)$/i,
    read: ({ designation, schachtNumber }) => ({ designation, schachtNumber }),
  },
  {
    objectType: 'Kvz',
    pattern: /^KVz (?<number>[^,]+), (?<address>.+)$/i,
    read: ({ number, address }) => ({ number: `KVz ${number}`, address }),
  },
  {
    objectType: 'CableConnection',
    pattern: /^Kabel (?<name>[^,]+), (?<fibres>\d+) ?F, (?<a>[^,]+?) [–—-] (?<b>[^,]+)$/i,
    read: ({ name, fibres, a = '', b = '' }) => ({
      ...{ cableDesignation: name, rezizCount: Number(fibres), lineIdentifier: `${a} – ${b}` },
      ...(Number(fibres) % USUAL_FIBRES_PER_TUBE === 0 && { fibersPerTube: USUAL_FIBRES_PER_TUBE }),
      ...{ endAType: typeOfEnd(a), endBType: typeOfEnd(b) },
    }),
  },
];

export const USUAL_FIBRES_PER_TUBE = 12;

/** Everything that a document's lines say of objects, in their order. */
export function readObjects({ pages }: Pick<DocumentRecord, 'pages'>): ReadObject[] {
  return pages.flatMap((lines, index) =>
    lines.flatMap((line) => {
      const read = readLine(line.text);
      return read ? { ...read, line, pageNumber: index + 1 } : [];
    }),
  );
}

function readLine(text: string): Pick<ReadObject, 'objectType' | 'fields'> | undefined {
  const plain = text.replace(/\s+/g, ' ').trim();
  for (const { objectType, pattern, read } of forms) {
    const parts = pattern.exec(plain)?.groups;
    const fields = parts && IMPORT_ENTRY_FIELDS[objectType].safeParse(read(parts)).data;
    if (fields) return { objectType, fields: dropMissing(fields) };
  }
  return undefined;
}

/** The names at both ends of a cable's run. */
export function readRun({ lineIdentifier }: FieldValues): string[] {
  const names = String(lineIdentifier ?? '').split(/\s+[–—-]\s+/);
  return names.length === 2 ? names : [];
}

function typeOfEnd(name: string): EndpointType | undefined {
  if (/^PoP /i.test(name)) return 'POP';
  if (/^KVz /i.test(name)) return 'KVZ';
  return /^(Muffe |M\d)/i.test(name) ? 'MUFFE' : undefined;
}

function dropMissing(fields: FieldValues): FieldValues {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
}
