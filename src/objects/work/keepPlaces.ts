import type { WorkObject } from '../../core/contracts/work.ts';

/** An object that the user has changed in the list, with the change. */
export interface HeldObject {
  readonly index: number;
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

/**
 * The server's list, with what was changed in it where it stood. The filter or the order would carry it off, and the next
 * card slide under the thumb. `carriedOff` is what the server says of those that its list no longer names.
 */
export function keepPlaces(
  listed: readonly WorkObject[],
  held: readonly HeldObject[],
  carriedOff: readonly WorkObject[],
): BoardRow[] {
  const isHeld = ({ id }: WorkObject) => held.some(({ object }) => object.id === id);
  const rows = listed
    .filter((object) => !isHeld(object))
    .map((object) => ({ object, isCurrent: true, isSaving: false }));
  for (const { index, object, outcome } of held.toSorted((a, b) => a.index - b.index)) {
    const answered = [...listed, ...carriedOff].find(({ id }) => id === object.id);
    const isAnswered = answered !== undefined && (outcome === 'refused' || isAsNew(answered, object));
    const row = {
      object: isAnswered ? answered : object,
      isCurrent: isAnswered || outcome !== 'refused',
      isSaving: !isAnswered && outcome === 'sending',
    };
    rows.splice(index, 0, row);
  }
  return rows;
}

/** Whether the server tells of this change already, or of a colleague's in its place. */
function isAsNew(answered: WorkObject, changed: WorkObject): boolean {
  return (['assignmentVersion', 'installationVersion'] as const).every(
    (version) => (answered[version] ?? 0) >= (changed[version] ?? 0),
  );
}
