/** Whether a cell shows a date or a time. Spreadsheets also convert names such as "3-1" or "3:1" into these. */
export function isDate(text: string): boolean {
  return /^(\d\d\.\d\d\.\d{4}|\d\d:\d\d)$/.test(text);
}
