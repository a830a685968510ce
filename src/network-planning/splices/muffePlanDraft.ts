import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { PlanDraft } from '../../editing/writing/planDrafts.ts';
import { listTakenTubes } from '../listTakenTubes.ts';
import { versionToSend } from '../versionToSend.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, listFreed, type MuffeMapping } from './muffeMapping.ts';

/** The unsaved choices for a closure. */
export interface MuffeChoices {
  readonly mapping: MuffeMapping;
  /** Ids of the tubes to keep in reserve at this closure. */
  readonly reserves: readonly string[];
}

/** The cable whose splices the user is planning, and where it leads. */
export interface MuffePlace {
  readonly targetKind: 'kvz' | 'muffen';
  /** Id of the cabinet or other closure that the feeder leads to. Empty if none is selected. */
  readonly farPoint: string;
  /** Id of the cable to `farPoint`. Empty if none is selected. */
  readonly feeder: string;
}

export interface MuffePlanDraft extends PlanDraft, MuffeChoices, MuffePlace {}

export function startMuffeDraft(muffeId: string): MuffePlanDraft {
  return {
    ownerId: muffeId,
    targetKind: 'kvz',
    farPoint: '',
    feeder: '',
    mapping: {},
    reserves: [],
  };
}

export function hasChoices(choices: MuffeChoices): boolean {
  return countChoices(choices) > 0;
}

function countChoices({ mapping, reserves }: MuffeChoices): number {
  return Object.keys(mapping).length + reserves.length;
}

/** Changes the choices. The first one fixes the plan version for all choices, until the last one is undone. */
export function changeChoices(
  draft: MuffePlanDraft,
  change: Partial<MuffeChoices>,
  workspace: Pick<MuffeWorkspace, 'plan'>,
): MuffePlanDraft {
  const next = { ...draft, ...change };
  const freed = listFreed(next.mapping);
  return {
    ...next,
    reserves: next.reserves.filter((id) => !freed.has(id)),
    planVersion: hasChoices(next) ? versionToSend(draft, workspace) : undefined,
  };
}

/** Removes the saved choices. Those made during the save remain. */
export function removeSaved(draft: MuffePlanDraft, sent: MuffeChoices): MuffePlanDraft {
  const sentReserves = new Set(sent.reserves);
  return withOnly(draft, {
    mapping: filterMapping(draft.mapping, (feederTubeId, { cable, group }) => {
      const saved = sent.mapping[feederTubeId];
      return saved?.cable !== cable || saved.group !== group;
    }),
    reserves: draft.reserves.filter((id) => !sentReserves.has(id)),
  });
}

/**
 * Adapts the draft to a refetched workspace: drops pairs that are already saved, and reserves of tubes that are no
 * longer free. Returns the same object if nothing changes.
 */
export function reconcileDraft(
  draft: MuffePlanDraft,
  workspace: Pick<MuffeWorkspace, 'assignments' | 'reserves'>,
  tubes: TubeIndex,
): MuffePlanDraft {
  const savedSources = new Map(
    workspace.assignments.map(({ targetTubeId, sourceTubeId }) => [targetTubeId, sourceTubeId]),
  );
  const taken = listTakenTubes(workspace);
  const kept = {
    mapping: filterMapping(draft.mapping, (feederTubeId, choice) => {
      const saved = savedSources.get(feederTubeId);
      return saved === undefined || saved !== findTrunkTube(tubes, choice)?.id;
    }),
    reserves: draft.reserves.filter((id) => tubes.byId.has(id) && !taken.has(id)),
  };
  return countChoices(kept) === countChoices(draft) ? draft : withOnly(draft, kept);
}

/** Keeps the choices, but bases them on the current plan. */
export function rebaseDraft(draft: MuffePlanDraft, { plan }: Pick<MuffeWorkspace, 'plan'>): MuffePlanDraft {
  const planVersion = hasChoices(draft) ? (plan?.version ?? null) : undefined;
  return { ...draft, planVersion };
}

function withOnly(draft: MuffePlanDraft, kept: MuffeChoices): MuffePlanDraft {
  const planVersion = hasChoices(kept) ? draft.planVersion : undefined;
  return { ...draft, ...kept, planVersion };
}

function filterMapping(
  mapping: MuffeMapping,
  isKept: (feederTubeId: string, choice: MuffeMapping[string]) => boolean,
): MuffeMapping {
  return Object.fromEntries(
    Object.entries(mapping).filter(([feederTubeId, choice]) => isKept(feederTubeId, choice)),
  );
}
