import { OfflineKvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';

/** The filter categories for each kind of object, in display order. */
export const REMAINING_WORK_CATEGORIES = {
  Kvz: [...OfflineKvzChecklistCode.options, 'CASSETTES', 'MARKERS', 'PLAN', 'OTHER'],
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

/** A task at an object, or a warning about it. */
export interface RemainingWorkItem {
  readonly id: string;
  readonly category: string;
  /** Translation key. */
  readonly label: string;
  readonly completed: boolean;
  readonly done?: number;
  readonly total?: number;
  /** Whether an operation that the server hasn't confirmed yet has changed the item. */
  readonly local?: boolean;
  readonly warning?: boolean;
  /** The name of the cable, direction or splice concerned. */
  readonly context?: string;
  /** Only for warnings about a cable. Screens use it to name the cable, since `context` may be missing. */
  readonly cableId?: string;
  /** Error code or translation key. */
  readonly reason?: string;
  readonly missingSides?: readonly string[];
}

export interface ObjectRemainingWork {
  readonly object: WorkObject;
  readonly snapshot: SnapshotData | null;
  /** All items, including warnings. */
  readonly items: readonly RemainingWorkItem[];
  readonly remaining: readonly RemainingWorkItem[];
  readonly completed: readonly RemainingWorkItem[];
  readonly warnings: readonly RemainingWorkItem[];
  /** The cables that end at the object. */
  readonly cables: readonly PackageCable[];
  /** The splices of the object's approved plan. */
  readonly assignments: readonly WorkAssignment[];
  readonly local: boolean;
  readonly installationUnits: { readonly done: number; readonly total: number; readonly known: boolean };
  readonly installation?: NonNullable<WorkObject['components']>[number];
}
