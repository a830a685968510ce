import type {
  EvsOption,
  NumberedEvsPosition,
  PlacementPreview,
  PlanningCable,
  PopSaveInput,
  PopWorkspace,
} from '../../core/contracts/networkPlanning.ts';
import type { PlanDraft } from '../../editing/writing/planDrafts.ts';
import { versionToSend } from '../versionToSend.ts';
import { keyOfSlot, listOpenTubes, type PopCable } from './popCable.ts';

/** What one plans for a cable at a POP until it is saved. */
export interface PopDraft extends PlanDraft {
  readonly step: 1 | 2 | 3;
  /** Ids of the tubes that are to be placed; the others become reserve. */
  readonly active: readonly string[];
  /** Numbers of the splice units that take them. */
  readonly evs: readonly number[];
  /** Positions chosen by hand. */
  readonly overrides: PopSaveInput['evsChoices'];
  readonly preview?: PlacementPreview | undefined;
  readonly confirmAllReserve: boolean;
  /** Of the next save. */
  readonly requestId: string;
  /** Which splice units are shown to choose from. */
  readonly evsFrom: number;
  readonly evsPageSize: number;
}

const EVS_STEP = 6;
const LARGEST_WINDOW = 24;

export function startPopDraft(popId: string): PopDraft {
  return {
    ownerId: popId,
    step: 1,
    active: [],
    evs: [],
    overrides: [],
    confirmAllReserve: false,
    requestId: crypto.randomUUID(),
    evsFrom: 1,
    evsPageSize: EVS_STEP,
  };
}

/** After a save one goes on with the same splice units in view. */
export function restartPopDraft({ ownerId, evsFrom, evsPageSize }: PopDraft): PopDraft {
  return { ...startPopDraft(ownerId), evsFrom, evsPageSize };
}

/** What was chosen holds for the plan as it stood when the first choice was made, until the last one is taken back. */
export function changePopDraft(
  draft: PopDraft,
  change: Partial<PopDraft>,
  plan: PopWorkspace['plan'],
): PopDraft {
  const next = { ...draft, ...change };
  const hasChoices = next.active.length > 0 || next.confirmAllReserve || next.step > 1;
  return { ...next, planVersion: hasChoices ? versionToSend(next, { plan }) : undefined };
}

/** Other tubes to place: what was worked out for the former ones no longer holds. */
export function chooseTubes(draft: PopDraft, active: readonly string[], plan: PopWorkspace['plan']) {
  return changePopDraft(draft, { active, overrides: [], preview: undefined, confirmAllReserve: false }, plan);
}

export function chooseEvs(draft: PopDraft, evs: readonly number[], plan: PopWorkspace['plan']) {
  return changePopDraft(draft, { evs, overrides: [], preview: undefined }, plan);
}

/**
 * Drops what the workspace, just read, makes needless or impossible: tubes that are saved or reserved, and hand-made
 * placements on positions that are taken. Gives the same draft where there is nothing to drop.
 */
export function reconcilePopDraft(draft: PopDraft, cable: PopCable): PopDraft {
  if (draft.planVersion === undefined) return draft;
  const openIds = new Set(listOpenTubes(cable).map(({ id }) => id));
  const active = draft.active.filter((id) => openIds.has(id));
  const overrides = draft.overrides.filter(
    (choice) => openIds.has(choice.sourceTubeId) && !cable.taken.has(keyOfSlot(choice)),
  );
  const hasLostAll = openIds.size === 0 || (active.length === 0 && draft.active.length > 0);
  if (hasLostAll) return restartPopDraft(draft);
  const isWhole = active.length === draft.active.length && overrides.length === draft.overrides.length;
  if (isWhole) return draft;
  return { ...draft, active, overrides, preview: undefined, requestId: crypto.randomUUID() };
}

/** The same choices, against the plan as it is now. */
export function rebasePopDraft(draft: PopDraft, plan: PopWorkspace['plan']): PopDraft {
  const anew = {
    step: 1,
    planVersion: undefined,
    preview: undefined,
    requestId: crypto.randomUUID(),
  } as const;
  return changePopDraft(draft, anew, plan);
}

/** The step that shows: without a placement there is nothing to check. */
export function shownStep({ step, preview }: PopDraft): PopDraft['step'] {
  return step === 3 && !preview ? 2 : step;
}

/** More splice units to choose from, until there are too many at once. */
export function showMoreEvs({ evsFrom, evsPageSize }: PopDraft): Pick<PopDraft, 'evsFrom' | 'evsPageSize'> {
  return evsPageSize < LARGEST_WINDOW
    ? { evsFrom, evsPageSize: evsPageSize + EVS_STEP }
    : { evsFrom: evsFrom + EVS_STEP, evsPageSize };
}

/** The window that begins with the number somebody typed, if there is such an EVS. */
export function jumpToEvs(typed: string, maximum: number) {
  const evsFrom = Number(typed);
  const isNumber = Number.isInteger(evsFrom) && evsFrom >= 1 && evsFrom <= maximum;
  return isNumber ? { evsFrom, evsPageSize: EVS_STEP } : undefined;
}

export function countFreePositions(options: readonly EvsOption[], { evs }: PopDraft): number {
  return options.reduce((sum, { number, freeCount }) => (evs.includes(number) ? sum + freeCount : sum), 0);
}

/** Where a tube of the preview can go instead: all free positions of the chosen EVS that no other tube gets. */
export function listOtherSlots(
  options: readonly EvsOption[],
  { evs, preview }: PopDraft,
  tubeId: string,
): readonly NumberedEvsPosition[] {
  const held = new Set(preview?.items.filter(({ sourceTubeId }) => sourceTubeId !== tubeId).map(keyOfSlot));
  return options
    .filter(({ number }) => evs.includes(number))
    .flatMap(({ slots }) => slots)
    .filter((slot) => !held.has(keyOfSlot(slot)))
    .sort(
      (a, b) =>
        a.evsNumber - b.evsNumber || a.cassetteNumber - b.cassetteNumber || (a.code < b.code ? -1 : 1),
    );
}

/** What both the preview and the save are asked with. */
export function makeSaveInput(
  draft: PopDraft,
  { id, version }: PlanningCable,
  { tubes, placed }: PopCable,
  plan: PopWorkspace['plan'],
): PopSaveInput {
  const { active, evs, overrides, confirmAllReserve, preview, requestId } = draft;
  const chosen = new Set(active);
  return {
    planId: plan?.id ?? null,
    version: versionToSend(draft, { plan }),
    requestId,
    popSelection: {
      connectionId: id,
      cableVersion: version,
      activeTubeIds: tubes
        .filter((tube) => placed.has(tube.id) || chosen.has(tube.id))
        .map((tube) => tube.id),
      evsNumbers: evs.toSorted((a, b) => a - b),
      confirmAllReserve,
    },
    evsChoices: overrides,
    ...(preview && { evsToken: preview.token }),
  };
}
