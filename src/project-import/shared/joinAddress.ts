export function joinAddress(street: string, houseNumber: string, postalCode: string): string {
  const place = joinFilled([street, houseNumber], ' ');
  return joinFilled([place, postalCode], ', ');
}

function joinFilled(parts: readonly string[], separator: string): string {
  return parts
    .map((part) => part.trim())
    .filter((part) => part !== '')
    .join(separator);
}
