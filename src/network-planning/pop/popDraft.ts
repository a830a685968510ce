import { ApiError } from '../../core/api/ApiError.ts';
import type { Version } from '../../core/contracts/fields.ts';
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

/** The unsaved choices for a cable at a POP. */
export interface PopDraft extends PlanDraft {
  readonly step: 1 | 2 | 3;
  /** Ids of the tubes to be placed. The save puts all others in reserve. */
  readonly active: readonly string[];
  /** Numbers of the splice units that take the tubes. */
  readonly evs: readonly number[];
  /** Positions that the user has chosen by hand. */
  readonly overrides: PopSaveInput['evsChoices'];
  readonly preview?: PlacementPreview | undefined;
  /** The placement of the last save. It may have been stored even if the save seemed to fail. */
  readonly sent: PlacementPreview['items'];
  readonly confirmAllReserve: boolean;
  /** Whether tubes in reserve can be selected, too. */
  readonly takesReserve: boolean;
  /** Id of the next save. */
  readonly requestId: string;
  /** The range of splice units that the user can select from. */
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
    sent: [],
    confirmAllReserve: false,
    takesReserve: false,
    requestId: crypto.randomUUID(),
    evsFrom: 1,
    evsPageSize: EVS_STEP,
  };
}

/** Clears the choices after a save, but keeps the same splice units on the screen. */
export function restartPopDraft({ ownerId, evsFrom, evsPageSize }: PopDraft): PopDraft {
  return { ...startPopDraft(ownerId), evsFrom, evsPageSize };
}

/** Changes the draft. The first choice fixes the plan version for all choices, until the last one is undone. */
export function changePopDraft(
  draft: PopDraft,
  change: Partial<PopDraft>,
  plan: PopWorkspace['plan'],
): PopDraft {
  const next = { ...draft, ...change };
  const hasChoices = next.active.length > 0 || next.confirmAllReserve || next.step > 1;
  return { ...next, planVersion: hasChoices ? versionToSend(next, { plan }) : undefined };
}

/** Changes the selected tubes, and drops the placement of the previous selection. */
export function chooseTubes(draft: PopDraft, active: readonly string[], plan: PopWorkspace['plan']) {
  return changePopDraft(draft, { active, overrides: [], preview: undefined, confirmAllReserve: false }, plan);
}

export function chooseEvs(draft: PopDraft, evs: readonly number[], plan: PopWorkspace['plan']) {
  return changePopDraft(draft, { evs, overrides: [], preview: undefined }, plan);
}

/**
 * Adapts the draft to a refetched workspace: drops tubes that are stored as sent, and manual positions that are
 * taken. Tubes that another user has placed or reserved stay selected. Returns the same object if nothing changes.
 */
export function reconcilePopDraft(draft: PopDraft, cable: PopCable): PopDraft {
  if (draft.planVersion === undefined) return draft;
  const { tubes, placed, reserved, taken } = cable;
  const knownIds = new Set(tubes.map(({ id }) => id));
  const savedIds = new Set(
    draft.sent.filter((item) => isPlaced(cable, item)).map((item) => item.sourceTubeId),
  );
  const active = draft.active.filter((id) => knownIds.has(id) && !savedIds.has(id));
  const isDone = active.length === 0 && (draft.active.length > 0 || listOpenTubes(cable).length === 0);
  if (isDone) return restartPopDraft(draft);

  const canBePlaced = (tubeId: string) => active.includes(tubeId) && !placed.has(tubeId);
  const overrides = draft.overrides.filter(
    (choice) => canBePlaced(choice.sourceTubeId) && !taken.has(keyOfSlot(choice)),
  );
  const step = listLostTubes(active, cable).length > 0 ? 1 : draft.step;
  const takesReserve = draft.takesReserve || active.some((id) => reserved.has(id));
  const isSame =
    active.length === draft.active.length &&
    overrides.length === draft.overrides.length &&
    step === draft.step &&
    takesReserve === draft.takesReserve;
  if (isSame) return draft;
  return {
    ...draft,
    active,
    overrides,
    step,
    takesReserve,
    preview: undefined,
    requestId: crypto.randomUUID(),
  };
}

/** Returns the selected tubes that another user has placed in the meantime. */
export function listLostTubes(active: PopDraft['active'], { tubes, placed }: PopCable) {
  return tubes.filter(({ id }) => placed.has(id) && active.includes(id));
}

/** Deselects a tube. Unlike `chooseTubes`, keeps the manual positions of the other tubes. */
export function discardTube(draft: PopDraft, tubeId: string, plan: PopWorkspace['plan']): PopDraft {
  return changePopDraft(draft, { active: draft.active.filter((id) => id !== tubeId) }, plan);
}

/**
 * Whether the plan contains everything that was sent. Compares positions, too: another user's save may have placed
 * the same tubes elsewhere.
 */
export function isStored({ items, reserveTubeIds }: PlacementPreview, cable: PopCable): boolean {
  return items.every((item) => isPlaced(cable, item)) && reserveTubeIds.every((id) => cable.reserved.has(id));
}

function isPlaced({ placed }: PopCable, item: PlacementPreview['items'][number]): boolean {
  return placed.get(item.sourceTubeId) === keyOfSlot(item);
}

/** Removes the saved choices. Those made during the save remain, now based on the resulting plan version. */
export function removeSaved(draft: PopDraft, saved: PopDraft, planVersion: Version | null): PopDraft {
  const isLeft = (tubeId: string) => !saved.active.includes(tubeId);
  const active = draft.active.filter(isLeft);
  if (active.length === 0) return restartPopDraft(draft);
  return {
    ...draft,
    active,
    overrides: draft.overrides.filter(({ sourceTubeId }) => isLeft(sourceTubeId)),
    planVersion,
    preview: undefined,
    requestId: crypto.randomUUID(),
  };
}

/** Keeps the choices, but bases them on the current plan. */
export function rebasePopDraft(draft: PopDraft, plan: PopWorkspace['plan']): PopDraft {
  const anew = {
    step: 1,
    planVersion: undefined,
    preview: undefined,
    requestId: crypto.randomUUID(),
  } as const;
  return changePopDraft(draft, anew, plan);
}

/** Returns the step to show. Without a preview, step 3 would be empty. */
export function shownStep({ step, preview }: PopDraft): PopDraft['step'] {
  return step === 3 && !preview ? 2 : step;
}

/** Shows more splice units. Once the range has its maximum size, moves it forward instead. */
export function showMoreEvs({ evsFrom, evsPageSize }: PopDraft): Pick<PopDraft, 'evsFrom' | 'evsPageSize'> {
  return evsPageSize < LARGEST_WINDOW
    ? { evsFrom, evsPageSize: evsPageSize + EVS_STEP }
    : { evsFrom: evsFrom + EVS_STEP, evsPageSize };
}

/** Returns the range that begins with the typed number, or undefined if no EVS can have this number. */
export function jumpToEvs(typed: string, maximum: number) {
  const evsFrom = Number(typed);
  const isNumber = Number.isInteger(evsFrom) && evsFrom >= 1 && evsFrom <= maximum;
  return isNumber ? { evsFrom, evsPageSize: EVS_STEP } : undefined;
}

export function countFreePositions(options: readonly EvsOption[], { evs }: PopDraft): number {
  return options.reduce((sum, { number, freeCount }) => (evs.includes(number) ? sum + freeCount : sum), 0);
}

/** Returns where a tube of the preview can move: to free positions of the selected EVS that no other tube gets. */
export function listOtherSlots(
  options: readonly EvsOption[],
  { evs, preview }: PopDraft,
  tubeId: string,
): readonly NumberedEvsPosition[] {
  const others = preview?.items.filter(({ sourceTubeId }) => sourceTubeId !== tubeId) ?? [];
  return listFreeSlots(options, evs, others);
}

/**
 * Replaces the server's preview if selected tubes are in reserve, since the server doesn't place those. Works like
 * the server: keeps positions chosen by hand, and fills the free ones in order.
 */
export function placeTubes(
  options: readonly EvsOption[],
  { popSelection, evsChoices }: Pick<PopSaveInput, 'popSelection' | 'evsChoices'>,
  cable: PopCable,
): PlacementPreview {
  const activeIds = new Set(popSelection.activeTubeIds);
  const byHand = new Map(evsChoices.map((choice) => [choice.sourceTubeId, choice]));
  const free = listFreeSlots(options, popSelection.evsNumbers, evsChoices).values();
  const items = cable.tubes
    .filter(({ id }) => activeIds.has(id) && !cable.placed.has(id))
    .map(({ id, number }) => {
      const slot = byHand.get(id) ?? free.next().value;
      if (!slot) throw new ApiError(409, 'EVS_POSITION_OCCUPIED');
      return { ...slot, sourceTubeId: id, group: number };
    });
  const others = listOpenTubes(cable).filter(({ id }) => !activeIds.has(id));
  return { items, reserveTubeIds: others.map(({ id }) => id) };
}

function listFreeSlots(
  options: readonly EvsOption[],
  evs: readonly number[],
  held: readonly NumberedEvsPosition[],
): readonly NumberedEvsPosition[] {
  const heldKeys = new Set(held.map(keyOfSlot));
  return options
    .filter(({ number }) => evs.includes(number))
    .flatMap(({ slots }) => slots)
    .filter((slot) => !heldKeys.has(keyOfSlot(slot)))
    .sort(
      (a, b) =>
        a.evsNumber - b.evsNumber || a.cassetteNumber - b.cassetteNumber || (a.code < b.code ? -1 : 1),
    );
}

/** Returns the body of both the preview and the save request. */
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
    ...(preview?.token && { evsToken: preview.token }),
  };
}
