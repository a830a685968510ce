/**
 * Makes a text fit a single-line input: line breaks and tabs become spaces, since an `<input>` would drop line
 * breaks and so join words. Other spaces stay as they are.
 */
export function toOneLine(text: string): string {
  return text.replace(/\s+/g, (gap) => (/[^\p{Zs}\p{Cf}]/u.test(gap) ? ' ' : gap));
}
