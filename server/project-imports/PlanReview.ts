import {
  ALL_SAFE_DERIVED,
  type ReviewAction,
  type ReviewItem,
} from '../../src/core/contracts/projectImports.ts';
import { Refusal } from '../Refusal.ts';
import type { ImportChange } from '../records/projectImports.ts';
import { type Finding, planFindings } from './samples/planFindings.ts';

/** Groups of derived values, each with the ids of the findings that block its acceptance while they are open. */
const conflictsByGroup = {
  DERIVED_EVS_SEQUENCE: ['evs-of-reserve'],
  DERIVED_VECTOR_TRANSIT: [],
  DERIVED_REZIZ_BALANCE: [],
} as const;
export type GroupName = keyof typeof conflictsByGroup;
const groupNames = Object.keys(conflictsByGroup) as GroupName[];

/** The user's decisions about the findings and groups of a recognised plan. */
export class PlanReview {
  readonly #states = new Map(planFindings.map(({ id, status }) => [id, status]));
  readonly #acceptedGroups = new Set<GroupName>();
  /** Number of decisions. */
  readonly revision: number;

  constructor(changes: readonly ImportChange[]) {
    const actions = changes.flatMap((change) => (change.kind === 'REVIEW' ? [change.action] : []));
    this.revision = actions.length;
    for (const action of actions) this.decide(action);
  }

  /** Whether all red findings are resolved and all groups accepted, so that the project can be created. */
  get isComplete(): boolean {
    const isConflict = ({ id, level }: Finding) => level === 'RED' && this.stateOf(id) === 'OPEN';
    return !planFindings.some(isConflict) && groupNames.every((group) => this.isAccepted(group));
  }

  stateOf(findingId: string): ReviewItem['status'] {
    return this.#states.get(findingId) ?? 'OPEN';
  }

  isAccepted(group: GroupName): boolean {
    return this.#acceptedGroups.has(group);
  }

  countConflicts(group: GroupName): number {
    return conflictsByGroup[group].filter((id) => this.stateOf(id) === 'OPEN').length;
  }

  /** Applies a decision. Refuses it if its finding or group doesn't exist, or if the group still has conflicts. */
  decide(action: ReviewAction): void {
    switch (action.type) {
      case 'ACCEPT_DERIVED_GROUP':
        this.#acceptGroups(action.group);
        return;
      case 'ACCEPT_ALL_WARNINGS':
        for (const { id, canAcceptWarning } of planFindings) {
          if (canAcceptWarning && this.stateOf(id) === 'OPEN') this.#states.set(id, 'ACCEPTED');
        }
        return;
      case 'ACCEPT_WARNING': {
        const finding = planFindings.find(({ id }) => id === action.warningKey);
        if (!finding?.canAcceptWarning) throw new Refusal(404, 'NOT_FOUND');
        if (this.stateOf(finding.id) === 'OPEN') this.#states.set(finding.id, 'ACCEPTED');
        return;
      }
      default: {
        const finding = planFindings.find(({ isCorrectedBy }) => isCorrectedBy(action));
        if (finding === undefined) throw new Refusal(404, 'NOT_FOUND');
        this.#states.set(finding.id, 'RESOLVED');
      }
    }
  }

  #acceptGroups(wanted: string): void {
    if (wanted === ALL_SAFE_DERIVED) {
      for (const group of groupNames) if (this.countConflicts(group) === 0) this.#acceptedGroups.add(group);
      return;
    }
    const group = groupNames.find((name) => name === wanted);
    if (group === undefined) throw new Refusal(404, 'NOT_FOUND');
    if (this.countConflicts(group) > 0) throw new Refusal(409, 'GROUP_HAS_CONFLICTS');
    this.#acceptedGroups.add(group);
  }
}
