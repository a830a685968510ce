/** Nearly every text is plain as it is: letters of Western Europe and Russia, digits, usual marks, single blanks. */
const unusual = /[^\n -~À-ÖØ-öø-ſЀ-ёђ-џ–—„“”»«·°€]| {2}/;

/**
 * A text as it reads. What is copied from a letter or a spreadsheet can look like another text and yet differ from it:
 * accents of their own, blanks and hyphens that don't break, several blanks, marks that nobody sees. Line breaks stay.
 */
export function toPlainText(text: string): string {
  if (!unusual.test(text)) return text;
  return (
    text
      // A mark between a letter and its accent would keep them apart.
      .replace(/\p{Default_Ignorable_Code_Point}|(?![\t-\r\u0085])\p{Cc}/gu, '')
      .normalize('NFC')
      .replace(/\r\n?|[\v\f\u0085\u2028\u2029]/g, '\n')
      .replace(/[^\S\n]+/g, ' ')
      .replace(/[\u2010\u2011]/g, '-')
  );
}

/** The same for a name, a number or an address, which has one line. */
export function toPlainLine(text: string): string {
  return toPlainText(text).replace(/\s+/g, ' ').trim();
}
