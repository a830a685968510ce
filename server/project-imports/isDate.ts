/** Whether a cell shows a date or a time, as which a spreadsheet reads many a name, too: "3-1" or "3:1". */
export function isDate(text: string): boolean {
  return /^(\d\d\.\d\d\.\d{4}|\d\d:\d\d)$/.test(text);
}
