import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { EndpointType, ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { IMPORT_ENTRY_FIELDS } from '../../src/core/contracts/importEntries.ts';
import type { DocumentRecord, TextLine } from '../records/documents.ts';

/** An object as described by one line of a document. */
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

/** The formats of labels, as in "Muffe M9, Schacht S40". */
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

/** All objects that the lines of a document describe, in the order of the lines. */
export function readObjects({ pages }: Pick<DocumentRecord, 'pages'>): ReadObject[] {
  return pages.flatMap((lines, index) =>
    lines.flatMap((line) => {
      const read = readLine(line.text);
      return read ? { ...read, line, pageNumber: index + 1 } : [];
    }),
  );
}

/** Longer texts are never labels, so only this part of them has to be kept. */
export const LONGEST_LABEL = 500;
const KIND = '(?:PoP|EVS|Schacht|Muffe|KVz|Kabel)';
const LABEL = new RegExp(`^${KIND} [^,]{1,100},`, 'iu');
const KINDS = new RegExp(`(?<!\\p{L})${KIND}(?!\\p{L})`, 'giu');
const BROKEN_END = new RegExp(`(?:[,–‐-]|,\\s\\d{5}|(?<!\\p{L})${KIND})$`, 'iu');
/** Also matches a kind that is hyphenated, as in "Ka-". */
const BEGINNING = new RegExp(`^\\s*(?:${KIND}(?:\\s|$)|\\p{L}{1,6}[‐-]$)`, 'iu');
/** Matches "Straße des 17. Juni 12a" and "Uferweg 5-7, 12345 Musterstadt", but not "Blatt 2". */
const ADDRESS =
  /^(?!Blatt |Seite )\p{Lu}(?:[^\d,]|\d+\. )* \d{1,3} ?[a-zA-Z]?(?: ?[-–/+] ?\d{1,3} ?[a-zA-Z]?)*(?:, \d{5} \p{Lu}[^\d,]+)?$/u;

/** Whether the text describes an object. */
export function isLabel(text: string): boolean {
  return readLine(text) !== undefined;
}

/** Whether the text begins a new label, even if it is very close to the text before it. */
export function beginsLabel(text: string): boolean {
  return LABEL.test(text);
}

/** Splits a text that consists of several labels, which are as close to each other as words. */
export function splitLabels(text: string): string[] {
  const labels: string[] = [];
  let start = 0;
  for (const { index } of text.matchAll(KINDS)) {
    const label = text.slice(start, index);
    if (!beginsLabel(text.slice(index)) || !readLine(label)) continue;
    labels.push(label);
    start = index;
  }
  return [...labels, text.slice(start)];
}

/** Whether the text may continue in a line below it. This excludes most lines of a page from the search. */
export function canGoOn(text: string): boolean {
  return text.length <= LONGEST_LABEL && BEGINNING.test(text);
}

/** Whether a label continues in the line below it. */
export function goesOn(text: string, below: string): boolean {
  const whole = readLine(below) ? undefined : readLine(`${text}\n${below}`);
  if (!whole || BROKEN_END.test(text)) return whole !== undefined;
  return isAddress(whole.fields.address) && !isAddress(readLine(text)?.fields.address);
}

/** Whether lines were joined although an upper one may be the label's end, as in "KVz 301, Am Ring" and "Los 3". */
export function isPieced(text: string): boolean {
  return [...text.matchAll(/\n/g)].some(({ index }) => !BROKEN_END.test(text.slice(0, index)));
}

/** Whether the text is only a name, unlike "M9 (Bestand)" and "S40 geplant". */
export function isName(text: unknown): boolean {
  return !/\(|\s\p{Ll}{2}/u.test(String(text));
}

/** Whether the text is a street with a number. Labels can have a remark in its place, as in "KVz 301, geplant". */
export function isAddress(text: unknown): boolean {
  return ADDRESS.test(String(text));
}

function readLine(text: string): Pick<ReadObject, 'objectType' | 'fields'> | undefined {
  if (text.length > LONGEST_LABEL) return undefined;
  const plain = text
    .replace(/(?<=\p{L})[‐-]\n(?=\p{Ll})/gu, '')
    .replace(/(?<=[\p{L}\p{N}][‐-])\n/gu, '')
    .replace(/\s+/g, ' ')
    .trim();
  for (const { objectType, pattern, read } of forms) {
    const parts = pattern.exec(plain)?.groups;
    const fields = parts && IMPORT_ENTRY_FIELDS[objectType].safeParse(read(parts)).data;
    if (fields) return { objectType, fields: dropMissing(fields) };
  }
  return undefined;
}

/** The names of the objects at both ends of a cable. Empty if the cable's line isn't named after them. */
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
