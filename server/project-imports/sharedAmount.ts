/**
 * Writes an amount from a merged cell for each of its rows, with the range: "413 (J5:J6)". Only the author knows
 * whether the amount applies to each row or to all of them together.
 */
export function shareAmong(amount: string, cells: string): string {
  return amount === '' ? '' : `${amount} (${cells})`;
}

export function readShared(text: string): { readonly amount: string; readonly cells: string } | null {
  const [, amount, cells] = /^(.+) \(([A-Z]+\d+:[A-Z]+\d+)\)$/.exec(text) ?? [];
  return amount !== undefined && cells !== undefined ? { amount, cells } : null;
}
