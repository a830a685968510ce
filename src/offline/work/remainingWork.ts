import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';

/** What a list of each kind can be filtered by, in the order the filter offers it. */
export const REMAINING_WORK_CATEGORIES = {
  Kvz: [
    'PIPES',
    'GAS_STOPS',
    'CABLE',
    'END_CAPS',
    'CABLE_PREPARATION',
    'CASSETTES',
    'MARKERS',
    'PLAN',
    'OTHER',
  ],
  Muffe: [
    'ENCLOSURE',
    'CABLE',
    'CASSETTES',
    'DIRECTIONS',
    'CONNECTIONS',
    'SPLICES',
    'MARKERS',
    'PLAN',
    'OTHER',
  ],
  Pop: ['CABLE', 'SPLICES', 'MARKERS', 'PLAN', 'OTHER'],
} as const satisfies Record<WorkObjectKind, readonly string[]>;

/** One thing to do at an object, or a warning about it. */
export interface RemainingWorkItem {
  readonly id: string;
  readonly category: string;
  /** A key of the text catalogue. */
  readonly label: string;
  readonly completed: boolean;
  readonly done?: number;
  readonly total?: number;
  /** Changed by an operation that the server has not confirmed. */
  readonly local?: boolean;
  readonly warning?: boolean;
  /** Which cable, direction or splice it is about. */
  readonly context?: string;
  /** Of a warning about a cable: a cable without a name is known by where it leads. */
  readonly cableId?: string;
  /** An error code or a key of the text catalogue. */
  readonly reason?: string;
  readonly missingSides?: readonly string[];
}

export interface ObjectRemainingWork {
  readonly object: WorkObject;
  readonly snapshot: SnapshotData | null;
  /** Everything, warnings included. */
  readonly items: readonly RemainingWorkItem[];
  readonly remaining: readonly RemainingWorkItem[];
  readonly completed: readonly RemainingWorkItem[];
  readonly warnings: readonly RemainingWorkItem[];
  /** Those that end at the object. */
  readonly cables: readonly PackageCable[];
  /** The splices of its approved plan. */
  readonly assignments: readonly WorkAssignment[];
  readonly local: boolean;
  readonly installationUnits: { readonly done: number; readonly total: number; readonly known: boolean };
  readonly installation?: NonNullable<WorkObject['components']>[number];
}
