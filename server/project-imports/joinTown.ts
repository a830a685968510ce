/** An address in one line. Its cell often names the town that has a cell of its own. */
export function joinTown(street: string, city: string): string {
  const last = street.split(',').at(-1)?.trim() ?? '';
  const isNamed = last.replace(/^\d{4,5} /, '').toLowerCase() === city.toLowerCase();
  if (city === '' || isNamed) return street;
  return [street, city].filter(Boolean).join(/^\d{4,5}$/.test(last) ? ' ' : ', ');
}
