import { z } from 'zod';
import { FieldValues } from '../../src/core/contracts/editing.ts';
import { CableSide } from '../../src/core/contracts/enumerations.ts';
import { placeOfSplice } from '../plans/comparePlans.ts';
import { categoryByAction } from '../records/activityActions.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { ActivityRecord } from '../records/notes.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { measureCable } from '../views/cableView.ts';
import { isWithin, type ReportPeriod } from './ReportPeriod.ts';

/** The work done at one object during the period. */
export interface ObjectWork {
  lastActivityAt: string;
  photosAdded: number;
  commentsAdded: number;
  /**
   * Splices whose progress was recorded, by the tubes or the position that they join: each revision of a plan has
   * new splice ids.
   */
  readonly splices: Map<string, AssignmentRecord>;
  /** Values that were written. The key consists of `Written.partId` and the value's name. */
  readonly values: Map<string, ValueChange>;
  /** The cables whose ends were written, by the id of the end. */
  readonly cableByEnd: Map<string, CableRecord>;
}

/** A value before the period, and at its end. */
interface ValueChange {
  readonly before: unknown;
  after: unknown;
}

export interface PeriodWork {
  readonly workByObject: ReadonlyMap<string, ObjectWork>;
  /** Calculates the length of a cable from the markers that were recorded by the end of the period. */
  readonly measureThen: (cable: CableRecord) => number | null;
}

/** Collects the crews' work in a project, in one pass over its log. */
export function readWork(project: ProjectRecord, period: ReportPeriod): PeriodWork {
  const workByObject = new Map<string, ObjectWork>();
  const workAt = (objectId: string, time: string): ObjectWork => {
    const work = workByObject.get(objectId) ?? startWork(time);
    workByObject.set(objectId, work);
    if (time > work.lastActivityAt) work.lastActivityAt = time;
    return work;
  };

  const parts = { findEnd: listEnds(project), findSplice: listSplices(project) };
  const ticks = new Map<string, unknown>();
  const markersThen = new Map<string, Markers>();
  for (const entry of project.activity) {
    const written = readEntry(entry, parts);
    if (written === undefined) continue;
    const { objectId, partId, cable, splice, before, after } = written;
    if (entry.createdAt >= period.end) {
      // The first change after the period contains the markers as they were at its end.
      if (cable) markersThen.set(partId, { ...Markers.parse(before), ...markersThen.get(partId) });
      continue;
    }
    const work = isWithin(entry.createdAt, period) ? workAt(objectId, entry.createdAt) : undefined;
    if (cable) work?.cableByEnd.set(partId, cable);
    if (splice) work?.splices.set(partId, splice);
    for (const [name, value] of Object.entries(after)) {
      const key = partId + name;
      const tick = `${objectId} ${name}`;
      const known = work?.values.get(key);
      if (known) known.after = value;
      else work?.values.set(key, { before: before ? before[name] : ticks.get(tick), after: value });
      if (before === undefined) ticks.set(tick, value);
    }
  }

  for (const { objectId, uploadedAt, removedAt } of project.photos.values()) {
    if (removedAt === null && isWithin(uploadedAt, period)) workAt(objectId, uploadedAt).photosAdded += 1;
  }
  for (const { objectId, createdAt } of project.comments.values()) {
    if (isWithin(createdAt, period)) workAt(objectId, createdAt).commentsAdded += 1;
  }

  const endThen = (end: CableEndRecord): CableEndRecord => ({ ...end, ...markersThen.get(end.id) });
  return {
    workByObject,
    measureThen: (cable) =>
      measureCable({ ...cable, ends: [endThen(cable.ends[0]), endThen(cable.ends[1])] }),
  };
}

/** The splices that were completed in the period, each once. */
export function doneSplices(work: ObjectWork): AssignmentRecord[] {
  return [...work.splices]
    .filter(([joined]) => hasBecome(work, `${joined}completed`, true))
    .map(([, splice]) => splice);
}

/** Whether a value changed to the given one in the period, and still had it at the end. */
export function hasBecome(work: ObjectWork, name: string, value: unknown): boolean {
  const change = work.values.get(name);
  return change !== undefined && change.before !== value && change.after === value;
}

/** Returns the new value if it is a number and differs from the one before the period. */
export function newNumber(work: ObjectWork, name: string): number | undefined {
  const change = work.values.get(name);
  const isNew = change !== undefined && change.before !== change.after;
  return isNew && typeof change.after === 'number' ? change.after : undefined;
}

function startWork(lastActivityAt: string): ObjectWork {
  return {
    lastActivityAt,
    photosAdded: 0,
    commentsAdded: 0,
    splices: new Map(),
    values: new Map(),
    cableByEnd: new Map(),
  };
}

const Markers = z
  .object({ marker: z.number().nullable(), markerIssue: z.string().nullable() })
  .partial()
  .catch({});
type Markers = z.infer<typeof Markers>;

const LoggedChanges = z
  .object({
    code: z.string(),
    side: CableSide,
    pointId: z.string(),
    workId: z.string(),
    assignmentId: z.string(),
    before: FieldValues,
    after: FieldValues,
  })
  .partial()
  .catch({});

/**
 * A log entry about work at an object. `partId` identifies the direction, cable end or splice, and is empty for the
 * object itself.
 */
interface Written {
  readonly objectId: string;
  readonly partId: string;
  readonly cable?: CableRecord;
  readonly splice?: AssignmentRecord;
  /** Undefined for checklist items, since their log entries contain only the new value. */
  readonly before: FieldValues | undefined;
  readonly after: FieldValues;
}

interface FoundEnd {
  readonly cable: CableRecord;
  readonly end: CableEndRecord;
}

/** Finds cable ends by their id, or by cable and side. */
function listEnds({ cables, cablesOutside }: ProjectRecord): (key: string) => FoundEnd | undefined {
  const ends = new Map<string, FoundEnd>();
  for (const cable of [...cables.values(), ...cablesOutside.values()]) {
    for (const end of cable.ends) {
      ends.set(end.id, { cable, end });
      ends.set(`${cable.id} ${end.side}`, { cable, end });
    }
  }
  return (key) => ends.get(key);
}

/** Finds splices in plans of every state, since work on a replaced plan still counts. */
function listSplices({ plans }: ProjectRecord): (id: string) => AssignmentRecord | undefined {
  const splices = new Map(
    [...plans.values()].flatMap(({ assignments }) => assignments.map((s) => [s.id, s])),
  );
  return (id) => splices.get(id);
}

interface Parts {
  readonly findEnd: ReturnType<typeof listEnds>;
  readonly findSplice: ReturnType<typeof listSplices>;
}

/** Returns undefined for entries that aren't about work at an object. */
function readEntry(
  { action, kind, objectId, changes }: ActivityRecord,
  { findEnd, findSplice }: Parts,
): Written | undefined {
  if (!isWork(action, kind)) return undefined;
  const {
    code,
    side,
    pointId,
    workId = '',
    assignmentId,
    before,
    after = {},
  } = LoggedChanges.parse(changes ?? {});
  if (kind === 'CableEnd' || kind === 'CableConnection') {
    const found = findEnd(kind === 'CableEnd' ? objectId : `${objectId} ${side}`);
    if (found === undefined) return undefined;
    const { cable, end } = found;
    return { objectId: pointId ?? end.point.id, partId: end.id, cable, before, after };
  }
  const splice = findSplice(assignmentId ?? '');
  if (splice !== undefined) return { objectId, partId: placeOfSplice(splice), splice, before, after };
  if (code !== undefined) return { objectId, partId: '', before, after: { [code]: after.completed } };
  return { objectId, partId: workId, before, after };
}

/**
 * Whether a log entry is about work. Splices carried over to a new plan are not, but corrections of a cable's end
 * by the office are.
 */
function isWork(action: ActivityRecord['action'], kind: ActivityRecord['kind']): boolean {
  const isCorrection = action === 'MANUAL_METADATA_UPDATED' || action === 'TECHNICAL_CORRECTION';
  if (kind === 'CableEnd' && isCorrection) return true;
  return categoryByAction[action] === 'EXECUTION' && action !== 'SPLICE_COMPLETION_CARRIED';
}
