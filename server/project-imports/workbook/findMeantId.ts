import { toPlainId } from './toPlainId.ts';

/**
 * Returns the only known id that a misspelt one can mean. Both have to be equal apart from punctuation and zeros,
 * since a different letter often makes it the next record's id.
 */
export function findMeantId(written: string, known: readonly string[]): string | undefined {
  if (written === '' || known.includes(written)) return undefined;
  const plain = toPlainId(written);
  const alike = known.filter((id) => toPlainId(id) === plain);
  return alike.length === 1 ? alike[0] : undefined;
}
