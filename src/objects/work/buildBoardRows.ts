import type { WorkObject } from '../../core/contracts/work.ts';

/** An object that the user has changed in the list, with the change. */
export interface HeldObject {
  readonly object: WorkObject;
  readonly outcome: 'sending' | 'saved' | 'refused';
}

export interface BoardRow {
  readonly object: WorkObject;
  /** Not, as long as a refusal is the last that was heard of it. */
  readonly isCurrent: boolean;
  /** What it shows isn't stored yet. */
  readonly isSaving: boolean;
}

/** The objects of the board as the server last told of them, or as the user has changed them since. */
export function buildBoardRows(
  retained: readonly WorkObject[],
  answers: readonly WorkObject[],
  held: readonly HeldObject[],
): BoardRow[] {
  const answerById = new Map(answers.map((object) => [object.id, object]));
  const heldById = new Map(held.map((change) => [change.object.id, change]));
  return retained.map((known) => {
    const answer = answerById.get(known.id);
    const change = heldById.get(known.id);
    if (!change) return { object: answer ?? known, isCurrent: true, isSaving: false };

    const { object, outcome } = change;
    const isAnswered = answer !== undefined && (outcome === 'refused' || isAsNew(answer, object));
    return {
      object: isAnswered ? answer : object,
      isCurrent: isAnswered || outcome !== 'refused',
      isSaving: !isAnswered && outcome === 'sending',
    };
  });
}

/** Whether the server tells of this change already, or of a colleague's in its place. */
function isAsNew(answered: WorkObject, changed: WorkObject): boolean {
  return (['assignmentVersion', 'installationVersion'] as const).every(
    (version) => (answered[version] ?? 0) >= (changed[version] ?? 0),
  );
}
