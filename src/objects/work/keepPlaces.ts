import type { WorkObject } from '../../core/contracts/work.ts';

/** An object that the user has changed in the list, with the change. */
export interface HeldObject {
  readonly index: number;
  readonly object: WorkObject;
  readonly outcome: 'sending' | 'saved' | 'refused';
}

export interface BoardRow {
  readonly object: WorkObject;
  /** Not, when a refusal was the last that was heard of it. */
  readonly isCurrent: boolean;
}

/**
 * The server's list, with what was changed in it where it stood. The filter or the order would carry it off, and the next
 * card slide under the thumb.
 */
export function keepPlaces(listed: readonly WorkObject[], held: readonly HeldObject[]): BoardRow[] {
  const isHeld = ({ id }: WorkObject) => held.some(({ object }) => object.id === id);
  const rows = listed.filter((object) => !isHeld(object)).map((object) => ({ object, isCurrent: true }));
  for (const { index, object, outcome } of held.toSorted((a, b) => a.index - b.index)) {
    const answered = listed.find(({ id }) => id === object.id);
    const row = {
      object: outcome === 'sending' ? object : (answered ?? object),
      isCurrent: answered !== undefined || outcome !== 'refused',
    };
    rows.splice(index, 0, row);
  }
  return rows;
}
