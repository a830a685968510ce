import type { WorkObject } from '../../core/contracts/work.ts';

/** An object that the user has changed on the board, and the outcome of the change. */
export interface HeldObject {
  readonly object: WorkObject;
  readonly outcome: 'sending' | 'saved' | 'refused';
}

export interface BoardRow {
  readonly object: WorkObject;
  /** Whether the object's state is known. False after a refused change, until the server has reported the state. */
  readonly isCurrent: boolean;
  /** Whether the user's change is still being saved. */
  readonly isSaving: boolean;
}

/** Returns the objects of the board, each as last reported by the server, or with a newer change by the user. */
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

/** Whether the answer already contains the user's change, or a later change by a colleague. */
function isAsNew(answered: WorkObject, changed: WorkObject): boolean {
  return (['assignmentVersion', 'installationVersion'] as const).every(
    (version) => (answered[version] ?? 0) >= (changed[version] ?? 0),
  );
}
