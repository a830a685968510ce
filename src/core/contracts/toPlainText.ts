/**
 * Matches texts that may need normalizing. Nearly all texts consist of Western European and Russian letters,
 * digits, common punctuation and single spaces, and need none.
 */
const unusual = /[^\n -~À-ÖØ-öø-ſЀ-ёђ-џ–—„“”»«·°€]| {2}/;

/**
 * Normalizes a text, so that texts that look the same are equal. Text copied from letters or spreadsheets can
 * contain separate accents, non-breaking spaces and hyphens, repeated spaces, or invisible characters. Line breaks
 * are kept.
 */
export function toPlainText(text: string): string {
  if (!unusual.test(text)) return text;
  return (
    text
      // Removed first: an invisible character between a letter and its accent would keep `normalize` from joining
      // them.
      .replace(/\p{Default_Ignorable_Code_Point}|(?![\t-\r\u0085])\p{Cc}/gu, '')
      .normalize('NFC')
      .replace(/\r\n?|[\v\f\u0085\u2028\u2029]/g, '\n')
      .replace(/[^\S\n]+/g, ' ')
      .replace(/[\u2010\u2011]/g, '-')
  );
}

/** Like `toPlainText`, but for texts on one line, such as names, numbers and addresses. */
export function toPlainLine(text: string): string {
  return toPlainText(text).replace(/\s+/g, ' ').trim();
}
