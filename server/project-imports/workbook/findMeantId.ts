import { toPlainId } from './toPlainId.ts';

/**
 * The one record that a cell can mean by an id which its sheet lacks. The next id is often just one letter away, so that it
 * has to read the same.
 */
export function findMeantId(written: string, known: readonly string[]): string | undefined {
  if (written === '' || known.includes(written)) return undefined;
  const plain = toPlainId(written);
  const alike = known.filter((id) => toPlainId(id) === plain);
  return alike.length === 1 ? alike[0] : undefined;
}
