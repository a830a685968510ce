/** Whether the texts differ by one letter that was omitted, added or replaced, or by two swapped neighbours. */
export function isOneEditApart(known: string, written: string): boolean {
  let start = 0;
  while (start < known.length && known[start] === written[start]) start += 1;
  let [end, writtenEnd] = [known.length, written.length];
  while (end > start && writtenEnd > start && known[end - 1] === written[writtenEnd - 1]) {
    end -= 1;
    writtenEnd -= 1;
  }
  const [left, wrong] = [known.slice(start, end), written.slice(start, writtenEnd)];
  return (
    (left.length <= 1 && wrong.length <= 1) || (left.length === 2 && left === [...wrong].reverse().join(''))
  );
}
