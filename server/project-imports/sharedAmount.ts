/**
 * An amount that stands once for several rows, as it is kept in each of them: "413 (J5:J6)". Whether it is that of each or
 * that of all together, only its author knows.
 */
export function shareAmong(amount: string, cells: string): string {
  return amount === '' ? '' : `${amount} (${cells})`;
}

export function readShared(text: string): { readonly amount: string; readonly cells: string } | null {
  const [, amount, cells] = /^(.+) \(([A-Z]+\d+:[A-Z]+\d+)\)$/.exec(text) ?? [];
  return amount !== undefined && cells !== undefined ? { amount, cells } : null;
}
