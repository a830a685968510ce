/*
 * Turns a stored package and the queue into a flat list of the values that can be entered at one
 * object. It works with two versions side by side: the stored package supplies the versions and
 * plans for requests, and a copy with the pending operations applied supplies the values to show.
 * The list functions pair the two by array position, so they rely on the overlay keeping the order
 * of its lists. An entry only describes a change, and its write function builds the request
 * without sending it.
 */
import type { OfflinePackage, SnapshotData } from '../../src/core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../src/core/contracts/work.ts';
import { markerRequest } from '../../src/field-work/object/markerRequests.ts';
import type { FieldWrite } from '../../src/field-work/workspace/FieldWrite.ts';
import type { QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { applyPendingOperations } from '../../src/offline/packages/applyPendingOperations.ts';

export type EntryValue = boolean | number | string | null;

/** A value that a crew can change at an object. */
export interface FieldEntry {
  /**
   * Serves as the key by which the device finds the entry again, so it should be unique within an
   * object.
   */
  readonly label: string;
  /** The current value, including undelivered operations. */
  readonly shown: EntryValue;
  /**
   * The values on offer. The shown value need not be among them, such as a marker that is still
   * null.
   */
  readonly values: readonly EntryValue[];
  /**
   * Builds the request for a value. It does not check whether the value is on offer.
   */
  readonly write: (value: EntryValue) => FieldWrite;
}

const YES_OR_NO = [false, true];
const MARKERS = [1, 2, 3, 4];

/**
 * Lists everything that a crew can check, count and measure at an object. As on the application's screens, requests
 * are based on the stored data.
 */
export function listFieldEntries(
  stored: StoredPackage,
  operations: readonly QueuedOperation[],
  objectId: string,
): FieldEntry[] {
  const overlay = applyPendingOperations(stored, operations);
  // Both versions are needed: the first for base versions, the second for what is shown.
  const [former, current] = [findObject(stored, objectId), findObject(overlay, objectId)];
  if (!former || !current) return [];
  return [
    ...listChecks(former, current.data),
    ...listDirections(former.data, current.data),
    ...listSplices(former.object, current.object),
    ...listMarkers(stored, overlay, objectId),
  ];
}

interface ObjectData {
  readonly object: WorkObject;
  readonly data: SnapshotData;
}

/**
 * Needs the object as well as its snapshot data. If either is missing the result is undefined, and
 * the caller lists nothing.
 */
function findObject({ objects, snapshots }: OfflinePackage, objectId: string): ObjectData | undefined {
  const object = objects.find(({ id }) => id === objectId);
  const data = snapshots.find(({ id }) => id === objectId)?.data;
  return object && data && { object, data };
}

/**
 * Combines the checklist items with one further entry that depends on the kind of object.
 */
function listChecks({ object, data }: ObjectData, shown: SnapshotData): FieldEntry[] {
  const { id: objectId, kind: objectType } = object;
  const items = (data.checklist ?? []).map(({ item, code = item?.code ?? '', version }, position) => ({
    label: code,
    shown: shown.checklist?.[position]?.completed ?? false,
    values: YES_OR_NO,
    // The base version is that of the stored item, even if a queued operation has already changed
    // the shown value.
    write: (completed: EntryValue): FieldWrite => ({
      ...{ objectId, objectType, operationType: objectType === 'Kvz' ? 'KVZ_CHECKLIST' : 'MUFFE_CHECKLIST' },
      payload: { code, completed },
      baseVersion: version,
    }),
  }));
  // The record type makes the compiler demand an entry for each kind of object. With 12 planned
  // cassettes, a Kvz offers the 13 values from 0 to 12; without a plan it offers only 0.
  const counts: Record<WorkObject['kind'], FieldEntry> = {
    Kvz: {
      label: 'CASSETTES',
      shown: shown.installedCassettes ?? null,
      values: Array.from({ length: (data.plannedCassettes ?? 0) + 1 }, (_, count) => count),
      write: (installed) => ({
        ...{ objectId, objectType, operationType: 'KVZ_CASSETTES' },
        payload: { installed },
        baseVersion: data.cassetteVersion ?? 0,
      }),
    },
    Muffe: {
      label: 'CASSETTES',
      shown: shown.installedCassettes ?? null,
      values: [null, 6, 12],
      write: (installedCassettes) => ({
        ...{ objectId, objectType, operationType: 'MUFFE_CASSETTES' },
        payload: { installedCassettes },
        baseVersion: data.cassettesVersion ?? 0,
      }),
    },
    Pop: {
      label: 'INSTALLATION',
      shown: shown.installationCompleted ?? false,
      values: YES_OR_NO,
      write: (completed) => ({
        ...{ objectId, objectType, operationType: 'POP_INSTALLATION' },
        payload: { completed },
        baseVersion: data.installationVersion ?? 0,
      }),
    },
  };
  // A checklist item with the label CASSETTES would collide with the count of the same name, so it
  // is dropped.
  return [...items.filter(({ label }) => label !== 'CASSETTES'), counts[objectType]];
}

/**
 * The label is the cable designation, else the line identifier, else the id of the work, so there
 * is one in each case.
 */
function listDirections({ works = [] }: SnapshotData, shown: SnapshotData): FieldEntry[] {
  return works.map(({ id, connection, version }, position) => ({
    label: connection?.cableDesignation ?? connection?.lineIdentifier ?? id,
    shown: shown.works?.[position]?.prepared ?? false,
    values: YES_OR_NO,
    // The request is addressed to the cable work and not to the object at which it is listed.
    write: (prepared) => ({
      ...{ objectId: id, objectType: 'MuffeCableWork', operationType: 'MUFFE_DIRECTION' },
      payload: { prepared },
      baseVersion: version,
    }),
  }));
}

/**
 * Offers the start and the completion of splices as steps that can only be taken, not undone.
 */
function listSplices({ assignments = [] }: WorkObject, shown: WorkObject): FieldEntry[] {
  return assignments.flatMap(
    ({ id, sourceCable, sourceTube, progress, offline }: WorkAssignment, position) => {
      const current = shown.assignments?.[position]?.progress;
      // Without a stored plan there is nothing to base the request on. A completion that is still
      // in the queue counts too, so the entry disappears before delivery.
      if (!offline?.plan || current?.completed) return [];
      const record = (operationType: 'SPLICE_START' | 'SPLICE_COMPLETE', payload: object): FieldEntry => ({
        label: `${operationType} ${sourceCable} ${sourceTube}`,
        shown: false,
        values: [true],
        // The value is ignored, since true is the only one on offer. Version and plan come from
        // the stored assignment.
        write: () => ({
          ...{ objectId: id, objectType: 'SpliceAssignment', operationType, payload: { ...payload } },
          baseVersion: progress.version,
          plan: offline.plan ?? undefined,
        }),
      });
      const complete = record('SPLICE_COMPLETE', { completed: true });
      // A splice that has not been started can also be completed directly. Once a start is stored
      // or queued, only the completion remains.
      return current?.startedAt ? [complete] : [record('SPLICE_START', {}), complete];
    },
  );
}

/**
 * Lists two entries, marker and drum, for each cable end at this object. The index of an end also
 * selects its endpoint, so both lists must have the same order.
 */
function listMarkers(stored: OfflinePackage, shown: OfflinePackage, objectId: string): FieldEntry[] {
  const drumIds = (stored.cableDrums ?? []).map(({ id }) => id);
  return stored.cables.flatMap(({ label, ends, endpoints = [] }, position) =>
    ends.flatMap((end, side): FieldEntry[] => {
      const cable = shown.cables[position];
      const current = cable?.ends[side];
      if (!cable || !current || endpoints[side]?.id !== objectId) return [];
      // Converts the marker to a number so that it equals one of the offered values. Null is kept
      // apart, because Number(null) would give 0.
      const marker = current.marker === null ? null : Number(current.marker);
      const physicalLabelInstalled = current.physicalLabelInstalled ?? false;
      return [
        {
          label: `${label} ${end.side}`,
          shown: marker,
          values: MARKERS,
          // Even markers report an installed label and odd ones do not: 2 sends true, 3 sends
          // false. Both cases can thus be entered with a single select.
          write: (value) =>
            markerRequest(end, { marker: Number(value), physicalLabelInstalled: Number(value) % 2 === 0 }),
        },
        {
          label: `${label} ${end.side} drum`,
          shown: cable.cableDrumId ?? null,
          values: [null, ...drumIds],
          // The application's dialog also sends the other values that it shows beside the drum.
          write: (value) =>
            markerRequest(end, {
              marker,
              physicalLabelInstalled,
              cableDrumId: value === null ? null : String(value),
            }),
        },
      ];
    }),
  );
}
