import type { ExtraMarkingInput } from '../../core/contracts/bundles.ts';
import { COLOR_CODES, type ColorCode } from '../../core/contracts/enumerations.ts';

/** A marking as typed in a form. Its colour may not be chosen yet. */
export interface TypedMarking {
  readonly color: ColorCode | '';
  readonly identifier: string;
}

/**
 * The typed markings, by duct number. Also keeps markings beyond the current number of ducts, since users may type
 * a smaller number on the way to the right one.
 */
export type TypedMarkings<Marking extends TypedMarking = ExtraMarkingInput> = Readonly<
  Record<number, Marking>
>;

export type DuctMarking<Marking extends TypedMarking = ExtraMarkingInput> = Marking & {
  readonly duct: number;
};

/**
 * Returns the markings of the ducts beyond the twelfth, since the colours repeat from there on. Skips the first
 * `standing` ducts, which exist already.
 */
export function listExtraMarkings<Marking extends TypedMarking>(
  ductCount: number,
  typed: TypedMarkings<Marking>,
  empty: Marking,
  standing = 0,
): readonly DuctMarking<Marking>[] {
  const first = Math.max(COLOR_CODES.length, standing) + 1;
  return Array.from({ length: Math.max(0, ductCount - first + 1) }, (_, index) => {
    const duct = first + index;
    return { ...empty, ...typed[duct], duct };
  });
}

/** Returns the numbers of the ducts whose identifier is missing or repeats an earlier one. */
export function findUnclearDucts(markings: readonly DuctMarking<TypedMarking>[]): readonly number[] {
  const names = markings.map(({ identifier }) => identifier.trim());
  return markings
    .filter((_, index) => names[index] === '' || names.indexOf(names[index] ?? '') !== index)
    .map(({ duct }) => duct);
}
