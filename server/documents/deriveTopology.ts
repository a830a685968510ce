/*
 * Turns the lines read from a document into one flat list of items: objects, cable ends and the
 * connections between them. Lines that mean the same object are gathered first, because owners can
 * be matched and contradictions found only on whole groups. Each group then yields its node and,
 * depending on its kind and lines, ends, a place or a contradiction. Items refer to each other by
 * key, not by id, so a change to how keys are built affects each field that holds one.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { TOPOLOGY_REVIEW_FIELDS, type TopologyItem } from '../../src/core/contracts/recognition.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { stableId } from '../views/stableId.ts';
import { isSameObject, ObjectIndex, plainName } from './isSameObject.ts';
import { findConflict } from './judgeEntry.ts';
import { type ReadObject, readRun } from './readObjects.ts';

/** An object with all lines of the document that describe it. */
interface ToldObject {
  readonly kind: ImportEntryKind;
  readonly key: string;
  /** Values from the first of these lines. */
  readonly fields: FieldValues;
  /**
   * Starts with the line that gave `fields`, so it is never empty.
   */
  readonly lines: readonly ReadObject[];
}

type Derived = Omit<TopologyItem, 'id' | 'version'>;

/**
 * Derives objects and their connections from the lines of a document. Only what a line states counts: cables in the
 * same closure aren't assumed to be spliced.
 */
export function deriveTopology(analysisId: string, read: readonly ReadObject[]): TopologyItem[] {
  const told = gather(read);
  const owners = nameOwners(told);
  // Numbers are normalized here and in describePlace, so "Schacht 12" and "12" match.
  const schachts = new Set(
    told.filter(({ kind }) => kind === 'Schacht').map(({ fields }) => plainName(fields.number)),
  );
  const derived = [
    ...told.map(describeNode),
    ...told.filter(({ kind }) => kind === 'CableConnection').flatMap((cable) => describeEnds(cable, owners)),
    ...told.filter(({ kind }) => kind === 'Muffe').flatMap((muffe) => describePlace(muffe, schachts)),
    ...told.flatMap(describeContradiction),
  ];
  // The id is made from the analysis and the key, so two items of a run mustn't share a key.
  return derived.map((item) => ({ id: stableId(analysisId, item.key), version: 0, ...item }));
}

function gather(read: readonly ReadObject[]): ToldObject[] {
  // Groups are stored under their first line. A Map keeps the order of insertion, so objects come
  // out in the order in which the document first mentions them.
  const told = new Map<ReadObject, ToldObject & { readonly lines: ReadObject[] }>();
  const firstLines = new ObjectIndex<ReadObject>();
  for (const line of read) {
    const { objectType: kind, fields } = line;
    // The index only narrows the search, and isSameObject decides. M1 in Schacht 5 and M1 in
    // Schacht 6 become two objects. A later M1 without a Schacht fits both and joins the one told
    // first.
    const first = firstLines.findSimilar(line).find((other) => isSameObject(kind, other.fields, fields));
    const known = first && told.get(first);
    if (known) {
      known.lines.push(line);
      continue;
    }
    // Only first lines are indexed, so later lines are compared with the first line of a group and
    // not with its other lines.
    firstLines.add(line, line);
    told.set(line, { kind, key: keyOf(kind, fields), fields, lines: [line] });
  }
  return [...told.values()];
}

/** Keys are shown to reviewers, so they name objects like plans do. */
function keyOf(kind: ImportEntryKind, { number, designation, schachtNumber, cableDesignation }: FieldValues) {
  switch (kind) {
    case 'Schacht':
      return `Schacht ${number}`;
    case 'Muffe':
      return `Muffe ${designation}, Schacht ${schachtNumber}`;
    case 'Evs':
      return `EVS ${number}`;
    case 'CableConnection':
      return `Kabel ${cableDesignation}`;
    default:
      return String(designation ?? number);
  }
}

/**
 * A contradicted object is still listed, with the values of its first line and the category
 * CONFLICT.
 */
function describeNode(object: ToldObject): Derived {
  const { kind, key, fields } = object;
  const { lineIdentifier: _, endAType: __, endBType: ___, ...shown } = fields;
  return {
    ...{ key, kind: kind === 'CableConnection' ? 'CableSegment' : kind, fields: shown },
    category: isContradicted(object) ? 'CONFLICT' : 'EXACT',
    reason: kind === 'CableConnection' ? 'EXPLICIT_FULL_CABLE_LABEL' : 'EXPLICIT_TEXT',
    sources: sourcesOf(object),
  };
}

/** The ends of a cable, with the objects where they are. */
function describeEnds(cable: ToldObject, owners: ReadonlyMap<string, readonly ToldObject[]>): Derived[] {
  const { cableDesignation } = cable.fields;
  const isCableContradicted = isContradicted(cable);
  // Lines that contradict each other can name more than two ends. The reviewer rejects the wrong ones.
  const told = cable.lines.flatMap((line) => readRun(line.fields).map((name) => ({ name, line })));
  // Ends are grouped by normalized name, so two lines that spell an end differently give one end
  // with both lines as sources.
  return [...groupBy(told, ({ name }) => plainName(name)).values()].flatMap((mentions): Derived[] => {
    // The last mention decides the spelling, which also becomes part of the end's key.
    const { name = '' } = mentions.at(-1) ?? {};
    // A line that names the same object at both ends would otherwise appear twice among the
    // sources.
    const lines = [...new Set(mentions.map(({ line }) => line))];
    // If several objects have this name, the end stays open.
    const named = owners.get(plainName(name)) ?? [];
    const owner = named.length === 1 ? named[0] : undefined;
    const end = {
      cableDesignation,
      ...(owner && { ownerType: owner.kind.toUpperCase() }),
      ownerDesignation: name,
      ...(owner?.kind === 'Muffe' && { schachtNumber: owner.fields.schachtNumber }),
    };
    // For the cable "Kabel K1" and the name "M1", the end gets the key "Kabel K1, M1" and its
    // connection "CABLE_TERMINATION: Kabel K1, M1". Both carry the end's key as cableEndKey, which
    // is what checkDecision compares.
    const key = `${cable.key}, ${name}`;
    const fields = {
      ...end,
      sourceSegmentKey: cable.key,
      ...(owner && { ownerKey: owner.key }),
      cableEndKey: key,
    };
    // A contradiction in the cable outweighs a known owner: the end is then a CONFLICT, although
    // its reason still tells that the owner was found.
    const category = isCableContradicted ? 'CONFLICT' : owner ? 'EXACT' : 'REVIEW';
    const reason = owner ? 'EXPLICIT_FULL_CABLE_LABEL' : 'PHYSICAL_OWNER_UNRESOLVED';
    const shared = { category, reason, sources: sourcesOf({ lines }) } as const;
    return [
      { ...shared, key, kind: 'CableEnd', fields },
      { ...shared, ...describeConnection('CABLE_TERMINATION', key, fields) },
    ];
  });
}

/** Groups the objects at which cables can end by their normalized name. */
function nameOwners(told: readonly ToldObject[]): Map<string, ToldObject[]> {
  const owners = told.filter(({ kind }) => kind === 'Muffe' || kind === 'Pop' || kind === 'Kvz');
  // Normalizing removes the word for the kind, so "Muffe 1" and "Pop 1" share the name "1". Both
  // land in one group, and a cable end called "1" stays without an owner.
  return groupBy(owners, ({ fields }) => plainName(fields.designation ?? fields.number));
}

function describePlace(muffe: ToldObject, schachts: ReadonlySet<string>): Derived[] {
  const { designation, schachtNumber } = muffe.fields;
  // If no line describes the Schacht, the connection isn't dropped but left for review.
  const isThere = schachts.has(plainName(schachtNumber));
  return [
    {
      ...describeConnection('SCHACHT_CONTAINS_MUFFE', muffe.key, { designation, schachtNumber }),
      category: isThere ? 'EXACT' : 'REVIEW',
      reason: isThere ? 'EXPLICIT_TEXT' : 'PHYSICAL_SCHACHT_UNRESOLVED',
      sources: sourcesOf(muffe),
    },
  ];
}

/** Reports the first line of an object and the first line that contradicts it. */
function describeContradiction(object: ToldObject): Derived[] {
  const { kind, key, fields } = object;
  const other = findContradiction(object);
  if (other === undefined) return [];
  const { cableDesignation, schachtNumber } = fields;
  const name = cableDesignation ? { cableDesignation } : { designation: key, schachtNumber };
  // The first line fills textValue and the contradicting line graphicValue.
  const values = { textValue: tell(fields), graphicValue: tell(other.fields) };
  return [
    {
      ...describeConnection('SOURCE_CONTRADICTION', key, { ...name, ...values }),
      category: 'CONFLICT',
      reason: kind === 'CableConnection' ? 'SOURCE_SEGMENT_CONFLICT' : null,
      sources: sourcesOf(object),
    },
  ];
}

function tell({ address, rezizCount, lineIdentifier, popDesignation }: FieldValues): string {
  // Missing parts are left out: a rezizCount of 144 and the address "Weg 1" alone give "144F, Weg
  // 1".
  const count = rezizCount === undefined ? undefined : `${rezizCount}F`;
  return [count, lineIdentifier, popDesignation, address].filter(Boolean).join(', ');
}

function isContradicted(object: ToldObject): boolean {
  return findContradiction(object) !== undefined;
}

function findContradiction({ kind, fields, lines }: ToldObject): ReadObject | undefined {
  // Each line is compared with the values of the first line, and the earliest conflict stands for
  // the whole object.
  return lines.find((line) => findConflict(kind, fields, line.fields) !== undefined);
}

/** Describes a connection. Its key is the same in all runs, so that later runs keep the reviewer's decision. */
export function describeConnection(type: string, of: string, fields: FieldValues) {
  const reviewed = TOPOLOGY_REVIEW_FIELDS[type] ?? [];
  // These are the values a review starts from: checkDecision lays the reviewer's fields over them.
  // A type without an entry in the table gets none.
  const reviewFields = Object.fromEntries(
    Object.entries(fields).filter(([field]) => reviewed.includes(field)),
  );
  return { key: `${type}: ${of}`, type, status: 'NEW', fields, reviewFields } as const;
}

function sourcesOf({ lines }: Pick<ToldObject, 'lines'>): TopologyItem['sources'] {
  // Each gathered line stays a source of its own, so a reviewer can find all places in the
  // document.
  return lines.map(({ line: { text: rawText, rectangle }, pageNumber }) => {
    return { rawText, reason: 'EXPLICIT_TEXT', pageNumber, rectangle };
  });
}
