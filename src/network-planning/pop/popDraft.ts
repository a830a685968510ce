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
  /** Where the last save was to put them, which may yet turn out stored. */
  readonly sent: PlacementPreview['items'];
  readonly confirmAllReserve: boolean;
  /** Tubes in reserve can be chosen, too. */
  readonly takesReserve: boolean;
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
    sent: [],
    confirmAllReserve: false,
    takesReserve: false,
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
 * Drops what the workspace, just read, makes needless: tubes that are where one has sent them, and positions chosen by
 * hand that are taken. What is in reserve can be taken out of it, and a tube that a colleague has placed stays, to be
 * named. Gives the same draft where nothing has changed for it.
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

/** The chosen tubes that somebody else has placed since. */
export function listLostTubes(active: PopDraft['active'], { tubes, placed }: PopCable) {
  return tubes.filter(({ id }) => placed.has(id) && active.includes(id));
}

/** The others stay where one has put them. */
export function discardTube(draft: PopDraft, tubeId: string, plan: PopWorkspace['plan']): PopDraft {
  return changePopDraft(draft, { active: draft.active.filter((id) => id !== tubeId) }, plan);
}

/** Whether the plan holds all that the server was asked to save. A colleague's save puts the tubes elsewhere. */
export function isStored({ items, reserveTubeIds }: PlacementPreview, cable: PopCable): boolean {
  return items.every((item) => isPlaced(cable, item)) && reserveTubeIds.every((id) => cable.reserved.has(id));
}

function isPlaced({ placed }: PopCable, item: PlacementPreview['items'][number]): boolean {
  return placed.get(item.sourceTubeId) === keyOfSlot(item);
}

/** What else was chosen while a save was on its way stays, and goes on from the version that the save has led to. */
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
  const others = preview?.items.filter(({ sourceTubeId }) => sourceTubeId !== tubeId) ?? [];
  return listFreeSlots(options, evs, others);
}

/**
 * The server places no tube that is in reserve. Where such ones are chosen, all go where it would put them: those moved by
 * hand stay, the others fill the free positions in order.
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
    ...(preview?.token && { evsToken: preview.token }),
  };
}
