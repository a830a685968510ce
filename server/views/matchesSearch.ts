/** Whether a row whose texts these are has what the address searches for. Everything has it without a search. */
export function matchesSearch(query: URLSearchParams, ...texts: readonly (string | null)[]): boolean {
  const wanted = query.get('search')?.trim().toLocaleLowerCase() ?? '';
  return texts.join(' ').toLocaleLowerCase().includes(wanted);
}
