/*
 * Turns the entries of a document into items whose names are replaced by references. Objects go
 * first: an item is made of each, then their fields are resolved against all of them. Only then
 * are splices read, since choosing their source needs the resolved ends of cables. `readCable` and
 * `readSplices` do the larger conversions, and `dropEmpty` removes whatever stayed empty.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { EndpointType } from '../../src/core/contracts/enumerations.ts';
import { REFERENCE_KINDS } from '../../src/core/contracts/importApplication.ts';
import { IMPORT_ENTRY_FIELDS } from '../../src/core/contracts/importEntries.ts';
import { readRun } from '../documents/readObjects.ts';
import type { ApplicationItemRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { existingKey } from './existingObjects.ts';
import { type FindNamed, namedIn } from './findNamed.ts';
import { type FindReferred, referredIn } from './findReferred.ts';
import type { MakeItem, ReadItem } from './makeItem.ts';

const pointKinds = { KVZ: 'Kvz', MUFFE: 'Muffe', POP: 'Pop' } as const satisfies Record<EndpointType, string>;

/**
 * Converts entries to items and their names to references: to another entry, or else to an object of the project.
 * Unknown or ambiguous names stay open. Splices are read last, since they depend on the ends of their cables.
 */
export function readEntries(
  project: ProjectRecord,
  entries: readonly EntryRecord[],
  makeItem: MakeItem,
): ApplicationItemRecord[] {
  const isSplice = ({ objectType }: EntryRecord) => objectType === 'SpliceAssignment';
  const objects = entries.filter((entry) => !isSplice(entry));
  // All items exist before the first name is resolved, so an entry can refer to one further down
  // the list. Until then they carry the fields as read, and `original` keeps its own copy of
  // these.
  const unread = objects.map((entry) => {
    return { entry, item: makeItem(entry, { objectType: entry.objectType, fields: entry.fields }) };
  });
  const find = namedIn(
    project,
    unread.map(({ item }) => item),
  );
  for (const { entry, item } of unread) item.fields = dropEmpty(readObject(entry, find));
  const items = unread.map(({ item }) => item);
  const refer = referredIn(project, items);
  const splices = entries.filter(isSplice).flatMap((entry) => {
    return readSplices(project, entry, find, refer).map((read) => makeItem(entry, read));
  });
  return [...items, ...splices];
}

function readObject({ objectType, fields }: EntryRecord, find: FindNamed): FieldValues {
  // An id beats a name. It leads to the first kind listed for the field, while a name is searched
  // in all of them.
  const refer = (field: string, id: string | undefined, name: unknown, owner?: unknown) => {
    const kinds = REFERENCE_KINDS[field] ?? [];
    const [kind] = kinds;
    return id && kind ? existingKey(kind, id) : find(kinds, name, owner);
  };
  switch (objectType) {
    case 'Schacht': {
      // The description only fills in for a note that is undefined.
      const { description, note = description, ...schacht } = IMPORT_ENTRY_FIELDS.Schacht.parse(fields);
      return { ...schacht, note };
    }
    case 'Muffe': {
      const { schachtId, schachtNumber, ...muffe } = IMPORT_ENTRY_FIELDS.Muffe.parse(fields);
      return { ...muffe, schachtKey: refer('schachtKey', schachtId, schachtNumber) };
    }
    case 'Evs': {
      const { popId, popDesignation, ...evs } = IMPORT_ENTRY_FIELDS.Evs.parse(fields);
      return { ...evs, popKey: refer('popKey', popId, popDesignation) };
    }
    case 'CableConnection':
      return readCable(fields, find);
    case 'Microduct': {
      const { bundleId, bundleDesignation, recordedColor, ...duct } =
        IMPORT_ENTRY_FIELDS.Microduct.parse(fields);
      return { ...duct, color: recordedColor, bundleKey: refer('bundleKey', bundleId, bundleDesignation) };
    }
    // Other kinds pass through unparsed.
    default:
      return fields;
  }
}

/** The identifier of a cable's line often consists of its ends, as in "M9 – KVz 301". */
function readCable(values: FieldValues, find: FindNamed): FieldValues {
  const cable = IMPORT_ENTRY_FIELDS.CableConnection.parse(values);
  const { cableDesignation, lineIdentifier, rezizCount, fibersPerTube, note } = cable;
  const { ownerType, ownerDesignation, schachtNumber } = cable;
  const [nameA, nameB] = readRun(cable);
  const endOf = (type: EndpointType | undefined, id: string | undefined, name: string | undefined) => {
    // An id counts only together with its type. Otherwise the name is searched, among all kinds of
    // points if the type is missing.
    if (type && id) return existingKey(pointKinds[type], id);
    return find(type ? [pointKinds[type]] : Object.values(pointKinds), name);
  };
  const owner = find(ownerType ? [pointKinds[ownerType]] : ['Muffe', 'Pop'], ownerDesignation, schachtNumber);
  const endBKey = endOf(cable.endBType, cable.endBId, nameB);
  // The owner stands in for an end A that wasn't found, unless it is end B already: for a cable
  // that belongs to M9 and ends at M9, end A stays open instead of making a loop.
  const endAKey = endOf(cable.endAType, cable.endAId, nameA) ?? (owner === endBKey ? undefined : owner);
  // Parallel cables run between the same ends, but the identifier of a line must be unique.
  const line = endAKey && endBKey && nameB ? undefined : lineIdentifier;
  return { cableDesignation, rezizCount, fibersPerTube, lineIdentifier: line, endAKey, endBKey, note };
}

/** Returns one item for each tube that the entry names. The source is the cable that reaches a cabinet. */
function readSplices(
  { tubes }: ProjectRecord,
  entry: EntryRecord,
  find: FindNamed,
  refer: FindReferred,
): ReadItem[] {
  const splice = IMPORT_ENTRY_FIELDS.SpliceAssignment.parse(entry.fields);
  const { muffeId, popId, ownerType, ownerDesignation, schachtNumber } = splice;
  const ownerId = muffeId ?? popId;
  const ownerKinds = ownerType ? [pointKinds[ownerType]] : (['Muffe', 'Pop'] as const);
  const ownerKey = ownerId
    ? existingKey(muffeId ? 'Muffe' : 'Pop', ownerId)
    : find(ownerKinds, ownerDesignation, schachtNumber);

  const readSide = (tubeId: string | undefined, cable: unknown, number?: number, range?: string) => {
    // A known tube determines both cable and number, whatever the document says about them.
    const tube = tubes.get(tubeId ?? '');
    const key = tube ? existingKey('CableConnection', tube.cableId) : find(['CableConnection'], cable);
    // A cable counts as named even if its name leads nowhere.
    return { key, isNamed: tube !== undefined || !!cable, tubes: readTubes(tube?.number ?? number, range) };
  };
  const from = readSide(
    splice.sourceTubeId,
    splice.cableDesignation,
    splice.tubeNumber,
    splice.sourceTubeRange,
  );
  const to = readSide(
    splice.targetTubeId,
    splice.targetCableDesignation,
    splice.targetTubeNumber,
    splice.targetTubeRange,
  );
  const reachesCabinet = (key: string | undefined) => {
    const { endAKey, endBKey } = refer(key)?.fields ?? {};
    return [endAKey, endBKey].some((end) => refer(end)?.kind === 'Kvz');
  };
  // The sides stay as read if the second names no cable, or if only the first reaches a cabinet.
  // In all other cases they are swapped, also when neither or both reach one.
  const isTurned = to.isNamed && (reachesCabinet(to.key) || !reachesCabinet(from.key));
  const [source, target] = isTurned ? [to, from] : [from, to];
  const { evsNumber, cassetteNumber, positionCode, note } = splice;
  const shared = { ownerKey, evsNumber, cassetteNumber, positionCode, note };
  // At least one, so that an entry without tubes still gives an item. Source tubes 3–6 and target
  // tubes 1–2 give four items, the last two without a target tube.
  const count = Math.max(source.tubes.length, target.tubes.length, 1);
  return Array.from({ length: count }, (_, index) => {
    const fields = { ...shared, sourceCableKey: source.key, sourceTube: source.tubes[index] };
    if (splice.allocationKind === 'RESERVE') {
      return { objectType: 'SpliceReserve', fields: dropEmpty(fields) } as const;
    }
    const targetFields = { targetCableKey: target.key, targetTube: target.tubes[index] };
    return { objectType: 'SpliceAssignment', fields: dropEmpty({ ...fields, ...targetFields }) } as const;
  });
}

/** Reads a single number or a range: "3–6" stands for four tubes. */
function readTubes(number: number | undefined, range = ''): number[] {
  if (number !== undefined) return [number];
  // For "3–6" this is 3 and 6, so the count is 4 and the tubes are 3, 4, 5 and 6. A lone "7" is
  // its own end. Text without digits gives 0 and "6–3" a count of -2, and both yield no tubes.
  const [first = 0, last = first] = (range.match(/\d+/g) ?? []).map(Number);
  const count = Math.min(last - first + 1, MOST_TUBES);
  return first > 0 && count > 0 ? Array.from({ length: count }, (_, index) => first + index) : [];
}

/**
 * Limits what a misread range can produce: "1–99999" stops at tube 2048.
 */
const MOST_TUBES = 2048;

/** Empty fields count as missing. */
export function dropEmpty(fields: FieldValues): FieldValues {
  // Zero and false are values and stay.
  return Object.fromEntries(
    Object.entries(fields).filter(([, value]) => value !== undefined && value !== null && value !== ''),
  );
}
