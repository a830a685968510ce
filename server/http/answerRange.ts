/*
 * Answers with the whole file, or with status 206 and a slice for a single byte range. Other
 * forms, including several ranges, are refused with 416.
 */
import { Refusal } from '../Refusal.ts';
import { FileAnswer } from './FileAnswer.ts';

/** Returns a file, or the part of it that a "Range" header requests. */
export function answerRange(
  bytes: Buffer,
  range: string | undefined,
  { 'Content-Type': type = 'application/octet-stream', ...headers }: Readonly<Record<string, string>>,
): FileAnswer {
  const accepting = { ...headers, 'Accept-Ranges': 'bytes' };
  if (range === undefined) return new FileAnswer(bytes, type, accepting);
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? [];
  const last = bytes.length - 1;
  // "bytes=-500" requests the last 500 bytes.
  const first = from === '' ? Math.max(0, bytes.length - Number(to)) : Number(from);
  // Of 1000 bytes, "bytes=900-2000" is cut to 900-999, while "bytes=1000-" starts past the end and
  // is refused.
  const end = from === '' || to === '' ? last : Math.min(last, Number(to));
  if ((from === '' && to === '') || first > end) throw new Refusal(416, 'PDF_RANGE_INVALID');
  const place = { ...accepting, 'Content-Range': `bytes ${first}-${end}/${bytes.length}` };
  // `subarray` excludes its end index, hence the 1.
  return new FileAnswer(bytes.subarray(first, end + 1), type, place, 206);
}
