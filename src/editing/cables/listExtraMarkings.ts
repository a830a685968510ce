import type { ExtraMarkingInput } from '../../core/contracts/bundles.ts';
import { COLOR_CODES, type ColorCode } from '../../core/contracts/enumerations.ts';

/** As somebody types it; the colour may still have to be chosen. */
export interface TypedMarking {
  readonly color: ColorCode | '';
  readonly identifier: string;
}

/** By the number of the duct. Whoever corrects a count may pass through a smaller one, and gets them back. */
export type TypedMarkings<Marking extends TypedMarking = ExtraMarkingInput> = Readonly<
  Record<number, Marking>
>;

export type DuctMarking<Marking extends TypedMarking = ExtraMarkingInput> = Marking & {
  readonly duct: number;
};

/** What tells the ducts apart whose colours repeat, but for those that stand already. */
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

/** The numbers of the ducts whose identifier is missing or repeats another. */
export function findUnclearDucts(markings: readonly DuctMarking<TypedMarking>[]): readonly number[] {
  const names = markings.map(({ identifier }) => identifier.trim());
  return markings
    .filter((_, index) => names[index] === '' || names.indexOf(names[index] ?? '') !== index)
    .map(({ duct }) => duct);
}
