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

const KIND = '(?:PoP|EVS|Schacht|Muffe|KVz|Kabel)';
const LABEL = new RegExp(`(?<!\\p{L})${KIND} [^,]{1,100},`, 'iu');
const KINDS = new RegExp(`(?<!\\p{L})${KIND}(?!\\p{L})`, 'giu');
const BEGINNING = new RegExp(`^${KIND}(?!\\p{L})`, 'iu');
const BROKEN_END = new RegExp(`(?:[,–‐-]|,\\s\\d{5}|(?<!\\p{L})${KIND})$`, 'iu');
const ADDRESS_WITHOUT_NUMBER = /^(?:PoP|Schacht|KVz) [^,]+,\D+$/i;
const HOUSE_NUMBER = /(?:^| )\d{1,3} ?[a-z]?(?:,|$)/i;

/** Whether it is a label of its own, however close it stands to another. */
export function beginsLabel(text: string): boolean {
  return text.search(LABEL) === 0;
}

/** The labels that a text holds, where they stand as close together as words. */
export function splitLabels(text: string): string[] {
  for (const { index } of text.matchAll(KINDS)) {
    const [first, rest] = [text.slice(0, index), text.slice(index)];
    if (index > 0 && beginsLabel(rest) && readLine(first)) return [first, ...splitLabels(rest)];
  }
  return [text];
}

/** Whether a label ends in the middle. */
export function isBroken(text: string): boolean {
  return (BEGINNING.test(text) && BROKEN_END.test(text)) || ADDRESS_WITHOUT_NUMBER.test(text);
}

/** Whether a broken label goes on in the line below it. */
export function goesOn(text: string, below: string): boolean {
  const isPossible = BROKEN_END.test(text) || HOUSE_NUMBER.test(below);
  return isPossible && !readLine(below) && readLine(`${text}\n${below}`) !== undefined;
}

/** Whether an address is less than one, or more: it is cut off, or another label stands too close to it. */
export function isMisread(address: unknown): boolean {
  const text = String(address ?? '');
  return /[,‐-]$/.test(text) || LABEL.test(text);
}

function readLine(text: string): Pick<ReadObject, 'objectType' | 'fields'> | undefined {
  const plain = text
    .replace(/(?<=\p{L})[‐-]\n(?=\p{Ll})/gu, '')
    .replace(/(?<=\p{L}[‐-])\n/gu, '')
    .replace(/\s+/g, ' ')
    .trim();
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
