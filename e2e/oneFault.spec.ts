import type { InjectedFault } from '../server/TestControls.ts';
import { type Screen, screens } from './screens.ts';
import { expect, type Site, test } from './screenTest.ts';

const faults: readonly { readonly name: string; readonly what: InjectedFault['what'] }[] = [
  { name: 'no answer', what: { type: 'NEVER_ANSWER' } },
  { name: '503', what: { type: 'REFUSE', status: 503 } },
  { name: '429', what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED' } },
  { name: 'a hotspot’s page', what: { type: 'PRETEND', body: 'HTML' } },
  { name: 'a gateway’s 403', what: { type: 'REFUSE', status: 403 } },
];
/**
 * Chooses one failure for each request of a screen, or every failure if EVERY_FAULT is set. The choice differs
 * between screens, so that requests that many screens send fail in every way. All screens request `/auth/me`, so
 * only every fifth one tests it.
 */
function chooseFaults(screenNumber: number, requestNumber: number, request: SentRequest) {
  if (process.env.EVERY_FAULT) return faults;
  const isAskedEverywhere = request.name === 'GET /auth/me';
  if (isAskedEverywhere && screenNumber % faults.length > 0) return [];
  const turn = isAskedEverywhere ? screenNumber / faults.length : screenNumber + requestNumber;
  return faults.filter((_, at) => at === turn % faults.length);
}
/**
 * How long a screen may take to recover from a failure: a request times out after 12 s, or two minutes if the
 * server needs long for it, a rate limit takes 15 s, and failed deliveries are repeated after a minute.
 */
const patienceMs = 150_000;

// Recording traces of so many visits would take longer than the visits.
test.use({ trace: 'off' });

for (const [screenNumber, screen] of screens.entries()) {
  const { module, login, address } = screen;
  test(`a screen recovers from any failed request: ${login} at ${address}`, { tag: `@${module}` }, async ({
    site,
  }) => {
    test.setTimeout(300_000);
    const whole = await site.openWhole(screen, 'RELOAD');
    let expected = await whole.read();
    whole.leave();

    const deadEnds: string[] = [];
    const broken = nameRequests(whole.requests).flatMap((request, number) =>
      chooseFaults(screenNumber, number, request).map((fault) => ({ request, ...fault })),
    );
    for (const together of gather(broken)) {
      // Most screens recover from several failures at once. If a screen doesn't, each failure is tested alone.
      if (together.length > 1) {
        if ((await openBroken(site, screen, together, expected)) === expected) continue;
        await site.forget(login);
      }
      for (const fault of together) {
        const seen = await openBroken(site, screen, [fault], expected);
        if (seen === expected) continue;
        await site.forget(login);
        // Data from the device may arrive late, and may have been missing when the screen was first read.
        const wholeAgain = await site.openWhole(screen, 'RELOAD');
        expected = await wholeAgain.read();
        wholeAgain.leave();
        if (seen === expected) continue;
        deadEnds.push(`${fault.request.name}, ${fault.name}: ${describeDifference(seen, expected)}`);
      }
    }
    expect(deadEnds).toEqual([]);
  });
}

interface BrokenRequest {
  readonly request: SentRequest;
  readonly what: InjectedFault['what'];
}

const MOST_TOGETHER = 4;

/** Groups the failures by visit. `/auth/me` is tested alone, since no other request is sent without its answer. */
function gather<Broken extends BrokenRequest>(broken: readonly Broken[]): Broken[][] {
  const groups: Broken[][] = [];
  const isAlone = ({ request }: Broken) => request.name === 'GET /auth/me';
  for (const fault of broken) {
    const group = groups.find(
      (others) =>
        others.length < MOST_TOGETHER &&
        !isAlone(fault) &&
        !others.some((other) => isAlone(other) || other.request.path === fault.request.path),
    );
    if (group) group.push(fault);
    else groups.push([fault]);
  }
  return groups;
}

/** Returns the text that the screen finally shows although some of its requests have failed. */
async function openBroken(site: Site, screen: Screen, broken: readonly BrokenRequest[], expected: string) {
  const { testControls } = site.server;
  for (const { request, what } of broken) {
    const { method, path, number } = request;
    testControls.injectFault({ method, path: `^${path}$`, after: number, what });
  }
  const opened = await site.open(screen, 'RELOAD');
  const unanswered = broken
    .filter(({ what }) => what.type === 'NEVER_ANSWER')
    .map(({ request: { method, path, number } }) => `${method} ${path} ${number}`);
  let seen = '';
  let leap = 500;
  for (let passed = 0; passed < patienceMs * broken.length; passed += leap) {
    leap = Math.min(2 * leap, 4000);
    await opened.letPass(leap, unanswered);
    seen = await opened.read();
    if (seen === expected) break;
    await opened.retry();
  }
  testControls.calm();
  opened.leave();
  return seen;
}

interface SentRequest {
  readonly name: string;
  readonly method: string;
  readonly path: string;
  /** How many identical requests were sent before this one. */
  readonly number: number;
}

/** Of requests that only differ in the ids of records, only the first one and its repetitions are listed. */
function nameRequests(sent: readonly string[]): SentRequest[] {
  const withoutIds = (request: string) => request.replace(/[0-9a-f-]{36}/g, '…');
  const firsts = new Map(sent.toReversed().map((request) => [withoutIds(request), request]));
  return [...firsts].sort().flatMap(([name, first]) => {
    const [method = '', path = ''] = first.split(' ');
    const count = sent.filter((request) => request === first).length;
    return Array.from({ length: count }, (_, number) => ({
      name: number === 0 ? name : `${name} (${number + 1}.)`,
      ...{ method, path, number },
    }));
  });
}

function describeDifference(seen: string, expected: string): string {
  let start = 0;
  while (start < seen.length && seen[start] === expected[start]) start += 1;
  const excerpt = (text: string) => text.slice(Math.max(0, start - 20), start + 100);
  return `“${excerpt(seen)}” instead of “${excerpt(expected)}”`;
}
