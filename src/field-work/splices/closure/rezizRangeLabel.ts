/** Which fibres of its cable a tube holds, when all its tubes hold as many. */
export function rezizRangeLabel(tubeNumber: number | undefined, fibers: number): string {
  if (!(fibers > 0)) return '';
  const number = Math.floor(tubeNumber ?? 0);
  return number >= 1 ? `${(number - 1) * fibers + 1}–${number * fibers} F` : `${fibers} F`;
}
