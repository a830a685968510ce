/**
 * A text as an input of one line can hold it. What is copied from a cell or a letter may run over several; the blanks
 * within a line stay as they are.
 */
export function toOneLine(text: string): string {
  return text.replace(/\s+/g, (gap) => (/[^\p{Zs}\p{Cf}]/u.test(gap) ? ' ' : gap));
}
