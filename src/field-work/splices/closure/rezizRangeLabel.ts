/** Returns the fibres of a tube, such as "25–36 F", assuming that all tubes of the cable have the same number. */
export function rezizRangeLabel(tubeNumber: number | undefined, fibers: number): string {
  if (!(fibers > 0)) return '';
  const number = Math.floor(tubeNumber ?? 0);
  return number >= 1 ? `${(number - 1) * fibers + 1}–${number * fibers} F` : `${fibers} F`;
}
