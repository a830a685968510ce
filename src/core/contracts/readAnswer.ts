import type { z } from 'zod';

type Path = readonly PropertyKey[];
type Members = Record<PropertyKey, unknown>;
type Answered = { readonly answer: unknown };

/**
 * Validates an answer of the server. The server may send null for a missing value or omit a null, send numbers as
 * text, and add unknown fields. Only values that the contract refuses are corrected.
 */
export function readAnswer<Contract extends z.ZodType>(
  contract: Contract,
  answer: unknown,
): z.output<Contract> {
  const read = tryAnswer(contract, answer);
  if (read.success) return read.data;
  throw read.error;
}

export function tryAnswer<Contract extends z.ZodType>(
  contract: Contract,
  answer: unknown,
): z.ZodSafeParseResult<z.output<Contract>> {
  const read = contract.safeParse(answer);
  return read.success ? read : readMended(contract, { answer: structuredClone(answer) }, read.error);
}

/**
 * Validates an answer for a page that shows lists. Malformed rows are skipped, and `leftOut` counts them. `lists`
 * names the lists in the answer: "drums", for example, or "drums.usages" for a list in each of its rows.
 */
export function readListing<Contract extends z.ZodType>(
  contract: Contract,
  answer: unknown,
  lists: readonly string[] = ['items'],
): { readonly data: z.output<Contract>; readonly leftOut: number } {
  const first = contract.safeParse(answer);
  if (first.success) return { data: first.data, leftOut: 0 };
  const answered = { answer: structuredClone(answer) };
  const read = readMended(contract, answered, first.error);
  if (read.success) return { data: read.data, leftOut: 0 };
  const leftOut = leaveOutRows(answered, read.error.issues, lists);
  return { data: contract.parse(answered.answer), leftOut };
}

function readMended<Contract extends z.ZodType>(
  contract: Contract,
  answered: Answered,
  error: z.ZodError<z.output<Contract>>,
): z.ZodSafeParseResult<z.output<Contract>> {
  let read: z.ZodSafeParseResult<z.output<Contract>> = { success: false, error };
  const settled = new Set<string>();
  while (!read.success && setRight(answered, ['answer'], read.error.issues, settled)) {
    read = contract.safeParse(answered.answer);
  }
  return read;
}

/** Removes the malformed rows and returns their number. The other rows keep their order. */
function leaveOutRows(
  answered: Answered,
  issues: readonly z.core.$ZodIssue[],
  lists: readonly string[],
): number {
  const oddByList = new Map<unknown[], Set<unknown>>();
  for (const { path } of issues) {
    const at = path.findLastIndex(
      (name, end) => typeof name === 'number' && isListed(path.slice(0, end), lists),
    );
    const rows = at < 0 ? undefined : find(answered, ['answer', ...path.slice(0, at)]);
    if (Array.isArray(rows)) oddByList.set(rows, (oddByList.get(rows) ?? new Set()).add(path[at]));
  }
  let leftOut = 0;
  for (const [rows, odd] of oddByList) {
    const readable = rows.filter((_, index) => !odd.has(index));
    leftOut += odd.size;
    rows.splice(0, rows.length, ...readable);
  }
  return leftOut;
}

function isListed(place: Path, lists: readonly string[]): boolean {
  const name = place.filter((step) => typeof step === 'string').join('.');
  return name === '' || lists.includes(name);
}

/**
 * Returns whether any value was corrected. Each value is corrected only once, so that repeated attempts come to an
 * end.
 */
function setRight(
  answered: object,
  place: Path,
  issues: readonly z.core.$ZodIssue[],
  settled: Set<string>,
): boolean {
  return issues.filter((issue) => setOneRight(answered, place, issue, settled)).length > 0;
}

function setOneRight(answered: object, place: Path, issue: z.core.$ZodIssue, settled: Set<string>): boolean {
  const path = [...place, ...issue.path];
  if (issue.code === 'invalid_union') {
    return issue.errors.some((issues) => setRight(answered, path, issues, settled));
  }
  if (issue.code === 'unrecognized_keys') {
    const record = find(answered, path);
    for (const name of issue.keys) delete record?.[name];
    return record !== undefined;
  }
  const id = path.map(String).join('\n');
  const record = find(answered, path.slice(0, -1));
  if (!record || settled.has(id)) return false;
  const isSetRight = setMemberRight(record, path.at(-1) ?? '', issue);
  // A value that wasn't corrected stays open, since another variant of a union may suggest a correction that works.
  if (isSetRight) settled.add(id);
  return isSetRight;
}

function setMemberRight(record: Members, name: PropertyKey, issue: z.core.$ZodIssue): boolean {
  const value = record[name];
  if (value === null && !Array.isArray(record)) return delete record[name];
  if (value === undefined) record[name] = null;
  else if (wantsNumber(issue) && isNumberText(value)) record[name] = Number(value);
  return record[name] !== value;
}

/** Whether the contract expects any number, or one of certain numbers. */
function wantsNumber(issue: z.core.$ZodIssue): boolean {
  if (issue.code === 'invalid_value') return issue.values.some((value) => typeof value === 'number');
  return issue.code === 'invalid_type' && (issue.expected === 'number' || issue.expected === 'int');
}

/** Whether a value is a decimal number as text. `Number` alone would also accept "0x10" and an empty text. */
function isNumberText(value: unknown): boolean {
  return typeof value === 'string' && /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(value);
}

function find(record: object, path: Path): Members | undefined {
  let found: unknown = record;
  for (const name of path) found = (found as Members | null | undefined)?.[name];
  return typeof found === 'object' && found !== null ? (found as Members) : undefined;
}
