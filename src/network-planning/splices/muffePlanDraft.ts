import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { PlanDraft } from '../../editing/writing/planDrafts.ts';
import { listTakenTubes } from '../listTakenTubes.ts';
import { versionToSend } from '../versionToSend.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, listFreed, type MuffeMapping } from './muffeMapping.ts';

/** What was chosen for a closure and isn't saved yet. */
export interface MuffeChoices {
  readonly mapping: MuffeMapping;
  /** Ids of the tubes that are to stay in reserve at this closure. */
  readonly reserves: readonly string[];
}

/** To where one plans the splices. */
export interface MuffePlace {
  readonly targetKind: 'kvz' | 'muffen';
  /** The id of the cabinet that the feeder leads to, or of the other closure; empty while none is chosen. */
  readonly farPoint: string;
  /** The id of the cable to it; empty while none is chosen. */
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

/** The first choice holds on to the plan as it is shown, until the last is taken back. */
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

/** What else was chosen while a save ran stays. */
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
 * Drops what the workspace, just read, makes needless: pairs that are saved already, and reserves of tubes that aren't
 * free any more. Gives the same draft where there is nothing to drop.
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

/** The same choices, against the plan as it is now. */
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
